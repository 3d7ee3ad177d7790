/*
 * Serves the EEPROM's bytes through a window of the chip and builds the images a board can start
 * with. The images build on each other: blank, then header, then calibration, then a foreign id.
 * Bytes are shared with whoever passed them in, so what is written stays after the board is gone.
 */
#include "platform/board/parts.h"

#include <bit>

using namespace nBoard;

constexpr u32 kWindow = 0x400; // where the bytes show in the chip's window

tEEPROM::tEEPROM(tBoardParts& all, std::shared_ptr<tEEPROMBytes> given)
    : all(all), bytes(given ? std::move(given) : blankEEPROM())
{
}

// No register of the chip answers meanwhile: all ones, so that a forgotten restore shows.
u32 tEEPROM::read(u32 offset, u32 width) const
{
    // The subtraction is unsigned: an offset below the window wraps to a huge value, so one
    // comparison checks both ends.
    return width == 8 && offset - kWindow < bytes->size() ? (*bytes)[offset - kWindow] : 0xFFFFFFFF;
}

void tEEPROM::write(u32 offset, u32 width, u32 value)
{
    const bool isWritable = all.written.get(kEEPROMWriteAccess) != 0;
    // Without write access the byte is dropped silently, and the EEPROM does not become busy.
    if (!isWritable || width != 8 || offset - kWindow >= bytes->size()) return;
    (*bytes)[offset - kWindow] = static_cast<u8>(value);
    busyReads = 3;
}

u32 tEEPROM::readBusy()
{
    // The fault leaves busyReads alone, so a write's own count still runs down once it is lifted.
    if (all.board.faults.eepromBusy) return 1;
    if (busyReads == 0) return 0;
    --busyReads;
    return 1;
}

// Start images. Values lie most significant byte first.

static void put16(tEEPROMBytes& bytes, u32 address, u32 value)
{
    bytes[address] = static_cast<u8>(value >> 8);
    bytes[address + 1] = static_cast<u8>(value);
}

static void putFloat(tEEPROMBytes& bytes, u32 address, double value)
{
    const auto word = std::bit_cast<u32>(static_cast<float>(value));
    put16(bytes, address, word >> 16);
    // put16() keeps only the low 16 bits, so the word needs no mask: 1.0 becomes 3F 80 00 00.
    put16(bytes, address + 2, word);
}

static void putStraightLine(tEEPROMBytes& bytes, u32 address, u32 order)
{
    bytes[address] = static_cast<u8>(order);
    // The order byte is followed by four floats, coefficient 1 at 5; a block is 17 bytes. The
    // zeros are not written, so the image must be blank there.
    putFloat(bytes, address + 5, 1); // of the coefficients 0, 1, 0, 0
}

// The parts follow without gaps: four blocks of 17 from 16 end at 84, seven ranges of 8 at 140,
// and four channels of 49 at 336, the length given in the header.
static void putCalibration(tEEPROMBytes& bytes, u32 section, const tModel& model)
{
    constexpr double kInputRanges[] = {10, 5, 2, 1, 0.5, 0.2, 0.1};
    constexpr double kOutputRanges[] = {10, 5, 2, 1};

    putFloat(bytes, section + 12, model.aiRangeSet == 1 ? 3.75 : 5.0); // reference voltage
    for (u32 kind = 0; kind < 4; ++kind) putStraightLine(bytes, section + 16 + 17 * kind, 3);
    u32 address = section + 84;
    for (const double range : kInputRanges) {
        // With 16 bits, the range of 10 V gives 10 / 32768, about 0.305 mV a code.
        putFloat(bytes, address, range / (1u << (model.adcBits - 1))); // volts a code; offset 0
        address += 8;
    }
    for (u32 channel = 0; channel < 4; ++channel) {
        address = section + 140 + 49 * channel;
        putStraightLine(bytes, address, 1);
        address += 17;
        for (const double range : kOutputRanges) {
            switch (model.ao) { // codes a volt or ampere, and the code of 0
            case tModel::kPWM:
                putFloat(bytes, address, 6400);
                putFloat(bytes, address + 4, 32768);
                break;
            case tModel::kAmperes: putFloat(bytes, address, 65535 / 0.0204); break;
            // The nominal range takes 32000 codes, so 32768 would be 1.024 times the range, the
            // default of dacFullScale.
            default: putFloat(bytes, address, 32000 / range);
            }
            address += 8;
        }
    }
}

std::shared_ptr<tEEPROMBytes> blankEEPROM()
{
    return std::make_shared<tEEPROMBytes>();
}

// At 336 bytes each, the sections end at 400 and 736, where the first text begins.
constexpr u32 kSections[] = {64, 400};

std::shared_ptr<tEEPROMBytes> setUpEEPROM(const tModel& model)
{
    // addresses and lengths: texts, the two calibration sections, one more text
    constexpr u32 kHeader[] = {736, 20, kSections[0], 336, kSections[1], 336, 756, 10};
    auto bytes = blankEEPROM();
    put16(*bytes, 0, model.productID);
    u32 address = 16;
    for (const u32 word : kHeader) {
        put16(*bytes, address, word);
        address += 2;
    }
    return bytes;
}

std::shared_ptr<tEEPROMBytes> calibratedEEPROM(const tModel& model)
{
    auto bytes = setUpEEPROM(model);
    for (const u32 section : kSections) putCalibration(*bytes, section, model);
    return bytes;
}

std::shared_ptr<tEEPROMBytes> foreignEEPROM(const tModel& model, std::u16string_view tag)
{
    auto bytes = calibratedEEPROM(model);
    // The XOR changes any id: 0x70B8 becomes 0x2AE2.
    put16(*bytes, 0, model.productID ^ 0x5A5A);
    u32 address = 746;
    // Five letters fill the 10 bytes up to 756; more would run into the next text.
    for (const char16_t letter : tag.substr(0, 5)) {
        put16(*bytes, address, letter);
        address += 2;
    }
    return bytes;
}
