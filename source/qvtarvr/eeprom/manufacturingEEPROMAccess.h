// Plain C access to the bytes of a board's EEPROM, for tools that find the functions by name in the module:
//
//     u8 bytes[4];
//     const i32 status = readEEPROM_MultiByte("Dev1", 1000, bytes, sizeof bytes);
//
// Boards go by their names in the hardware configuration. Tasks are kept off the board meanwhile. The answer
// is 0, a negative error or a positive warning.
#pragma once

#include "platform/crt/types.h"

extern "C" {
i32 writeEEPROM(const char* device, i32 address, u32 value); // one byte of it, straight to the chip
i32 writeEEPROM_MultiByte(const char* device, i32 startAddress, const u8* bytes, u32 count);
i32 setEEPROM(const char* device, i32 address, const u8* value); // one byte
i32 readEEPROM_MultiByte(const char* device, i32 startAddress, u8* buffer, u32 count);
i32 readEEPROM(const char* device, i32 address, u8* buffer); // one byte
}
