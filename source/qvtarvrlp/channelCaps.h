// Channels of a board, its terminals and connectors, as parts of the capability record, whose header tells
// how to read them.
#pragma once

#include "platform/crt/types.h"

#include <algorithm>
#include <span>
#include <string_view>

using tTerminalNames = std::span<const char* const>;

// A list of small codes that many channels share. Channels are of one kind when they share the very same
// list, so compare addresses, not contents.
struct tCodeList {
    std::span<const u32> codes;

    bool contains(u32 code) const { return std::ranges::find(codes, code) != codes.end(); }
    auto begin() const { return codes.begin(); }
    auto end() const { return codes.end(); }
};

// Terminal configurations of a channel, as indices for `terminalConfigurationFromIndex`.
enum tTerminalConfigurationIndex : u32 {
    kDifferential = 0,
    kPseudoDifferential = 1,
    kReferencedSingleEnded = 2,
    kNonReferencedSingleEnded = 3,
    kNoTerminalConfiguration = 4, // digital lines and counters
    kAnyTerminalConfiguration = 5,
};

// Usage types that the module asks for by name; all 42 are indices for `usageTypeFromIndex`.
enum tUsageTypeIndex : u32 {
    kCurrentInput = 0,
    kResistanceInput = 2,
    kVoltageInput = 8,
    kBridgeInput = 10,
    kBridgeVoltageInput = 18,
    kCurrentOutput = 20,
    kVoltageOutput = 21,
    kDigitalInput = 40,
    kDigitalOutput = 41,
    kAnyUsageType = 42,
};

enum tPhysicalChannelKind : u32 { kAOChannel = 1, kAIChannel = 2, kCounterChannel = 3, kDigitalChannel = 4 };
enum tChannelClass : u32 { kUserChannel = 0, kInternalChannel = 1, kGhostChannel = 2 };

// What all channels have in common.
struct tPhysicalChannelCaps {
    tPhysicalChannelKind kind;
    std::u16string_view name; // "ai0", "port0/line3"
    tChannelClass channelClass;
    const tCodeList* terminalConfigurations;
    const tCodeList* usageTypes;
    const char* expertClass; // device expert; empty on ports
};

// Codes of the inputs that the board itself offers; below them stand the numbers of the channels.
enum tInputCode : u32 {
    kAOGround = 256,
    kAIGround = 257,
    kCalRef = 263,
    kAISense = 264,
    kAISense2 = 265,
    kBoardTemperature = 266,
    kGhostInput = 271, // a scan takes no sample of it
    kSourceLow = 272,  // of the calibration
    kSourceMid = 273,
    kSourceHigh = 274,
    kOutput0 = 300,
};
inline constexpr u32 kChosenByConfiguration = 0xFFFFFFFF; // input code that the terminal configuration gives

// The input that a sensor on the board brings with it.
struct tChannelNamePair {
    u32 word;
    std::u16string_view text;
};

struct tAIChannelCaps : tPhysicalChannelCaps {
    u32 positiveInput;
    u32 negativeInput;
    u32 alternateNegativeInput;
    const tChannelNamePair* namePair; // the temperature sensor only
    u32 couplings = 1; // bit 0 direct, bit 1 alternating, bit 2 ground; also tells channel kinds apart
    const char* accessoryClass; // attribute ranges of a sensor, or ""
};

struct tAOChannelCaps : tPhysicalChannelCaps {
    u32 index;
};

// A digital port or one of its lines.
struct tDigitalChannelCaps : tPhysicalChannelCaps {
    u32 isLine;
    u32 subdevice;              // index into tDigitalCaps::ports
    u32 line;                   // within the subdevice; ports 1 and 2 count on, 0 to 15
    const char* sharedTerminal; // "PFI0", or null
    u32 isPort;
    std::span<const tDigitalChannelCaps> lines; // of a port
};

struct tCounterChannelCaps : tPhysicalChannelCaps {};

struct tConnectorPin {
    u32 input; // number of the analog input
    std::u16string_view connector;
    u32 pin;
};

// Channels, terminals and connectors.
struct tTerminalCaps {
    const char* registrarClass; // enters the board's terminals with the routing
    u32 hasTriggerBus;
    std::span<const tAIChannelCaps> aiChannels;       // "ai0" upwards
    std::span<const tAIChannelCaps> internalChannels; // calibration inputs, "_calref_vs_aignd"
    std::span<const tAIChannelCaps> specialChannels;  // the temperature sensor and "_ghost"
    std::span<const tAOChannelCaps> aoChannels;
    std::span<const tDigitalChannelCaps> digitalChannels; // each port, followed by its lines
    std::span<const tCounterChannelCaps> counters;
    std::span<const tConnectorPin> pins;         // sorted by input
    std::span<const tTerminalNames> accessories; // one group a connector
    u32 connectorVariant;                        // 0 to 3, see the accessory catalogue
    std::string_view moduleName = "";            // no board
    u32 has68Pins;
    u32 groundIsAlternateInput = 0; // no board

    // An analog input of any of the three lists. Names compare without letter case; null: no such channel.
    const tAIChannelCaps* findInAnyList(std::u16string_view name, i32& status) const;
};
