// The two counters of a board: all their registers, in a window of their own. The counter library reaches the
// fields by number only (tYTRCtrHelper), so neither registers nor fields have names here.
#pragma once

#include "includes/regmapsupport/tRegisterMap.h"

class iDeviceNode;

namespace nQVYTR100 {

// Describes the registers at compile time, as the template argument of tRegisterMap. The id of a
// register is also its place in the table: numberedFields takes r[n] by it, and the rows of
// tYTRCtrHelper use the same numbers, so an inserted register shifts all three. An offset does not
// identify a register. At 0xB8, for example, writes belong to register 4 and reads to register 27,
// whose bits mean something else. Where keeps is given for register 11, 0xFFF3 leaves out just
// bits 2 and 3, the strobes of the two counters.
struct tCtrPairLayout {
    // Six registers of counter 0 name the first lock and the six matching ones of counter 1 the
    // second. Register 11 holds a strobe for each counter in one word, so it names kBothLock.
    // lockCount is the highest of these numbers and has to grow with them.
    static constexpr u8 kCounter0Lock = 1, kCounter1Lock = 2, kBothLock = 3;

    // clang-format off
    static constexpr auto registers = makeRegisterTable<46>(std::array{
        // counter 0
        tRegister{.id =  0, .offset = 0x88, .width = 16},
        tRegister{.id =  1, .offset = 0x0C, .width = 16, .keeps = 0x5BE2}, // its command register
        tRegister{.id =  2, .offset = 0xB0, .width = 16, .lock = kCounter0Lock}, // one register in two layouts:
        tRegister{.id =  3, .offset = 0xB0, .width = 16, .lock = kCounter0Lock}, // a board uses the one or the other
        tRegister{.id =  4, .offset = 0xB8, .width = 16}, // interrupt B: fields 1 and 3 enable it
        tRegister{.id =  5, .offset = 0x48, .width = 16, .lock = kCounter0Lock},
        tRegister{.id =  6, .offset = 0x38, .width = 32},
        tRegister{.id =  7, .offset = 0x3C, .width = 32},
        tRegister{.id =  8, .offset = 0x34, .width = 16, .lock = kCounter0Lock},
        tRegister{.id =  9, .offset = 0xB4, .width = 16, .lock = kCounter0Lock},
        tRegister{.id = 10, .offset = 0xC0, .width = 16, .lock = kCounter0Lock},
        // both: a strobe for each
        tRegister{.id = 11, .offset = 0x90, .width = 16, .lock = kBothLock, .keeps = 0xFFF3},
        // counter 1
        tRegister{.id = 12, .offset = 0x8A, .width = 16},
        tRegister{.id = 13, .offset = 0x0E, .width = 16, .keeps = 0x5BEA},
        tRegister{.id = 14, .offset = 0xB2, .width = 16, .lock = kCounter1Lock},
        tRegister{.id = 15, .offset = 0xB2, .width = 16, .lock = kCounter1Lock},
        tRegister{.id = 16, .offset = 0xBA, .width = 16},
        tRegister{.id = 17, .offset = 0x4A, .width = 16, .lock = kCounter1Lock},
        tRegister{.id = 18, .offset = 0x40, .width = 32},
        tRegister{.id = 19, .offset = 0x44, .width = 32},
        tRegister{.id = 20, .offset = 0x36, .width = 16, .lock = kCounter1Lock},
        tRegister{.id = 21, .offset = 0xB6, .width = 16, .lock = kCounter1Lock},
        tRegister{.id = 22, .offset = 0xC2, .width = 16, .lock = kCounter1Lock},
        // interrupts: acknowledge and enable of each counter
        tRegister{.id = 23, .offset = 0x04, .width = 16, .access = kDirect},
        tRegister{.id = 24, .offset = 0x92, .width = 16},
        tRegister{.id = 25, .offset = 0x06, .width = 16, .access = kDirect},
        tRegister{.id = 26, .offset = 0x96, .width = 16},
        // status of counter 0; 29 and 30, 32 and 33 are the halves of 28 and 31
        tRegister{.id = 27, .offset = 0xB8, .width = 16, .access = kRead},
        tRegister{.id = 28, .offset = 0x10, .width = 32, .access = kRead},
        tRegister{.id = 29, .offset = 0x10, .width = 16, .access = kRead},
        tRegister{.id = 30, .offset = 0x12, .width = 16, .access = kRead},
        tRegister{.id = 31, .offset = 0x18, .width = 32, .access = kRead},
        tRegister{.id = 32, .offset = 0x18, .width = 16, .access = kRead},
        tRegister{.id = 33, .offset = 0x1A, .width = 16, .access = kRead},
        tRegister{.id = 34, .offset = 0x04, .width = 16, .access = kRead},
        // status of both
        tRegister{.id = 35, .offset = 0x36, .width = 16, .access = kRead},
        tRegister{.id = 36, .offset = 0x3A, .width = 16, .access = kRead},
        tRegister{.id = 37, .offset = 0x08, .width = 16, .access = kRead},
        // status of counter 1
        tRegister{.id = 38, .offset = 0xBA, .width = 16, .access = kRead},
        tRegister{.id = 39, .offset = 0x14, .width = 32, .access = kRead},
        tRegister{.id = 40, .offset = 0x14, .width = 16, .access = kRead},
        tRegister{.id = 41, .offset = 0x16, .width = 16, .access = kRead},
        tRegister{.id = 42, .offset = 0x1C, .width = 32, .access = kRead},
        tRegister{.id = 43, .offset = 0x1C, .width = 16, .access = kRead},
        tRegister{.id = 44, .offset = 0x1E, .width = 16, .access = kRead},
        tRegister{.id = 45, .offset = 0x06, .width = 16, .access = kRead},
    });

    // A short name that keeps the rows below readable; it has to follow the table that it refers
    // to.
    static constexpr const auto& r = registers;
    // Each row gives a first number, the field that gets it and, optionally, how many fields of
    // that width follow one another from there. {3, r[5].bits(2, 6), 2} makes bits 2 to 6 field 3
    // and bits 7 to 11 field 4; {5, r[5].bit(12), 4} then makes bits 12 to 15 fields 5 to 8.
    // Numbers start again in each register, so a field is known only by register and number
    // together. Gaps are deliberate to the numbering: register 1 has no field 4, and bit 3 stays
    // without a number.
    static constexpr tNumberedFields numberedFields[] = {
        // counter 0
        {1, r[0].bits(0, 7)},
        {1, r[1].bit(0), 3}, {5, r[1].bit(4)}, {6, r[1].bits(5, 6)}, {7, r[1].bit(7), 9},
        {1, r[2].bits(0, 2)}, {3, r[2].bit(4)}, {4, r[2].bits(5, 6)}, {5, r[2].bit(7)}, {6, r[2].bits(8, 10)},
            {8, r[2].bit(12), 3},
        {1, r[3].bits(0, 2)}, {3, r[3].bit(4)}, {4, r[3].bits(5, 6)}, {5, r[3].bit(7)}, {6, r[3].bits(8, 12)},
            {7, r[3].bit(13), 3},
        {1, r[4].bit(0), 3},
        {1, r[5].bit(0), 2}, {3, r[5].bits(2, 6), 2}, {5, r[5].bit(12), 4},
        {1, r[6].bits(0, 31)},
        {1, r[7].bits(0, 31)},
        {1, r[8].bits(0, 1)}, {2, r[8].bit(2)}, {3, r[8].bits(3, 4), 2}, {5, r[8].bit(7)}, {6, r[8].bits(8, 9), 2},
            {8, r[8].bit(12), 4},
        {1, r[9].bit(0)}, {3, r[9].bits(7, 11)}, {5, r[9].bit(13), 3},
        {1, r[10].bits(0, 4), 3},
        // both
        {2, r[11].bit(2), 2},
        // counter 1
        {1, r[12].bits(0, 7)},
        {1, r[13].bit(0), 3}, {5, r[13].bit(4)}, {6, r[13].bits(5, 6)}, {7, r[13].bit(7), 9},
        {1, r[14].bits(0, 2)}, {3, r[14].bit(4)}, {4, r[14].bits(5, 6)}, {5, r[14].bit(7)}, {6, r[14].bits(8, 10)},
            {8, r[14].bit(12), 3},
        {1, r[15].bits(0, 2)}, {3, r[15].bit(4)}, {4, r[15].bits(5, 6)}, {5, r[15].bit(7)}, {6, r[15].bits(8, 12)},
            {7, r[15].bit(13), 3},
        {1, r[16].bit(0), 3},
        {1, r[17].bit(0), 2}, {3, r[17].bits(2, 6), 2}, {5, r[17].bit(12), 4},
        {1, r[18].bits(0, 31)},
        {1, r[19].bits(0, 31)},
        {1, r[20].bits(0, 1)}, {2, r[20].bit(2)}, {3, r[20].bits(3, 4), 2}, {5, r[20].bit(7)},
            {6, r[20].bits(8, 9), 2}, {8, r[20].bit(12), 4},
        {1, r[21].bit(0)}, {3, r[21].bits(7, 11)}, {5, r[21].bit(13), 3},
        {1, r[22].bits(0, 4), 3},
        // interrupts: 5 acknowledges A, 6 acknowledges B; 2 enables A
        {2, r[23].bit(5), 2}, {5, r[23].bit(14), 2},
        {2, r[24].bit(6)}, {4, r[24].bit(8)},
        {2, r[25].bit(1), 2}, {5, r[25].bit(14), 2},
        {2, r[26].bit(9), 2},
        // status of counter 0: field 4 of 27 is interrupt B, field 3 of 34 is interrupt A
        {2, r[27].bit(13), 3},
        {1, r[28].bits(0, 31)}, {1, r[29].bits(0, 15)}, {1, r[30].bits(0, 15)},
        {1, r[31].bits(0, 31)}, {1, r[32].bits(0, 15)}, {1, r[33].bits(0, 15)},
        {2, r[34].bit(2), 2}, {5, r[34].bit(15)},
        // status of both
        {1, r[35].bit(0), 4}, {6, r[35].bit(12)},
        {1, r[36].bit(0), 2}, {4, r[36].bit(12), 4},
        {1, r[37].bit(0), 16},
        // status of counter 1
        {2, r[38].bit(13), 3},
        {1, r[39].bits(0, 31)}, {1, r[40].bits(0, 15)}, {1, r[41].bits(0, 15)},
        {1, r[42].bits(0, 31)}, {1, r[43].bits(0, 15)}, {1, r[44].bits(0, 15)},
        {2, r[45].bit(2), 2}, {5, r[45].bit(15)},
    };
    // clang-format on

    static constexpr u8 lockCount = kBothLock;
    static constexpr bool ignoresIdleFlush = false;
    // The constructor of tCtrPair reports a missing bus through this source as well.
    static constexpr tErrorSource source{"objects/codegen/qvytr/qvytr/tCtrPair", "qvytrp"};
    // Fixed numbers that do not move when the code is edited, like the 342 in the constructor.
    // Some operations share one, such as 401 for flushById, setFieldById and writeFieldById, so
    // the number alone does not tell which of them was running.
    static constexpr tRegisterMapLines lines{.getRegisterOffset = 426,
                                             .isDirty = 224,
                                             .markDirty = 237,
                                             .clearDirty = 250,
                                             .getRegister = 426,
                                             .flushById = 401,
                                             .setFieldById = 401,
                                             .writeFieldById = 401,
                                             .flush = 20,
                                             .refresh = 25,
                                             .setField = 32,
                                             .writeField = 40,
                                             .getField = 46,
                                             .readField = 53,
                                             .badField = 71,
                                             .badValue = 76};
};

// Joins the register map to the bus it works on and holds that bus for its whole life. A
// tYTRCtrHelper keeps a plain reference to the pair, and the interrupt dispatcher one to the
// helper, so the pair must be destroyed after both.
class tCtrPair final : public tRegisterMap<tCtrPairLayout> {
public:
    // The window begins at an offset in the registers of the board with this key. After an error the object
    // can only be destroyed.
    tCtrPair(u32 deviceKey, u32 windowOffset, tStatus2& status);
    // Also right after a constructor that stopped early: a bus that was never obtained is still
    // null and is not released.
    ~tCtrPair();

private:
    // Kept because the bus has to go back to the node that lent it. It is set before bus, so a bus
    // that is not null implies a node.
    iDeviceNode* node = nullptr;
    // Null until the node has handed it out; the destructor takes this as the sign that there is
    // something to release.
    iBus* bus = nullptr;
};

}
