// The digital lines of boards whose port has fixed directions: six inputs on PFI0 to PFI5, four outputs on
// PFI6 to PFI9.
#pragma once

#include "source/qvtarvp/dravik/dio/iImmedDigPrimitive.h"

class iSync;

namespace nQVUJRLP100::nDravik {
class tDravik;
}

namespace nQVUJP100 {
class tDravikFixedInputImmedDigPrimitive final : public iImmedDigPrimitive {
public:
    explicit tDravikFixedInputImmedDigPrimitive(nQVUJRLP100::nDravik::tDravik& chip) : chip(chip) {}

    u32 read(u32 lines, u32* value, tStatus2& status) override { return readLatchable(lines, value, status); }
    u32 readLatchable(u32 lines, u32* value, tStatus2& status) override;
    u32 write(u32, u32, tStatus2&) override { return 0; }
    void configureLines(u32, u32, tStatus2&) override {}
    void initializeLines(std::span<const tPowerupState>, tStatus2&) override {}

private:
    nQVUJRLP100::nDravik::tDravik& chip;
};

// The outputs connect together, with the first line that is to drive. After a start with all of them off,
// each line waits for its own first value: until then its pin may show a signal of another task.
class tDravikFixedOutputImmedDigPrimitive final : public iImmedDigPrimitive {
public:
    tDravikFixedOutputImmedDigPrimitive(nQVUJRLP100::nDravik::tDravik& chip, tStatus2& status);
    ~tDravikFixedOutputImmedDigPrimitive() override;
    tDravikFixedOutputImmedDigPrimitive(const tDravikFixedOutputImmedDigPrimitive&) = delete;
    tDravikFixedOutputImmedDigPrimitive& operator=(const tDravikFixedOutputImmedDigPrimitive&) = delete;

    u32 read(u32 lines, u32* value, tStatus2& status) override { return readLatchable(lines, value, status); }
    u32 readLatchable(u32 lines, u32* value, tStatus2& status) override; // what was written
    u32 write(u32 lines, u32 value, tStatus2& status) override;
    void configureLines(u32 lines, u32 mode, tStatus2& status) override;
    void initializeLines(std::span<const tPowerupState> states, tStatus2& status) override;

private:
    void driveLines(u32 lines, tStatus2& status);

    nQVUJRLP100::nDravik::tDravik& chip;
    iSync* lock = nullptr;
    u32 outputValue = 0;
    u32 linesWithoutValue = 0;
    u32 waitingLines = 0; // of these: they drive with their first value
};
}
