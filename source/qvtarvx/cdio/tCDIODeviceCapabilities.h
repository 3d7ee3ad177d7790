// What the clocked digital lines of a board can do. Boards without them answer 0 and empty names.
#pragma once

#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "source/qvtarvx/dio/tTARVDigDeviceCapabilities.h"

namespace nQVUJX100 {
// initialize has to succeed before the answers mean anything: until then correlated is null, and a
// board with clocked lines looks like one without.
class tCDIODeviceCapabilities final : public tTARVDigDeviceCapabilities {
public:
    QV_OBJECT(tCDIODeviceCapabilities, tTARVDigDeviceCapabilities)
    void initialize(IholqObjectEZPtr device, tStatus2& status) override;

    u32 getInputFIFODepth() const { return correlated ? correlated->inputFIFODepth : 0; }
    u32 getOutputFIFODepth() const { return correlated ? correlated->outputFIFODepth : 0; }
    u32 getSampleWidth() const { return correlated ? correlated->sampleWidth : 0; } // bytes
    u32 getRegeneratesFromFIFO() const { return correlated ? correlated->regeneratesFromFIFO : 0; }
    double getMaximumRate(u32 direction) const; // 0 input, 1 output
    // getSupervisorName(&tCorrelatedDigitalClasses::inputFIFO)
    std::string getSupervisorName(const char* tCorrelatedDigitalClasses::*entry) const;
    // Channel experts keep this value and compare it with kBusUSB to decide whether the USB
    // attributes exist.
    u32 getBusKind() const { return record ? u32{record->bus->kind} : 0; }
    u32 getBusWord() const { return record ? record->bus->variant : 0; }
    u32 isCorrelatedSubdevice(u32 subdevice) const;

private:
    // Points into the board's record and is not owned here; it stays null for a board whose record
    // has no such part.
    const tCorrelatedDigitalCaps* correlated = nullptr;
};
}
