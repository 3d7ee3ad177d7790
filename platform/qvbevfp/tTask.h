// A task of one channel type on one board: creates the experts of its devices, keeps the settings that they
// produce, runs their control operations and moves the data.
//
//     nQVTEQ100::tTask task;
//     std::vector<tWString> created;
//     task.createChannels(u"Dev1/ai0:1", kAnalogInputChannel, created, status);
//     task.start(status); // verifies and commits first, where needed
//     const u32 scans = task.readScaled(volts, 100, 1000, status);
#pragma once

#include "platform/qvbevfp/expressions.h"
#include "platform/qvbevfp/iChannelTaskFacade.h"
#include "platform/qvbevfp/iDeviceExpert.h"
#include "platform/qvbevfp/iTask.h"
#include "platform/qvbevfp/iTaskFacade.h"
#include "platform/qvbevfp/tTaskChannel.h"
#include "platform/qvbevfp/tTaskData.h"
#include "platform/qvbevfp/tTaskRuntime.h"
#include "platform/qvsolvcfp/tSOLVConfiguration.h"
#include "platform/qvwev2p/iPrimitiveSettingsManager.h"

#include <deque>

namespace nQVTEQ100 {
class tTask final : public iTask,
                    public iTaskFacade,
                    public nQVJUV200::iChannelTaskFacade,
                    public nQVWEV220::iPrimitiveSettingsManager {
public:
    QV_OBJECT(tTask, iTaskFacade, nQVJUV200::iChannelTaskFacade, nQVWEV220::iPrimitiveSettingsManager)
    tTask() = default;
    ~tTask() override;
    tTask(const tTask&) = delete;
    tTask& operator=(const tTask&) = delete;

    // --- for the user of the task
    void createChannels(const tWString& physicalChannels, i32 channelType, std::vector<tWString>& created,
                        tStatus2&) override;
    void getTimingAttributes(i32 id, std::vector<iAttribute*>& out, tStatus2&) override;
    void getChannelAttributes(i32 id, const std::vector<tWString>& channels, std::vector<iAttribute*>& out,
                              std::vector<iAttributeTransaction*>& transactions, tStatus2&) override;
    iAttribute* getDeviceAttribute(i32 id, tStatus2&);
    tWString getChannelName(u32 index) const override;

    void setNotVerified(tStatus2&) override;
    void verify(tStatus2&) override; // nothing to do while the task is verified
    void commit(tStatus2&) override;
    void start(tStatus2&) override;
    void stop(tStatus2&) override;
    void uncommit(tStatus2&) override;

    // Counts are scans: one sample of each channel, in the order of their creation. Raw data is what the
    // supervisors move. Digital lines have no other: a scan has all bytes of each port of the task, port0
    // first, and bit 3 is line 3. A port has 1 byte, or 4 for 32 lines. But port2, where it exists, shares
    // 2 bytes with port1, from bit 8 on. Clocked inputs and change detection may show other lines, too.
    u32 read(void* scans, u32 count, u32 timeoutMs, tStatus2&);
    u32 readScaled(double* values, u32 count, u32 timeoutMs, tStatus2&);
    u32 write(const void* scans, u32 count, u32 timeoutMs, tStatus2&);
    u32 writeScaled(const double* values, u32 count, u32 timeoutMs, tStatus2&);
    u32 waitForNextSampleClock(double timeoutSeconds, tStatus2&); // 1: late
    u32 waitUntilDone(u32 timeoutMs, tStatus2&);                  // 1: done, or stopped: the code of `stop`

    // One thread may read, write or wait while another controls the task. The end of a run ends such a call,
    // too: it answers what it has moved, and an error.

    // --- for the experts
    u32 allocateRuntimeID(tStatus2&) override;
    void releaseRuntimeID(u32 id, tStatus2&) override;
    void add(const iPrimitiveSettings&, const std::string& supervisorClass, const tEnvironmentID&,
             tStatus2&) override;
    void remove(u32 id, const tEnvironmentID&, tStatus2&) override;
    void modify(const iPrimitiveSettings&, const tEnvironmentID&, u32 linksChanged, tStatus2&) override;
    u32 isRunning(tStatus2&) override;
    u32 isDeployed(tStatus2&) override;
    void control(const tControlOperation&, iControlParameterBlock* in, iControlParameterBlock* out,
                 tStatus2&) override;

    nQVJUV200::iChannelExpert* getChannel(const tWString& name, tStatus2&) override;
    void createChannel(const nQVJUV200::tLocalChannelSpecification&, const tWString&, tStatus2&) override;
    u32 hasChannel(const tWString& name, tStatus2&) override;
    void addUser(const tWString&, const tWString&, tStatus2&) override;
    void dropUser(const tWString&, const tWString&, tStatus2&) override;

    u32 getHostIdentifier(tStatus2&) override { return 0; }
    void getHostName(tWString& name, tStatus2&) override { name = {}; }

private:
    using tChannelMapping = nQVSOLVCF100::tPhysicalChannelMapping;
    struct tDevice { // the board, or an accessory between it and the user
        tGUID guid;
        std::string expertClass;
        nQVDOSK100::tBrokerObject<nQVJUV200::iDeviceExpert> expert;
    };
    using tAddOperations = void (iControlProviderExpert::*)(iItemAdder<tControlOperation>&, tStatus2&);

    void createChannel(const tWString& name, i32 channelType, nQVSOLVCF100::tSOLVConfiguration&, tStatus2&);
    nQVJUV200::iDeviceExpert* provideExpert(const tChannelMapping&, nQVJUV200::iDeviceExpert* parent,
                                            const IholqObjectEZPtr& store, tStatus2&);
    void discardChannels(std::size_t first); // from this one on
    void destroyExperts();
    void requireChannels(tStatus2&) const;
    tTaskChannel* findChannel(const tWString& name);
    template <class T> T* getBoardInterface(tStatus2&) const; // null when the board has none

    bool isUpToDate() const { return committed && verified && current; }
    void requireData(tStatus2&) const; // -200475 until there can be any
    bool isInRun() const { return running || endings > 0; }
    std::vector<tControlOperation> collect(tAddOperations, tStatus2&) const;
    void send(const std::vector<tControlOperation>&, tStatus2&);       // until the first error
    void sendAlways(const std::vector<tControlOperation>&, tStatus2&); // all; the first error stays
    void cancel(tStatus2&);                                            // ends deployment, always
    void endDataCalls();
    void cancelWhile(const u32& calls);
    void endWaits();
    void joinEndings();          // of a call that comes while another thread ends the run
    void waitForEndings() const; // by other threads, and for calls that have joined them
    void scale(const double* values, u32 count, std::vector<u8>& raw, tStatus2&);
    u32 moveOut(const u8* scans, u32 count, u32 timeoutMs, tStatus2&);
    bool keepsBufferFor(u32 scans, tAttribute<u32>& size, tStatus2&);
    bool usesOnlyOnboardMemory(tStatus2&);
    void commitFor(u32 scans, tStatus2&);
    void findData(tStatus2&);

    tTaskRuntime runtime;         // outlives the experts, which give their ids back
    std::vector<tDevice> devices; // the board first, parents before their children
    std::deque<tTaskChannel> channels;
    tTaskData data;
    std::vector<nQVFENQ200::iInputExpression*> inputScales; // of all channels; empty until somebody reads
    std::vector<nQVFENQ200::iOutputExpression*> outputScales;

    bool verified = false, committed = false, running = false;
    bool current = false; // what is committed is what was verified last
    // What the next write finds: an empty buffer, that of an ended run, or samples of its own waveform.
    enum class tNextWrite { kFollowsCommit, kBeginsAnew, kJoinsLastOne };
    tNextWrite nextWrite = tNextWrite::kFollowsCommit;
    u32 endings = 0;     // of the run or of all that is committed, in progress
    u32 lateEndings = 0; // calls that have joined them
    u32 dataCalls = 0;   // that use supervisors now
    u32 writes = 0;      // among them
    u32 waits = 0;       // for the end of a run
    tStatus2 ofStop;     // of the last run
    std::vector<tControlOperation> stopOperations, uncommitOperations; // of what is committed
};

// An interface of the board's expert.
template <class T> T* tTask::getBoardInterface(tStatus2& status) const
{
    if (status.code < 0 || devices.empty()) return nullptr;
    const tClass wanted = T::staticGetClass(status.code);
    return nQVBRQ100::cast<T>(devices.front().expert->queryExpertInterface(wanted, status));
}
}
