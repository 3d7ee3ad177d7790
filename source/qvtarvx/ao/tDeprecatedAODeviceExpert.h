// The analog outputs of one board in a task. Owns what the task consists of there: channels, timing, the
// settings of the board's supervisors, and the way that the samples take. Whatever its name says, it is in
// use: the framework creates a `tAODeviceExpert`, which forwards all to this one.
//
// A verification begins in `analyzeChannels`, which verifies the channels. `compile` then verifies the
// buffer, the timing and the transfer, one after the other, and turns all into settings. How the samples
// travel decides which: from a buffer by DMA or by interrupts into the board's FIFO, or straight to the
// converters on the caller's thread.
#pragma once

#include "platform/qvgrop/bufferStreams.h"
#include "platform/qvgrop/tDMAExpert.h"
#include "source/qvtarvr/ao/tAOGroundRefSettings.h"
#include "source/qvtarvr/ao/tAO_DACTransferSettings.h"
#include "source/qvtarvx/ao/iAOCalibrationDataRetriever.h"
#include "source/qvtarvx/ao/tAOChannelExpert.h"
#include "source/qvtarvx/ao/tAOTimingExpert.h"
#include "source/qvtarvx/ao/tGroundDACReferenceCommittalStrategy.h"
#include "source/qvtarvx/tAnalogDeviceExpert.h"
#include "source/qvtarvx/tWaitForNextSampleClockExpert.h"

struct tAOChannelCaps;

namespace nQVUJX100 {
class tDeprecatedAODeviceExpert : public tAnalogDeviceExpert {
public:
    QV_OBJECT(tDeprecatedAODeviceExpert, nQVJUV200::iDeviceExpert, nQVFENQ200::iTerminalProviderExpert,
              iControlProviderExpert)

    void initialize(iTaskFacade* newTask, IholqObjectEZPtr newConfiguration, tStatus2& status) override;
    iChannelExpert* createChannel(const tWString& name, const nQVJUV200::tPhysicalChannelConfigurationItr& at,
                                  tStatus2& status) override;
    void disableChannel(const tWString& name, tStatus2& status) override;
    void analyzeChannels(tStatus2& status) override;
    void compile(tStatus2& status) override;

    tObject* queryExpertInterface(const tClass& type, tStatus2& status) override;

    void getStreamTerminals(iItemAdder<nQVFENQ200::tTerminal>& to, u32& changed, tStatus2& status) override;
    void addCommitControlOperations(tControlOperations& to, tStatus2& status) override;
    void addStartControlOperations(tControlOperations& to, tStatus2& status) override;
    void addStopControlOperations(tControlOperations& to, tStatus2& status) override;
    void addUncommitControlOperations(tControlOperations& to, tStatus2& status) override;

private:
    // --- set-up
    void createTiming(tStatus2& status);
    void setUpTransfers(tStatus2& status);
    const tAOChannelCaps* findPhysicalChannel(const tWString& name, const tWString& channel,
                                              tStatus2& status) const;
    iAOCalibrationDataRetriever* provideCalibration(tStatus2& status);
    tAOChannelExpert* addChannel(const tWString& name, u32 index, iChannelExpert* below, tStatus2& status);
    bool hasChannels(tStatus2& status) const; // reports a task without any, and a failed set-up

    // --- one verification
    struct tPlan {
        u32 channelCount;
        bool isClocked = false; // by the sample clock
        i32 acquisitionType = 0;
        tAOTimingExpert::tTiming timing{};
        u32 bufferSize = 0; // samples a channel; 0: no buffer

        bool isSinglePoint() const { return acquisitionType == nQVBEVA100::kHardwareTimedSinglePoint; }
        // The user writes one sample after the other, and the clock takes it.
        bool isClockedWithoutBuffer() const { return isSinglePoint() || (isClocked && bufferSize == 0); }
        bool isBuffered() const { return !isClockedWithoutBuffer() && bufferSize != 0; }
        u64 getBufferSamples() const { return u64{channelCount} * bufferSize; } // of all channels
    };
    void checkAgreement(tAOChannelExpert& channel, tStatus2& status);
    void verifyGroundReference(tStatus2& status);
    void clearMemoryMapping(tStatus2& status);
    void chooseBuffer(tPlan& plan, tStatus2& status);
    void verifyBuffered(const tPlan& plan, tStatus2& status);
    void verifyUnbuffered(const tPlan& plan, tStatus2& status);
    void configureWaitMode(const tPlan& plan, tStatus2& status);
    void verifyOnboardBufferSize(const tPlan& plan, tStatus2& status);

    // --- the ways of the samples; each takes the settings of the others out of the task
    void buildBufferedTransfer(const tPlan& plan, tStatus2& status);
    void buildDMATransfer(const tPlan& plan, tStatus2& status);
    void buildInterruptTransfer(const tPlan& plan, u32 requestedSamples, tStatus2& status);
    void buildUnbufferedTransfer(const tPlan& plan, tStatus2& status);
    void refuseMemoryMapping(const tPlan& plan, tStatus2& status);
    void commitChannels(tAOUpdateMode mode, u32 stream, tStatus2& status);
    void removeDMATransfer(tStatus2& status);
    void removeInterruptTransfer(tStatus2& status);
    void removeUnbufferedTransfer(tStatus2& status);

    struct tFIFOShare {
        u32 full, half; // samples a channel
    };
    tFIFOShare getFIFOShare(const tPlan& plan) const;
    void chooseRequestCondition(const tPlan& plan, tStatus2& status);
    u32 getRequestSize(const tPlan& plan) const; // samples that an interrupt moves
    u64 getTotalSamples(const tPlan& plan, tStatus2& status);
    void checkGranularity(const tPlan& plan, tStatus2& status);
    void setTransferInterval(const tPlan& plan, tStatus2& status);
    void describeDMA(const tPlan& plan, tStatus2& status);

    // What the others need stands first, so that it goes last.
    IholqObjectEZPtr configuration;
    std::unique_ptr<iAOCalibrationDataRetriever> calibration; // made for the first channel
    tGroundDACReferenceCommittalStrategy groundReferenceSwitch;
    std::unique_ptr<tAOTimingExpert> timing;
    std::vector<std::unique_ptr<tAOChannelExpert>> channels;

    tSettingsManager<nQVUJR100::tAOGroundRefSettings> groundReference;
    tSettingsManager<nQVUJR100::tAO_FIFOSettings> fifo;
    tSettingsManager<nQVUJR100::tAO_DACTransferSettings> dacTransfer;
    tSettingsManager<nQVGRORL100::tBufferOutputStreamUserModeSettings> userModeStream;
    tSettingsManager<nQVGRORL100::tBufferOutputStreamKernelModeSettings> kernelModeStream;
    std::unique_ptr<tWaitForNextSampleClockExpert> clockWaits; // only while there is no buffer to wait for

    tFrameworkObject<nQVGRODX100::iOutputDMADataTransferExpert> dmaExpert;
    bool usesDMA = false; // the DMA expert has settings in the task
    tFrameworkObject<nQVFENQ200::iStreamFlavor> streamFlavor, bufferFlavor;
    nQVFENQ200::tTerminal terminal; // where the samples go in, unless the DMA expert has it

    // What the channels agree on, and what became of it
    struct tTaskWide {
        i32 mechanism = 0, requestCondition = 0;
        bool isMechanismSet = false, isRequestConditionSet = false, isMemoryMappingSet = false; // by the user
        u32 isGroundReferenceEnabled = 0, useOnlyOnboardMemory = 0;
    };
    tTaskWide taskWide;
    u32 isRegenerationAllowed = 1;

    tAttribute<u32> bufferSize{nQVBEVA100::kOutputBufferSize}; // samples a channel; 0: no buffer
    tAttribute<u32> onboardBufferSize{nQVBEVA100::kOnboardOutputBufferSize}; // the same, of the FIFO
    tAttributeEnum<nQVBEVA100::tRegenerationMode> regenerationMode{nQVBEVA100::kRegenerationMode};
    tAttributeEnum<nQVBEVA100::tWaitMode> writeWaitMode{nQVBEVA100::kWriteWaitMode};
    tAttribute<double> writeSleepTime{nQVBEVA100::kWriteSleepTime}; // seconds
};
}
