/*
 * Holds the bridge attributes of a channel and turns them into the words of its scan-list entry.
 * `initialize` fetches the front end's bridge capabilities, and their absence later makes
 * `computeBridgeWords` return its defaults. That method also settles whether the input is
 * grounded, and writes the answer back into whichever of terminal name and coupling was left open.
 */
#include "source/qvtarvx/ai/tAIBridgeSubExpert.h"

#include "includes/qvhavr/tErrorSource.h"
#include "source/qvtarvrlp/tAIFrontEndCaps.h"
#include "source/qvtarvx/tTARVAttributeMap.h"

namespace nQVUJX100 {
static constexpr tErrorSource kSource{"source/qvtarvx/ai/tAIBridgeSubExpert"};

void tAIBridgeSubExpert::initialize(const tAIChannelSite& site, tTARVAttributeMap& map, tStatus2& status)
{
    caps = site.getFrontEnd().bridge;
    addAttributes(map, status, strainGageType, configuration, shunt, shuntSelect, resistance);
}

u32 tAIBridgeSubExpert::getBridgeConfigurationIndex(const tStatus2& status) const
{
    return getBridgeConfigurationIndexOf(configuration.getUserDesiredValue(), status.code);
}

// The input is either grounded or on the external channel, and the terminal name and the coupling both say
// which. Where only one of them is set, the other follows it.
auto tAIBridgeSubExpert::computeBridgeWords(tTextAttribute& terminalName,
                                            tAttributeEnum<nQVBEVA100::tCoupling>& coupling, tStatus2& status)
    -> tBridgeWords
{
    // Without bridge inputs the words are 4, 0 and 0, and neither the name nor the coupling is
    // touched.
    if (status.code < 0 || !caps) return {};
    constexpr char16_t kGround[] = u"_aignd_vs_aignd", kExternalChannel[] = u"_external_channel";
    tBridgeWords words{getBridgeConfigurationIndex(status), shunt.getCoercedValue(status), 0};

    const i32 wantedCoupling = coupling.getCoercedValue(status);
    const tWString& name = terminalName.getCoercedValue(status);
    const bool isGroundName = name == kGround, isExternalName = name == kExternalChannel;
    bool isGrounded = coupling.isAttributeValueSet() && wantedCoupling == nQVBEVA100::kCouplingGround;
    if (terminalName.isAttributeValueSet() && coupling.isAttributeValueSet()) {
        // Ground coupling demands the ground name and DC the external one; DC with
        // "_aignd_vs_aignd" is therefore an error. Other couplings are not compared with the name.
        const bool isContradiction =
            isGrounded ? !isGroundName : wantedCoupling == nQVBEVA100::kCouplingDC && !isExternalName;
        if (isContradiction) kSource.report(status, -201125, 103);
    } else if (terminalName.isAttributeValueSet()) {
        if (!isGroundName && !isExternalName) kSource.report(status, -50003, 131);
        isGrounded = isGroundName;
        coupling.setCoercedValue(isGrounded ? nQVBEVA100::kCouplingGround : nQVBEVA100::kCouplingDC, status);
    } else {
        // With neither set, `isGrounded` is false, which leads to the external channel and DC.
        terminalName.setCoercedValue(isGrounded ? kGround : kExternalChannel, status);
        if (!coupling.isAttributeValueSet()) coupling.setCoercedValue(nQVBEVA100::kCouplingDC, status);
    }
    words.isGrounded = isGrounded;
    return words;
}
}
