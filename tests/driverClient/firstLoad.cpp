// What the framework's start-up does to a board's EEPROM and to the configuration store.
#include "tests/driverClient/tClientBench.h"

#include <bit>
#include <cstring>

namespace {
TEST(FirstLoad, SetsUpABlankEEPROMOnce)
{
    tClientBench bench(blankEEPROM());
    EXPECT_EQ(bench.load(), 0);
    tEEPROMBytes expected = *setUpEEPROM(kModelQ318);
    constexpr u32 kPasswords = 736, kSecondPassword = 746;
    expected[kPasswords + 1] = expected[kSecondPassword + 1] = 'Q';
    expected[kPasswords + 3] = expected[kSecondPassword + 3] = 'V';
    expected[kSecondPassword + 5] = 'U';
    expected[kSecondPassword + 7] = 'J';
    // The power-up states are signed as soon as the board is built.
    for (const u32 signature : {907, 915, 929, 957}) expected[signature] = (*bench.bytes)[signature];
    EXPECT_EQ(*bench.bytes, expected);

    bench.unload();
    bench.board.logsWrites = true;
    EXPECT_EQ(bench.load(), 0);
    EXPECT_EQ(std::ranges::count_if(bench.board.writes,
                                    [](const auto& write) {
                                        return write.space == tBusSpace::chip && write.bits == 8 &&
                                               write.offset >= 0x400;
                                    }),
              0);
}

// One byte after another is not written in time. The next start finds out what is missing.
TEST(FirstLoad, IsMadeUpForAfterAnError)
{
    constexpr u32 kEEPROMStatus = 0x84, kReadsUntilTimeout = 60;
    const auto complete = blankEEPROM();
    EXPECT_EQ(tClientBench(complete).load(), 0);

    for (u32 failing = 0;; ++failing) {
        tClientBench bench(blankEEPROM());
        u32 read = 0;
        bench.board.overrideRead(kEEPROMStatus, 16, [&]() -> u32 {
            const u32 current = read++;
            return current >= failing && current < failing + kReadsUntilTimeout;
        });
        const i32 code = bench.load();
        if (code == 0) {
            EXPECT_GT(failing, 20u);
            break;
        }
        EXPECT_EQ(code, -50400);
        bench.unload();
        EXPECT_EQ(bench.load(), 0);
        EXPECT_EQ(*bench.bytes, *complete) << failing;
    }
}

// The process is killed before the header is whole.
TEST(FirstLoad, IsMadeUpForAfterAKill)
{
    constexpr u32 kBytes = 0x400, kHeaderEnd = 0x41F;
    const auto complete = blankEEPROM(), left = blankEEPROM();
    std::vector<tSimulatedBoard::tWrite> writes;
    {
        tClientBench bench(complete);
        bench.board.logsWrites = true;
        EXPECT_EQ(bench.load(), 0);
        writes = bench.board.writes;
    }
    for (const auto& write : writes) {
        if (write.space != tBusSpace::chip || write.bits != 8 || write.offset < kBytes) continue;
        if (write.offset == kHeaderEnd) return;
        (*left)[write.offset - kBytes] = static_cast<u8>(write.value);
        tClientBench bench(std::make_shared<tEEPROMBytes>(*left));
        EXPECT_EQ(bench.load(), 0);
        EXPECT_EQ(*bench.bytes, *complete) << "after " << write.offset - kBytes;
    }
    ADD_FAILURE() << "no header";
}

// No room for a text: such a header ends as one that was never finished. One byte behind it tells them apart.
TEST(FirstLoad, KeepsWhatABoardHasBehindItsHeader)
{
    constexpr u32 kHeaderEnd = 0x1F, kPasswordsEnd = 756;
    for (const u32 address : {kHeaderEnd + 1, 484u, kPasswordsEnd - 1}) {
        SCOPED_TRACE(address);
        tClientBench bench(setUpEEPROM(kModelQ318));
        (*bench.bytes)[kHeaderEnd] = 0;
        (*bench.bytes)[address] = 1;
        const tEEPROMBytes before = *bench.bytes;
        EXPECT_EQ(bench.load(), 0);
        EXPECT_TRUE(std::equal(before.begin(), before.begin() + kPasswordsEnd, bench.bytes->begin()));
    }
}

TEST(FirstLoad, CopiesTheCalibrationIntoTheStore)
{
    tClientBench bench;
    EXPECT_EQ(bench.load(), 0);
    const std::vector<u8>& value = bench.calibration->value;
    ASSERT_EQ(value.size(), 344u);
    const auto getFloat = [&](u32 word) {
        u32 bits = 0;
        std::memcpy(&bits, &value[4 * word], 4);
        return std::bit_cast<float>(bits);
    };
    EXPECT_EQ(value[0], 3) << "order of the first input polynomial";
    EXPECT_EQ(getFloat(1), 0);
    EXPECT_EQ(getFloat(2), 1);
    EXPECT_EQ(getFloat(20), 0.1f / 32768) << "volts a code, smallest range first";
    EXPECT_EQ(getFloat(32), 10.0f / 32768);
    EXPECT_EQ(value[4 * 34], 1) << "order of the first output polynomial";
    EXPECT_EQ(getFloat(34 + 5), 32000.0f) << "codes a volt";
    EXPECT_EQ(getFloat(34 + 3 * 13 + 11), 3200.0f) << "last output, largest range";
}

TEST(FirstLoad, FailsForABoardThatTheStoreDoesNotKnow)
{
    tClientBench bench;
    nSimulation::getHolqStore()->lists[kHolqMembers][0]->lists.clear();
    EXPECT_EQ(bench.load(), -50303);
    bench.unload();
    nSimulation::getHolqStore()->lists.clear();
    EXPECT_EQ(bench.load(), -50401);
}
}
