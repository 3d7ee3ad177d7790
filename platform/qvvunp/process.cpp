/*
 * Keeps package events in a list until a test takes them, prints log events to stderr, and
 * supplies process ids and GUIDs.
 */
#include "platform/qvvunp/process.h"

#include "platform/qvkwalp/statusCode.h"

#include <cstdarg>
#include <cstdio>
#include <unistd.h>
#include <utility>

namespace {
// Never destroyed: modules report their end when the process ends.
std::vector<u32>& packageEvents()
{
    static auto* const events = new std::vector<u32>;
    return *events;
}
}

void _pkgModulePackageEventLog(u32 event, const char*, const char*, const char*, i32 (*)(u32))
{
    i32 code = 0;
    // Only the event number is kept; the texts and the handler are not used, and the handler is
    // not called.
    allocating(code, [&] { packageEvents().push_back(event); });
}

std::vector<u32> nSimulation::takePackageEvents()
{
    return std::exchange(packageEvents(), {});
}

void _vunLogEvent(const char* source, const char* location, u32, const char* text, const char* format, ...)
{
    char message[512];
    va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(message, sizeof message, format, arguments);
    va_end(arguments);
    const std::string_view whole(message);
    // Without a line break find answers npos, and substr then keeps the whole message.
    const std::string_view line = whole.substr(0, whole.find('\n'));
    // The view has no terminator where it was cut, so its length goes along as the precision.
    std::fprintf(stderr, "%s: %s%s%.*s\n", source, location, text, static_cast<int>(line.size()),
                 line.data());
}

u32 tProcessUtility::getCurrentProcessId()
{
    return static_cast<u32>(getpid());
}

tGUID tSSGUID::generateGUID(i32* status)
{
    static u32 last = 0;
    if (hasFailed(status)) return {};
    // The first GUID ends in 1, the next in 2. A call with a failed status uses up no number.
    return {{0x51565347, 0, 0, ++last}};
}
