// Tells which accessories stand between a board's analog input and the user.
#pragma once

#include "platform/qvsolvcfp/physicalChannels.h"

namespace nQVUJX100 {
class tChildAccessoriesPhysicalChannelMapper : public nQVSOLVCF100::iParentPhysicalChannelMapper {
public:
    QV_OBJECT(tChildAccessoriesPhysicalChannelMapper, nQVSOLVCF100::iParentPhysicalChannelMapper)
    // The board's entry, then a plain connection, then accessories with a cold-junction sensor.
    void mapPhysicalChannel(nQVSOLVCF100::tSOLVConfiguration& configuration,
                            const nQVSOLVCF100::tPhysicalChannelMapping& channel,
                            std::vector<nQVSOLVCF100::tPhysicalChannelMapping>& result,
                            tStatus2& status) override;
};
}
