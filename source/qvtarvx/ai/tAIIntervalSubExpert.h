// Chooses the input range of a channel: the tightest that holds the interval which the user expects.
#pragma once

#include "includes/qvjuv/tAttribute.h"
#include "includes/qvjuv/tOptionalRange.h"
#include "platform/qvbevfp/attributeEnums.h"
#include "source/qvtarvx/ai/tAIExcitationSubExpert.h"

namespace nQVUJX100 {
class tAIChannelExpert;

class tAIIntervalSubExpert : public nQVJUV200::iAttributeCommittalStrategy {
public:
    void initialize(const tAIChannelSite& newSite, tAIChannelExpert& newChannel, tTARVAttributeMap& map,
                    tStatus2& status);

    bool isVerified(const tAIMeasurement& newMeasurement) const;
    // Nothing when it is verified.
    void verify(const tAIMeasurement& newMeasurement, const tExcitationFactors& excitation, tStatus2& status);
    bool hasSameInterval(tAIIntervalSubExpert& other, tStatus2& status);

    const tScaledRange& getRange() const { return *range; } // of the front end; 0 V to 0 V before
    tOptionalRange getLimits(tStatus2& status)              // the same, as numbers
    {
        return {low.getCoercedValue(status), high.getCoercedValue(status)};
    }
    double getGain() const { return gain; } // for one code

    // Another range for a committed task, at once.
    u32 commit(nQVJUV200::tAttributeBase* attribute, tStatus2& status) override;

    // What the user expects to measure, in the channel's units
    tAttribute<double> minimum{nQVBEVA100::kMinimum}, maximum{nQVBEVA100::kMaximum};
    tAttributeEnum<nQVBEVA100::tVoltageUnits> units{nQVBEVA100::kAIUnits};
    // What the channel can measure
    tAttribute<double> lowestMinimum{nQVBEVA100::kLowestMinimum}, highestMaximum{nQVBEVA100::kHighestMaximum};
    // The input range, in the units of the front end
    tAttribute<double> low{nQVBEVA100::kAIRangeLow}, high{nQVBEVA100::kAIRangeHigh};
    tAttributeEnum<nQVBEVA100::tResolutionType> resolutionType{nQVBEVA100::kAIResolutionType};
    tAttribute<double> resolution{nQVBEVA100::kAIResolution};

private:
    using tCandidates = std::vector<const tScaledRange*>;
    struct tInterval {
        double low, high;
    };
    struct tSelection {
        const tScaledRange* range = nullptr; // null: none holds the interval
        tInterval limits{};                  // of what the channel can measure
    };

    // A range that the user sets comes before the interval that he expects.
    tAttribute<double>& getMinimumSource() { return low.isAttributeValueSet() ? low : minimum; }
    tAttribute<double>& getMaximumSource() { return high.isAttributeValueSet() ? high : maximum; }
    bool measuresBridgeInOhms() const;
    u16 getChannelUnit() const;
    tInterval getAbsoluteLimits() const;
    tCandidates getCandidates(tStatus2& status) const;
    tSelection selectInterval(tInterval request, tInterval limits, tStatus2& status) const;
    void reportNoRange(const tCandidates& candidates, tInterval request, tStatus2& status) const;
    void checkLimits(tInterval limits, const tExcitationFactors& excitation, tStatus2& status);
    static tInterval toChannel(tInterval interval, const tExcitationFactors& excitation, double factor);
    void reprogram(tInterval request, tStatus2& status);

    static constexpr tScaledRange kNoRange{};

    const tAIChannelSite* site = nullptr;
    tAIChannelExpert* channel = nullptr;
    tAIMeasurement measurement;
    const tScaledRange* range = &kNoRange;
    double gain = 0.0;
};
}
