/*
 * Stores a code with its origin and description, and replaces them together, so that details never
 * outlive the code they explain.
 */
#include "platform/qvkwalp/tStatus2.h"

namespace nQVKWAL100 {
// Answers the code if it was taken, otherwise 0: with -5 stored, a new -7 changes nothing.
i32 tStatus2::setCode(i32 newCode, const char* component, const char* file, u32 line)
{
    if (!_isOverriddenBy(newCode)) return 0;
    code = newCode;
    component_ = component;
    file_ = file;
    line_ = line;
    description_.reset();
    return newCode;
}

i32 tStatus2::setCodeWithDescription(i32 newCode, const iStatus2Description* description,
                                     const char* component, const char* file, u32 line)
{
    const i32 stored = setCode(newCode, component, file, line);
    // A refused code must not hang its description on the older error.
    if (stored && description) setDescription(*description);
    return stored;
}

// Without memory for it the status stays as it is.
void tStatus2::setDescription(const iStatus2Description& description)
{
    i32 memory = 0;
    allocating(memory, [&] { description_ = description.copy(); });
}

void tStatus2::merge(const tStatus2& other)
{
    if (_isOverriddenBy(other.code)) *this = other;
}

tStatus2& tStatus2::clear()
{
    return *this = {};
}
}
