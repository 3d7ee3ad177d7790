/*
 * Stands in for the board on a plain connection accessory and renames its wiring. setParentExpert
 * obtains the board's capability record, createChannelExpert passes it to each channel, and the
 * channel uses it to pick its catalogue row. A query for the accessory's name, a terminal or the
 * connector makes the channel derive all four from the parent's answers; other queries go to the
 * parent unchanged.
 */
#include "source/qvtarvx/Accessories/tConnectionDeviceExpert.h"

#include "includes/qvpellox/caseInsensitive.h"
#include "source/qvtarvx/Accessories/accessoryCatalogue.h"

#include <charconv>

namespace nQVUJX100 {
void tConnectionDeviceExpert::setParentExpert(iDeviceExpert* newParent, tStatus2& status)
{
    if (status.code < 0) return;
    // newParent must not be null, as it is asked for the record at once. Channels copy the pointer
    // when they are made, so this has to happen before the first createChannel.
    parent = newParent;
    const tClass wanted = iCapsProvider::staticGetClass(status.code);
    auto* const provider = nQVBRQ100::cast<iCapsProvider>(parent->queryExpertInterface(wanted, status));
    capabilities = provider ? provider->getCapabilityRecord() : nullptr;
}

tObject* tConnectionDeviceExpert::queryExpertInterface(const tClass& type, tStatus2& status)
{
    if (status.code < 0 || type != iCapsProvider::staticGetClass(status.code)) return nullptr;
    // Gives out the record that came from its own parent, so an accessory placed in front finds it
    // just as this one did.
    return static_cast<iCapsProvider*>(this);
}

std::unique_ptr<tChannelExpert>
tConnectionDeviceExpert::createChannelExpert(const tWString& name, iChannelExpert* boardChannel,
                                             const nQVJUV200::tPhysicalChannelConfiguration&,
                                             tStatus2& status)
{
    // The configuration is the accessory's own object here, not the connection, so the product
    // number is read directly.
    const u32 productID = configuration.getU32Property(kHolqProductID, status);
    auto channel = std::make_unique<tConnectionChannelExpert>(productID, capabilities);
    channel->initialize(name, task, boardChannel, status);
    return channel;
}

iAttribute* tConnectionChannelExpert::queryChannelAttributePtr(i32 id, const tWString& channel,
                                                               tStatus2& status)
{
    // A query that names a channel skips the four attributes of this class.
    return status.code >= 0 && parent ? parent->queryChannelAttributePtr(id, channel, status) : nullptr;
}

iAttribute* tConnectionChannelExpert::queryChannelAttributePtr(i32 id, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    for (tTextAttribute* attribute : {&accessoryName, &positiveTerminal, &negativeTerminal, &connector}) {
        if (attribute->id != id) continue;
        // Derived anew on each query, so the answer follows the parent's present values. If that
        // fails the caller gets null, not a half-derived text.
        allocating(status.code, [&] { deriveWiring(status); });
        return status.code >= 0 ? attribute : nullptr;
    }
    return parent ? parent->queryChannelAttributePtr(id, status) : nullptr;
}

void tConnectionChannelExpert::exportChannelAttributes(iObjectWriter& writer, tStatus2& status)
{
    if (status.code >= 0 && parent) parent->exportChannelAttributes(writer, status);
}

void tConnectionChannelExpert::deriveWiring(tStatus2& status)
{
    for (tTextAttribute* attribute : {&accessoryName, &positiveTerminal, &negativeTerminal, &connector}) {
        attribute->owner = task;
        // Makes sure that each attribute has at least an empty value, because the return below
        // leaves them untouched when the catalogue has no connection for this product and board.
        // Values from an earlier derivation stay.
        if (attribute->getState() == nQVJUV200::kNothingSet) attribute->setDefaultValue({}, status);
    }
    const tAccessory* const row = findAccessoryRow(productID, board);
    if (!row || !row->isConnection) return;

    const auto getBoardsText = [&](const tTextAttribute& own) -> tWString {
        // Asks the parent for the attribute of the same id; if there is none, the text is empty.
        iAttribute* const found = parent ? parent->queryChannelAttributePtr(own.id, status) : nullptr;
        auto* const attribute = castToAttributeChecked<tTextAttribute>(found, status);
        return attribute ? attribute->getCoercedValue(status) : tWString();
    };
    const tWString boardsName = getBoardsText(accessoryName);
    // A name that the parent already supplies wins over the catalogue's.
    accessoryName.setDefaultValue(boardsName.empty() ? tWString(row->name) : boardsName, status);
    positiveTerminal.setCoercedValue(getBoardsText(positiveTerminal), status);
    connector.setCoercedValue(getBoardsText(connector), status);
    // Of the wiring texts, only the negative terminal is translated; the positive terminal and the
    // connector are taken over as the parent gives them.
    negativeTerminal.setCoercedValue(getGroundTerminal(getBoardsText(negativeTerminal), row->groundTerminals),
                                     status);
}

// "AIGND/5" names the ground of input 5; the accessory has it at a terminal of its own. What the accessory
// does not know keeps the board's name.
tWString tConnectionChannelExpert::getGroundTerminal(const tWString& boardsText,
                                                     std::span<const u8> terminals) const
{
    constexpr std::u16string_view kGround = u"AIGND/";
    const std::u16string& text = boardsText.str();
    // The prefix matches in any letter case. Other names, an ordinary terminal for instance, are
    // returned as they came.
    if (!startsWithCaseInsensitiveUTF16(text.data(), text.data() + text.size(), kGround.data(),
                                        kGround.data() + kGround.size()))
        return boardsText;
    // std::from_chars reads char, not char16_t, hence the narrower copy of what follows the slash.
    const std::string number(text.begin() + kGround.size(), text.end());
    std::size_t input = 0;
    const auto [end, error] = std::from_chars(number.data(), number.data() + number.size(), input);
    // The whole rest must be one number within the table. "AIGND/" has no digits, "AIGND/5x"
    // leaves a character over, and "AIGND/80" lies beyond a table of 80 entries; all three keep
    // the board's name.
    if (error != std::errc() || end != number.data() + number.size() || input >= terminals.size())
        return boardsText;
    // If terminals[5] is 29, "AIGND/5" becomes "29".
    const std::string terminal = std::to_string(terminals[input]);
    return std::u16string(terminal.begin(), terminal.end());
}
}
