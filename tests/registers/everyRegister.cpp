// One pass over all registers of both maps, by name and by number.
#include "tests/registers/fakeBoard.h"

#include "objects/codegen/qvytr/qvytr/tCtrPair.h"
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"

#include <gtest/gtest.h>

using nQVUJRLP100::nDravik::tDravik;
using nQVUJRLP100::nDravik::tDravikLayout;
using nQVYTR100::tCtrPair;
using nQVYTR100::tCtrPairLayout;

namespace {
// Both device types offer the same names (tLayout, kOffset, board and map), so that the fixture
// below can run the same tests on either.
struct tChip {
    using tLayout = tDravikLayout;
    static constexpr u32 kOffset = 0;
    explicit tChip(tStatus2& status) : map(board.node->getBus(&status.code), open(status), status) {}
    tWindow open(tStatus2& status)
    {
        return board.node->getBus(&status.code)->openWindow(0, 0, 0, 0, &status.code);
    }
    // Must stay ahead of map, whose construction already opens a window on this board.
    tFakeBoard board;
    tDravik map;
};

struct tCounters {
    using tLayout = tCtrPairLayout;
    // The map counts its offsets from here while the board logs them from its own start, so
    // written() adds this back.
    static constexpr u32 kOffset = 0x100;
    // The map gets no pointer to the board, only its key, so the board has to exist first.
    explicit tCounters(tStatus2& status) : map(tFakeBoard::kKey, kOffset, status) {}
    tFakeBoard board;
    tCtrPair map;
};

template <class Device> struct EveryRegister : testing::Test {
    static constexpr const auto& registers = Device::tLayout::registers;
    tStatus2 status;
    // Takes status by reference and so comes after it; board and map below are references into
    // this object.
    Device device{status};
    tFakeBoard& board = device.board;
    decltype(Device::map)& map = device.map;

    // For a register 16 bits wide this is 0xFFFF.
    u32 allOnes(const tRegister& reg) { return reg.bits(0, reg.width - 1u).mask(); }
    tWrites written(const tRegister& reg, u32 value)
    {
        return {{reg.offset + Device::kOffset, reg.width, value}};
    }
};
using tDevices = testing::Types<tChip, tCounters>;
TYPED_TEST_SUITE(EveryRegister, tDevices);

TYPED_TEST(EveryRegister, ByName)
{
    for (const tRegister& reg : this->registers) {
        SCOPED_TRACE(reg.id);
        const u32 ones = this->allOnes(reg);
        if (reg.access == kRead) {
            this->board.answer = 0x87654321;
            // The answer is cut to the register's width: 0x4321 for 16 bits.
            EXPECT_EQ(this->map.refresh(reg, this->status), 0x87654321 & ones);
            EXPECT_EQ(this->map.get(reg), 0x87654321 & ones);
            continue;
        }
        if (reg.access == kWritten) {
            this->map.flush(reg, this->status); // a new map knows nothing of the hardware
            EXPECT_EQ(this->board.takeLog(), this->written(reg, 0));
            // Changes the soft copy only, so nothing reaches the board.
            this->map.set(reg, ones, this->status);
            EXPECT_EQ(this->board.takeLog(), tWrites{});
        }
        this->map.write(reg, ones, this->status);
        EXPECT_EQ(this->board.takeLog(), this->written(reg, ones));
        if (reg.access != kWritten) continue;
        // Bits outside keeps go out with the write but do not stay in the soft copy, so the forced
        // flush below does not send them again.
        EXPECT_EQ(this->map.get(reg), ones & reg.keeps);
        this->map.flush(reg, this->status);
        // The write left the copy clean, so a plain flush is silent; only the forced one writes.
        EXPECT_EQ(this->board.takeLog(), tWrites{});
        this->map.flush(reg, this->status, true);
        EXPECT_EQ(this->board.takeLog(), this->written(reg, ones & reg.keeps));
    }
    EXPECT_EQ(this->status.code, 0);
}

TYPED_TEST(EveryRegister, ByNumber)
{
    auto& map = this->map;
    tStatus2& status = this->status;
    for (const tNumberedFields& fields : TypeParam::tLayout::numberedFields) {
        const tRegister& reg = this->registers[fields.first.id];
        for (u32 i = 0; i < fields.count; ++i) {
            const u32 id = getFieldID(reg.id, fields.number + i);
            // Numbered fields lie side by side. With a first field at bit 4 and a width of 4,
            // field 2 starts at bit 12, and the largest value is 0xF0 >> 4 = 15.
            const u32 shift = fields.first.shift + i * fields.first.width;
            const u32 most = fields.first.mask() >> fields.first.shift;
            SCOPED_TRACE(testing::Message() << "register " << reg.id << " field " << fields.number + i);

            if (reg.access == kRead) {
                this->board.answer = most << shift;
                EXPECT_EQ(map.readFieldById(id, status), most);
                map.setFieldById(id, 0, status); // the soft copy only
                EXPECT_EQ(map.getFieldById(id, status), 0u);
                // A register that can only be read never waits for a flush, even after its copy
                // was changed.
                EXPECT_FALSE(map.isDirty(reg.id, status));
                tStatus2 failed;
                failed.code = -1;
                // On an error status the refresh gives all ones, in the result and in the copy,
                // whatever the board would answer.
                EXPECT_EQ(map.refreshById(id, failed), this->allOnes(reg));
                EXPECT_EQ(map.get(reg), this->allOnes(reg));
                continue;
            }
            if (reg.access == kWritten) {
                // Clears the neighbouring fields, so that the value expected below is this field
                // alone. The write itself is dropped from the log.
                map.write(reg, 0, status);
                this->board.takeLog();
                map.setFieldById(id, most, status);
                EXPECT_EQ(map.getFieldById(id, status), most);
                map.flushById(id, status);
            } else {
                map.writeFieldById(id, most, status);
            }
            EXPECT_EQ(this->board.takeLog(), this->written(reg, most << shift));
            EXPECT_EQ(status.code, 0);
            // For a field of 32 bits, most + 1 would wrap to 0, which is a valid value.
            if (most == ~0u) continue; // every value fits

            map.writeFieldById(id, most + 1, status, true);
            // Takes the error out of status as it is checked, since the next field needs a clean
            // one.
            EXPECT_EQ(std::exchange(status, {}).code, -50005);
            EXPECT_EQ(this->board.takeLog(), tWrites{});
        }
    }
    EXPECT_EQ(status.code, 0);
}
}
