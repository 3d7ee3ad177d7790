// One simulated board: what the module takes for hardware, and what a test sets, sees and breaks.
//
//     tSimulatedBoard board(kModelQ318, calibratedEEPROM(kModelQ318));
//     nSimulation::addBoard({.key = 1, .productID = kModelQ318.productID, .model = &board});
//     board.setInput(0, [](u64 time) { return std::sin(time * 1e-6); });
//
// Times are simulated nanoseconds, analog values volts (amperes on current outputs).
#pragma once

#include "platform/bus/iBoardModel.h"

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

struct tModel {
    u32 productID;
    u32 adcBits;
    u32 aiRangeSet;
    u32 aoChannels;
    enum { kNone, kVolts, kAmperes, kPWM } ao;
    u32 aoFIFODepth;
    u32 cdioWidth; // bytes; 0: no correlated digital
    bool fixedPorts;
    u32 dmaChannels;
};

// clang-format off
//                                    id      ADC range AO              FIFO  CDIO fixed  DMA
inline constexpr tModel kModelQ301 {0x7171, 16,  1,   2, tModel::kPWM,        0, 0, true,  3};
inline constexpr tModel kModelQ307 {0x70AF, 16,  2,   2, tModel::kVolts,   8191, 1, false, 6};
inline constexpr tModel kModelQ316 {0x727B, 16,  2,   2, tModel::kAmperes, 8191, 0, true,  4};
inline constexpr tModel kModelQ318 {0x70B8, 16,  3,   2, tModel::kVolts,   8191, 1, false, 6};
inline constexpr tModel kModelQ325 {0x70AC, 18,  3,   4, tModel::kVolts,   8191, 4, false, 6};
inline constexpr std::array kModels {kModelQ301, kModelQ307, kModelQ316, kModelQ318, kModelQ325};
// clang-format on

// The EEPROM's bytes outlive a board that is built anew.
using tEEPROMBytes = std::array<u8, 1024>;
std::shared_ptr<tEEPROMBytes> blankEEPROM();                         // all 0
std::shared_ptr<tEEPROMBytes> setUpEEPROM(const tModel& model);      // header and addresses, never calibrated
std::shared_ptr<tEEPROMBytes> calibratedEEPROM(const tModel& model); // exactly the board's own converters
// Calibrated, with another board's id; the maker's tag text makes the module accept it nevertheless.
std::shared_ptr<tEEPROMBytes> foreignEEPROM(const tModel& model, std::u16string_view tag = {});

namespace nBoard {
struct tBoardParts;
}

class tSimulatedBoard : public iBoardModel {
public:
    using tSignal = std::function<double(u64 time)>;

    tSimulatedBoard(const tModel& model, std::shared_ptr<tEEPROMBytes> eeprom);
    ~tSimulatedBoard() override;
    tSimulatedBoard(const tSimulatedBoard&) = delete;
    tSimulatedBoard& operator=(const tSimulatedBoard&) = delete;

    // the bus side
    u32 read(tBusSpace space, u32 offset, u32 width) override;
    void write(tBusSpace space, u32 offset, u32 width, u32 value) override;
    bool isInterruptAsserted() override;
    u32 getDMARequest(i32 channel) override;
    u32 readDMA(i32 channel, void* data, u32 byteCount) override;
    u32 writeDMA(i32 channel, const void* data, u32 byteCount) override;

    // What the module did. Registers are written through soft copies: an unchanged value never arrives.
    struct tWrite {
        u64 time;
        tBusSpace space;
        u32 offset, bits, value; // bits: 8, 16 or 32
    };
    std::vector<tWrite> writes;
    bool logsWrites = true; // off in long runs
    void clearWrites() { writes.clear(); }
    std::optional<u32> lastWrite(u32 offset, tBusSpace space = tBusSpace::chip) const;

    // Answers in place of the board; an empty function ends it.
    void overrideRead(u32 offset, u32 bits, std::function<u32()> answer, tBusSpace space = tBusSpace::chip);

    // Analog signals; all 0 until set. Channels count as on the chip.
    void setInput(u32 channel, tSignal volts);
    void setInput(u32 channel, double volts);
    void setSense(tSignal volts);
    void setSense(double volts);
    void setAPFI(u32 line, tSignal volts);
    void setAPFI(u32 line, double volts);
    void setTemperature(double celsius);

    // Digital levels from outside; a line that the board drives shows them once it is an input.
    void setLines(u32 mask, u32 levels); // port 0
    void setPFI(u32 mask, u32 levels);
    void setSerialInput(u8 byte); // from the signal conditioning: bit 0 is also its line 4

    // Edges on a signal from outside, by its selector code:
    // 1 to 10 PFI0 to PFI9, 21 to 26 PFI10 to PFI15, 11 to 17 KLAV0 to KLAV6, 27 KLAV7.
    void pulse(u32 code);
    void clockSignal(u32 code, u64 period, u32 count); // the first after one period; count 0 stops the clock

    enum tEvent {
        kAIOverflow,
        kAIOverrun,
        kAOFIFOError0,
        kAOFIFOError1,
        kAOFIFOError2,
        kAOFIFOError3,
        kCDIOverrun,
        kCDIBufferError,
        kCDOOverrun,
        kCDOBufferError,
        kCounter0A,
        kCounter0B,
        kCounter1A,
        kCounter1B
    };
    void inject(tEvent event);

    // What leaves the board.
    double getOutput(u32 channel) const;
    u32 getLines() const; // pins of port 0
    u32 getPFI() const;
    struct tUpdate {
        u64 time;
        std::array<double, 4> values;
    };
    struct tLineUpdate {
        u64 time;
        u32 levels;
    };
    bool recordsOutputs = false;
    std::vector<tUpdate> outputs;         // one for each AO update
    std::vector<tLineUpdate> lineOutputs; // one for each sample that correlated output puts on the lines

    struct tFaults {
        bool pllNeverLocks = false;
        bool eepromBusy = false;
        bool dacBusy = false;
        bool aoEngineBusy = false;
        double adcGainError = 0; // these three are fractions of full scale, sensible below 0.01
        double adcOffset = 0;
        double adcCubic = 0;
        double dacFullScale = 1.024; // of voltage outputs: share of the range at the last code
    } faults;

private:
    std::unique_ptr<nBoard::tBoardParts> parts_; // one struct for each function of the board: parts.h
};
