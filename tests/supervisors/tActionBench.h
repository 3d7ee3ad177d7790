// What each control code of a supervisor does in each state, as a table. One sheet describes one supervisor:
//
//     sheet<tExampleSupervisor>({
//         .name = "tExampleSupervisor",
//         .resource = nPrimitiveName::Example,
//         .noPrimitive = 166,
//         .unsupported = 231,
//         .rows = { //     ready   committed  armed    running
//             {kCommit,   {"c2"}},
//             {kUncommit, {"r1",   "r1",      "r1",    "r1"}},
//             {kIsFull,   {"r1=0", "c2=1"}},
//         }},
//         [](tExampleSettings& settings) { settings.mode = 3; })
//
// A cell says what follows the code: the supervisor's next state by its first letter, x for running; what the
// primitive has reached; and after = the first 4 bytes of the answer. Empty cells are not tried. The bench
// finds its way into each state through the table. What it tries besides, for every sheet:
//     codes that are not in the table are refused in each state,
//     a task that ends in any state leaves the primitive as it was,
//     a supervisor without its primitive reports that, and works once there is one.
#pragma once

#include "platform/qvvoskp/iControlParameterBlock.h"
#include "source/qvtarvr/tSupervisor.h"
#include "tests/support/tDrivenBoard.h"
#include "tests/support/tTask.h"

#include <algorithm>
#include <functional>

struct tActionRow {
    u32 code;
    std::string_view cells[4] = {};
    u32 noPrimitive = 0; // line, where it is not that of the sheet
};

struct tActionSheet {
    const char* name; // of the class
    const char* resource = "";
    u32 noPrimitive = 0;     // line; 0: no error
    u32 unsupported;         // line
    bool keepsValue = false; // the board keeps what the task has set
    std::vector<tActionRow> rows;

    // Set by `sheet`.
    std::function<u32(tTask&)> add = {};
    std::function<u32(iPrimitiveSupervisor&)> getState = {};
    // Answers a look at the primitive that goes on after the task; none: the supervisor has no primitive.
    std::function<std::function<u32(tSimulatedBoard&)>(iPrimitiveSupervisor&)> watch = {};
};

// The parts of a supervisor that only its class can see.
template <class Primitive, class Settings, class Interface> struct tOpened
    : nQVUJR100::tSupervisor<Primitive, Settings, Interface> {
    using tBase = nQVUJR100::tSupervisor<Primitive, Settings, Interface>;
    using tSettings = Settings;
    static u32 getState(const tBase& supervisor) { return (supervisor.*(&tOpened::tracker)).getState(); }
    static Primitive* getPrimitive(const tBase& supervisor)
    {
        return (supervisor.*(&tOpened::primitive)).get();
    }
};
template <class P, class S, class I> tOpened<P, S, I> open(const nQVUJR100::tSupervisor<P, S, I>&);

// `describe` fills the settings; with the task as second parameter it can add partners. `look` answers what a
// primitive without a state of its own has reached.
template <class Supervisor>
tActionSheet sheet(tActionSheet sheet, auto&& describe, u32 (*look)(tSimulatedBoard&) = nullptr)
{
    using tParts = decltype(open(std::declval<Supervisor&>()));
    const auto cast = [](iPrimitiveSupervisor& supervisor) -> Supervisor& {
        return *nQVBRQ100::cast<Supervisor>(&supervisor);
    };
    sheet.add = [=](tTask& task) {
        typename tParts::tSettings settings;
        if constexpr (requires { settings.identifier; }) settings.identifier = {kDevice, sheet.resource, 0};
        if constexpr (std::is_invocable_v<decltype(describe), typename tParts::tSettings&, tTask&>)
            describe(settings, task);
        else
            describe(settings);
        return task.add(settings, std::string("nQVUJR100::") + sheet.name);
    };
    sheet.getState = [=](iPrimitiveSupervisor& supervisor) { return tParts::getState(cast(supervisor)); };
    if (!*sheet.resource) return sheet;
    sheet.watch = [=](iPrimitiveSupervisor& supervisor) -> std::function<u32(tSimulatedBoard&)> {
        const auto* primitive = tParts::getPrimitive(cast(supervisor));
        if constexpr (requires { primitive->getState(); })
            if (!look) return [=](tSimulatedBoard&) { return primitive->getState(); };
        return look;
    };
    return sheet;
}

class tActionBench {
public:
    explicit tActionBench(const tActionSheet& sheet) : sheet(sheet) {}

    void tryAll()
    {
        for (u32 state = 0; state < 4; ++state) {
            for (const tActionRow& row : sheet.rows)
                if (!row.cells[state].empty()) tryCell(state, row.code, row.cells[state]);
            if (isReachable(state)) tryRefusedCodes(state);
        }
        tryWithoutPrimitive();
    }

private:
    using tTracker = tSupStateTracker;
    static constexpr std::string_view kStates = "rcax";

    // One supervisor in a task of its own.
    struct tRun {
        tRun(const tActionSheet& sheet, tSimulatedBoard& board)
            : sheet(sheet), board(board), id(sheet.add(task))
        {
        }
        void deploy()
        {
            task.deploy();
            if (sheet.watch) look = sheet.watch(getSupervisor());
            if (look) idle = look(board);
        }
        iPrimitiveSupervisor& getSupervisor() { return task.find<iPrimitiveSupervisor>(id); }
        tStatus2 control(u32 code)
        {
            tStatus2 status;
            nQVDOSK100::tFixedSizeControlParameterBlock in(16), out(16);
            for (u32 i = 0; i < 4; ++i) in.writeU32(kArgument, status);
            getSupervisor().control(code, &in, &out, status);
            answer = out.readU32(status);
            return status;
        }
        // As in the cells.
        std::string describe()
        {
            const u32 state = (sheet.getState(getSupervisor()) - tTracker::kReady) / 10;
            return kStates[state] + (look ? std::to_string(look(board)) : "");
        }

        static constexpr u32 kArgument = 5;
        const tActionSheet& sheet;
        tSimulatedBoard& board;
        tTask task;
        u32 id;
        u32 answer = 0;
        std::function<u32(tSimulatedBoard&)> look;
        u32 idle = 0; // what it saw before the first code
    };

    // The code that leads from a state upwards, not beyond another one; null: none does.
    const tActionRow* findWay(u32 from, u32 to) const
    {
        for (const tActionRow& row : sheet.rows) {
            const std::size_t after = row.cells[from].empty() ? 0 : kStates.find(row.cells[from][0]);
            if (after > from && after <= to) return &row;
        }
        return nullptr;
    }
    bool isReachable(u32 state) const
    {
        u32 reached = 0;
        while (reached < state) {
            const tActionRow* way = findWay(reached, state);
            if (!way) return false;
            reached = static_cast<u32>(kStates.find(way->cells[reached][0]));
        }
        return true;
    }
    void reach(tRun& run, u32 state)
    {
        run.deploy();
        EXPECT_EQ(run.task.status.code, 0);
        for (u32 reached = 0; reached < state;) {
            const tActionRow& way = *findWay(reached, state);
            EXPECT_EQ(run.control(way.code).code, 0);
            reached = static_cast<u32>(kStates.find(way.cells[reached][0]));
        }
    }

    void tryCell(u32 state, u32 code, std::string_view expected)
    {
        SCOPED_TRACE(testing::Message() << "code " << code << " in state " << kStates[state]);
        tDrivenBoard bench(kModelQ318);
        tRun run(sheet, bench.board);
        ASSERT_TRUE(isReachable(state));
        reach(run, state);
        EXPECT_EQ(run.control(code).code, 0);
        std::string found = run.describe();
        if (expected.find('=') != expected.npos) found += '=' + std::to_string(run.answer);
        EXPECT_EQ(found, expected);

        run.task.end();
        EXPECT_EQ(run.task.status.code, 0);
        if (run.look && !sheet.keepsValue) {
            EXPECT_EQ(run.look(bench.board), run.idle);
        }
    }

    void tryRefusedCodes(u32 state)
    {
        using namespace nQVDOSK100;
        tDrivenBoard bench(kModelQ318);
        tRun run(sheet, bench.board);
        reach(run, state);
        const std::string before = run.describe();
        for (const u32 code :
             {u32{kCommit}, u32{kStart}, u32{kStop}, u32{kUncommit}, u32{kArm}, u32{kDisarm}, 99u}) {
            if (std::ranges::find(sheet.rows, code, &tActionRow::code) != sheet.rows.end()) continue;
            expectError(run.control(code), -50256, sheet.unsupported, code);
            EXPECT_EQ(run.describe(), before) << code;
        }
    }

    // Somebody else has the whole board while the task is deployed.
    void tryWithoutPrimitive()
    {
        if (!sheet.watch) return;
        tDrivenBoard bench(kModelQ318);
        tRun run(sheet, bench.board);
        bench.control(nQVUJR100::tDriver::kReserveBoard);
        tearDown(run.getSupervisor());
        for (const u32 kind : {nQVDOSK110::kIsDone, nQVDOSK110::kStatus})
            run.task.getActions().registerEvent(kind, run.task.status); // by somebody else
        run.task.deploy();
        EXPECT_EQ(run.task.status.code, -50103);
        tearDown(run.getSupervisor());
        for (const u32 kind : {nQVDOSK110::kIsDone, nQVDOSK110::kStatus})
            EXPECT_EQ(run.task.getActions().getRegistrations(kind), 1u);
        for (const tActionRow& row : sheet.rows) {
            const u32 line = row.noPrimitive ? row.noPrimitive : sheet.noPrimitive;
            expectError(run.control(row.code), line ? -50004 : 0, line, row.code);
        }
        bench.control(nQVUJR100::tDriver::kReleaseBoard);

        run.task.status.clear();
        run.task.runtime->finalizeRuntime(run.task.status);
        run.deploy();
        EXPECT_EQ(run.task.status.code, 0);
        EXPECT_EQ(run.describe()[0], 'r');
    }

    // Comes whatever the set-up has reached.
    static void tearDown(iPrimitiveSupervisor& supervisor)
    {
        for (const auto step : {&iPrimitiveSupervisor::commitCancel, &iPrimitiveSupervisor::unlinkResource,
                                &iPrimitiveSupervisor::releaseResource, &iPrimitiveSupervisor::unlink}) {
            tStatus2 status;
            (supervisor.*step)(status);
            EXPECT_EQ(status.code, 0);
        }
    }

    void expectError(const tStatus2& status, i32 code, u32 line, u32 controlCode)
    {
        EXPECT_EQ(status.code, code) << "control code " << controlCode;
        EXPECT_EQ(status.getLine(), line) << "control code " << controlCode;
        if (code) {
            EXPECT_TRUE(std::string_view(status.getFile()).ends_with(sheet.name));
        }
    }

    const tActionSheet& sheet;
};
