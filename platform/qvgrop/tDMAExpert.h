// Configures all that a buffered DMA transfer of a task needs: tap, coordinator and the two buffer streams.
#pragma once

#include "platform/qvbevfp/iDeviceExpert.h"
#include "platform/qvbevfp/terminals.h"
#include "platform/qvgrop/bufferStreams.h"
#include "platform/qvgrop/dmaStreams.h"

#include <initializer_list>
#include <map>
#include <optional>

namespace nQVGRODX100 {
enum class tDMAOption : u32 {
    streaming,
    requestCondition,
    attribute10894,
    referenceTrigger,
    transferMode,
    producedID,
    producedCode,
    deviceFIFO,
    endpoint
};

// Setters count from the next `build` on. The ids are valid from `initialize` on.
class iDMADataTransferExpert : public iControlProviderExpert, public nQVFENQ200::iTerminalProviderExpert {
public:
    QV_CLASS_ID(iDMADataTransferExpert, iControlProviderExpert, nQVFENQ200::iTerminalProviderExpert)
    ~iDMADataTransferExpert() override;
    // A copy would release the same runtime IDs and destroy the same flavor a second time.
    iDMADataTransferExpert(const iDMADataTransferExpert&) = delete;
    iDMADataTransferExpert& operator=(const iDMADataTransferExpert&) = delete;

    // Without it build fails with -50004. The task is borrowed and has to outlive the expert.
    void initialize(iTaskFacade*, tStatus2&);
    void setDeviceGUID(const tGUID&, tStatus2&);
    void setConfigParamBlock(const nQVGRODR100::tDMAConfigParamBlock&, tStatus2&);
    void setSampleAggregateSizeInBytes(u32, tStatus2&);
    void setIsContinuous(u32, tStatus2&);
    // Counted in sample aggregates, not bytes; it is also the basis of the buffer size when none
    // is set.
    void setTotalSampleAggregates(u64, tStatus2&);
    void setSampleAggregatesPerSecond(double, tStatus2&);
    void setBufferSize(u32 sampleAggregates, tStatus2&); // for the next `build` only
    void setTransferInterval(u32, tStatus2&);
    void setIsTransferIntervalEnabled(u32, tStatus2&);
    void setIsBufferReuseAllowed(u32, tStatus2&); // input: overwriting; output: regeneration
    void setWaitBehavior(u32, tStatus2&);
    void setSleepTime(u32 ms, tStatus2&);
    void setOption(tDMAOption, u32 value, tStatus2&); // recorded for tests, no effect
    // May be called again after changes: settings already in the task are modified in place under
    // the same IDs.
    void build(tStatus2&);
    // Keeps the IDs and the values set, so a later build can add the settings again.
    void release(tStatus2&);
    u32 getBufferSize(tStatus2&);
    u32 getStreamPrimitiveID(tStatus2&);
    u32 getKernelStreamID(tStatus2&);
    u32 getCoordinatorID(tStatus2&);
    u32 getDMAChannelID(tStatus2&);

    // Commit and stop go from the tap to the stream, start and uncommit from the stream to the
    // tap.
    void addCommitControlOperations(iItemAdder<tControlOperation>& to, tStatus2&) override;
    void addStartControlOperations(iItemAdder<tControlOperation>& to, tStatus2&) override;
    void addStopControlOperations(iItemAdder<tControlOperation>& to, tStatus2&) override;
    void addUncommitControlOperations(iItemAdder<tControlOperation>& to, tStatus2&) override;
    void getStreamTerminals(iItemAdder<nQVFENQ200::tTerminal>& to, u32& changed, tStatus2&) override;

    std::map<tDMAOption, u32> options;

protected:
    using tUserModeSettings = nQVGRORL100::tBufferStreamUserModeSettings;
    iDMADataTransferExpert() = default;
    virtual nQVGRORL100::tBufferStreamSettings& getKernelModeSettings() = 0;
    // Returns a member of the derived expert, on which build then sets the common fields and which
    // it sends last.
    virtual tUserModeSettings& describeStream() = 0;   // with all that depends on the direction
    virtual u32 chooseBufferSize(tStatus2&) const = 0; // when nobody has set one
    virtual u32 endsAtTotal() const = 0;               // else only `stop` ends the transfer
    // Called from initialize, because a virtual call in the base constructor would not reach the
    // derived class. The base class destroys the result.
    virtual nQVFENQ200::iStreamFlavor* createFlavor(tStatus2&) = 0;

    u32 isContinuous = 0, isBufferReuseAllowed = 0;
    u64 totalSampleAggregates = 0;
    double sampleAggregatesPerSecond = 0;

private:
    void send(tPrimitiveSettings&, u32 id, const std::string& supervisorClass, u32 environment, tStatus2&);
    void addOperations(iItemAdder<tControlOperation>& to, u32 code, std::initializer_list<u32> ids,
                       tStatus2&) const;

    // Null until initialize; build and a repeated initialize both test it.
    iTaskFacade* task = nullptr;
    nQVFENQ200::iStreamFlavor* flavor = nullptr;
    nQVGRODR100::tDMATapPrimitiveSettings tap;
    nQVGRODR100::tDMATransferCoordinatorPrimitiveSettingsEx coordinator;
    // The last three copy the first, so tapID has to stay in front: members are initialized in the
    // order of their declaration.
    u32 tapID = nQVDOSK100::kNoRuntimeID, coordinatorID = tapID, kernelModeID = tapID, userModeID = tapID;
    // In the order of adding, at most four. While it is empty, no control operations are given
    // out.
    std::vector<u32> addedIDs; // settings that the task holds
    // Besides build, getStreamTerminals reads it directly, so a new value shows in the terminal
    // without another build.
    u32 sampleAggregateSizeInBytes = 1;
    // Empty means that chooseBufferSize decides; build empties it on use.
    std::optional<u32> wantedBufferSize;
    u32 bufferSize = 0;
    // The interval counts only while the second value is nonzero.
    u32 transferInterval = 0, isTransferIntervalEnabled = 0;
    u32 waitBehavior = nQVGROL100::kYield, sleepTime = 0;
};

// For input the total ends the transfer only if it is finite and has no pretrigger aggregates. The
// buffer size chosen here is at least 34; one set by the caller is used as it is.
class iInputDMADataTransferExpert : public iDMADataTransferExpert {
public:
    QV_OBJECT(iInputDMADataTransferExpert, iDMADataTransferExpert)
    void setPretriggerSampleAggregates(u64, tStatus2&);

protected:
    nQVGRORL100::tBufferStreamSettings& getKernelModeSettings() override { return kernelMode; }
    tUserModeSettings& describeStream() override;
    u32 chooseBufferSize(tStatus2&) const override;
    u32 endsAtTotal() const override;
    nQVFENQ200::iStreamFlavor* createFlavor(tStatus2&) override;

private:
    // Both settings are gone when the base destructor runs, so that destructor must not ask for
    // them.
    nQVGRORL100::tBufferInputStreamKernelModeSettings kernelMode;
    nQVGRORL100::tBufferInputStreamUserModeSettings userMode;
    // Any nonzero value keeps the coordinator from ending at the total. The stream gets at most
    // 4294967295 of it.
    u64 pretriggerSampleAggregates = 0;
};

// For output the total ends a finite transfer, and a continuous one too if only onboard memory is
// used.
class iOutputDMADataTransferExpert : public iDMADataTransferExpert {
public:
    QV_OBJECT(iOutputDMADataTransferExpert, iDMADataTransferExpert)
    void setUseOnlyOnboardMemory(u32, tStatus2&);

protected:
    nQVGRORL100::tBufferStreamSettings& getKernelModeSettings() override { return kernelMode; }
    tUserModeSettings& describeStream() override;
    u32 chooseBufferSize(tStatus2&) const override;
    u32 endsAtTotal() const override;
    nQVFENQ200::iStreamFlavor* createFlavor(tStatus2&) override;

private:
    nQVGRORL100::tBufferOutputStreamKernelModeSettings kernelMode;
    nQVGRORL100::tBufferOutputStreamUserModeSettings userMode;
    u32 useOnlyOnboardMemory = 0;
};

struct tDMAExpertFactory {
    // After an incoming error the result is null as well, and the code stays as it was. The caller
    // owns the expert and returns it through the destroy method of the same direction.
    static iInputDMADataTransferExpert* createInputExpert(tStatus2&); // null with -50352
    static iOutputDMADataTransferExpert* createOutputExpert(tStatus2&);
    static void destroyInputExpert(iInputDMADataTransferExpert*, tStatus2&);
    static void destroyOutputExpert(iOutputDMADataTransferExpert*, tStatus2&);
};
}
