// Trace lines, silent at interrupt level.
#pragma once

#include "platform/crt/types.h"

#include <string>
#include <vector>

namespace nQVKWAL100 {
bool evalCheck(const char* kind, const char* component, u32 version, u32 line, const char* file);
void notificationAction(const char* kind, const char* component, u32 version, u32 line, const char* file,
                        const char* expression);
void continuationAction(const char* kind, const char* component, u32 version, u32 line, const char* file);
class tTrace {
public:
    static tTrace* getInstance(void* unused = nullptr);
    void putPrefix(const char* component, u32 version, u32 line, const char* file, u32 value, u32 type);
    // The format indices count the hidden this pointer as argument 1, so format is 2 and the first
    // variable argument is 3. A static version of putf would need 1 and 2, or the compiler would
    // check the wrong arguments.
    void putf(const char* format, ...) __attribute__((format(printf, 2, 3)));
    void endl();
};
}
namespace nSimulation {                    // tests only
std::vector<std::string> takeTraceLines(); // lines since the last call
}
