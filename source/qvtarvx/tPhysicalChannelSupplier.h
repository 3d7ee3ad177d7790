// Describes the physical channels of a board to the hardware configuration, from the board's capability
// record.
#pragma once

#include "platform/qvsolvcfp/physicalChannels.h"

struct tDigitalChannelCaps;
struct tPhysicalChannelCaps;

namespace nQVUJX100 {
class tPhysicalChannelSupplier : public nQVSOLVCF100::iPhysicalChannelSupplier {
public:
    QV_OBJECT(tPhysicalChannelSupplier, nQVSOLVCF100::iPhysicalChannelSupplier)
    using tList = std::vector<nQVSOLVCF100::tPhysicalChannelInfo>;

    void supplyPhysicalChannels(const tGUID& device, tList& list,
                                nQVSOLVCF100::tSOLVConfiguration& configuration, tStatus2& status) override;

protected:
    virtual void addAliases(const tDigitalChannelCaps&, std::vector<tWString>&) {}

private:
    void add(const tGUID& device, const tPhysicalChannelCaps& channel, tList& list, tStatus2& status) const;
    void addLine(const tGUID& device, const tDigitalChannelCaps& channel, tList& list, tStatus2& status);
};

// Gives each digital line a second name, "line0" upwards in the order of the lines.
class tTARVPhysicalChannelSupplier : public tPhysicalChannelSupplier {
public:
    QV_OBJECT(tTARVPhysicalChannelSupplier, tPhysicalChannelSupplier)
    void supplyPhysicalChannels(const tGUID& device, tList& list,
                                nQVSOLVCF100::tSOLVConfiguration& configuration, tStatus2& status) override;

protected:
    void addAliases(const tDigitalChannelCaps& channel, std::vector<tWString>& aliases) override;

private:
    u32 lineCount = 0;
};
}
