/*
 * Sets up the directions and first levels of a task's digital lines, and lets the task release or
 * drive single lines later. Line modes go through a redirector that tasks on the same port share,
 * static levels through the task's own primitive. Commit applies the whole setup; the two line
 * operations then change enabledLines and reconfigure what is affected. Each needs the redirector,
 * so the resources must be reserved first.
 */
#include "source/qvtarvr/cdio/tCDIOImmedDigSupervisor.h"

#include "platform/qvvoskp/iControlParameterBlock.h"
#include "platform/qvvoskp/tControlOperation.h"
#include "source/qvtarvp/primitiveNames.h"

#include <cstring>

namespace nQVUJR100 {
static constexpr tErrorSource kSource{"source/qvtarvr/cdio/tCDIOImmedDigSupervisor"};

void tCDIOImmedDigSupervisor::reserveResource(tStatus2& status)
{
    if (status.code < 0) return;
    tImmedDigSup::reserveResource(status);
    allocating(status.code, [&] {
        redirector.reserve({identifier.getGUID(), nPrimitiveName::ImmedDigWriteRedirector, 0}, facade, status,
                           {.source = kSource, .otherKind = {-88708, 143}, .nothing = {-88708, 130}});
    });
}

void tCDIOImmedDigSupervisor::releaseResource(tStatus2& status)
{
    // Goes before the base class, the reverse of reserving. The base class releases with a scratch
    // status, apart from an error of the redirector.
    redirector.release(status);
    merged(status, [&](tStatus2& scratch) { tImmedDigSup::releaseResource(scratch); });
}

void tCDIOImmedDigSupervisor::control(u32 code, iControlParameterBlock* in, iControlParameterBlock* out,
                                      tStatus2& status)
{
    if (status.code < 0) return;
    // Another task may have set its own primitive since the last call, so this is repeated before
    // each operation.
    if (redirector) redirector->setTarget(primitive); // all tasks on the port share it
    switch (code) {
    case nQVDOSK100::kCommit: return commit(status);
    // The lines keep their modes and levels, and the state does not change either.
    case nQVDOSK100::kUncommit: return;
    case kReleaseLines: return releaseLines(in, status);
    case kDriveLines: return driveLines(in, status);
    default: tImmedDigSup::control(code, in, out, status);
    }
}

void tCDIOImmedDigSupervisor::commit(tStatus2& status)
{
    // With skip set, commit touches no line and just moves the state on.
    if (!skip) {
        if (!primitive || !redirector) return kSource.report(status, -50150, 222);
        // Lines of the task that are not enabled become inputs, so that they do not drive.
        redirector->configureLines(lineMask & ~enabledLines,
                                   lineMode == kClockedInput ? kClockedInput : kInput, status);
        if (lineMode == kOutput || lineMode == kClockedOutput) {
            // The levels first: a line must not show an old one when it begins to drive.
            if (readMask) setFirstLevels(status);
            redirector->configureLines(enabledLines, lineMode, status);
        }
    }
    if (status.code >= 0) state = kCommitted;
}

// Lines without a level of their own keep the present one.
void tCDIOImmedDigSupervisor::setFirstLevels(tStatus2& status)
{
    u32 levels = 0;
    primitive->read(lineMask, &levels, status);
    // With initial values 0011, their mask 0110 and present levels 1000, the result is 1010: the
    // two middle bits come from the settings, the outer ones from the port.
    levels = (initialValues & initialValueMask) | (levels & ~initialValueMask);
    if (lineMode == kClockedOutput)
        redirector->write(lineMask, levels, status);
    else
        primitive->write(lineMask & readMask, levels, status);
}

// Here line is a number for the error report, not a digital line. A block that is too short gives
// an error and 0; in a longer one the rest is ignored. The copy works for a buffer of any
// alignment.
static u32 readLines(iControlParameterBlock& in, u32 line, tStatus2& status)
{
    u32 lines = 0;
    if (in.getSize() < sizeof lines)
        kSource.report(status, -50150, line);
    else
        std::memcpy(&lines, in.getBufferPtr(), sizeof lines);
    return lines;
}

void tCDIOImmedDigSupervisor::releaseLines(iControlParameterBlock* in, tStatus2& status)
{
    if (!in || !redirector) return kSource.report(status, -50004, 316);
    // Bits outside lineMask are dropped, so a task cannot change lines that are not its own.
    const u32 lines = readLines(*in, 322, status) & lineMask;
    if (status.code < 0) return;
    // Remembered as well, so that a later commit makes them inputs again instead of driving them.
    enabledLines = enabledLines & ~lines & lineMask;
    redirector->configureLines(lines, kInput, status);
}

void tCDIOImmedDigSupervisor::driveLines(iControlParameterBlock* in, tStatus2& status)
{
    if (!in || !redirector) return kSource.report(status, -50004, 352);
    const u32 lines = readLines(*in, 358, status) & lineMask;
    if (status.code < 0) return;
    // If 1100 is enabled and 0001 is added, clocked output is given 1101, since 0001 alone would
    // take the others away from it. The other modes are given just 0001.
    enabledLines |= lines;
    // Clocked output takes over exactly the lines that it is told.
    redirector->configureLines(lineMode == kClockedOutput ? enabledLines : lines, lineMode, status);
}
}
