// The control codes of the supervisors, one table each: tActionBench.h tells how to read and add them.
#include "source/qvtarvp/primitiveNames.h"
#include "source/qvtarvr/ao/tBaseAOGroundRefSupervisor.h"
#include "source/qvtarvr/ao/tBaseAOTimingControllerSupervisor.h"
#include "source/qvtarvr/ao/tBaseAO_DACSupervisor.h"
#include "source/qvtarvr/ao/tBaseAO_DACTransferSupervisor.h"
#include "source/qvtarvr/ao/tBaseAO_FIFOSupervisor.h"
#include "source/qvtarvr/cal/tCalPWMSupervisor.h"
#include "source/qvtarvr/dravik/ctr/tDravikFREQOUTSupervisor.h"
#include "source/qvtarvr/dravik/tDravikLineFilterSupervisor.h"
#include "source/qvtarvr/tBaseAnalogTriggerSupervisor.h"
#include "tests/supervisors/tActionBench.h"

using namespace nQVUJR100;
using enum nQVDOSK100::tActionCode;

namespace {
// What primitives without a state of their own have reached.
u32 seeFrequency(tSimulatedBoard& board) // 1 programmed, 2 on
{
    // A register that was never written counts as 0, so a fresh board reads as neither programmed
    // nor on.
    const u32 output = board.lastWrite(0x170).value_or(0);
    // Bit 15 is looked at first, so 0x8005 gives 2 and 0x0005 gives 1. The 5 is the divisor set in
    // the sheet of tDravikFREQOUTSupervisor: change one and the other has to follow, or commit no
    // longer shows as 1.
    return output >> 15 ? 2 : (output & 0xF) == 5;
}
u32 seeTrigger(tSimulatedBoard& board) // 1 programmed, 2 armed
{
    // Here 3 is the value that counts as not programmed, so it also stands in when nothing was
    // written; a default of 0 would make an untouched board look programmed.
    constexpr u32 kOff = 3;
    // The armed bit outranks the other register: with 0xA in 0x17A the result is 2 whatever 0x8C
    // holds. Without that bit, 0x8C decides between 0 and 1.
    return board.lastWrite(0x17A).value_or(0) & 8 ? 2 : board.lastWrite(0x8C).value_or(kOff) != kOff;
}
u32 seeGround(tSimulatedBoard& board)
{
    // Gives the register's last value unchanged, so the digits in the two ground sheets are what
    // was written: 1 after enable and 0 after disable, or 0 throughout where the settings disable
    // the reference.
    return board.lastWrite(0xA3).value_or(0);
}
u32 seeReference(tSimulatedBoard& board)
{
    // An empty optional is unequal to 5, so a register that was never written gives 0 without a
    // default.
    return board.lastWrite(0x40) == 5;
}
u32 seeFilters(tSimulatedBoard& board)
{
    // Any filter bit counts. The sheet expects 1 even after an uncommit from committed or running,
    // so the written filters outlast the commitment, while a stop or uncommit from ready finds 0.
    return board.lastWrite(0xB0).value_or(0) != 0;
}

// Takes the place of the settings function for sheets that need no change. The parameter is
// generic because the settings type differs from sheet to sheet, and the place must be filled
// before a see function can be passed after it.
const auto keepDefaults = [](auto&) {};

// clang-format off
std::vector<tActionSheet> getSheets()
{
    using tGround = tBaseAOGroundRefSupervisor;
    using tTiming = tBaseAOTimingControllerSupervisor;
    using tFIFO = tBaseAO_FIFOSupervisor;
    // A sheet joins a description, a function that adjusts the settings and, for primitives that
    // cannot tell their own state, a see function whose result is the digit in the cells. Take
    // kStart of the FREQ_OUT sheet: from committed it expects x2, a running supervisor and a 2
    // from seeFrequency. In c2=1 the part after the equals sign is the answer handed back. The DAC
    // transfer sheet names no resource, and its cells have no digit. A supervisor whose behaviour
    // depends on its settings has one sheet for each variant.
    return {
        sheet<tBaseAO_DACSupervisor>({
            .name = "tBaseAO_DACSupervisor", .resource = nPrimitiveName::AO_DAC,
            .noPrimitive = 248, .unsupported = 286,
            .rows = { //                       ready     committed
                {kCommit,                     {"c2"}},
                {kUncommit,                   {"r1",     "r1"}},
            }}, keepDefaults),

        sheet<tBaseAO_DACTransferSupervisor>({
            .name = "tBaseAO_DACTransferSupervisor", .unsupported = 357,
            .rows = {
                {kCommit,                     {"c"}},
                {kStop,                       {"c",      "c"}},
                {kUncommit,                   {"r",      "r"}},
            }}, [](tAO_DACTransferSettings& settings) { settings.notifyDone = 1; }),

        sheet<tFIFO>({
            .name = "tBaseAO_FIFOSupervisor", .resource = nPrimitiveName::AO_FIFO,
            .noPrimitive = 401, .unsupported = 600,
            .rows = { //                       ready     committed  armed    running
                {kCommit,                     {"c2"}},
                {kArm,                        {"",       "a3"}},
                {kStart,                      {"",       "",        "x4"}},
                {kStop,                       {"a1",     "a2",      "a3",    "a3"}},
                {kDisarm,                     {"c1",     "c2",      "c2",    "c4"}},
                {kUncommit,                   {"r1",     "r1",      "r1",    "r1"}},
                {tFIFO::kIsCommitted,         {"r1=0",   "c2=1",    "a3=0",  "x4=0"}},
                {tFIFO::kIsArmed,             {"r1=0",   "c2=0",    "a3=1",  "x4=0"}},
                {tFIFO::kIsFull,              {"r1=0",   "c2=0",    "a3=0",  "x4=0"}},
                {tFIFO::kIsEmpty,             {"r1=1",   "c2=1",    "a3=1",  "x4=1"}},
                {tFIFO::kIsHalfFull,          {"r1=0",   "c2=0",    "a3=0",  "x4=0"}},
            }},
            [](tAO_FIFOSettings& settings) {
                // The rows above let supervisor and primitive drift apart. Stop from ready gives
                // a1, so the supervisor counts as armed though the primitive has not moved, and
                // disarm from running gives c4, with the primitive still where start left it. The
                // queries ask for one exact state: kIsCommitted answers 1 in committed but 0 once
                // armed or running.
                settings.transferMode = nQVUJP100::kAOByCaller;
                settings.channels = {0, 1};
            }),

        sheet<tTiming>({
            .name = "tBaseAOTimingControllerSupervisor", .resource = nPrimitiveName::AOTiming,
            .noPrimitive = 319, .unsupported = 714,
            .rows = { //                       ready     committed  armed    running
                {kCommit,                     {"c2"}},
                {kStart,                      {"",       "x4"}},
                {kStop,                       {"c1",     "c2",      "",      "c2"}},
                {kUncommit,                   {"r1",     "r1",      "",      "r1"}},
                {tTiming::kRearmForEnd,       {"c1",     "c2",      "",      "c4"}},
                {tTiming::kRearmForGenerationEnd, {"c1", "c2",      "",      "c4"}},
                {tTiming::kStopNow,           {"c1",     "c2",      "",      "c2"}},
                {tTiming::kPause,             {"r1",     "c2",      "",      "x4"}},
                {tTiming::kResume,            {"r1",     "c2",      "",      "x4"}},
                {tTiming::kSetPeriod,         {"r1=0",   "c2=0",    "",      "x4=1"}},
                {tTiming::kIsCommitted,       {"r1=0",   "c2=1",    "",      "x4=0"}},
                {tTiming::kIsArmed,           {"r1=0",   "c2=0",    "",      "x4=0"}},
                {tTiming::kIsRunning,         {"r1=0",   "c2=0",    "",      "x4=1"}},
                {tTiming::kIsPaused,          {"r1=0",   "c2=0",    "",      "x4=0"}},
                {tTiming::kGetPosition,       {"r1=0",   "c2=0",    "",      "x4"}},
                {tTiming::kWait,              {"",       "",        "",      "x4"}},
                {tTiming::kSetTimeoutAndWait, {"",       "",        "",      "x4"}},
                {tTiming::kGetWaitInterface,  {"r1",     "c2",      "",      "x4"}},
            }},
            [](tAOTimingControllerSettings& settings) { settings.sampleMode = nQVUJP100::kAOContinuous; }),

        // The same for a task that does without the engine: answers come from the supervisor's own state.
        sheet<tTiming>({
            .name = "tBaseAOTimingControllerSupervisor", .resource = nPrimitiveName::AOTiming,
            .noPrimitive = 319, .unsupported = 714,
            .rows = { //                       ready     committed  armed    running
                {kCommit,                     {"c2"}},
                {kStart,                      {"",       "x4"}},
                {kStop,                       {"c1",     "c2",      "",      "c2"}},
                {kUncommit,                   {"r1",     "r1",      "",      "r1"}},
                {tTiming::kSetPeriod,         {"r1=0",   "c2=0",    "",      "x4=0"}},
                {tTiming::kIsCommitted,       {"r1=0",   "c2=1",    "",      "x4=0"}},
                {tTiming::kIsArmed,           {"r1=0",   "c2=1",    "",      "x4=0"}},
                {tTiming::kIsRunning,         {"r1=0",   "c2=1",    "",      "x4=0"}},
                {tTiming::kGetPosition,       {"r1=0",   "c2=0",    "",      "x4=0"}},
                {tTiming::kWait,              {"r1",     "c2",      "",      "x4"}},
                {tTiming::kSetTimeoutAndWait, {"r1",     "c2",      "",      "x4"}},
                {tTiming::kGetWaitInterface,  {"r1",     "c2",      "",      "x4"}},
            }},
            [](tAOTimingControllerSettings& settings) {
                // The same sample mode as in the sheet before, so the differences between the two
                // come from the next line alone.
                settings.sampleMode = nQVUJP100::kAOContinuous;
                // With this set, a committed supervisor answers 1 to kIsArmed and kIsRunning as
                // well, and a running one answers 0 to kIsRunning, where the sheet before expects
                // 1. kSetPeriod answers 0 even while running, and the waiting codes have
                // expectations from ready and committed too.
                settings.withoutHardware = 1;
            }),

        sheet<tGround>({
            .name = "tBaseAOGroundRefSupervisor", .resource = nPrimitiveName::AOGroundRef,
            .unsupported = 337, .keepsValue = true,
            .rows = { //                       ready     committed      line without a primitive
                {kCommit,                     {"c0"}},
                {kUncommit,                   {"r0",     "r0"}},
                {tGround::kEnable,            {"r1",     "c1"},         276},
                {tGround::kDisable,           {"r0",     "c0"},         299},
                {tGround::kIsEnabled,         {"r0=0",   "c0=0"},       322},
            }}, keepDefaults, seeGround),

        sheet<tGround>({
            .name = "tBaseAOGroundRefSupervisor", .resource = nPrimitiveName::AOGroundRef,
            .unsupported = 337,
            .rows = {
                {kCommit,                     {"c0"}},
                {kUncommit,                   {"r0",     "r0"}},
                {tGround::kEnable,            {"r0",     "c0"}},
                {tGround::kDisable,           {"r0",     "c0"}},
                {tGround::kIsEnabled,         {"r0=0",   "c0=0"}},
            }}, [](tAOGroundRefSettings& settings) { settings.groundRefDisabled = 1; }, seeGround),

        sheet<tCalPWMSupervisor>({
            .name = "tCalPWMSupervisor", .resource = nPrimitiveName::CalibrationPWM,
            .unsupported = 261, .keepsValue = true,
            .rows = {
                {tCalPWMSupervisor::kSetReferenceValue, {"r1"},         245},
            }}, keepDefaults, seeReference),

        sheet<tDravikFREQOUTSupervisor>({
            .name = "tDravikFREQOUTSupervisor", .resource = nPrimitiveName::FREQ_OUT,
            .noPrimitive = 285, .unsupported = 337,
            .rows = { //                       ready     committed  armed    running
                {kCommit,                     {"c1"}},
                {kStart,                      {"",       "x2"}},
                {kStop,                       {"c0",     "c1",      "",      "c1"}},
                {kUncommit,                   {"r0",     "r0",      "",      "r0"}},
            }}, [](tDravikFREQOUTPrimitiveSettings& settings) { settings.divisor = 5; }, seeFrequency),

        sheet<tBaseAnalogTriggerSupervisor>({
            .name = "tBaseAnalogTriggerSupervisor", .resource = nPrimitiveName::AnalogTrigger,
            .noPrimitive = 167, .unsupported = 214,
            .rows = { //                       ready     committed
                {kCommit,                     {"c1"}},
                {kArm,                        {"",       "c2"}},
                {kUncommit,                   {"r0",     "r0"}},
            }}, [](tAnalogTriggerSettings& settings) { settings.triggerSource = 2; }, seeTrigger),

        sheet<tDravikLineFilterSupervisor>({
            .name = "tDravikLineFilterSupervisor", .resource = nPrimitiveName::tDravikLineFilterPrimitive,
            .noPrimitive = 272, .unsupported = 302, .keepsValue = true,
            .rows = { //                       ready     committed  armed    running
                {kCommit,                     {"c1"}},
                {kStart,                      {"",       "x1"}},
                {kStop,                       {"c0",     "c1",      "",      "c1"}},
                {kUncommit,                   {"r0",     "r1",      "",      "r1"}},
            }},
            [](tDravikLineFilterSettings& settings) {
                // One request is enough to make the filter register nonzero at commit, which is
                // all that seeFilters looks for.
                settings.requests = {{.line = 3, .setting = kSmallFilter}};
            }, seeFilters),
    };
}
// clang-format on

TEST(SupervisorControlCodes, DoWhatTheTablesSay)
{
    for (const tActionSheet& sheet : getSheets()) {
        // Puts the supervisor's name into each failure message. The two timing sheets share a
        // name, as do the two ground sheets, so the name alone does not tell which variant failed.
        SCOPED_TRACE(sheet.name);
        // The bench is a temporary and is gone at the end of the statement, before the next sheet
        // gets its own.
        tActionBench(sheet).tryAll();
    }
}
}
