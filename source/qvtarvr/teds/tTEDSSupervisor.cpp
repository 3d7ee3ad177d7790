/*
 * Runs the six commands with which a task reads or writes a sensor's data sheet. runCommand takes
 * the numeric arguments from the front of the input block, findBytes checks that the data fit and
 * yields a pointer into the block, and the communicator then works directly on that memory. Every
 * step shares one status, and a step that fails keeps the communicator from being called.
 */
#include "source/qvtarvr/teds/tTEDSSupervisor.h"

#include "source/qvtarvr/tParameterBlockValidateHelper.h"

using namespace nQVDOSK100;

namespace nQVUJR100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvr/teds/tTEDSSupervisor"};

// Where the bytes begin that the communicator reads or writes; null with an error when there are too few.
u8* findBytes(iControlParameterBlock* block, u32 offset, u32 count, u32 line, tStatus2& status)
{
    if (!requireBlock(block, status)) return nullptr;
    // Comparing the offset first keeps the subtraction from wrapping. With 20 bytes, offset 12
    // leaves 8: a count of 8 passes, 9 is an error.
    if (block->getSize() < offset || block->getSize() - offset < count) kSource.report(status, -50150, line);
    return status.code < 0 ? nullptr : block->getBufferPtr() + offset;
}

// The arguments of a command that answers: a missing block is reported before a short one.
template <class... T>
bool readQuestion(iControlParameterBlock* in, iControlParameterBlock* out, tStatus2& status, T&... arguments)
{
    return requireBlock(in, status) && requireBlock(out, status) && readArgs(in, status, arguments...);
}
}

tTEDSSupervisor::tTEDSSupervisor() : tTrackedSupervisor({kSource, 315, kSource, 166}, {kCommit, kUncommit}) {}

// False means only that the code is unknown. A known command that fails still returns true and
// leaves its error in the status.
bool tTEDSSupervisor::runCommand(u32 code, iControlParameterBlock* in, iControlParameterBlock* out,
                                 tStatus2& status)
{
    u32 a, count, c, x;
    switch (code) {
    case kReadBytes:
        if (!readQuestion(in, out, status, a, count, c)) return true;
        if (u8* to = findBytes(out, 0, count, 202, status)) primitive->readBytes(a, count, c, to, status);
        return true;
    case kWriteBytes:
        if (!readArgs(in, status, a, count, c)) return true;
        // The bytes follow three arguments of 4 bytes each, hence offset 12; kWriteEightBytes has
        // one argument, so its bytes start at 4.
        if (u8* from = findBytes(in, 12, count, 223, status))
            primitive->writeBytes(a, count, c, from, status);
        return true;
    case kReadEightBytesA:
        if (!readQuestion(in, out, status, x)) return true;
        if (u8* to = findBytes(out, 0, 8, 248, status)) primitive->readEightBytesA(x, to, status);
        return true;
    case kReadEightBytesB:
        if (!readQuestion(in, out, status, x)) return true;
        if (u8* to = findBytes(out, 0, 8, 269, status)) primitive->readEightBytesB(x, to, status);
        return true;
    case kWriteEightBytes:
        if (!readArgs(in, status, x)) return true;
        if (u8* from = findBytes(in, 4, 8, 289, status)) primitive->writeEightBytes(x, from, status);
        return true;
    case kReadValue:
        if (readQuestion(in, out, status, x)) writeResults(out, status, primitive->readValue(x, status));
        return true;
    default: return false;
    }
}

void tTEDSSupervisor::requestCancel(tStatus2& status)
{
    // Does nothing after an earlier error or while there is no communicator.
    if (status.code >= 0 && primitive) primitive->cancel(status);
}
}
