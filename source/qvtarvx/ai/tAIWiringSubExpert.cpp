/*
 * Works out the terminal names of a channel from its input codes and the pin table of the board's
 * terminals. initialize registers the name attributes and blanks them, then computeTerminalNames
 * picks one of two naming schemes by the module name and writes the results as coerced values.
 * Excitation and bridge settings are read from the channel's own map, so they should be settled
 * before the names are computed. getWiringAttribute hands the names out and holds back those that
 * the hardware lacks.
 */
#include "source/qvtarvx/ai/tAIWiringSubExpert.h"

#include "platform/qvbevfp/attributeEnums.h"
#include "source/qvtarvrlp/tAIFrontEndCaps.h"

namespace nQVUJX100 {
namespace {
// A sensor's excitation has entries of its own behind those of the inputs.
constexpr u32 kPositiveExcitation = 400, kNegativeExcitation = 404;
constexpr std::string_view kQ331 = "QV-Q331";

// Decimal digits are plain ASCII, so widening them one by one gives valid UTF-16.
std::u16string toText(u32 number)
{
    const std::string digits = std::to_string(number);
    return {digits.begin(), digits.end()};
}
// "CH2/7"
std::u16string toText(u32 channel, std::u16string_view terminal)
{
    return (u"CH" + toText(channel) + u"/").append(terminal);
}
}

void tAIWiringSubExpert::initialize(const tAIChannelSite& newSite, tTARVAttributeMap& newChannel,
                                    tStatus2& status)
{
    site = &newSite;
    channel = &newChannel;
    attributes.initialize(site->task, tAIWiringSubExpertAttributeHash, status);
    for (tTextAttribute* name :
         {&attribute8649, &positive, &negative, &connector, &module, &positiveVoltageExcitation,
          &positiveExcitationTerminal, &negativeVoltageExcitation, &negativeExcitationTerminal,
          &quarterBridge, &positiveCurrentExcitation, &negativeCurrentExcitation}) {
        attributes.add(*name, status);
        name->setDefaultValue(u"", status);
    }
}

iAttribute* tAIWiringSubExpert::getWiringAttribute(i32 id, tStatus2& status)
{
    constexpr u32 kBridgeFrontEnd = 4;
    const tAIBridgeCaps* const bridge = site->getFrontEnd().bridge;
    const std::string_view module = site->board->terminals->moduleName;
    // The excitation terminals exist on the Q331, or on a bridge front end whose module name
    // contains "37PinDSub". Other boards get null for them, with no error in the status.
    const bool hasExcitationTerminals = module == kQ331 || (site->hasFrontEndKind(kBridgeFrontEnd) &&
                                                            module.find("37PinDSub") != module.npos);
    // A quarter-bridge terminal makes sense only with a bridge whose shunt is not fixed.
    if (id == quarterBridge.id && (!bridge || bridge->hasFixedShunt)) return nullptr;
    if ((id == positiveExcitationTerminal.id || id == negativeExcitationTerminal.id) &&
        !hasExcitationTerminals)
        return nullptr;
    return attributes.getAttributePtr(id, status);
}

void tAIWiringSubExpert::computeTerminalNames(const tAIInputCodes& inputs, tStatus2& status)
{
    if (status.code < 0) return;
    if (site->board->terminals->moduleName == kQ331)
        computeQ331Names(inputs, status);
    else
        computeOrdinaryNames(inputs, status);
}

void tAIWiringSubExpert::computeOrdinaryNames(const tAIInputCodes& inputs, tStatus2& status)
{
    const auto find = [&](u32 input) { return findConnectorPin(site->board->terminals->pins, input); };
    const auto name = [&](tTextAttribute& attribute, const tConnectorPin* pin) {
        // An input without a pin leaves the attribute as it was, which is blank after initialize.
        if (pin) attribute.setCoercedValue(toText(pin->pin), status);
    };
    const tConnectorPin *const positivePin = find(inputs.positive), *const negativePin =
                                                                        find(inputs.negative);
    name(positive, positivePin);
    // Ground has no single pin of its own here, so the name borrows the positive input: input 5
    // against ground gives "AIGND/5". Without a positive pin the negative input is looked up like
    // any other.
    if (positivePin && inputs.negative == kAIGround)
        negative.setCoercedValue(u"AIGND/" + toText(inputs.positive), status);
    else
        name(negative, negativePin);
    // The positive pin decides the connector; the negative one stands in when the positive input
    // has no pin.
    if (const tConnectorPin* const pin = positivePin ? positivePin : negativePin)
        connector.setCoercedValue(std::u16string(pin->connector), status);

    const bool isVoltage = getChannelValue(nQVBEVA100::kExcitationQuantity, status) == nQVBEVA100::kVoltage;
    // Excitation pins are found by the positive input plus an offset: input 3 looks up entries 403
    // and 407. The excitation quantity decides whether the voltage or the current names receive
    // them.
    name(isVoltage ? positiveVoltageExcitation : positiveCurrentExcitation,
         find(inputs.positive + kPositiveExcitation));
    name(isVoltage ? negativeVoltageExcitation : negativeCurrentExcitation,
         find(inputs.positive + kNegativeExcitation));
}

void tAIWiringSubExpert::computeQ331Names(const tAIInputCodes& inputs, tStatus2& status)
{
    const auto find = [&](u32 input) { return findConnectorPin(site->board->terminals->pins, input); };
    const auto name = [&](tTextAttribute& attribute, const tConnectorPin* pin) {
        // Names carry the channel in front: input 2 on pin 7 becomes "CH2/7".
        if (pin) attribute.setCoercedValue(toText(inputs.positive, toText(pin->pin)), status);
    };
    constexpr i32 kQuarterBridge = 10270;
    const tConnectorPin* const pin = find(inputs.positive);
    // A quarter bridge uses fixed labels instead of pin numbers, such as "CH2/QTR" for input 2,
    // and a module name of its own. The negative input gets no name in this case.
    if (pin && getChannelValue(135, status) == kQuarterBridge) {
        positive.setCoercedValue(toText(inputs.positive, u"IN+"), status);
        quarterBridge.setCoercedValue(toText(inputs.positive, u"QTR"), status);
        positiveVoltageExcitation.setCoercedValue(toText(inputs.positive, u"EX+"), status);
        module.setCoercedValue(u"QV-Q331_qtr", status);
    } else if (pin) {
        name(positive, pin);
        name(negative, find(inputs.negative));
        name(positiveVoltageExcitation, find(inputs.positive + kPositiveExcitation));
        name(negativeVoltageExcitation, find(inputs.positive + kNegativeExcitation));
    }
    if (pin) connector.setCoercedValue(std::u16string(pin->connector), status);
    // External excitation adds two terminals without a channel prefix. This happens even when the
    // input has no pin.
    if (getChannelValue(nQVBEVA100::kExcitationSource, status) != nQVBEVA100::kExternal) return;
    positiveExcitationTerminal.setCoercedValue(u"EX+", status);
    negativeExcitationTerminal.setCoercedValue(u"EX-", status);
}

i32 tAIWiringSubExpert::getChannelValue(i32 id, tStatus2& status) const
{
    auto* const attribute =
        castToAttributeChecked<tAttribute<i32>>(channel->getAttributePtr(id, status), status);
    // Zero stands for an attribute that could not be had as an i32, so callers compare against it
    // like any other value.
    return attribute ? attribute->getCoercedValue(status) : 0;
}
}
