/*
 * Carries out control codes as calls on the EEPROM primitive. The base class tries kActions first,
 * which holds committing and the begin and end of access; a code not found there reaches
 * runCommand, which searches kCommands. A row of that table names a small handler that unpacks
 * arguments from the input block, checks sizes where bytes are passed, and calls the tEEPROM
 * operation it got as a template argument. Between codes, hasAccess remembers whether this client
 * still has an access to end.
 */
#include "source/qvtarvr/eeprom/tBaseEEPROMSupervisor.h"

#include "source/qvtarvr/eeprom/eepromCommands.h"

namespace nQVUJR100 {
using namespace nQVDOSK100;
using nQVUJP100::tCalibrationItem, nQVUJP100::tEEPROM;

namespace {
constexpr tErrorSource kSource{"source/qvtarvr/eeprom/tBaseEEPROMSupervisor"};

struct tRequest {
    tEEPROM& eeprom;
    iControlParameterBlock* in;
    iControlParameterBlock* out;
    u32 errorLine; // for a block that cannot hold the bytes

    // Also false when status already held an error, so callers can go by this answer alone. The
    // sizes are u64 so that a product of two u32 values arrives whole.
    bool checkRoom(u64 room, u64 wanted, tStatus2& status) const
    {
        if (room < wanted) kSource.report(status, -50150, errorLine);
        return status.code >= 0;
    }
};

// ------------------------------------------------------------------------------------- values and questions

template <auto operation> void act(const tRequest& request, tStatus2& status)
{
    (request.eeprom.*operation)(status);
}

template <auto operation> void give(const tRequest& request, tStatus2& status)
{
    u32 value = 0;
    if (readArgs(request.in, status, value)) (request.eeprom.*operation)(value, status);
}

template <auto query> void ask(const tRequest& request, tStatus2& status)
{
    // The block is required first, so a query whose answer has nowhere to go is not run.
    if (requireBlock(request.out, status)) writeResults(request.out, status, (request.eeprom.*query)(status));
}

template <auto firstQuery, auto secondQuery> void askAboutSection(const tRequest& request, tStatus2& status)
{
    u32 section = 0;
    if (!requireBlock(request.in, status) || !requireBlock(request.out, status)) return;
    if (!readArgs(request.in, status, section)) return;
    // Results are written in the order of the template arguments: kGetSectionPlace answers value
    // B, then value A.
    const u32 first = (request.eeprom.*firstQuery)(section, status);
    const u32 second = (request.eeprom.*secondQuery)(section, status);
    writeResults(request.out, status, first, second);
}

void forwardToContentMap(const tRequest& request, tStatus2& status)
{
    if (requireBlock(request.out, status))
        writeResults(request.out, status, request.eeprom.forwardToContentMap(0, status));
}

void setMapOptions(const tRequest& request, tStatus2& status)
{
    u32 size = 0;
    if (!requireBlock(request.in, status) || !requireBlock(request.out, status)) return;
    if (!readArgs(request.in, status, size)) return;
    // The size comes from the input block, but the buffer handed over is that of the output block,
    // so the output block is the one that must hold size bytes.
    if (request.checkRoom(request.out->getSize(), size, status))
        request.eeprom.setMapOptions(request.out->getBufferPtr(), size, status);
}

// ------------------------------------------------------------------------------------------ bytes by a key

template <class Key> bool readHeader(iControlParameterBlock& in, Key& key, u32& size, tStatus2& status)
{
    constexpr u32 kShortestItem = 27;
    if (std::is_same_v<Key, tCalibrationItem> && in.getSize() < kShortestItem)
        kSource.report(status, -50150, 837);
    // visitKey takes the key apart into its values, so that key and size are read in one call, the
    // size right behind the key.
    return visitKey(key, [&](auto&... values) { return readArgs(&in, status, values..., size); });
}

template <class Key, auto operation> void write(const tRequest& request, tStatus2& status)
{
    // Data follows key and size. With a u32 key the header is 4 + 4 = 8 bytes, so a block of 20
    // bytes leaves room for 12, and a size of 13 is refused.
    constexpr u32 kHeader = sizeof(Key) + sizeof(u32);
    Key key{};
    u32 size = 0;
    if (!requireBlock(request.in, status) || !readHeader(*request.in, key, size, status)) return;
    if (request.checkRoom(request.in->getSize() - kHeader, size, status))
        (request.eeprom.*operation)(key, request.in->getBufferPtr() + kHeader, size, status);
}

template <class Key, auto operation> void read(const tRequest& request, tStatus2& status)
{
    Key key{};
    u32 size = 0;
    if (!requireBlock(request.in, status) || !requireBlock(request.out, status)) return;
    if (!readHeader(*request.in, key, size, status)) return;
    if (request.checkRoom(request.out->getSize(), size, status))
        (request.eeprom.*operation)(key, request.out->getBufferPtr(), size, status);
}

void readCachedBlocks(const tRequest& request, tStatus2& status)
{
    u32 address = 0, size = 0, count = 0;
    if (!requireBlock(request.in, status) || !requireBlock(request.out, status)) return;
    if (!readArgs(request.in, status, address, size, count)) return;
    // Multiplied in 64 bits: 65536 blocks of 65536 bytes make 2^32, which would wrap to 0 in a u32
    // and pass the check.
    if (request.checkRoom(request.out->getSize(), u64{size} * count, status))
        request.eeprom.readCachedBlocks(address, request.out->getBufferPtr(), size, count, status);
}

// The first row with the code is run. errorLine stays 0 where the handler does not call checkRoom.
constexpr struct {
    u32 code;
    void (*run)(const tRequest&, tStatus2&);
    u32 errorLine = 0;
} kCommands[] = {
    {kSelectSection, give<&tEEPROM::setMapValue>},
    {kGetSection, ask<&tEEPROM::getMapValue>},
    {kGetSectionPlace, askAboutSection<&tEEPROM::getSectionValueB, &tEEPROM::getSectionValueA>},
    {kGetSectionValues, askAboutSection<&tEEPROM::getSectionValueD, &tEEPROM::getSectionValueC>},
    {kGetMapOption, ask<&tEEPROM::getMapOption>},
    {kSetMapOptions, setMapOptions, 250},

    {kWriteBytes, write<u32, &tEEPROM::writeBytes>, 293},
    {kWriteCachedBytes, write<u32, &tEEPROM::writeCachedBytes>, 321},
    {kReadBytes, read<u32, &tEEPROM::readBytes>, 342},
    {kReadCachedBytes, read<u32, &tEEPROM::readCachedBytes>, 363},
    {kReadCachedBlocks, readCachedBlocks, 385},
    {kFlushCache, act<&tEEPROM::flushCache>},
    {kLoadCache, act<&tEEPROM::loadCache>},
    {kCopySection, act<&tEEPROM::copySection>},

    {kWriteItem, write<tCalibrationItem, &tEEPROM::writeRecordByKeys>, 429},
    {kWriteCachedItem, write<tCalibrationItem, &tEEPROM::writeCachedRecordByKeys>, 457},
    {kReadItem, read<tCalibrationItem, &tEEPROM::readRecordByKeys>, 488},
    {kReadCachedItem, read<tCalibrationItem, &tEEPROM::readCachedRecordByKeys>, 518},
    {kWriteRecord, write<u32, &tEEPROM::writeRecordById>, 545},
    {kWriteCachedRecord, write<u32, &tEEPROM::writeCachedRecordById>, 572},
    {kReadRecord, read<u32, &tEEPROM::readRecordById>, 599},
    {kReadCachedRecord, read<u32, &tEEPROM::readCachedRecordById>, 626},
    {kWriteText, write<u32, &tEEPROM::writeStringById>, 653},
    {kWriteCachedText, write<u32, &tEEPROM::writeCachedStringById>, 680},
    {kReadText, read<u32, &tEEPROM::readStringById>, 706},
    {kReadCachedText, read<u32, &tEEPROM::readCachedStringById>, 733},

    {kLoadContentMapHeader, act<&tEEPROM::initialize>},
    {kForwardToContentMap, forwardToContentMap},
};
}

template <auto begin> void tBaseEEPROMSupervisor::beginAccess(tStatus2& status)
{
    // Set before the call, so that an access whose beginning reports an error is still ended
    // later.
    hasAccess = true;
    ((*primitive).*begin)(status);
}

// Commit and uncommit have no steps and only move the state. The access codes leave the state
// alone and are `up` rows, which commitCancel skips, so cancelling a task does not end an access;
// kEndAccess or the client's release does.
const tBaseEEPROMSupervisor::tAction tBaseEEPROMSupervisor::kActions[] = {
    {kCommit, up<>, kCommitted},
    {kUncommit, down<>, kReady},

    {kBeginReadAccess, up<&tBaseEEPROMSupervisor::beginAccess<&tEEPROM::beginReadAccess>>, kUnchanged},
    {kBeginWriteAccess, up<&tBaseEEPROMSupervisor::beginAccess<&tEEPROM::beginWriteAccess>>, kUnchanged},
    {kEndAccess, up<&tBaseEEPROMSupervisor::endAccess>, kUnchanged},
};

// A nonzero noPrimitive makes the base refuse codes while there is no primitive, so beginAccess
// and runCommand can dereference it untested.
tBaseEEPROMSupervisor::tBaseEEPROMSupervisor()
    : tActionSupervisor({.source = kSource, .noPrimitive = 145, .unsupported = 797}, kActions)
{
}

bool tBaseEEPROMSupervisor::runCommand(u32 code, iControlParameterBlock* in, iControlParameterBlock* out,
                                       tStatus2& status)
{
    for (const auto& command : kCommands) {
        if (command.code != code) continue;
        command.run({*primitive, in, out, command.errorLine}, status);
        return true;
    }
    // The error is reported here, and the answer is still true; false would make the base report
    // the code a second time.
    kSource.report(status, -50150, 797);
    return true;
}

// Not the access of somebody else, such as one who stores power-up states.
void tBaseEEPROMSupervisor::endAccess(tStatus2& status)
{
    // Clearing the flag along with the test means that kEndAccess followed by a release ends the
    // access once. Without a primitive the flag is not touched.
    if (primitive && std::exchange(hasAccess, false)) primitive->endAccess(status);
}
}
