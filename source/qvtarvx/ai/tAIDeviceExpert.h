// The analog inputs of one board in a task. Owns what the task consists of there: channels, timing, the
// settings of the board's supervisors, and the way that the samples take. The framework creates it by name.
//
// A verification begins in `analyzeChannels`, which puts the channels into the order of the scan. `compile`
// then verifies the channels, the timing and the transfer, one after the other, and turns them into settings.
// How the samples travel decides which: by DMA or by interrupts into a buffer, or straight to a reader on the
// caller's thread.
#pragma once

#include "platform/qvgrop/bufferStreams.h"
#include "platform/qvgrop/tDMAExpert.h"
#include "platform/qvpynp/scanning.h"
#include "source/qvtarvr/ai/settings.h"
#include "source/qvtarvr/ai/tAIImmediateTransferSettings.h"
#include "source/qvtarvr/ai/tAIInterruptTransferSettings.h"
#include "source/qvtarvr/ai/tAI_WFNSCSettings.h"
#include "source/qvtarvx/ai/iAICalibrationDataRetriever.h"
#include "source/qvtarvx/ai/tAIDigitizerSubExpert.h"
#include "source/qvtarvx/iCapsProvider.h"
#include "source/qvtarvx/tAnalogDeviceExpert.h"
#include "source/qvtarvx/tWaitForNextSampleClockExpert.h"

namespace nQVUJX100 {
class tAIDeviceExpert : public tAnalogDeviceExpert, public iCapsProvider {
public:
    QV_OBJECT(tAIDeviceExpert, nQVJUV200::iDeviceExpert, nQVFENQ200::iTerminalProviderExpert,
              iControlProviderExpert, iCapsProvider)

    void initialize(iTaskFacade* newTask, IholqObjectEZPtr device, tStatus2& status) override;
    iChannelExpert* createChannel(const tWString& name, const nQVJUV200::tPhysicalChannelConfigurationItr& at,
                                  tStatus2& status) override;
    void disableChannel(const tWString& name, tStatus2& status) override;
    void analyzeChannels(tStatus2& status) override;
    void compile(tStatus2& status) override;

    tObject* queryExpertInterface(const tClass& type, tStatus2& status) override;
    using tAnalogDeviceExpert::queryDeviceAttributePtr;
    iAttribute* queryDeviceAttributePtr(i32 id, tStatus2& status) override;

    void getStreamTerminals(iItemAdder<nQVFENQ200::tTerminal>& to, u32& changed, tStatus2& status) override;
    void addCommitControlOperations(tControlOperations& to, tStatus2& status) override;
    void addStartControlOperations(tControlOperations& to, tStatus2& status) override;
    void addStopControlOperations(tControlOperations& to, tStatus2& status) override;
    void addUncommitControlOperations(tControlOperations& to, tStatus2& status) override;

    const tDeviceCapabilityRecord* getCapabilityRecord() const override { return capabilities; }

private:
    // --- set-up
    void readDeviceName(const IholqObjectEZPtr& device, tStatus2& status);
    template <class Retriever> std::unique_ptr<Retriever>
    createRetriever(const char* className, const IholqObjectEZPtr& device, tStatus2& status) const;
    void createTiming(const IholqObjectEZPtr& device, tStatus2& status);
    void setUpTransfers(tStatus2& status);

    // --- one verification
    struct tPlan {
        tAITransferSettings& transfer; // in the end with all that the user left open
        tScanTiming timing;
        u32 channelCount;
        u32 bytesPerScan = 0;
        u32 stream = kNoRuntimeID; // run-time id of what delivers the samples
        bool clearsSignal = false; // the transfer itself tells the timed loop, not the timing engine

        bool isClocked() const { return timing.sampleTimingType != nQVBEVA100::kOnDemand; }
        bool isBy(i32 mechanism) const { return transfer.mechanism.value == mechanism; }
    };
    void verifyDataTransfer(tPlan& plan, tStatus2& status);
    void restoreRequestCondition(tAITransferSettings& transfer, tStatus2& status) const;
    i32 getDefaultTransferMechanism(const tPlan& plan) const;
    u32 getDefaultAttribute6284(const tPlan& plan, bool isBuffered) const;
    void checkRequestCondition(const tPlan& plan, tStatus2& status) const;
    bool chooseBuffer(const tPlan& plan, tStatus2& status); // true: the samples pass through one
    void checkOwnBuffer(const tPlan& plan, tStatus2& status);
    void checkUnbuffered(const tPlan& plan, tStatus2& status);
    void checkPacketBus(const tPlan& plan, tStatus2& status);
    void setDefaultBufferSize(const tScanTiming& timing, tStatus2& status);
    void configureReadWaitMode(const tPlan& plan, bool isBuffered, tStatus2& status);
    void setConversionOffsets(const tScanTiming& timing, tStatus2& status);

    // --- the ways of the samples; each takes the settings of the others out of the task
    void buildDMATransferConfiguration(tPlan& plan, tStatus2& status);
    void buildInterruptTransferConfiguration(tPlan& plan, tStatus2& status);
    void buildImmediateTransferConfiguration(tPlan& plan, tStatus2& status);
    void removeDMATransfer(tStatus2& status);
    void removeInterruptTransfer(tStatus2& status);
    void removeImmediateTransfers(tStatus2& status);
    void removeClockWaits(tStatus2& status);

    void chooseOnboardMemory(tPlan& plan, tStatus2& status);
    void describeDMA(const tPlan& plan, tStatus2& status);
    void describeEndpoint(tPlan& plan, tStatus2& status);
    void setRequestCondition(tPlan& plan, tStatus2& status);
    void setInterruptThreshold(tPlan& plan, tStatus2& status);
    void describeStream(const tPlan& plan, tStatus2& status);
    void configureSinglePoint(nQVUJR100::tAIImmediateTransferSettings& transfer, tStatus2& status);
    u32 chooseReadWait(bool isSinglePoint, tStatus2& status);

    template <class T> T getTimingValue(i32 id, tStatus2& status) const
    {
        auto* const attribute =
            castToAttributeChecked<tAttribute<T>>(timing->getAttribute(id, status), status);
        return attribute ? attribute->getCoercedValue(status) : T{};
    }
    const tSettingsManagerBase* getUSBTransfer() const; // null: the board sits on another bus

    // What the others need stands first, so that it goes last.
    tWString deviceName;
    std::unique_ptr<iAICalibrationDataRetriever> calibration;
    std::unique_ptr<iCalibrationDataRetriever> scopeCorrection; // on lab stations only
    std::unique_ptr<tAITimingExpert> timing;
    std::unique_ptr<tAIDigitizerSubExpert> digitizer;
    std::unique_ptr<tRouteExpert> shuntRoute;                                   // on lab stations only
    std::unique_ptr<nQVPYN100::tAccessoryControlOperationSequence> accessories; // made when somebody asks

    tSettingsManager<nQVUJR100::tAISubsystemSettings> subsystem;
    tSettingsManager<nQVUJR100::tAIDeviceFIFOSettings> fifo;
    tSettingsManager<nQVUJR100::tAIImmediateTransferSettings> immediateTransfer, immediateDMATransfer;
    tSettingsManager<nQVUJR100::tAI_DMATransferSettings> dmaTransfer;
    tSettingsManager<nQVUJR100::tAIInterruptTransferSettings> interruptTransfer;
    tSettingsManager<nQVUJR100::tAI_WFNSCSettings> clockWaits;
    tSettingsManager<nQVGRORL100::tBufferInputStreamUserModeSettings> userModeStream;
    tSettingsManager<nQVGRORL100::tBufferInputStreamKernelModeSettings> kernelModeStream;
    std::unique_ptr<tWaitForNextSampleClockExpert> clockWaitExpert; // made for the first such task
    u32 lastSignal = nQVUJR100::kNotSet;

protected: // what it was told shows nowhere else
    tFrameworkObject<nQVGRODX100::iInputDMADataTransferExpert> dmaExpert;

private:
    tFrameworkObject<nQVFENQ200::iStreamFlavor> streamFlavor, bufferFlavor;
    nQVFENQ200::tTerminal terminal; // where the samples come out, unless the DMA expert has it

    tAttribute<u32> bufferSize{nQVBEVA100::kInputBufferSize}; // scans; 0 by the user: no buffer
    tAttribute<u32> onboardBufferSize{nQVBEVA100::kOnboardInputBufferSize};
    tAttributeEnum<nQVBEVA100::tOverwriteMode> overwriteMode{nQVBEVA100::kOverwriteMode};
    tAttributeEnum<nQVBEVA100::tWaitMode> readWaitMode{nQVBEVA100::kReadWaitMode};
    tAttribute<double> readSleepTime{nQVBEVA100::kReadSleepTime}; // seconds
    tAttribute<u32> attribute8903{8903};
    tAttribute<u32> checksLateReads{nQVBEVA100::kChecksLateReads};
};
}
