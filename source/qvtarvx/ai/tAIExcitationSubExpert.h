// What a sensor is fed with. On boards that excite no sensors it only holds the attributes.
#pragma once

#include "includes/qvjuv/tAttribute.h"
#include "platform/qvbevfp/attributeEnums.h"
#include "source/qvtarvx/ai/tAIChannelSite.h"

#include <vector>

namespace nQVUJX100 {
class tTARVAttributeMap;

// Between the values of a sensor and those of the front end.
struct tExcitationFactors {
    bool isApplied = false;
    double requested = 0.0; // divides what the user asks for
    double actual = 0.0;    // multiplies what the front end offers

    // The value of the front end in the sensor's units.
    double scale(double value, double factor) const { return isApplied ? value * factor : value; }
};

class tAIExcitationSubExpert {
public:
    static constexpr tTaggedValue kNotChosen{};

    void initialize(const tAIChannelSite& site, tTARVAttributeMap& map, tStatus2& status);
    void verify(const tAIMeasurement& measurement, tStatus2& status);
    // Channels share one excitation where the board has only one.
    void checkCommonExcitation(bool isFirst, const tTaggedValue*& shared, tStatus2& status);
    const tExcitationFactors& getFactors() const { return factors; }

    tAttributeEnum<nQVBEVA100::tExcitationSource> source{nQVBEVA100::kExcitationSource};
    tAttribute<double> value{nQVBEVA100::kExcitationValue};
    tAttribute<double> actualValue{nQVBEVA100::kActualExcitationValue}; // as measured by the user
    tAttributeEnum<nQVBEVA100::tExcitationVoltageOrCurrent> quantity{nQVBEVA100::kExcitationQuantity};
    tAttributeEnum<nQVBEVA100::tExcitationDCorAC> kind{nQVBEVA100::kExcitationKind};
    tAttribute<u32> attribute6140{6140};

private:
    using tCandidates = std::vector<const tTaggedValue*>;

    bool isVerified() const;
    tCandidates getCandidates(const tAIMeasurement& measurement) const;
    void choose(const tAIMeasurement& measurement, tStatus2& status);
    const tTaggedValue* chooseBySource(const tCandidates& candidates, u16 unit, double request,
                                       tStatus2& status) const;
    const tTaggedValue* chooseInternal(const tCandidates& candidates, u16 unit, double request,
                                       tStatus2& status) const;
    void reportSource(const tCandidates& candidates, tStatus2& status) const;
    void reportQuantity(const tCandidates& candidates, tStatus2& status) const;
    void reportValue(const tCandidates& candidates, u16 unit, tStatus2& status) const;

    const tAIFrontEndCaps* frontEnd = nullptr;
    const tExcitationCaps* caps = nullptr;
    const tTaggedValue* chosen = &kNotChosen;
    tExcitationFactors factors;
};
}
