// A plain connection accessory. Its channels are the board's; only the names of the wiring are its own.
#pragma once

#include "platform/qvbevfp/attributeIDs.h"
#include "source/qvtarvx/Accessories/tAccessoryDeviceExpert.h"
#include "source/qvtarvx/iCapsProvider.h"

#include <span>

namespace nQVUJX100 {
// Is a capability provider itself because an accessory in front of it sees this expert as its
// parent, not the board.
class tConnectionDeviceExpert : public tAccessoryDeviceExpert, public iCapsProvider {
public:
    // iCapsProvider is listed as well, the interface that queryExpertInterface hands out.
    QV_OBJECT(tConnectionDeviceExpert, tAccessoryDeviceExpert, iCapsProvider)
    void setParentExpert(iDeviceExpert* newParent, tStatus2& status) override;
    tObject* queryExpertInterface(const tClass& type,
                                  tStatus2& status) override; // for accessories in front of it
    // Null before setParentExpert, and also when the parent offers no iCapsProvider.
    const tDeviceCapabilityRecord* getCapabilityRecord() const override { return capabilities; }

protected:
    std::unique_ptr<tChannelExpert>
    createChannelExpert(const tWString& name, iChannelExpert* boardChannel,
                        const nQVJUV200::tPhysicalChannelConfiguration& configuration,
                        tStatus2& status) override;

private:
    // Points to a record that this class does not own or free.
    const tDeviceCapabilityRecord* capabilities = nullptr;
};

// Answers for four wiring attributes and leaves the rest to the board's channel.
class tConnectionChannelExpert : public tChannelExpert {
public:
    // Both values are fixed for the channel's life, and together they select its catalogue row. A
    // null board is accepted: the lookup then takes any row of the product.
    tConnectionChannelExpert(u32 productID, const tDeviceCapabilityRecord* board)
        : productID(productID), board(board)
    {
    }

    iAttribute* queryChannelAttributePtr(i32 id, const tWString& channel, tStatus2& status) override;
    iAttribute* queryChannelAttributePtr(i32 id, tStatus2& status) override;
    void exportChannelAttributes(iObjectWriter& writer, tStatus2& status) override; // none of its own
    tObject* queryInterface(const tClass&, tStatus2&) override { return nullptr; }

private:
    // Sets all four attributes, whichever one was asked for.
    void deriveWiring(tStatus2& status);
    // Returns boardsText unchanged unless it names a ground that the table covers.
    tWString getGroundTerminal(const tWString& boardsText, std::span<const u8> terminals) const;

    const u32 productID;
    const tDeviceCapabilityRecord* const board;
    // Not set by applying defaults at creation; they get their owner and values in deriveWiring,
    // on the first query.
    tTextAttribute accessoryName{nQVBEVA100::kAccessoryName}, positiveTerminal{nQVBEVA100::kPositiveTerminal},
        negativeTerminal{nQVBEVA100::kNegativeTerminal}, connector{nQVBEVA100::kConnector};
};
}
