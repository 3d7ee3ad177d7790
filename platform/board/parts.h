// The functions of the simulated board, one struct each, and the registers through which they are driven.
#pragma once

#include "platform/board/board.h"
#include "platform/qvvunp/simulation.h"
#include "platform/qvvunp/tMachineMemory.h"

#include <algorithm>
#include <utility>

namespace nBoard {
// A register of the chip is an offset and a width: the 32-bit register at 0xC0 is another one than the 8-bit
// register at 0xC0, and most offsets carry one register to write and another to read.
constexpr u32 kChipSize = 0x400;
constexpr u32 chipRegister(u32 offset, u32 bits)
{
    return (bits >> 4) * kChipSize + offset;
}
constexpr u32 r8(u32 offset)
{
    return chipRegister(offset, 8);
}
constexpr u32 r16(u32 offset)
{
    return chipRegister(offset, 16);
}
constexpr u32 r32(u32 offset)
{
    return chipRegister(offset, 32);
}

// clang-format off
enum tWriteRegister : u32 {
    // set-up
    kReset             = r16(0x190), // .0 analog input, .1 analog output
    kStaticAIControl4  = r8(0x264),  // .0 output c: reference / 5; one register for each output
    kFixedPortEnable   = r8(0x267),
    kEEPROMWriteAccess = r16(0x82),

    // interrupts
    kInterruptControl  = r16(0x176), // .11 group A, .15 group B
    kAcknowledgeA      = r16(0x104),
    kAcknowledgeB      = r16(0x106),
    kEnableA           = r16(0x192), // .7 AI FIFO
    kEnableB           = r16(0x196), // .8 AO FIFO
    kEnableC           = r8(0x88),   // .0
    kCounter0Setup     = r16(0x1B8), // .0 and .2: its B interrupt
    kCounter1Setup     = r16(0x1BA),
    kAOFIFOErrorEnable = r8(0xA0),
    kAOFIFOErrorClear  = r8(0xA1),

    // analog input
    kAICommand         = r16(0x110),
    kAITrigger         = r16(0x108), // .0 start, .2 one scan clock
    kAIMode            = r16(0x118), // .0 one record, .1 endless, .4 .5 polarities, .6-.10 timebase, .11-.15 convert clock
    kAIMode2           = r16(0x11A), // .12 repeated entries, .13 pre-trigger scans
    kAIScanSource      = r16(0x17C), // .0-.4 scan clock, .15 polarity, .7-.11 end of scan
    kAIStartSource     = r16(0x17E), // .0-.4 start, .15 polarity, .7-.11 reference trigger, .14 polarity
    kAIPauseAndFIFO    = r16(0x1AE), // .0-.4 pause, .5 polarity, .6-.7 FIFO condition, .11 convert timebase
    kAIFirstScan       = r32(0x11C),
    kAIScanPeriod      = r32(0x120),
    kAIFirstConvert    = r32(0x12C),
    kAIConvertPeriod   = r32(0x130),
    kAIScanCount       = r32(0x124),
    kAIPretriggerCount = r32(0x128),
    kAIRepeats         = r16(0x180),
    kAIFIFOClear       = r16(0x1A6),
    kAIListEntry       = r16(0x5E),
    kAIListClear       = r16(0x1A4),
    kCalibrationSource = r32(0x218), // .31 on
    kCalibrationPWM    = r32(0x40),  // low ticks, high ticks

    // analog output
    kAOCommand         = r16(0x112),
    kAOTrigger         = r16(0x10A), // .0 start, .7 other period, .14 raise the end event too
    kAOMode            = r16(0x14C), // .1 endless, .3 .4 polarities, .6-.10 timebase, .11-.15 update clock
    kAOMode2           = r16(0x14E), // .7 period register, .13 go round, .14-.15 FIFO condition
    kAOPauseAndOrder   = r16(0x1AC), // .3 polarity, .6-.9 channels - 1, .10-.14 pause, .15 on
    kAOPause           = r16(0x18C), // .1
    kAOStartSource     = r16(0x186), // .0-.4 start, .13 polarity
    kAODMA             = r16(0x184), // .12 requests on
    kAOPasses          = r32(0x158),
    kAOSamples         = r32(0x160),
    kAOPeriod          = r32(0x150),
    kAOOtherPeriod     = r32(0x154),
    kAOFIFOData        = r32(0xA4),
    kAOFIFOClear       = r16(0x1A8),
    kAOOrder           = r8(0xC2),   // + 4 k: position of channel k in a sample set
    kDACConfiguration  = r8(0xC3),   // + 4 c: .0-.2 offset, .3-.5 reference
    kDACData           = r32(0xC0),  // + 4 c
    kPWMCoarse         = r16(0x44),  // + 2 c
    kPWMFine           = r16(0x48),  // + 2 c

    // correlated digital
    kCDOData           = r32(0x220),
    kCDIOCommand       = r32(0x224),
    kCDIMode           = r32(0x228), // .0-.5 clock, .10 polarity, .11 FIFO condition
    kCDOMode           = r32(0x22C),

    // digital lines
    kLineDirection     = r32(0x28),
    kLineOutput        = r32(0x24),
    kCDOLines          = r32(0x234),
    kPFIDirection      = r16(0x172),
    kPFIOutput         = r16(0x1DE),
    kPFISelect         = r16(0x1D0), // + 2 (i / 3): 5 bits for each line
    kKLAVDirection     = r16(0x174), // .8-.15
    kKLAVSelectA       = r16(0x19E), // 4 bits for each of lines 0 to 3
    kKLAVSelectB       = r16(0x1A0), // lines 4 to 7
    kSerialControl     = r8(0x13),   // .6 start, .7 on
    kSerialData        = r8(0x11),
    kRisingEdges       = r32(0x240),
    kFallingEdges      = r32(0x244),
    kArmLines          = r32(0x248),
    kDisarmLines       = r32(0x24C),
    kClearChanged      = r32(0x250),
    kClearMissed       = r32(0x254),

    // clocks and analog trigger
    kFrequencyOutput   = r16(0x170), // .0-.3 divisor, .14 100 kHz, .15 on
    kPLLEnable         = r16(0x1C4), // .5 .6
    kPLLRun            = r16(0x1C6), // .12
    kComparatorSource  = r8(0x8C),
    kComparatorMode    = r16(0x17A), // .0-.2 mode, .3 armed
    kComparatorLow     = r16(0x44),
    kComparatorHigh    = r16(0x46),

    // DMA channel selects
    kAnalogDMA         = r8(0x09),   // .0-.3 input, .4-.7 output
    kCorrelatedDMA     = r8(0x07),
};

enum tReadRegister : u32 {
    kStatusA           = r16(0x104),
    kStatusB           = r16(0x106),
    kStatusC           = r8(0x88),
    kJointStatus1      = r16(0x136), // .15 moves after the last scan
    kJointStatus2      = r16(0x13A), // .5 output engine busy
    kCounter0Status    = r16(0x1B8),
    kCounter1Status    = r16(0x1BA),
    kAIFIFO16          = r16(0x1C),
    kAIFIFO32          = r32(0x1C),
    kDACBusy           = r8(0xA0),
    kAOFIFOErrors      = r8(0xA1),
    kAOUpdates         = r32(0x120),
    kAOPassesLeft      = r32(0x124),
    kAOSamplesLeft     = r32(0x128),
    kAOStatus          = r16(0x10C), // .6 period register in use
    kCDIData           = r32(0x220),
    kCDIOStatus        = r32(0x224),
    kLinePins          = r32(0x24),
    kPFIPins           = r16(0x1DC),
    kSerialBusy        = r8(0x07),
    kSerialInput       = r8(0x09),
    kChangedLines      = r32(0x240),
    kMissedLines       = r32(0x244),
    kPLLStatus         = r16(0x1C8),
    kEEPROMBusy        = r16(0x84),
};
// clang-format on

// What was last written to each register of the chip; the functions take their settings from here.
class tWrittenRegisters {
public:
    u32& operator[](u32 reg) { return values_[reg]; }
    u32 get(u32 reg) const { return values_[reg]; }
    u32 get(u32 reg, u32 lowBit, u32 count) const { return values_[reg] >> lowBit & ((1u << count) - 1); }
    bool isSet(u32 reg, u32 bit) const { return values_[reg] >> bit & 1; }
    u32 getCount(u32 reg) const { return values_[reg] + 1; } // count registers hold the count - 1
    u32 getPeriod(u32 reg) const { return std::max(getCount(reg), 1u); }

private:
    std::array<u32, 3 * kChipSize> values_{};
};

// Samples in a ring of fixed depth.
class tFIFO {
public:
    explicit tFIFO(u32 depth) : samples_(depth) {}
    bool push(u32 sample); // false: full, the sample is lost
    u32 pop();             // 0 when empty
    void clear() { size_ = 0; }
    u32 getSize() const { return size_; }
    u32 getRoom() const { return static_cast<u32>(samples_.size()) - size_; }
    bool isEmpty() const { return size_ == 0; }
    bool isFull() const { return getRoom() == 0; }

private:
    std::vector<u32> samples_;
    u32 first_ = 0, size_ = 0;
};

// One event in the board's future; a new one replaces it, and none outlives its owner.
class tAlarm {
public:
    tAlarm() = default;
    tAlarm(const tAlarm&) = delete;
    tAlarm& operator=(const tAlarm&) = delete;
    ~tAlarm() { cancel(); }
    template <class F> void set(u64 time, F action) // an action that captures one pointer needs no memory
    {
        cancel();
        time_ = time;
        id_ = nSimulation::schedule(time, [this, action] {
            id_ = 0;
            const u64 outer = std::exchange(eventTime_, time_); // an interrupt handler lets time pass
            action();
            eventTime_ = outer;
        });
    }
    void cancel()
    {
        if (id_) nSimulation::cancel(std::exchange(id_, 0));
    }
    bool isSet() const { return id_ != 0; }

    // When the event that runs was due: a board does not wait for the end of an interrupt handler.
    static u64 getEventTime() { return eventTime_ ? eventTime_ : nSimulation::now(); }

private:
    static inline u64 eventTime_ = 0;
    u64 id_ = 0, time_ = 0;
};

// A signal as a source selector sees it: which one, and which edge counts as the rising one.
struct tSource {
    u32 code = 0;
    bool inverted = false;
    bool isEdge(u32 signal, bool rising) const { return code == signal && rising != inverted; }
};

// Ticks that a counter counts: those of a clock, or the edges of a signal where the period is 0.
struct tTimebase {
    u64 period = 0;
    tSource signal;
};
tTimebase decodeTimebase(u32 code, bool inverted);

// A counter of ticks that tells its owner when it has run down.
class tCounter {
public:
    explicit tCounter(std::function<void(u64 time)> elapsed) : elapsed_(std::move(elapsed)) {}
    void start(const tTimebase& timebase, u64 time, u64 ticks); // time: where the counting begins
    void stop();
    void countEdge(u32 signal, bool rising);
    bool isDue(u64 time) const { return alarm_.isSet() && due_ <= time; }

private:
    void elapse();

    std::function<void(u64 time)> elapsed_;
    tAlarm alarm_;
    tTimebase timebase_;
    u64 due_ = 0;
    u64 edgesLeft_ = 0;
};

// The EEPROM, which takes the place of the chip's registers while the bridge is switched over to it.
struct tEEPROM {
    explicit tEEPROM(tBoardParts& all, std::shared_ptr<tEEPROMBytes> bytes);
    bool isShown() const { return bridgeSelects && accessEnabled; }
    u32 read(u32 offset, u32 width) const;
    void write(u32 offset, u32 width, u32 value);
    u32 readBusy();

    tBoardParts& all;
    std::shared_ptr<tEEPROMBytes> bytes;
    bool bridgeSelects = false, accessEnabled = false;
    u32 busyReads = 0;
};

// Events that wait for their acknowledge, and the interrupt line that they raise.
struct tInterrupts {
    enum tEventA : u32 { kScanEnded = 4, kScanStarted = 5, kRecordEnded = 6, kOverflow = 10, kOverrun = 11 };
    enum tEventB : u32 { kUpdate = 5, kEndToo = 6, kGenerationEnded = 7, kStarted = 8, kRanDry = 9 };
    static constexpr u32 kCounterA = 3; // in both groups

    explicit tInterrupts(tBoardParts& all) : all(all) {}
    void raiseA(u32 bit) { eventsA |= 1u << bit; }
    void raiseB(u32 bit) { eventsB |= 1u << bit; }
    void acknowledgeA(u32 value);
    void acknowledgeB(u32 value);
    void enableA(u32 value);
    void enableB(u32 value);
    u32 readA() const;
    u32 readB() const;
    bool isPendingA() const;
    bool isPendingB() const;
    bool isPendingC() const;
    bool isAsserted() const;

    tBoardParts& all;
    u32 eventsA = 0, eventsB = 0;   // status bits
    u32 enabledA = 0, enabledB = 0; // the status bits that may interrupt
    bool counterB[2] = {};
    u32 aoFIFOErrors = 0;
};

// Signals between the functions: lines from outside by their selector codes, and the board's own by number.
struct tSignals {
    static constexpr u32 kOwn = 32; // selectors of correlated digital: 32 + number
    enum tNumber : u32 {
        kAIStart = 1,
        kReference = 2,
        kScan = 3,
        kUpdate = 5,
        kAOStart = 6,
        kChange = 9,
        kFrequency = 10,
        kComparatorEvent = 12
    };
    static constexpr u32 kComparator = 30; // selector code

    explicit tSignals(tBoardParts& all) : all(all) {}
    bool getLevel(u32 code) const { return levels >> code & 1; }
    void setLevel(u32 code, bool level);
    void pulse(u32 code);
    void pulseOwn(tNumber number);      // also on the lines that lead it out
    bool isHeard(tNumber number) const; // by a function that runs
    void clock(u32 code, u64 period, u32 count);

    struct tClock {
        tAlarm alarm;
        u64 period = 0, time = 0;
        u32 left = 0;
    };
    void tick(u32 code);

    tBoardParts& all;
    u32 levels = 0;  // one bit a code
    u32 pulsing = 0; // own signals on their way
    std::array<tClock, 32> clocks;
};

// Frequency output, PLL and the comparator of the analog trigger.
struct tClocks {
    explicit tClocks(tBoardParts& all) : all(all) {}
    void updateFrequencyOutput(); // after whatever may change who listens: it runs only for them
    void tickFrequencyOutput();
    void updatePLL();
    bool isPLLLocked() const;
    void updateComparator(); // after a write
    void settleComparator();
    void pollComparator();
    void compare(double signal, double range);

    tBoardParts& all;
    tAlarm frequencyAlarm, comparatorAlarm;
    bool isComparatorSettling = false;
    u64 frequencyTime = 0;
    bool pllRuns = false;
    u64 pllStart = 0;
    std::array<tSimulatedBoard::tSignal, 2> apfi;
};

// Port 0, the PFI lines, change detection and the serial byte engine.
struct tDigital {
    explicit tDigital(tBoardParts& all);
    void updateLines(); // after anything that may move a pin
    void updatePFI();
    u32 getPFISource(u32 line) const;
    u32 getCarriers(u32 signal) const; // lines that put out this signal, a bit for each selector code
    void detectChanges(u32 before);
    void startSerial(u32 control);
    u32 readSerialBusy();

    tBoardParts& all;
    const u32 lineMask;
    u32 outsideLines = 0, outsidePFI = 0;
    u32 lines = 0, pfi = 0; // the pins
    u32 armedLines = 0, changedLines = 0, missedLines = 0;
    std::optional<u8> serialInput;
    u8 serialEcho = 0;
    u32 serialBusyReads = 0;
};

// The scan list, the converter with the signals in front of it, the timing engine and its FIFO.
struct tAnalogInput {
    static constexpr u32 kNoSample = 7, kCalibration = 8; // modes
    struct tEntry {
        u32 mode, channel, gain;
        bool isLast;
    };
    explicit tAnalogInput(tBoardParts& all);

    void command(u32 strobes);
    void trigger(u32 strobes);
    void addEntry(u32 word);
    void clearList();
    void onEdge(u32 signal, bool rising);
    bool listensTo(u32 signal) const;

    void arm();
    void start(u64 time);
    void stop();
    void onScanCounter(u64 time);
    void beginScan(u64 time);
    void onConvertClock(u64 time);
    void endScan();
    void endRecord();
    bool convert(u64 time); // true when the scan ends with this conversion

    bool startsWhenArmed() const;
    bool isCompared() const; // the analog trigger watches the entry that is converted
    tSource getSource(u32 reg, u32 lowBit, u32 polarityBit) const;
    const tEntry* getEntry() const; // the one that the converter looks at; null: nothing to convert
    double measure(const tEntry& entry, u64 time) const;
    double measureCalibrationSource(u64 time) const;
    double getInput(u32 channel, u64 time) const;
    double getPWM(double amplitude) const;
    double getRange(const tEntry& entry) const;
    u32 encode(double signal, double range) const;

    void store(u32 sample);
    u32 readFIFO();
    void clearFIFO();
    u32 getFIFOStatus() const;
    void updateDraining();
    bool wantsService() const;
    u32 readLastScanBit(); // for 0x136.15

    tBoardParts& all;
    std::array<tSimulatedBoard::tSignal, 144> inputs;
    tSimulatedBoard::tSignal sense;
    double temperature = 25;

    std::vector<tEntry, nSimulation::tMachineMemory<tEntry>> list;
    tEntry calibrationEntry{kCalibration, 0, 0, true}; // stands in for the list
    u32 position = 0, repeats = 0;

    enum { kIdle, kArmed, kRunning } state = kIdle;
    bool isScanning = false;
    bool awaitsReference = false;
    u32 scansDone = 0; // of the record, or of its part before the reference trigger
    tTimebase scanTimebase, convertTimebase;
    tCounter scanCounter, convertCounter;

    tFIFO fifo;
    const u32 halfFull;
    bool drains = false; // FIFO condition 3: from half full until empty
    bool recordEnded = false, lastScanBit = false;
};

// The converters behind the outputs, their timing engine and its FIFO.
struct tAnalogOutput {
    explicit tAnalogOutput(tBoardParts& all);

    void command(u32 strobes);
    void trigger(u32 strobes);
    void onEdge(u32 signal, bool rising);
    bool listensTo(u32 signal) const;
    void setPWM(u32 channel);
    double getOutput(u32 channel, u32 depth = 0) const; // depth: outputs may refer to each other
    double getReference(u32 channel, u32 code, u32 depth) const;

    void start(u64 time);
    void stop();
    void onUpdateCounter(u64 time);
    void update();
    void takeSamples();
    void countUpdate();
    bool isPaused() const;

    void write(u32 sample);
    void clearFIFO();
    u32 getChannels() const;
    u32 getDepth() const;
    u32 getRoom() const;
    u32 getFIFOStatus() const;
    bool isHalfFull() const { return 2 * fifo.getSize() > getDepth(); }
    void updateRefill();
    bool wantsData() const;

    tBoardParts& all;
    std::array<u16, 4> codes{};
    enum { kIdle, kArmed, kRunning } state = kIdle;
    u32 updates = 0, passesLeft = 0, samplesLeft = 0;
    u32 firstTicks = 1; // until the first update
    bool usesOtherPeriod = false, switchesPeriod = false, raisesEndToo = false;
    tTimebase timebase;
    tCounter updateCounter;
    tFIFO fifo;
    bool fills = false; // FIFO condition 3: from half full until full
};

// Port 0 sampled into one FIFO and driven from another, each with a clock of its own.
struct tCorrelated {
    struct tSide {
        tFIFO fifo{2047};
        bool runs = false, overrun = false, bufferError = false;
        bool dataInterrupt = false, errorInterrupt = false;
    };
    explicit tCorrelated(tBoardParts& all) : all(all) {}
    void command(u32 value);
    u32 readStatus() const;
    void onEdge(u32 selector, bool rising);
    bool listensTo(u32 selector) const;
    void sample();
    void drive();
    bool isInterruptPending() const;

    tBoardParts& all;
    tSide input, output;
    bool emptyInterrupt = false;
    u32 drivenLines = 0; // the last sample that went out
};

// Samples on their way to and from memory.
struct tDMA {
    struct tChannel { // its own link chain
        bool runs = false, linkFull = false, interrupts = false, linkInterrupts = false;
        u32 firstLink = 0, link = 0, filled = 0; // bus addresses; bytes
    };
    explicit tDMA(tBoardParts& all) : all(all) {}
    u32 readBridge(u32 channel, u32 offset) const;
    void writeBridge(u32 channel, u32 offset, u32 value);
    bool isSelected(u32 channel, u32 reg, u32 lowBit) const;
    void moveIntoChain(); // after new input samples
    void store(tChannel& channel, u32 sample);
    void updateInterrupt();

    tBoardParts& all;
    std::array<tChannel, 16> channels;
    bool chainRuns = false, isInterruptPending = false;
};

struct tBoardParts {
    tBoardParts(tSimulatedBoard& board, const tModel& model, std::shared_ptr<tEEPROMBytes> bytes)
        : board(board), model(model), eeprom(*this, std::move(bytes))
    {
    }
    u32 read(u32 reg);
    void write(u32 reg, u32 value);
    u32 readBridge(u32 offset);
    void writeBridge(u32 offset, u32 value);

    tSimulatedBoard& board; // fault switches and records
    const tModel model;
    tWrittenRegisters written;
    std::array<u32, 3> bridge{}; // 0xC0, 0xC4, 0xF4
    struct tOverride {
        tBusSpace space;
        u32 offset, bits;
        std::function<u32()> answer;
    };
    std::vector<tOverride> overrides;

    tEEPROM eeprom;
    tInterrupts interrupts{*this};
    tSignals signals{*this};
    tClocks clocks{*this};
    tDigital digital{*this};
    tAnalogInput ai{*this};
    tAnalogOutput ao{*this};
    tCorrelated correlated{*this};
    tDMA dma{*this};
};
}
