// The digital lines of a task on a board whose lines can be clocked: on demand, by a sample clock, or
// whenever lines change. A compilation weighs the user's wishes against each other and the board, leaves the
// result in the device node, and has a stream builder make settings of it.
#pragma once

#include "platform/qvbevfp/iDeviceExpert.h"
#include "source/qvtarvx/cdio/tCDIOLineTree.h"
#include "source/qvtarvx/dio/tTARVDigDeviceExpert.h"
#include "source/qvtarvx/frameworkObjects.h"
#include "source/qvtarvx/tOutputRouteExpert.h"
#include "source/qvtarvx/tTARVAttributeMap.h"
#include "source/qvtarvx/tWEVRouteSpecifierStrategy.h"

namespace nQVUJX100 {
class tCDIODeviceCapabilities;
class tEdgeInvertibleInputRouteExpert;

// verifyStream is the entry to the timing rules: it picks a branch by sampleTimingType, and the
// branch settles routes, buffer size, transfer mechanism and wait mode in that order of
// dependence. User wishes live in the attributes, decisions go to the node as plain values. A
// function that finds a negative status code mostly returns at once, so the node may be half
// filled after an error and must not be used then.
class tCDIODeviceExpert final : public tTARVDigDeviceExpert,
                                public nQVJUV200::iTimingExpert,
                                public nQVJUV200::iControlProviderExpert {
public:
    QV_OBJECT(tCDIODeviceExpert, tTARVDigDeviceExpert, nQVJUV200::iTimingExpert,
              nQVJUV200::iControlProviderExpert)
    tCDIODeviceExpert();
    // Defined in a source file because sampleClockRoute is a unique_ptr to a class that is only
    // declared above. Deleting it needs the complete class, which a destructor generated in this
    // header would lack.
    ~tCDIODeviceExpert() override;

    void initialize(iTaskFacade* newTask, IholqObjectEZPtr device, tStatus2& status) override;
    nQVJUV200::iChannelExpert* createChannel(const tWString& name,
                                             const nQVJUV200::tPhysicalChannelConfigurationItr& at,
                                             tStatus2& status) override;
    void compile(tStatus2& status) override;
    void exportDeviceAttributes(iObjectWriter& writer, tStatus2& status) override;
    tObject* queryExpertInterface(const tClass& type, tStatus2& status) override;
    using tDigDeviceExpert::queryDeviceAttributePtr;
    iAttribute* queryDeviceAttributePtr(i32 id, tStatus2& status) override;

    iAttribute* getAttribute(i32 id, tStatus2& status) override; // of the timing
    void exportUserDesiredValues(iObjectWriter& writer, tStatus2& status) override;

    void addCommitControlOperations(tControlOperations& to, tStatus2& status) override;
    // Starting and stopping add nothing to the list; the control operations of this expert are
    // gathered at commit and uncommit.
    void addStartControlOperations(tControlOperations&, tStatus2&) override {}
    void addStopControlOperations(tControlOperations&, tStatus2&) override {}
    void addUncommitControlOperations(tControlOperations& to, tStatus2& status) override;

protected:
    nQVFUX100::tDigDeviceCapabilities* _createDeviceCapabilities(tStatus2& status) override;
    nQVFUX100::tImmedDigSettingsBuilder* _createImmedDigSettingsBuilder(tStatus2& status) override;
    nQVFUX100::tDigChannelExpert* _createChannelExpert(tStatus2& status) override;
    nQVFUX100::tLineTree* _createLineTree(tStatus2& status) override;
    nQVFUX100::tChannelGroup* _createChannelGroup(tStatus2& status) override;

private:
    using tNameList = tAttribute<std::vector<tWString>>;

    // Asks the running task whether a change came before the one before it was read.
    struct tOverflowRetrieval final : nQVJUV200::iAttributeRetrievalStrategy {
        // Keeps a reference, not a copy, so the strategy must not outlive its expert. As a member
        // of that expert it cannot.
        explicit tOverflowRetrieval(tCDIODeviceExpert& expert) : expert(expert) {}
        void retrieve(nQVJUV200::tAttributeBase* attribute, tStatus2& status) override;
        tCDIODeviceExpert& expert;
    };

    void initializeAttributes(tStatus2& status);
    void initializeRoutes(tStatus2& status);
    void provideStreamBuilder(tStreamKind kind, tStatus2& status);
    nQVFUX100::iDigStreamBuilder* createStreamBuilder(tStreamKind kind, u32 direction, tStatus2& status);

    // Timing; what a verification answers counts only without an error.
    tStreamKind verifyStream(tStatus2& status);
    tStreamKind verifyOnDemand(tStatus2& status);
    tStreamKind verifySampleClock(tStatus2& status);
    tStreamKind verifyChangeDetection(tStatus2& status);
    void verifySnapshots(tStatus2& status);
    void verifyTiming(tStatus2& status);
    void verifyClockedLines(tStatus2& status);
    void verifyClockSource(tStatus2& status);
    void verifyInputClock(tStatus2& status);
    void verifyOutputClock(tStatus2& status);

    // Lines whose changes count
    void findChangeLines(tStatus2& status);
    // The pointer to member selects the rising or the falling flag, so one function serves both
    // lists. Lines that belong to the task get the flag in their node, other lines of the board
    // get a bit in masks.
    void findEdgeLines(tNameList& names, u32 tCDIOLineNode::*flag, std::vector<u32>& masks, tStatus2& status);
    std::vector<tWString> findBoardChannels(const tWString& name, tStatus2& status);
    // Here channel is a single line, while name is what the user typed and may stand for several.
    // Errors quote name, since that is what the user can recognise.
    void addEdgeLine(const tWString& channel, const tWString& name, u32 tCDIOLineNode::*flag,
                     std::vector<u32>& masks, tStatus2& status);

    // How the samples travel
    struct tTransfer { // what the rules weigh, of one direction
        // The references lead into the expert and its node, so even a const tTransfer changes the
        // real values when written through. getTransfer fills the members by position: a new or
        // moved member has to be matched in both of its return statements.
        tAttribute<u32>& bufferSize;
        i32 mechanismID;
        tChoice<i32>&mechanism, &requestCondition;
        // Nonzero as soon as either of two attributes of the direction is set. On-demand timing
        // refuses such a choice on every bus, clocked timing only where the bus is not USB.
        u32 hasUSBChoice;
        tAttributeEnum<nQVBEVA100::tWaitMode>& waitMode;
        tAttribute<double>& sleepTime;
    };
    tTransfer getTransfer();
    void chooseOnDemandTransfer(tStatus2& status);
    void chooseInputTransfer(tStatus2& status);
    void chooseOutputTransfer(tStatus2& status);
    void chooseMechanism(const tTransfer& transfer, tStatus2& status);
    u32 getDefaultInputBufferSize(tStatus2& status);
    bool canWaitForHalfFIFO(u32 halfFIFO, tStatus2& status);
    void checkBufferWithoutRegeneration(u32 bufferSize, tStatus2& status);
    void checkOnboardMemory(u32 bufferSize, tStatus2& status);
    void chooseWaitMode(tStatus2& status);

    bool isFinite(tStatus2& status) { return acquisitionType.getCoercedValue(status) == nQVBEVA100::kFinite; }
    bool isSinglePoint(tStatus2& status)
    {
        return acquisitionType.getCoercedValue(status) == nQVBEVA100::kHardwareTimedSinglePoint;
    }

    IholqObjectEZPtr configuration; // the board's object in the configuration store
    // The verify and choose functions use this without a null check, so it has to be set before a
    // compilation reaches them.
    const tCDIODeviceCapabilities* board = nullptr;
    // Carries the decisions to the settings builders, which read for instance streamKind from it.
    // Like board, it must be set before verifyStream runs.
    tCDIODeviceNode* node = nullptr;
    u32 clockedDirection = 0; // of the stream builder; 1: it makes settings of clocked output
    // The constructor only stores the reference. It must not touch the expert, because the members
    // declared below do not exist yet at that moment.
    tOverflowRetrieval overflowRetrieval{*this};

    tTARVAttributeMap deviceAttributes;
    // A size of 0 means no buffer and goes together with kTransferImmediate; any other size needs
    // another mechanism.
    tAttribute<u32> inputBufferSize{nQVBEVA100::kInputBufferSize},
        onboardInputBufferSize{nQVBEVA100::kOnboardInputBufferSize};
    tAttributeEnum<nQVBEVA100::tOverwriteMode> overwriteMode{nQVBEVA100::kOverwriteMode};
    tAttributeEnum<nQVBEVA100::tWaitMode> inputWaitMode{nQVBEVA100::kReadWaitMode};
    tAttribute<double> inputSleepTime{nQVBEVA100::kReadSleepTime}; // seconds
    tAttribute<u32> outputBufferSize{nQVBEVA100::kOutputBufferSize},
        onboardOutputBufferSize{nQVBEVA100::kOnboardOutputBufferSize};
    tAttributeEnum<nQVBEVA100::tRegenerationMode> regenerationMode{nQVBEVA100::kRegenerationMode};
    tAttributeEnum<nQVBEVA100::tWaitMode> outputWaitMode{nQVBEVA100::kWriteWaitMode};
    tAttribute<double> outputSleepTime{nQVBEVA100::kWriteSleepTime};

    tTARVAttributeMap timingAttributes;
    tAttributeEnum<nQVBEVA100::tSampleTimingType> sampleTimingType{nQVBEVA100::kSampleTimingType};
    tAttributeEnum<nQVBEVA100::tAcquisitionType> acquisitionType{nQVBEVA100::kAcquisitionType};
    // Wider than the 32 bits that the node's samplesPerChannel holds, hence the range check of
    // finite runs in verifyTiming.
    tAttribute<u64> samplesPerChannel{nQVBEVA100::kSamplesPerChannel};
    tAttribute<double> sampleRate{nQVBEVA100::kSampleRate};
    tNameList risingEdgeLines{nQVBEVA100::kRisingEdgeLines}, fallingEdgeLines{nQVBEVA100::kFallingEdgeLines};
    tAttribute<u32> changeOverflow{nQVBEVA100::kChangeOverflow};
    tAttribute<u32> signalValue{nQVBEVA100::kSignalValue};
    tAttributeEnum<nQVBEVA100::tSignal> signalKind{nQVBEVA100::kSignalKind};
    tAttribute<u32> inputTransferInterval{nQVBEVA100::kInputTransferInterval},
        outputTransferInterval{nQVBEVA100::kOutputTransferInterval};
    tAttribute<u32> attribute12540{12540};

    tFrameworkObject<nQVWEV220::iTerminalUtilities> terminals;
    tWEVRouteSpecifierStrategyParamBlock routeStrategy;
    std::unique_ptr<tEdgeInvertibleInputRouteExpert> sampleClockRoute; // null: the initialisation failed
    // Which of these is in use depends on the timing: on demand neither, with a sample clock the
    // first, with changes the second, and the first as well if the changes clock a transfer.
    tOutputRouteExpert sampleClockExportRoute, changeEventExportRoute;
};
}
