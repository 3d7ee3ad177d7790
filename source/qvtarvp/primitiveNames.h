// Names under which the primitives of a board enter the framework's resource pool:
//
//     tGeneralIdentifier(device, nPrimitiveName::AI_ADC, 0)
#pragma once

namespace nPrimitiveName {
inline constexpr const char* AnalogTrigger = "AnalogTrigger";
inline constexpr const char* CalibrationPWM = "CalibrationPWM";
inline constexpr const char* AIScanningFrontEnd = "AIScanningFrontEnd";
inline constexpr const char* AITimingController = "AITimingController";
inline constexpr const char* AI_ADC = "AI_ADC";
inline constexpr const char* AIDeviceFIFO = "AIDeviceFIFO";
inline constexpr const char* AIImmediateTransfer = "AIImmediateTransfer";
inline constexpr const char* AIImmediateDMATransfer = "AIImmediateDMATransfer";
inline constexpr const char* AIInterruptTransfer = "AIInterruptTransfer";
inline constexpr const char* AISubsystem = "AISubsystem";
inline constexpr const char* AI_DMATransfer = "AI_DMATransfer";
inline constexpr const char* AI_WFNSCPrimitive = "AI_WFNSCPrimitive";
inline constexpr const char* AO_DAC = "AO_DAC";
inline constexpr const char* AOGroundRef = "AOGroundRef";
inline constexpr const char* AO_FIFO = "AO_FIFO";
inline constexpr const char* AOTiming = "AOTiming";
inline constexpr const char* HubrixCartridgeMiscellaneous = "HubrixCartridgeMiscellaneous";
inline constexpr const char* HubrixCartridgeProcessor = "HubrixCartridgeProcessor";
inline constexpr const char* HubrixCartridgeSPI = "HubrixCartridgeSPI";
inline constexpr const char* CDI_DMATransfer = "CDI_DMATransfer";
inline constexpr const char* CDI_FIFO = "CDI_FIFO";
inline constexpr const char* CDIInterruptTransfer = "CDIInterruptTransfer";
inline constexpr const char* CDIImmediateTransfer = "CDIImmediateTransfer";
inline constexpr const char* CDO_DMATransfer = "CDO_DMATransfer";
inline constexpr const char* CDO_FIFO = "CDO_FIFO";
inline constexpr const char* CDOInterruptTransfer = "CDOInterruptTransfer";
inline constexpr const char* CDOImmediateTransfer = "CDOImmediateTransfer";
inline constexpr const char* ImmedDigWriteRedirector = "ImmedDigWriteRedirector";
inline constexpr const char* ImmedDigLatchingPrim = "ImmedDigLatchingPrim";
inline constexpr const char* ChangeDetectionPrim = "ChangeDetectionPrim";
inline constexpr const char* FREQ_OUT = "FREQ OUT";
inline constexpr const char* SimpleEventCounterPrimitive = "SimpleEventCounterPrimitive";
inline constexpr const char* tDravikLineFilterPrimitive = "tDravikLineFilterPrimitive";
inline constexpr const char* tDMM = "tDMM";
inline constexpr const char* tFGen = "tFGen";
inline constexpr const char* tVPS = "tVPS";
inline constexpr const char* tEEPROM = "tEEPROM";
inline constexpr const char* KelvaneEndpointManager = "KelvaneEndpointManager";
inline constexpr const char* TEDSCommunicator = "TEDSCommunicator";
inline constexpr const char* NetworkConnectionHandler = "NetworkConnectionHandler";
inline constexpr const char* Q330RouteHandler = "Q330RouteHandler";
}
