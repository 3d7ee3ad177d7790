// One analog-input channel of a task: its attributes, the range and inputs that the front end uses for it,
// and the scaling from the codes of the converter to volts.
#pragma once

#include "platform/qvbevfp/expressions.h"
#include "source/qvtarvp/ai/tAIScanEntry.h"
#include "source/qvtarvx/ai/tAIAutoZeroSubExpert.h"
#include "source/qvtarvx/ai/tAIBridgeSubExpert.h"
#include "source/qvtarvx/ai/tAICouplingSubExpert.h"
#include "source/qvtarvx/ai/tAIFilterSubExpert.h"
#include "source/qvtarvx/ai/tAIIntervalSubExpert.h"
#include "source/qvtarvx/ai/tAIResistanceSubExpert.h"
#include "source/qvtarvx/ai/tAITaskSettings.h"
#include "source/qvtarvx/ai/tAIWiringSubExpert.h"
#include "source/qvtarvx/tChannelExpert.h"

namespace nQVUJX100 {
struct tTriggerSourceChannel;

class tAIChannelExpert : public tScalingChannelExpert, public nQVFENQ200::iInputProviderExpert {
public:
    QV_OBJECT(tAIChannelExpert, tScalingChannelExpert, nQVFENQ200::iInputProviderExpert)

    // `first` is the task's first channel, or null when this is it.
    void initializeAnalogInput(const tAIChannelSite& newSite, const tWString& newName,
                               const nQVJUV200::tPhysicalChannelConfiguration& configuration,
                               iChannelExpert* newParent, tAIChannelExpert* first, tStatus2& status);

    iAttribute* queryChannelAttributePtr(i32 id, const tWString& channel, tStatus2& status) override;
    iAttribute* queryChannelAttributePtr(i32 id, tStatus2& status) override;
    void exportChannelAttributes(iObjectWriter& writer, tStatus2& status) override;
    tObject* queryInterface(const tClass& type, tStatus2& status) override;
    nQVFENQ200::iInputExpression* getScaledInputExpression(u32& changed, tStatus2& status) override;

    // For the scan list
    // Verifies the channel. `trigger` is not null when the analog trigger watches the channel.
    nQVUJP100::tAIScanEntry computeFrontEndRecord(tAITaskSettings& shared, tTriggerSourceChannel* trigger,
                                                  tStatus2& status);
    bool hasSameFrontEndSettings(tAIChannelExpert& other, tStatus2& status);
    bool usesSynchronousScanning(tStatus2& status) const;
    bool isExcludedFromScan() const { return isExcluded; }
    nQVPYN100::tSynchronousScanningProtocol* getSynchronousScanningProtocol() const { return scanning.get(); }
    nQVPYN100::tTrackHoldProtocol* getTrackHoldProtocol() const { return trackHold.get(); }
    void setADCTimingModeCode(u32 code, tStatus2& status);

    // For the device expert, after the scan list was built
    u32 getRawSampleSize(bool isBuffered, i32 mechanism, const tStatus2& status) const; // bytes; 0: no sample
    u32 updateRawSampleSize(bool isBuffered, i32 mechanism, const tStatus2& status);    // keeps it, too
    void setTaskWideDataTransferValues(const tAITransferSettings& settings, tStatus2& status);
    // `stream` is the run-time id of the primitive that delivers the samples. Moves the offset behind this
    // channel's sample.
    void buildInputScaling(u32 stream, u32& byteOffset, tStatus2& status);
    void setConversionTimeOffset(const f64k& seconds, tStatus2& status); // from the start of the scan

    using tScalingChannelExpert::verifyLimitAttribute;

    tAITerminalSubExpert terminal;
    tAICouplingSubExpert coupling;
    tAttributeEnum<nQVBEVA100::tADCTimingMode> adcTimingMode{nQVBEVA100::kADCTimingMode};
    tAttribute<u32> sharesTaskSettings{nQVBEVA100::kSharesTaskSettings};
    tAttribute<double> factor{nQVBEVA100::kProbeFactor};

protected:
    double scaleForward(double value, u32 selector, u32 clip, u32* indicator, tStatus2& status) override;
    double scaleReverse(double value, u32 selector, u32 clip, u32* indicator, tStatus2& status) override;

private:
    tAIMeasurement getMeasurement(tStatus2& status);
    bool isOffered(i32 id, tStatus2& status);
    iAttribute* queryWiringAttribute(i32 id, tStatus2& status);

    void computeGainAndOffset(tStatus2& status);
    double clipToRange(double value, u32 clip, tStatus2& status);

    // Agreement with the other channels
    template <class T> void checkShared(tAttribute<T>& attribute, tSharedValue<T>& shared, bool isFirst,
                                        u32 line, tStatus2& status);
    void checkTaskWideSettings(tAITaskSettings& shared, tStatus2& status);
    void checkRequestThreshold(tAITaskSettings& shared, tStatus2& status);
    void checkBoardTemperatureInput(const tAITaskSettings& shared, tStatus2& status);
    void chooseADCTimingMode(const tAITaskSettings& shared, tStatus2& status);
    u32 getSettlingTicks(const tAITaskSettings& shared, tStatus2& status) const;

    // Scaling
    void computeCoefficients(tStatus2& status);
    bool hasTwoPieces(tStatus2& status);
    void splitPolynomial();
    void correctScopeInput(tStatus2& status);
    void recordCoefficients(tStatus2& status);
    void connectScaling(tStatus2& status);
    u32 getRawDataType(tStatus2& status);

    tAIChannelSite site;
    tTARVAttributeMap attributes;
    tAIAutoZeroSubExpert autoZero;
    tAIResistanceSubExpert resistance;
    tAIBridgeSubExpert bridge;
    tAIFilterSubExpert filter;
    tAIExcitationSubExpert excitation;
    tAIIntervalSubExpert interval;
    std::unique_ptr<tAIWiringSubExpert> wiring;                        // made when somebody asks
    std::unique_ptr<nQVPYN100::tSynchronousScanningProtocol> scanning; // these, too
    std::unique_ptr<nQVPYN100::tTrackHoldProtocol> trackHold;

    // From the raw sample outwards
    nQVFENQ200::tInputDataSpecification rawSample;
    nQVFENQ200::tInputPolynomialScaleExpression polynomial;
    nQVFENQ200::tInputPieceWisePolynomialScaleExpression piecewisePolynomial;
    nQVFENQ200::tInputLinearScaleExpression excitationScale;
    nQVFENQ200::iInputExpression* currentInput = nullptr;
    std::vector<double> coefficients;
    bool isChainOutdated = true; // the next build makes it anew
    bool isChainNew = true;      // the framework does not know it yet
    bool isExcluded = false;
    u32 rawSampleSize = 0;
    double rawCodeFactor = 1.0; // above 1 where the codes stand at the upper end of their words

    tAttributeEnum<nQVBEVA100::tChannelType> channelType{nQVBEVA100::kChannelType};
    tAttribute<double> userOffset{nQVBEVA100::kUserOffset}; // codes, on top of the calibration's
    tAttribute<std::vector<double>> calibrationPolynomial{nQVBEVA100::kAICalibrationPolynomial};
    tAttribute<double> conversionOffset{nQVBEVA100::kConversionOffset}; // seconds
    // Cold junctions
    tTextAttribute coldJunctionChannel{nQVBEVA100::kColdJunctionChannel},
        coldJunctionSensor{nQVBEVA100::kColdJunctionSensor};
    tAttributeEnum<nQVBEVA100::tCJCCapability> coldJunctionCapability{nQVBEVA100::kColdJunctionCapability};
    tAttribute<i32> coldJunctionSource{nQVBEVA100::kColdJunctionSource};
    // Data transfer
    tAttributeEnum<nQVBEVA100::tDataTransferActiveTransferMode> transferMechanism{
        nQVBEVA100::kAITransferMechanism};
    tAttributeEnum<nQVBEVA100::tInputDataTransferCondition> requestCondition{nQVBEVA100::kAIRequestCondition};
    tAttribute<u32> requestThreshold{nQVBEVA100::kAIRequestThreshold};
    tAttribute<u32> attribute6284{6284}, attribute10894{10894}, attribute12288{12288};
    // For the framework
    tTextAttribute attribute6438{6438};
    tAttribute<u32> attribute9048{9048}, attribute104{104}, attribute6392{6392}, attribute12692{12692},
        attribute10748{10748};
    tAttribute<std::vector<i32>> attribute10760{10760};
    tAttributeEnum<nQVBEVA100::tVoltageUnits> currentUnits{nQVBEVA100::kAICurrentUnits};
    tAttributeEnum<nQVBEVA100::tDataJustification> dataJustification{nQVBEVA100::kDataJustification};
    tAttribute<u32> rawSampleBits{nQVBEVA100::kRawSampleBits};
};
}
