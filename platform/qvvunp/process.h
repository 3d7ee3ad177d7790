// Event log and process services.
#pragma once

#include "platform/qvbrqp/tGUID.h"

#include <string>
#include <vector>

void _pkgModulePackageEventLog(u32 event, const char* moduleFile, const char* versionText,
                               const char* handlerName, i32 (*handler)(u32 event));
// The attribute has the compiler check the arguments from the sixth on against format, the fifth.
void _vunLogEvent(const char* source, const char* location, u32 value, const char* text, const char* format,
                  ...) __attribute__((format(printf, 5, 6)));
struct tSSGUID {
    // Counts up from a fixed pattern: distinct within one process, but the same again in the next
    // run.
    static tGUID generateGUID(i32* status);
};
struct tProcessUtility {
    static u32 getCurrentProcessId();
};

namespace nSimulation {
std::vector<u32> takePackageEvents(); // events logged since the last call
}
