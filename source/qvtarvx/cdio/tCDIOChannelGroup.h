// All channels of a digital task on one board. They share one stream, so they have to agree how samples
// travel.
#pragma once

#include "platform/qvfuxp/tDigChannelExpert.h"

namespace nQVUJX100 {
class tCDIOChannelGroup final : public nQVFUX100::tChannelGroup {
public:
    QV_OBJECT(tCDIOChannelGroup, nQVFUX100::tChannelGroup)
    void initialize(nQVFUX100::tDigDeviceCapabilities* newCapabilities,
                    std::vector<nQVFUX100::tDigChannelExpert*>* newChannels,
                    nQVFUX100::tLineTree* newLineTree, tStatus2& status) override;
    void compile(tStatus2& status) override; // leaves what the channels ask for in the device node

private:
    void mergeTransferChoices(tStatus2& status);

    u32 usbDefault = 0; // of attributes 12290 and 12291
};
}
