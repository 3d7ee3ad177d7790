// Bytes of the EEPROM, straight and through the cache, and the chip's registers after each access.
#include "platform/qvvunp/simulation.h"
#include "tests/eeprom/tEEPROMBench.h"

namespace {
using EEPROMBytes = tEEPROMBench;

// The tests send bytes through the EEPROM object, straight or by way of its cache, and compare the
// simulated chip's array, the number of byte writes and the status code. Straight transfers and
// flushes need the matching access to be open, while cached writes wait in the object. Where an
// error is expected, takeCode() fetches and clears it so that the next step starts without one.
TEST_F(EEPROMBytes, AStraightWriteReachesTheChipOnce)
{
    const u32 value = 0x11223344;
    eeprom->beginWriteAccess(status);
    eeprom->writeBytes(800, 4, &value, status, kReverseBytes);
    eeprom->writeBytes(800, 4, &value, status, kReverseBytes);
    // Reversed, the value lies as 11 22 33 44 at 800; kept in the host's order it lies as 44 33 22
    // 11 at 804.
    eeprom->writeBytes(804, 4, &value, status, kKeepBytes);
    EXPECT_EQ(status.code, 0);
    // Three writes of four bytes make eight, because the second one brings what the chip already
    // has and is not sent.
    EXPECT_EQ(countByteWrites(), 8);
    const u8 expected[] = {0x11, 0x22, 0x33, 0x44, 0x44, 0x33, 0x22, 0x11};
    EXPECT_TRUE(std::ranges::equal(expected, std::span(*bytes).subspan(800, 8)));
    endAccess();

    u32 found = 0;
    eeprom->readBytes(800, 4, &found, status, kReverseBytes);
    EXPECT_EQ(found, value);
}

TEST_F(EEPROMBytes, CachedWritesWaitForTheFlush)
{
    const auto write = [&](u8 value) { eeprom->writeCachedBytes(900, 1, &value, status, kReverseBytes); };
    const auto readCached = [&] {
        u8 value = 0;
        eeprom->readCachedBytes(900, 1, &value, status, kReverseBytes);
        return value;
    };
    write(7);
    EXPECT_EQ(readCached(), 7);
    EXPECT_EQ((*bytes)[900], 0);

    eeprom->beginReadAccess(status);
    // Read access is not enough for a flush. It is refused, and the 7 stays in the cache.
    eeprom->flushCache(status);
    EXPECT_EQ(takeCode(), -50012);
    EXPECT_EQ(readCached(), 7);

    u8 straight = 1;
    eeprom->readBytes(900, 1, &straight, status, kReverseBytes);
    EXPECT_EQ(straight, 0) << "the chip's byte, and the cached one is gone";
    EXPECT_EQ(readCached(), 0);

    write(8);
    // Loading takes the chip's bytes and drops the 8 that was still waiting.
    eeprom->loadCache(status);
    EXPECT_EQ(readCached(), 0);

    write(9);
    eeprom->beginWriteAccess(status); // while read access is open
    // Loading is refused once write access has replaced read access, so the 9 survives for the
    // flush.
    eeprom->loadCache(status);
    EXPECT_EQ(takeCode(), -50009);
    eeprom->flushCache(status);
    EXPECT_EQ(status.code, 0);
    EXPECT_EQ((*bytes)[900], 9);
    EXPECT_EQ(countByteWrites(), 1);
    endAccess();
}

TEST_F(EEPROMBytes, NothingLeavesTheEEPROM)
{
    const tEEPROMBytes before = *bytes;
    eeprom->beginWriteAccess(status);
    // The first two cases pass the end at 1024 by one byte. The last two wrap in 32 bits:
    // 0xFFFFFFFF + 2 is 1 and 4 + 0xFFFFFFFF is 3, so a plain check of the sum would let them
    // through.
    const struct {
        u32 address, count;
    } cases[] = {{1024, 1}, {1020, 5}, {0xFFFFFFFF, 2}, {4, 0xFFFFFFFF}};
    for (const auto& [address, count] : cases) {
        u8 buffer[5] = {1, 2, 3, 4, 5};
        eeprom->readBytes(address, count, buffer, status, kReverseBytes);
        EXPECT_EQ(takeCode(), -50010);
        eeprom->readCachedBytes(address, count, buffer, status, kReverseBytes);
        EXPECT_EQ(takeCode(), -50010);
        EXPECT_EQ(buffer[0], 1);
        eeprom->writeBytes(address, count, buffer, status, kReverseBytes);
        EXPECT_EQ(takeCode(), -50013);
        eeprom->writeCachedBytes(address, count, buffer, status, kReverseBytes);
        EXPECT_EQ(takeCode(), -50013);
    }
    // The refused cached writes must not have left anything to flush.
    eeprom->flushCache(status);
    EXPECT_EQ(countByteWrites(), 0);
    EXPECT_EQ(*bytes, before);
}

TEST_F(EEPROMBytes, AWriteThatTimesOutIsTriedAgain)
{
    const u8 value[] = {1, 2, 3};
    eeprom->beginWriteAccess(status);
    board.faults.eepromBusy = true;
    eeprom->writeBytes(900, 1, value, status, kReverseBytes);
    EXPECT_EQ(status.getLine(), 674u);
    EXPECT_EQ(takeCode(), -50400);
    endAccess();

    (*bytes)[900] = 0; // the chip lost it
    board.faults.eepromBusy = false;
    eeprom->beginWriteAccess(status);
    // The same value must be sent again. If the failed write counted as done, the comparison with
    // known content would skip it.
    eeprom->writeBytes(900, 1, value, status, kReverseBytes);
    EXPECT_EQ((*bytes)[900], 1);

    eeprom->writeCachedBytes(910, 3, value, status, kKeepBytes);
    board.clearWrites();
    board.faults.eepromBusy = true;
    eeprom->flushCache(status);
    EXPECT_EQ(takeCode(), -50400);
    EXPECT_EQ(countByteWrites(), 1) << "the others are not tried";
    endAccess();

    (*bytes)[910] = 0;
    board.faults.eepromBusy = false;
    eeprom->beginWriteAccess(status);
    // The byte that timed out and the two that were not tried are still waiting, so one more flush
    // brings all three.
    eeprom->flushCache(status);
    EXPECT_EQ(status.code, 0);
    EXPECT_TRUE(std::ranges::equal(value, std::span(*bytes).subspan(910, 3)));
    endAccess();
}

TEST_F(EEPROMBytes, NeedTheirAccessToBeOpen)
{
    u8 value = 7;
    eeprom->writeBytes(900, 1, &value, status, kReverseBytes);
    EXPECT_EQ(takeCode(), -50012);
    eeprom->writeCachedBytes(900, 1, &value, status, kReverseBytes);
    // The cached write before it asks for no access, so the code found next is the read's.
    eeprom->readBytes(900, 1, &value, status, kReverseBytes);
    EXPECT_EQ(takeCode(), -50009);
    EXPECT_TRUE(areRegistersReachable());
}

// They belong to the tasks that run meanwhile.
TEST_F(EEPROMBytes, NeverHideTheRegistersFromOtherThreads)
{
    std::vector<u8> value(100, 0x5A);
    bool isDone = false;
    u32 reads = 0, hidden = 0;
    nSimulation::tHostThread task([&] {
        // A nonzero result means that the register could not be read while the EEPROM was in use.
        for (tStatus2 scratch; !isDone; ++reads) hidden += bus->getChip().refresh(pllStatus, scratch) != 0;
    });
    eeprom->beginWriteAccess(status);
    eeprom->writeBytes(900, 100, value.data(), status, kReverseBytes);
    // Zeros go into the cache so that a read answered from there would not return 0x5A.
    eeprom->writeCachedBytes(900, 100, std::vector<u8>(100).data(), status, kReverseBytes);
    eeprom->readBytes(900, 100, value.data(), status, kReverseBytes);
    // The task loops until this is set, so it has to come before join().
    isDone = true;
    task.join();
    EXPECT_EQ(value, std::vector<u8>(100, 0x5A)) << "from the chip";
    EXPECT_EQ(hidden, 0u);
    EXPECT_GT(reads, 100u);
    endAccess();
}

TEST_F(EEPROMBytes, AnAccessLeftOpenEndsWithTheObject)
{
    eeprom->beginWriteAccess(status);
    EXPECT_FALSE(areRegistersReachable());
    eeprom.reset();
    EXPECT_TRUE(areRegistersReachable());
    EXPECT_EQ(board.lastWrite(eepromAccess.offset), 0u);
}

TEST_F(EEPROMBytes, ASimulatedBoardHasNone)
{
    // With true as the third argument nothing reaches the board: the straight bytes read as 0,
    // while the cached 7 can still be read after the flush.
    eeprom.emplace(bus->getChip(), tEEPROMWindow{}, true, status);
    u32 value = 7;
    eeprom->beginWriteAccess(status);
    eeprom->writeBytes(0, 4, &value, status, kReverseBytes);
    eeprom->writeCachedBytes(4, 4, &value, status, kReverseBytes);
    eeprom->flushCache(status);
    eeprom->readBytes(0, 4, &value, status, kReverseBytes);
    EXPECT_EQ(value, 0u);
    eeprom->readCachedBytes(4, 4, &value, status, kReverseBytes);
    EXPECT_EQ(value, 7u);
    EXPECT_EQ(status.code, 0);
    EXPECT_EQ(countByteWrites(), 0);
}
}
