// Moves clocked digital samples between a FIFO and a DMA channel. Input and output share all but the way in
// which a finite transfer ends.
#pragma once

#include "source/qvtarvp/cdio/tCDIOTransferPrimitive.h"

namespace nQVGRODR100 {
class tDMAChannel;
}

namespace nQVUJP100 {
class tCDIO_DMATransferPrimitive : public tCDIOTransferPrimitive {
public:
    class iPartner : public iCDIOTransferPartner {
    public:
        // The partner calls `transferComplete` when the channel has moved all samples. Null: no longer.
        virtual void attach(tCDIO_DMATransferPrimitive* transfer, tStatus2& status) = 0;
    };
    struct tSettings {
        tCDIOSampleMode mode = kCDIOContinuous;
    };

    // Settings and partner are refused (-223748) from registerObservers to unregisterObservers. A null
    // partner is always taken.
    void configure(const tSettings& settings, tStatus2& status);
    void setPartner(iPartner* partner, tStatus2& status);
    void setDMAChannel(const nQVGRODR100::tDMAChannel* newChannel) { channel = newChannel; }
    void setDMAChannelNumber(i32 number) { channelNumber = number; } // without a channel object

    bool isReady() const; // false with registered observers while the partner or the channel is missing

    // The steps of a run, in this order; the last three also after an error. The FIFO is committed and armed
    // after registerObservers.
    void registerObservers(tStatus2& status);
    void commit(tStatus2& status);
    void arm(tStatus2& status);
    void start(tStatus2& status);
    void disarm(tStatus2& status) override;
    void unregisterObservers(tStatus2& status);

    virtual void transferComplete(tStatus2& status) = 0;

protected:
    struct tRefusals { // lines of the error -223748
        u32 partner, settings;
    };
    tCDIO_DMATransferPrimitive(tBaseCDIO_FIFOPrimitive& fifo, const tCDIOTransferErrors& errors,
                               const tRefusals& refusals)
        : tCDIOTransferPrimitive(fifo, errors), refusals(refusals)
    {
    }
    void release(); // for the destructors

    u32 onInterrupt(tCDIOInterrupt kind, tStatus2& status) override;
    iCDIOTransferPartner* getPartner() const override { return partner; }

    tSettings settings;

private:
    static constexpr i32 kNoChannel = -1;

    bool isRefused(u32 line, tStatus2& status) const;
    i32 getChannelNumber() const;

    const tRefusals refusals;
    iPartner* partner = nullptr;
    const nQVGRODR100::tDMAChannel* channel = nullptr;
    i32 channelNumber = kNoChannel;
};
}
