/*
 * Collects trace text piece by piece in `line`; endl prints the line to stderr and keeps it in
 * `finished` until takeTraceLines fetches it.
 */
#include "platform/qvkwalp/tTrace.h"

#include "platform/qvvunp/simulation.h"

#include <cstdarg>
#include <cstdio>
#include <utility>

namespace nQVKWAL100 {
namespace {
std::string line; // being written
std::vector<std::string> finished;

__attribute__((format(printf, 1, 0))) void append(const char* format, va_list arguments)
{
    // A single piece is cut after 511 characters, but a line of several pieces can be longer.
    char text[512];
    std::vsnprintf(text, sizeof text, format, arguments);
    line += text;
}
}

bool evalCheck(const char*, const char*, u32, u32, const char*)
{
    return true;
}

void notificationAction(const char*, const char*, u32, u32, const char*, const char*) {}

void continuationAction(const char*, const char*, u32, u32, const char*) {}

tTrace* tTrace::getInstance(void*)
{
    static tTrace instance;
    return &instance;
}

void tTrace::putPrefix(const char* component, u32, u32 sourceLine, const char* file, u32, u32)
{
    putf("[%-10s|%-32s|%4u] ", component, file, sourceLine);
}

void tTrace::putf(const char* format, ...)
{
    // Appending may allocate, so text from interrupt level is dropped.
    if (nSimulation::isAtInterruptLevel()) return;
    va_list arguments;
    va_start(arguments, format);
    append(format, arguments);
    va_end(arguments);
}

void tTrace::endl()
{
    if (nSimulation::isAtInterruptLevel()) return;
    std::fprintf(stderr, "%s\n", line.c_str());
    finished.push_back(std::move(line));
    // A moved-from string has no guaranteed content, so the next line needs this.
    line.clear();
}
}

std::vector<std::string> nSimulation::takeTraceLines()
{
    // Hands the lines over and leaves the list empty, so each line is fetched once.
    return std::exchange(nQVKWAL100::finished, {});
}
