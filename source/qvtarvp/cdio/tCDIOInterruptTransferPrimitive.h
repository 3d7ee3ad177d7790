// Moves clocked digital samples at interrupt time, whenever the FIFO asks for it. Input and output share
// their settings and their partner.
#pragma once

#include "source/qvtarvp/cdio/tCDIOTransferPrimitive.h"

namespace nQVUJP100 {
class tCDIOInterruptTransferPrimitive : public tCDIOTransferPrimitive {
public:
    class iPartner : public iCDIOTransferPartner {
    public:
        // Moves bytes between the FIFO and the host's buffer, at interrupt time. Answers how many.
        virtual u32 transfer(u32 byteCount, tStatus2& status) = 0;
    };
    struct tSettings {
        u32 chunkLimit = 0;   // samples that one interrupt may move
        u32 transferUnit = 0; // samples in one move
        tCDIOSampleMode mode = kCDIONotConfigured;
        u32 totalSamples = 0; // when finite
        u32 prefillCount = 0; // output only: samples in the FIFO before the start
    };

    // Before registerObservers. The settings hold from the next commit on. The partner is borrowed; null
    // withdraws it.
    void configure(const tSettings& newSettings) { wanted = newSettings; }
    void setPartner(iPartner* newPartner) { partner = newPartner; }

    bool isReady() const { return state == kIdle || isConfigured(); } // settings complete when needed

protected:
    using tCDIOTransferPrimitive::tCDIOTransferPrimitive;

    bool isConfigured() const;
    void commitSettings(tStatus2& status); // -50004 without a partner or with incomplete settings
    iCDIOTransferPartner* getPartner() const override { return partner; }

    tSettings wanted;
    tSettings settings; // copied at commit; nothing else changes them
    iPartner* partner = nullptr;
};
}
