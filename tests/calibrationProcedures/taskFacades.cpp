// Calibrations measure through ordinary tasks, which contexts configure.
#include "source/qvsekpr/taskFacades/tCalibrationTaskFacade.h"

#include "includes/qvwolt/genericAttributes.h"
#include "platform/qvbevfp/attributeEnums.h"
#include "platform/qvbevfp/tTask.h"
#include "source/qvtarvr/cal/procedureAttributes.h"
#include "source/qvtarvr/cal/values.h"
#include "tests/support/tDrivenBoard.h"

using namespace nQVBEVA100;
using namespace nQVSEKPR4UJR100;

namespace {
// Runs the input and output facades on a simulated board and checks that the attributes of a
// context reach the task and its measurements. prepare creates the task, then its channels, and
// then configures them; the tests step through the operations A to D around a read or a write.
// tMeasuring makes the task and the channel names of a facade reachable for the checks. The last
// test uses facades without a task and expects errors.
template <class Facade> struct tMeasuring : Facade {
    nQVTEQ100::tTask& getTask() { return dynamic_cast<nQVTEQ100::tTask&>(*this->task); }
    using Facade::channelNames;
};

struct tContext : nQVSEK110::tCalibrationContext {
    // The type of value becomes the type of the attribute, which is why enumerators are passed as
    // i32{...} and texts as tWString.
    template <class T> tContext& set(i32 id, T value)
    {
        tStatus2 status;
        setAttribute(id, toValue(value, status), status);
        EXPECT_EQ(status.code, 0);
        return *this;
    }
};

struct CalibrationTask : testing::Test, tDrivenBoard {
    CalibrationTask() : tDrivenBoard(kModelQ318) {}

    // The order matters: channels and attributes such as the range are refused as long as there is
    // no task, see IsNeeded.
    template <class Facade> void prepare(Facade& facade, const tWString& channels, const tContext& context)
    {
        facade.createTask({}, status);
        facade.createChannels(channels, 0, status);
        facade.configure(context, status);
        expectClean();
    }
    // Reads what was asked for, not what the board made of it. An attribute that the user did not
    // set gives T{}, so 0.0 can also mean unset.
    template <class T> T getWish(nQVTEQ100::tTask& task, i32 id)
    {
        std::vector<iAttribute*> found;
        std::vector<iAttributeTransaction*> transactions;
        task.getChannelAttributes(id, {}, found, transactions, status);
        auto* const typed = castToAttributeChecked<tAttribute<T>>(found.at(0), status);
        return typed && typed->isSetByUser() ? typed->getUserDesiredValue() : T{};
    }
    void expectClean() { EXPECT_EQ(takeCode(), 0) << status.getFile() << ' ' << status.getLine(); }
    i32 takeCode()
    {
        const i32 code = status.code;
        status.clear();
        return code;
    }

    tStatus2 status;
};

TEST_F(CalibrationTask, MeasuresInputs)
{
    constexpr u32 kScans = 20, kChannels = 2;
    board.setInput(0, 0.123);
    board.setInput(1, -0.098);
    tContext context;
    context.set(kAIRangeHigh, 0.2).set(kAIRangeLow, -0.2); // the range, in place of the limits
    context.set(kSampleTimingType, i32{kSampleClock})
        .set(kAcquisitionType, i32{kFinite})
        .set(kSampleRate, 10000.0)
        .set(kSamplesPerChannel, kScans);
    // These attributes lack a partner or a place to go; configure has to pass over them without an
    // error.
    context.set(12660, 1.0).set(12661, 1);          // without 12659
    context.set(nQVSEK110::kAdjustmentType, 14734); // the channels have no such attribute
    context.set(kTimebaseRate, 1e6);                // without its source
    tMeasuring<tAITaskFacade> facade;
    prepare(facade, u"Dev1/ai0:1", context);
    EXPECT_EQ(facade.channelNames, (std::vector<tWString>{u"Dev1/ai0", u"Dev1/ai1"}));
    EXPECT_EQ(getWish<double>(facade.getTask(), kMaximum), 0.2);
    EXPECT_EQ(getWish<double>(facade.getTask(), kMinimum), -0.2);

    // The second round shows that operations C and D leave the task ready to run again.
    for (int round = 0; round < 2; ++round) {
        std::vector<double> values(kScans * kChannels);
        facade.taskOperationA(status);
        facade.taskOperationB(status);
        EXPECT_EQ(facade.getTask().readScaled(values.data(), kScans, 1000, status), kScans);
        facade.taskOperationC(status);
        facade.taskOperationD(status);
        expectClean();
        // Values lie scan by scan: even indices belong to ai0, odd ones to ai1.
        for (u32 i = 0; i < values.size(); ++i) EXPECT_NEAR(values[i], i % 2 ? -0.098 : 0.123, 1e-5);
    }
}

TEST_F(CalibrationTask, DrivesOutputs)
{
    tMeasuring<tAOTaskFacade> facade;
    for (const double volts : {3.25, -7.5}) { // the second task takes the place of the first
        prepare(facade, u"Dev1/ao1", tContext().set(kHighLimit, 10.0).set(kLowLimit, -10.0));
        facade.taskOperationA(status);
        facade.taskOperationB(status);
        EXPECT_EQ(facade.getTask().writeScaled(&volts, 1, 1000, status), 1u);
        facade.taskOperationC(status);
        expectClean();
        EXPECT_NEAR(board.getOutput(1), volts, 1e-3);
    }
    // destroyTask is entered with an error here: it must keep that code and still let the task go.
    status.code = -77;
    facade.destroyTask(status);
    EXPECT_EQ(takeCode(), -77);
    facade.taskOperationB(status);
    EXPECT_EQ(takeCode(), -50004) << "gone all the same";
    // The first facade still exists, so this works only if destroyTask has given the output back.
    tMeasuring<tAOTaskFacade> next;
    prepare(next, u"Dev1/ao1", {});
    next.taskOperationA(status);
    expectClean();
}

TEST_F(CalibrationTask, TakesTheTimebaseWithItsRate)
{
    tMeasuring<tAITaskFacade> facade;
    // Unlike the rate alone in MeasuresInputs, the pair must reach the timing attributes.
    prepare(facade, u"Dev1/ai0",
            tContext().set(kTimebaseRate, 1e6).set(kTimebaseSource, tWString(u"/Dev1/PFI3")));
    std::vector<iAttribute*> found;
    facade.getTask().getTimingAttributes(kTimebaseSource, found, status);
    EXPECT_EQ(castToAttributeChecked<tTextAttribute>(found.at(0), status)->getUserDesiredValue(),
              tWString(u"/Dev1/PFI3"));
    facade.getTask().getTimingAttributes(kTimebaseRate, found, status);
    EXPECT_EQ(castToAttributeChecked<tAttribute<double>>(found.at(0), status)->getUserDesiredValue(), 1e6);
    expectClean();
}

TEST_F(CalibrationTask, IsNeeded)
{
    tAITaskFacade input;
    // Neither attribute needs the task, so a facade without one accepts them.
    input.configure(tContext().set(4144, tWString(u"text")).set(nQVSEK110::kAdjustmentType, 1), status);
    expectClean();
    // The three cases share the code -50004; the source line where the status was set tells which
    // check refused. These numbers have to follow when lines move in that source.
    const struct {
        tContext context;
        u32 line;
    } cases[] = {{tContext().set(kAutoZeroMode, i32{kNone}), 191},
                 {tContext().set(kAIRangeHigh, 1.0), 139},
                 {tContext().set(kSampleRate, 1.0), 268}};
    for (const auto& [context, line] : cases) {
        input.configure(context, status);
        EXPECT_EQ(status.getLine(), line);
        EXPECT_EQ(takeCode(), -50004);
    }
    input.createChannels(u"Dev1/ai0", 0, status);
    EXPECT_EQ(takeCode(), -50004);
    // The base class gets a task, yet it cannot create channels and says so with another code.
    tCalibrationTaskFacade base;
    base.createTask({}, status);
    base.createChannels(u"Dev1/ai0", 0, status);
    EXPECT_EQ(takeCode(), -50150);
}
}
