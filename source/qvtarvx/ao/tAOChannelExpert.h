// One analog-output channel of a task: its attributes, the reference and offset that its converter uses, and
// the scaling from the user's volts or amperes to the codes of the converter.
#pragma once

#include "platform/qvbevfp/expressions.h"
#include "platform/qvbevfp/terminals.h"
#include "source/qvtarvr/ao/settings.h"
#include "source/qvtarvr/ao/tAO_DACSettings.h"
#include "source/qvtarvx/ao/tAOSource.h"
#include "source/qvtarvx/frameworkObjects.h"
#include "source/qvtarvx/tChannelExpert.h"
#include "source/qvtarvx/tSettingsManager.h"
#include "source/qvtarvx/tTARVAttributeMap.h"

namespace nQVUJX100 {
// How the converter takes a new code.
enum tAOUpdateMode : u32 { kUpdateAtOnce = 0, kUpdateFromFIFO = 1, kUpdateWithClock = 2 };

class tAOChannelExpert : public tScalingChannelExpert, public virtual nQVFENQ200::iOutputProviderExpert {
public:
    QV_OBJECT(tAOChannelExpert, tScalingChannelExpert, nQVFENQ200::iOutputProviderExpert)

    // `first` is the task's first channel, or null when this is it: what holds for all channels comes from
    // there.
    void initializeAnalogOutput(const tAOChannelSite& newSite, const tWString& newName, u32 newIndex,
                                iChannelExpert* newParent, tAOChannelExpert* first, tStatus2& status);

    iAttribute* queryChannelAttributePtr(i32, const tWString&, tStatus2&) override { return nullptr; }
    iAttribute* queryChannelAttributePtr(i32 id, tStatus2& status) override;
    void exportChannelAttributes(iObjectWriter& writer, tStatus2& status) override;
    tObject* queryInterface(const tClass& type, tStatus2& status) override;
    nQVFENQ200::iOutputExpression* getOutputExpression(u32& changed, tStatus2& status) override;

    // For the device expert, in this order
    void verify(tStatus2& status);
    void commitSettings(tAOUpdateMode mode, tStatus2& status);
    // `stream` is the run-time id of the primitive that takes the samples.
    void buildOutputExpression(u32 stream, u32 byteOffset, tStatus2& status);
    void removeSettings(tStatus2& status);

    void addCommitControlOperations(tControlOperations& to, tStatus2& status);
    void addStopControlOperations(tControlOperations& to, tStatus2& status);
    void addUncommitControlOperations(tControlOperations& to, tStatus2& status);

    u32 getIndex() const { return index; } // of the physical channel
    u32 getDACRuntimeID() const { return converter.getRuntimeID(); }
    const nQVFENQ200::tTerminal& getTerminal() const { return terminal; } // of memory-mapped output

    // All channels of a task have the same
    tAttributeEnum<nQVBEVA100::tDataTransferActiveTransferMode> transferMechanism{
        nQVBEVA100::kAOTransferMechanism};
    tAttributeEnum<nQVBEVA100::tOutputDataTransferCondition> requestCondition{
        nQVBEVA100::kAORequestCondition};
    tAttribute<u32> isMemoryMapped{nQVBEVA100::kIsMemoryMapped};
    tAttribute<u32> isGroundReferenceEnabled{nQVBEVA100::kGroundReference};
    tAttribute<u32> useOnlyOnboardMemory{nQVBEVA100::kAOUseOnlyOnboardMemory};

    tAttribute<u32> groundReferenceSwitch{nQVBEVA100::kGroundReferenceSwitch}; // works while the task runs

protected:
    double scaleForward(double value, u32 selector, u32 p3, u32* indicator, tStatus2& status) override;
    double scaleReverse(double value, u32 selector, u32 p3, u32* indicator, tStatus2& status) override;

private:
    const tAOCaps& getBoard() const { return *site.board->ao; }
    bool isReady(tStatus2& status) const; // -50004 for a channel that no device expert made
    bool isOffered(i32 id) const;

    // --- verification
    void verifyTerminals(tStatus2& status);
    bool isRangeWanted() const; // by the user: bounds or reference
    bool isUnipolarWanted() const;
    bool isPolarityOffered(bool bipolar) const;
    void verifyRange(tStatus2& status);
    void applyWantedReference(tStatus2& status);
    void applyWantedBounds(tStatus2& status);
    void chooseRange(std::span<const double> references, double shift, tStatus2& status);
    tOptionalRange getReach(tStatus2& status);
    void verifyLimits(tStatus2& status);
    void reportUnreachableLimits(tStatus2& status);

    // --- scaling
    double getCodeCount() const;
    double getCodeWidth(tStatus2& status); // volts or amperes
    double getHighestValue(tStatus2& status);
    void connectScaling(u32 stream, u32 byteOffset, tStatus2& status);

    void commitMemoryMappedSettings(tAOUpdateMode mode, tStatus2& status);

    tAOChannelSite site;
    u32 index = 0;
    tTARVAttributeMap attributes;

    tAOSource reference{nQVBEVA100::kReferenceSource, nQVBEVA100::kReferenceTerminal,
                        nQVBEVA100::kReferenceValue},
        offset{nQVBEVA100::kOffsetSource, nQVBEVA100::kOffsetTerminal, nQVBEVA100::kOffsetValue};
    tAttribute<double> rangeHigh{nQVBEVA100::kAORangeHigh},
        rangeLow{nQVBEVA100::kAORangeLow}; // of the converter without its offset
    tAttribute<double> highLimit{nQVBEVA100::kHighLimit},
        lowLimit{nQVBEVA100::kLowLimit}; // of the user's values
    bool isBipolar = true;               // what the converter is set to
    tOptionalRange outputRange, limits;  // as verified, the range with its offset

    tAttributeEnum<nQVBEVA100::tChannelType> channelType{nQVBEVA100::kChannelType};
    tAttributeEnum<nQVBEVA100::tUsageTypeAO> usageType{nQVBEVA100::kAOUsageType};
    tAttributeEnum<nQVBEVA100::tTerminalConfiguration> terminalConfiguration{
        nQVBEVA100::kAOTerminalConfiguration};
    tAttributeEnum<nQVBEVA100::tVoltageUnits> voltageUnits{nQVBEVA100::kAOVoltageUnits};
    tAttributeEnum<nQVBEVA100::tCurrentUnits> currentUnits{nQVBEVA100::kAOCurrentUnits};
    tAttributeEnum<nQVBEVA100::tResolutionType> resolutionType{nQVBEVA100::kAOResolutionType};
    tAttribute<double> resolution{nQVBEVA100::kAOResolution}; // bits
    tAttribute<std::vector<double>> calibrationPolynomial{nQVBEVA100::kAOCalibrationPolynomial};
    tAttribute<u32> referenceFlag{307}, attribute10895{10895}, attribute12289{12289};
    tTextAttribute attribute6438{6438};

    // From the user's value to the sample
    nQVFENQ200::tOutputLimitVerifyingExpression limiter;
    nQVFENQ200::tOutputLinearScaleExpression calibrated, nominal;
    nQVFENQ200::tOutputDataSpecification sample;
    nQVFENQ200::tOutputPolynomialScaleExpression polynomial;

    tSettingsManager<nQVUJR100::tAO_DACSettings> converter;
    tSettingsManager<nQVUJR100::tAOMemoryMappedSettings> memoryMapped;
    tFrameworkObject<nQVFENQ200::iStreamFlavor> streamFlavor;
    nQVFENQ200::tTerminal terminal;
};
}
