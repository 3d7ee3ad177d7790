#include "source/qvtarvr/cal/managers/tTARVEEPROMRuntimeManager.h"

#include "source/qvtarvp/primitiveNames.h"
#include "source/qvtarvr/cal/managers/suspendedBoard.h"
#include "source/qvtarvr/driverRequests.h"
#include "source/qvtarvr/eeprom/eepromCommands.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

#include <cstring>

namespace nQVUJR100 {
using namespace nQVDOSK100;
using namespace nQVSEK110;
using nQVBIM100::tValuePtr;

static constexpr tErrorSource kSource{"source/qvtarvr/cal/managers/tTARVEEPROMRuntimeManager"};

tTARVEEPROMRuntimeManager::~tTARVEEPROMRuntimeManager()
{
    dropped([&](tStatus2& scratch) { disconnect(scratch); });
}

void tTARVEEPROMRuntimeManager::open(tDriverProxy* proxy, tStatus2& status)
{
    if (status.code < 0) return;
    if (!proxy) return kSource.report(status, -50150, 75);
    device = proxy->getDeviceGUID(status);
    hostName = proxy->getHostName(status);
    simulated = queryU32(*proxy, tDriver::kIsSimulated, status) != 0;
    record = findCapabilityRecord(queryU32(*proxy, tDriver::kGetProductID, status), status.code);
}

void tTARVEEPROMRuntimeManager::connect(tStatus2& status)
{
    if (!record) status.code = mergeStatusCode(status.code, -50150);
    if (status.code < 0) return;
    disconnect(status);
    runtime.create(hostName, status);
    if (status.code < 0) return;
    settings.runtimePrimitiveID = runtime->allocateHandle(status);
    allocating(status.code, [&] {
        settings.identifier = tGeneralIdentifier(device, nPrimitiveName::tEEPROM, 0);
        runtime.add(settings, record->eeprom->supervisorClass, {kKernelSide, hostName}, status);
    });
    runtime.start(status);
    explainSuspendedBoard(status);
    send(kCommit, nullptr, nullptr, status);
    isCommitted = status.code >= 0;
}

void tTARVEEPROMRuntimeManager::disconnect(tStatus2& status)
{
    if (std::exchange(isCommitted, false))
        merged(status, [&](tStatus2& scratch) { send(kUncommit, nullptr, nullptr, scratch); });
    runtime.destroy(status);
}

// --------------------------------------------------------------------------------------------- requests

void tTARVEEPROMRuntimeManager::send(u32 command, iControlParameterBlock* in, iControlParameterBlock* out,
                                     tStatus2& status)
{
    if (!runtime) status.code = mergeStatusCode(status.code, -50150);
    if (status.code >= 0) runtime->control({settings.runtimePrimitiveID, command}, in, out, status);
}

template <class Key>
void tTARVEEPROMRuntimeManager::read(u32 command, Key key, void* buffer, u32 size, tStatus2& status)
{
    if (status.code < 0) return;
    tFixedSizeControlParameterBlock in(sizeof key + sizeof size), out(buffer, size);
    visitKey(key, [&](auto... values) { writeResults(&in, status, values..., size); });
    send(command, &in, &out, status);
}

template <class Key>
void tTARVEEPROMRuntimeManager::write(u32 command, Key key, const void* data, u32 size, tStatus2& status)
{
    constexpr u32 kHeader = sizeof key + sizeof size;
    if (status.code < 0) return;
    tFixedSizeControlParameterBlock in(kHeader + size);
    visitKey(key, [&](auto... values) { writeResults(&in, status, values..., size); });
    if (status.code < 0) return;
    std::memcpy(in.getBufferPtr() + kHeader, data, size);
    send(command, &in, nullptr, status);
}

u32 tTARVEEPROMRuntimeManager::ask(u32 command, u32 onError, tStatus2& status)
{
    u32 answer = onError;
    if (status.code < 0) return answer;
    tFixedSizeControlParameterBlock out(sizeof answer);
    send(command, nullptr, &out, status);
    readArgs(&out, status, answer);
    return answer;
}

// ------------------------------------------------------------------------------------------ access, cache

void tTARVEEPROMRuntimeManager::invalidateCache(tStatus2& status)
{
    send(kBeginReadAccess, nullptr, nullptr, status);
}
void tTARVEEPROMRuntimeManager::beginTransaction(tStatus2& status)
{
    send(kBeginWriteAccess, nullptr, nullptr, status);
}
void tTARVEEPROMRuntimeManager::endTransaction(tStatus2& status)
{
    if (runtime) send(kEndAccess, nullptr, nullptr, status);
}
void tTARVEEPROMRuntimeManager::flushCache(tStatus2& status)
{
    send(kFlushCache, nullptr, nullptr, status);
}
void tTARVEEPROMRuntimeManager::loadCache(tStatus2& status)
{
    send(kLoadCache, nullptr, nullptr, status);
}

// -------------------------------------------------------------------------------------------------- bytes

void tTARVEEPROMRuntimeManager::readBytes(u32 address, void* buffer, u32 size, tStatus2& status)
{
    read(kReadBytes, address, buffer, size, status);
}
void tTARVEEPROMRuntimeManager::writeBytes(u32 address, const void* data, u32 size, tStatus2& status)
{
    write(kWriteBytes, address, data, size, status);
}
void tTARVEEPROMRuntimeManager::writeCachedBytes(u32 address, const void* data, u32 size, tStatus2& status)
{
    write(kWriteCachedBytes, address, data, size, status);
}
void tTARVEEPROMRuntimeManager::writeByte(u32 address, u8 value, tStatus2& status)
{
    writeBytes(address, &value, sizeof value, status);
    if (status.code >= 0) notifyWritten(address, &value, sizeof value, status);
}

void tTARVEEPROMRuntimeManager::writeCachedByte(u32 address, u8 value, tStatus2& status)
{
    writeCachedBytes(address, &value, sizeof value, status);
    if (status.code >= 0) notifyWritten(address, &value, sizeof value, status);
}

void tTARVEEPROMRuntimeManager::readBlock(void* buffer, u32 address, u32 length, tStatus2& status)
{
    constexpr u32 kSingleBytes = 1;
    if (status.code < 0) return;
    tFixedSizeControlParameterBlock in(3 * sizeof(u32)), out(buffer, length);
    writeResults(&in, status, address, kSingleBytes, length);
    send(kReadCachedBlocks, &in, &out, status);
}

// ------------------------------------------------------------------------------------------------ records

void tTARVEEPROMRuntimeManager::loadContentMapHeader(tStatus2& status)
{
    send(kLoadContentMapHeader, nullptr, nullptr, status);
}
u32 tTARVEEPROMRuntimeManager::queryContentMap(tStatus2& status)
{
    return ask(kForwardToContentMap, ~0u, status);
}
void tTARVEEPROMRuntimeManager::selectSection(u32 section, tStatus2& status)
{
    if (status.code < 0) return;
    tFixedSizeControlParameterBlock in(sizeof section);
    writeResults(&in, status, section);
    send(kSelectSection, &in, nullptr, status);
}
u32 tTARVEEPROMRuntimeManager::getSection(tStatus2& status)
{
    return ask(kGetSection, nQVUJP100::kSelfCalibrationSection, status);
}
void tTARVEEPROMRuntimeManager::copySection(tStatus2& status)
{
    send(kCopySection, nullptr, nullptr, status);
}

nQVUJP100::tEEPROMPlace tTARVEEPROMRuntimeManager::getSectionPlace(u32 section, tStatus2& status)
{
    nQVUJP100::tEEPROMPlace place;
    if (status.code < 0) return place;
    tFixedSizeControlParameterBlock in(sizeof section), out(2 * sizeof(u32));
    writeResults(&in, status, section);
    send(kGetSectionPlace, &in, &out, status);
    readArgs(&out, status, place.length, place.address);
    return place;
}

void tTARVEEPROMRuntimeManager::readRecordById(u32 record, void* buffer, u32 size, tStatus2& status)
{
    read(kReadCachedRecord, record, buffer, size, status);
}
void tTARVEEPROMRuntimeManager::writeRecordById(u32 record, const void* data, u32 size, tStatus2& status)
{
    write(kWriteCachedRecord, record, data, size, status);
}

// A text ends with a zero, unless it fills its record.
static u32 getStoredSize(const std::u16string& text)
{
    constexpr std::size_t kLongestText = 5;
    return static_cast<u32>(std::min(text.size() + 1, kLongestText) * sizeof(char16_t));
}

std::u16string tTARVEEPROMRuntimeManager::readText(u32 command, u32 record, u32 length, tStatus2& status)
{
    std::u16string text;
    if (status.code < 0 || !allocating(status.code, [&] { text.resize(length); })) return {};
    read(command, record, text.data(), static_cast<u32>(length * sizeof(char16_t)), status);
    text.resize(status.code < 0 ? 0 : std::min(text.find(u'\0'), text.size()));
    return text;
}
std::u16string tTARVEEPROMRuntimeManager::readWString(u32 record, u32 length, tStatus2& status)
{
    return readText(kReadText, record, length, status);
}
std::u16string tTARVEEPROMRuntimeManager::readCachedWString(u32 record, u32 length, tStatus2& status)
{
    return readText(kReadCachedText, record, length, status);
}
void tTARVEEPROMRuntimeManager::writeWString(u32 record, const std::u16string& text, tStatus2& status)
{
    write(kWriteText, record, text.c_str(), getStoredSize(text), status);
}
void tTARVEEPROMRuntimeManager::writeCachedWString(u32 record, const std::u16string& text, tStatus2& status)
{
    write(kWriteCachedText, record, text.c_str(), getStoredSize(text), status);
}

u8 tTARVEEPROMRuntimeManager::readCalibrationByte(const tItem& item, tStatus2& status)
{
    u8 value = 0;
    read(kReadCachedItem, item, &value, sizeof value, status);
    return value;
}
float tTARVEEPROMRuntimeManager::readCalibrationFloat(const tItem& item, tStatus2& status)
{
    float value = 0;
    read(kReadCachedItem, item, &value, sizeof value, status);
    return value;
}
void tTARVEEPROMRuntimeManager::writeCalibrationByte(const tItem& item, u8 value, tStatus2& status)
{
    write(kWriteCachedItem, item, &value, sizeof value, status);
}
void tTARVEEPROMRuntimeManager::writeCalibrationFloat(const tItem& item, float value, tStatus2& status)
{
    write(kWriteCachedItem, item, &value, sizeof value, status);
}

// ------------------------------------------------------------------------------------------- typed values

u32 tTARVEEPROMRuntimeManager::queryStorage(tStatus2& status)
{
    kSource.report(status, -50150, 572);
    return 0;
}
void tTARVEEPROMRuntimeManager::writeValue(const tCalibrationContext&, const tValuePtr&, tStatus2& status)
{
    kSource.report(status, -50003, 540);
}
void tTARVEEPROMRuntimeManager::storeValue(const tCalibrationContext&, const tValuePtr&, tStatus2& status)
{
    kSource.report(status, -50003, 549);
}
void tTARVEEPROMRuntimeManager::updateValue(const tCalibrationContext&, const tValuePtr&, tStatus2& status)
{
    kSource.report(status, -50003, 558);
}
void tTARVEEPROMRuntimeManager::readValue(const tCalibrationContext&, tValuePtr&, tStatus2& status)
{
    kSource.report(status, -50003, 567);
}
}
