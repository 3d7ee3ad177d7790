/*
 * Carries the static digital lines of a task from reservation to driven levels. deploy copies the
 * settings into the supervisor, reserveResource borrows the primitive for the lines in lineMask,
 * and the control code kCommit sets direction and levels through it. Two further codes release
 * single lines or drive them afterwards. state follows these steps, and primitive stays null until
 * lines are reserved.
 */
#include "platform/qvfawp/tImmedDigSup.h"

#include "platform/qvfawp/pools.h"
#include "platform/qvvoskp/iControlParameterBlock.h"
#include "platform/qvvoskp/tResourcePool.h"

#include <cstring>

namespace nQVFAW110 {
using nQVDOSK100::tResourcePool;

namespace {
const nQVDOSK100::tRegisteredClass<tImmedDigSettings> kSettings{"nQVFAW110::tImmedDigSettings"};
const nQVDOSK100::tRegisteredClass<tImmedDigSup> kSupervisor{"nQVFAW110::tImmedDigSup"};

bool isOutputMode(u32 lineMode)
{
    using enum nQVFIP100::iImmedDigPrim::tLineMode;
    return lineMode == kOutput || lineMode == kClockedOutput;
}
}

void tImmedDigSup::initialize(const iPrimitiveSettings& settings, iRuntimeFacade* runtime, tStatus2& status)
{
    facade = runtime;
    deploy(settings, status);
    state = kInitialised;
}

void tImmedDigSup::deploy(const iPrimitiveSettings& given, tStatus2& status)
{
    // Only the tImmedDigLines part is taken over. Settings of another class leave the lines as
    // they were and set -89000.
    if (const auto* settings = nQVBRQ100::strictCast<tImmedDigSettings>(&given, status.code))
        static_cast<tImmedDigLines&>(*this) = *settings;
}

// --- the lines, reserved by mask

void tImmedDigSup::reserveResource(tStatus2& status)
{
    tResourcePool* pool = tResourcePool::instance(status);
    if (!pool) return;
    const nQVFAW100::tVORMMaskedIdentifier lines(lineMask);
    // The mask is a local object that the identifier refers to for the length of the call, so it
    // has to be unhooked before the method returns.
    identifier.setNextIdentifier(&lines);
    auto* leaf = pool->reserveResource(identifier, facade, status);
    if (auto* resource = dynamic_cast<iTypeSafeResource<nQVFIP100::iImmedDigPrim*>*>(leaf))
        primitive = resource->resource;
    else if (status.code >= 0) {
        status.code = -89000;
        pool->releaseResource(identifier, facade, status);
    }
    identifier.setNextIdentifier(nullptr);
    if (primitive) state = kReserved;
}

void tImmedDigSup::releaseResource(tStatus2& status)
{
    // Without a primitive nothing is reserved, so a second call does nothing.
    if (!primitive) return;
    primitive = nullptr;
    state = kInitialised;
    const nQVFAW100::tVORMMaskedIdentifier lines(lineMask);
    identifier.setNextIdentifier(&lines);
    merged(status, [&](tStatus2& scratch) {
        if (tResourcePool* pool = tResourcePool::instance(scratch))
            pool->releaseResource(identifier, facade, scratch);
    });
    identifier.setNextIdentifier(nullptr);
}

// --- control codes

void tImmedDigSup::control(u32 code, iControlParameterBlock* in, iControlParameterBlock*, tStatus2& status)
{
    if (status.code < 0) return;
    switch (code) {
    case nQVDOSK100::kCommit: return commit(status);
    // Only the state goes back; the lines keep their direction and levels.
    case nQVDOSK100::kUncommit: state = kReserved; return;
    case kReleaseLines: return setEnabled(false, in, status);
    case kDriveLines: return setEnabled(true, in, status);
    default: status.code = -50256;
    }
}

void tImmedDigSup::commitCancel(tStatus2&)
{
    if (state == kCommitted) state = kReserved;
}

void tImmedDigSup::commit(tStatus2& status)
{
    if (!skip) {
        if (!primitive) {
            status.code = -50150;
            return;
        }
        // Lines that are not to drive become inputs first. With lineMask 0xFF, enabledLines 0x0F
        // and mode kOutput, 0xF0 is set to input here and 0x0F to output below.
        primitive->configureLines(lineMask & ~enabledLines,
                                  lineMode == kClockedInput ? kClockedInput : kInput, status);
        if (isOutputMode(lineMode)) {
            // The levels first: a line must not show an old one when it begins to drive.
            if (readMask) setInitialLevels(status);
            primitive->configureLines(enabledLines, lineMode, status);
        }
    }
    if (status.code >= 0) state = kCommitted;
}

// Lines without a level of their own keep the present one.
void tImmedDigSup::setInitialLevels(tStatus2& status)
{
    u32 levels = 0;
    primitive->read(lineMask, &levels, status);
    // With initialValues 0x05, initialValueMask 0x0F and present levels 0x3A this gives 0x35.
    levels = (initialValues & initialValueMask) | (levels & ~initialValueMask);
    primitive->write(lineMode == kClockedOutput ? lineMask : lineMask & readMask, levels, status);
}

void tImmedDigSup::setEnabled(bool drive, iControlParameterBlock* block, tStatus2& status)
{
    if (!block || !primitive) {
        status.code = -50004;
        return;
    }
    u32 lines = 0;
    if (block->getSize() < sizeof lines) {
        status.code = -50150;
        return;
    }
    std::memcpy(&lines, block->getBufferPtr(), sizeof lines);
    // Lines outside the supervisor's own mask are dropped, so a block cannot change those of
    // another reservation.
    lines &= lineMask;
    // Remembered for the next commit: releasing 0x03 from 0x0F leaves 0x0C.
    enabledLines = (drive ? enabledLines | lines : enabledLines & ~lines) & lineMask;
    primitive->configureLines(lines, drive ? lineMode : u32{kInput}, status);
}
}
