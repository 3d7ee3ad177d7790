// What the stream builders of clocked digital input and output have in common: they turn what the device node
// says into settings of the FIFO, of one transfer, and of the buffer behind it. The transfer goes by DMA, at
// interrupt time, or on the caller's thread; each takes the settings of the others out of the task.
//
// A direction names its classes and a row of what else differs: tCDIOInputStreamSettingsBuilder.h,
// tCDIOOutputStreamSettingsBuilder.h.
#pragma once

#include "includes/qvhavr/tErrorSource.h"
#include "platform/qvfuxp/settingsBuilders.h"
#include "platform/qvgrop/tDMAExpert.h"
#include "source/qvtarvx/cdio/tCDIODeviceCapabilities.h"
#include "source/qvtarvx/cdio/tCDIOLineTree.h"
#include "source/qvtarvx/frameworkObjects.h"
#include "source/qvtarvx/tSettingsManager.h"

namespace nQVUJX100 {
struct tCDIODirectionRow {
    tErrorSource source;
    u32 intervalLine;  // of the error when the buffer is no multiple of the transfer interval
    u32 mechanismLine; // of the error for an unknown transfer mechanism; 0: such a task has no stream

    struct tResource {
        const char* name;
        const char* tCorrelatedDigitalClasses::*supervisor;
    };
    tResource fifo, interruptTransfer, immediateTransfer, dmaTransfer;
    u32 (tCDIODeviceCapabilities::*getFIFODepth)() const;

    tChoice<i32> tCDIODeviceNode::*mechanism;
    u32 tCDIODeviceNode::*isBufferReused;
    u32 tCDIODeviceNode::*interval;
    i32 intervalID;
    tChoice<u32> tCDIODeviceNode::*endpointChoices[2];

    nQVFENQ200::iStreamFlavor* (*createFlavor)(tStatus2&);
    nQVFENQ200::iStreamFlavor* (*createBufferFlavor)(tStatus2&);
    void (nQVFUX100::tChannelGroup::*setStreamID)(u32, tStatus2&);
};

template <class Direction> class tCDIOStreamSettingsBuilder : public nQVFUX100::iDigStreamBuilder,
                                                              public iControlProviderExpert {
public:
    void initialize(iTaskFacade* task, nQVFUX100::iDigControlProviderExpert* newControlProviders,
                    nQVFUX100::tDigDeviceCapabilities* newCapabilities, nQVFUX100::tLineTree* newLineTree,
                    nQVFUX100::tChannelGroup* newGroup, tStatus2& status) override;
    void buildSettings(tStatus2& status) override;
    void removeSubdevice(nQVFUX100::tSubdeviceNode*, tStatus2&) override {}
    void releaseSettings(tStatus2& status) override;
    void getStreamTerminals(iItemAdder<nQVFENQ200::tTerminal>& to, u32& changed, tStatus2& status) override;

protected:
    // When the FIFO asks for samples to be moved, and how many it then has or takes.
    struct tRequest {
        i32 code;
        u32 sampleCount;
    };
    virtual tRequest getRequest() const = 0;

    // What the direction adds to the settings.
    virtual void setUpMore(const tSettingsPlace& place, tStatus2& status) = 0;
    virtual void describe(typename Direction::tUserModeStream& stream) const = 0;
    virtual void describe(typename Direction::tInterruptTransfer& transfer, tStatus2& status) const = 0;
    virtual void describe(typename Direction::tImmediateTransfer& transfer) = 0;
    virtual void describe(typename Direction::tDMATransfer& transfer) const = 0;
    virtual void describe(typename Direction::tDMAExpert& expert, nQVGRODR100::tDMAConfigParamBlock& hardware,
                          tStatus2& status) const = 0;

    virtual void buildStream(tStatus2& status); // by the transfer mechanism
    void removeInterruptTransfer();
    void removeImmediateTransfer();
    void removeDMATransfer();

    using tAddOperations = void (iControlProviderExpert::*)(tControlOperations&, tStatus2&);
    void addDMAOperations(tAddOperations add, tControlOperations& to, tStatus2& status) const;

    bool isFinite() const { return node->sampleMode == nQVBEVA100::kFinite; }
    bool isSinglePoint() const { return node->sampleMode == nQVBEVA100::kHardwareTimedSinglePoint; }
    u32 getFIFODepth() const { return (board->*Direction::kRow.getFIFODepth)(); }
    u32 getHalfFIFO() const { return (getFIFODepth() + 1) / 2; }

    const tCDIODeviceCapabilities* board = nullptr;
    tCDIODeviceNode* node = nullptr;
    nQVFUX100::tLineTree* lineTree = nullptr;
    nQVFUX100::tChannelGroup* group = nullptr;

    tSettingsManager<typename Direction::tFIFO> fifo;
    tSettingsManager<typename Direction::tInterruptTransfer> interruptTransfer;
    tSettingsManager<typename Direction::tDMATransfer> dmaTransfer;
    tSettingsManager<typename Direction::tImmediateTransfer> immediateTransfer;
    tSettingsManager<typename Direction::tUserModeStream> userModeStream;
    tSettingsManager<typename Direction::tKernelModeStream> kernelModeStream;
    nQVFENQ200::tTerminal terminal; // where the samples pass, unless the DMA expert has it
    tFrameworkObject<nQVFENQ200::iStreamFlavor> flavor;

private:
    void buildInterruptTransfer(tStatus2& status);
    void buildImmediateTransfer(tStatus2& status);
    void buildDMATransfer(tStatus2& status);
    void describeDMA(tStatus2& status);
    void describeEndpoint(tStatus2& status);
    void commitFIFO(tStatus2& status);
    void setStream(u32 stream, tStatus2& status);

    nQVFUX100::iDigControlProviderExpert* controlProviders = nullptr;
    bool isComplete = false; // nothing failed in `initialize`
    tFrameworkObject<nQVFENQ200::iStreamFlavor> bufferFlavor;
    tFrameworkObject<typename Direction::tDMAExpert> dmaExpert;
};
}
