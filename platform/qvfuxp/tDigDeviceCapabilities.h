// The digital lines of a board, as the experts of digital tasks see them.
#pragma once

#include "platform/qvsolvcfp/tSOLVConfiguration.h"

namespace nQVFUX100 {
struct tPortCaps { // of a subdevice
    u32 number, lineCount;
    u32 skip; // always 0
};
struct tDigLine {
    u32 subdevice, line;
    tWString name; // "port0/line3"
};

class tDigDeviceCapabilities : public virtual tObject { // also usable without initialize
public:
    QV_OBJECT(tDigDeviceCapabilities, tObject)
    virtual void initialize(IholqObjectEZPtr device, tStatus2& status);
    const tGUID& getDeviceGUID() const { return device; }
    const std::vector<tPortCaps>& getPortCapsList() const { return ports; } // by number, without gaps
    // 1 = found.
    u32 findPhysicalChannelByName(const tWString& name, u32& subdevice, u32& line, tStatus2& status);
    // The lines of a port; a line gives itself.
    void expandPhysicalChannel(const tWString& name, std::vector<tDigLine>& lines, tStatus2& status);

private:
    const nQVSOLVCF100::tPhysicalChannelInfo* find(const tWString& name) const;

    tGUID device;
    std::vector<tPortCaps> ports;
    std::vector<nQVSOLVCF100::tPhysicalChannelInfo> channels;
};
}
