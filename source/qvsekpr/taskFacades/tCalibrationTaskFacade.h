// Measures for a calibration through an ordinary task. A calibration context configures it:
//
//     facade->createTask({}, status);
//     facade->createChannels(u"Dev1/ai0", 0, status);
//     facade->configure(context, status); // what the context does not say stays as it is
//     facade->taskOperationA(status);
#pragma once

#include "platform/qvbevfp/iTask.h"
#include "platform/qvbrqp/tObject.h"
#include "source/qvtarvr/cal/tCalibrationContext.h"

#include <span>

namespace nQVSEKPR4UJR100 {
class tCalibrationTaskFacade : public virtual tObject {
public:
    QV_OBJECT(tCalibrationTaskFacade, tObject)
    using tCalibrationContext = nQVSEK110::tCalibrationContext;

    tCalibrationTaskFacade() = default;
    ~tCalibrationTaskFacade() override;
    tCalibrationTaskFacade(const tCalibrationTaskFacade&) = delete;
    tCalibrationTaskFacade& operator=(const tCalibrationTaskFacade&) = delete;

    virtual void createTask(const tWString& text, tStatus2& status); // in place of the one before
    virtual void configure(const tCalibrationContext& context, tStatus2& status);
    virtual void taskOperationA(tStatus2& status); // commit
    virtual void taskOperationB(tStatus2& status); // start
    virtual void taskOperationC(tStatus2& status); // stop
    virtual void taskOperationD(tStatus2& status); // uncommit
    virtual void destroyTask(tStatus2& status);    // always
    virtual void createChannels(const tWString& channels, u32 number, tStatus2& status);

protected:
    enum tKind { kI32, kObservedI32, kU32, kDouble, kText };
    struct tChannelRow { // an attribute that context and channels have under the same id
        i32 id;
        tKind kind;
        i32 alternative = 0; // where the context may have it, too
    };
    void copyToChannels(std::span<const tChannelRow> rows, const tCalibrationContext& context,
                        tStatus2& status) const;
    void createChannels(const tWString& channels, u32 number, i32 channelType, tStatus2& status);

    nQVWOLT100::iTask* task = nullptr; // owned
    std::vector<tWString> channelNames;

private:
    void run(void (nQVWOLT100::iTask::*operation)(tStatus2&), u32 lineWithoutTask, tStatus2& status);
    bool requireTask(u32 line, tStatus2& status) const;
    void copyToChannels(const tChannelRow& row, const tCalibrationContext& context, tStatus2& status) const;
    template <class T> void setTiming(i32 id, const T& value, tStatus2& status) const;
    template <class T> void copyToTiming(i32 id, const tCalibrationContext& context, tStatus2& status) const;
};

class tAITaskFacade : public tCalibrationTaskFacade {
public:
    QV_OBJECT(tAITaskFacade, tCalibrationTaskFacade)
    void configure(const tCalibrationContext& context, tStatus2& status) override;
    void createChannels(const tWString& channels, u32 number, tStatus2& status) override;

protected:
    double attribute4644 = 10.0; // of the last context that had it; the task does not get it
};

class tAOTaskFacade : public tCalibrationTaskFacade {
public:
    QV_OBJECT(tAOTaskFacade, tCalibrationTaskFacade)
    void configure(const tCalibrationContext& context, tStatus2& status) override;
    void createChannels(const tWString& channels, u32 number, tStatus2& status) override;
};
}
