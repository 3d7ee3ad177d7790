// A board with its driver, and the calibration manager that its users get. What counts is the chip's EEPROM.
#pragma once

#include "includes/qvhavr/createAs.h"
#include "platform/qvbevfp/calibration.h"
#include "source/qvtarvr/cal/managers/tTARVEEPROMRuntimeManager.h"
#include "source/qvtarvr/cal/procedureAttributes.h"
#include "source/qvtarvr/cal/tCalibrationContext.h"
#include "tests/support/tDrivenBoard.h"

#include <bit>

// Passes control codes on, and remembers them. One of them can fail.
class tWatchedDriver final : public nQVDOSK120::tDriverProxy {
public:
    explicit tWatchedDriver(tStatus2& status) : tDriverProxy(kDevice, status) {}
    tDriverProxy* getDriver(tStatus2& status) override { return new tWatchedDriver(status); }
    void control(u32 code, iControlParameterBlock* in, iControlParameterBlock* out, tStatus2& status) override
    {
        if (status.code < 0) return;
        codes.push_back(code);
        if (codes.size() == failing)
            status.code = kFailure;
        else
            tDriverProxy::control(code, in, out, status);
    }
    static constexpr i32 kFailure = -77;
    static inline std::vector<u32> codes;
    static inline u32 failing = 0; // by its place among the codes, from 1
};

struct tSessionBench : tSimulatedTime {
    using tBytes = std::vector<u8>;
    static constexpr u32 kCommit = 0, kCancel = 1;
    static constexpr u32 kSelfBase = 400, kExternalBase = 64, kSectionLength = 336;

    explicit tSessionBench(const tModel& model = kModelQ301, std::shared_ptr<tEEPROMBytes> content = nullptr)
        : model(model), eeprom(content ? std::move(content) : calibratedEEPROM(model))
    {
        board.logsWrites = false;
        board.faults.adcGainError = 0.004;
        board.faults.adcOffset = 0.002;
        if (model.ao != tModel::kPWM) board.faults.adcCubic = 0.003;
        board.setInput(0, volts);
        tWatchedDriver::codes.clear();
        tWatchedDriver::failing = 0;
        createManager();
        expectClean();
    }

    void createManager()
    {
        constexpr char kClass[] = "nQVUJR100::tPelraCalCalibrationManager";
        manager.reset();
        manager = createAs<nQVSEK110::iCalibrationManager>(kClass, status);
        manager->initialize(&driver, status);
    }

    // In the manager's order of calls
    void open() { manager->openSession({}, handle, status); }
    void adjust() { adjust(volts); }
    void adjust(double reference)
    {
        auto* collector = nQVBRQ100::cast<nQVSEK110::iCalibrationDataCollector>(manager.get());
        nQVSEK110::tCalibrationContext context;
        context.setI32Attribute(nQVSEK110::kAdjustmentStep, 15854, status);
        context.setI32Attribute(nQVSEK110::kAdjustmentType, 14830, status);
        context.setAttribute(nQVSEK110::kReferenceVoltage,
                             nQVBIM100::tValuePtr(nQVBIM100::tValue<double>(reference)), status);
        collector->collect(context, status);
    }
    void close(u32 action) { manager->closeSession(action, handle, status); }
    void calibrateExternally()
    {
        open();
        adjust();
        const i32 code = takeCode(); // the session ends in any case
        close(code < 0 ? kCancel : kCommit);
        if (code < 0) status.code = code;
    }

    i32 takeCode() // and go on without an error
    {
        const i32 code = status.code;
        status.clear();
        return code;
    }
    void expectClean() { EXPECT_EQ(takeCode(), 0) << status.getFile() << ' ' << status.getLine(); }

    // A later write-back, by somebody who changes something else.
    void storeSomethingElse()
    {
        nQVUJR100::tTARVEEPROMRuntimeManager other;
        other.open(&driver, status);
        withEEPROM(other, nQVUJR100::kForWriting, status, [&] { other.flushCache(status); });
        expectClean();
    }

    // The chip takes some bytes, then refuses one or all. Answers whether it came to that.
    enum tRefusals : u32 { kOneByte = 1, kAllBytes = 10000 };
    template <class F> bool refusingBytes(tRefusals count, u32 first, F&& work)
    {
        constexpr u32 kStatus = 0x84, kPollsUntilTimeout = 51;
        u32 taken = 0, refusedPolls = 0;
        board.overrideRead(kStatus, 16, [&] {
            const bool refuses = taken >= first && refusedPolls < count * kPollsUntilTimeout;
            ++(refuses ? refusedPolls : taken);
            return u32{refuses};
        });
        work();
        board.overrideRead(kStatus, 16, {});
        return refusedPolls != 0;
    }

    // Nobody holds anything of the board, so tasks can run.
    void expectFree()
    {
        for (const u32 code : {5, 12, 13, 6})
            nQVDOSK120::tDriverBroker::controlDriver(kDevice, code, nullptr, nullptr, status);
        EXPECT_EQ(takeCode(), 0) << "something is still reserved";
    }

    tBytes getSection(u32 base) const
    {
        return {eeprom->begin() + base, eeprom->begin() + base + kSectionLength};
    }
    // Without the time, which changes with every session.
    tBytes getResults(u32 base) const
    {
        return {eeprom->begin() + base + 8, eeprom->begin() + base + kSectionLength};
    }
    float getFloat(u32 address) const
    {
        u32 word = 0;
        for (u32 i = 0; i < 4; ++i) word = word << 8 | (*eeprom)[address + i];
        return std::bit_cast<float>(word);
    }

    const tModel model;
    const double volts = model.aiRangeSet == 1 ? 3.9 : 7.0; // of the user's reference
    const std::shared_ptr<tEEPROMBytes> eeprom;
    tStatus2 status;
    tSimulatedDevice device{model, kDevice, status, eeprom};
    tSimulatedBoard& board = device.board;
    tWatchedDriver driver{status};
    std::unique_ptr<nQVSEK110::iCalibrationManager> manager;
    void* handle = nullptr;
};
