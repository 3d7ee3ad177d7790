#include "platform/qvvoskp/resourceIdentifiers.h"

#include "platform/qvvoskp/brokerObjects.h"

namespace nQVDOSK100 {
using nQVBRQ100::cast;
using nQVBRQ100::iCloneable;

namespace {
// The device alone decides: an identifier of the whole board equals those of its resources.
u32 hashOf(const tGUID& device)
{
    return device.words[0] ^ device.words[1] ^ device.words[2] ^ device.words[3];
}
}

tGeneralIdentifier::tGeneralIdentifier(const tGUID& device, std::string name, i32 index)
    : device(device), name(std::move(name)), index(index)
{
}

void tGeneralIdentifier::setName(const std::string& wanted, tStatus2& status)
{
    if (status.code < 0) return;
    i32 code = 0;
    if (!allocating(code, [&] { name = wanted; }))
        status.setCode(code, "qvujrp", "includes/qvdosk/tStringIdentifier", 129);
}

void tGeneralIdentifier::setIndex(i32 wanted, tStatus2& status)
{
    if (status.code >= 0) index = wanted;
}

iCloneable* tGeneralIdentifier::clone(i32& code) const
{
    return newCopy(*this, code);
}

void tGeneralIdentifier::writeExternal(iObjectWriter& writer, i32& code) const
{
    device.writeExternal(writer, code);
    writer.writeString(name, code);
    writer.writeI32(index, code);
}

void tGeneralIdentifier::readExternal(iObjectReader& reader, i32& code)
{
    if (code < 0) return;
    device.readExternal(reader, code);
    name = reader.readString(code);
    index = reader.readI32(code);
}

u32 tGeneralIdentifier::getHashCode() const
{
    return hashOf(device);
}

u32 tGeneralIdentifier::equalTo(const iResourceIdentifier& other) const
{
    if (cast<tGUIDIdentifier>(&other)) return other.equalTo(*this);
    const auto* resource = cast<tGeneralIdentifier>(&other);
    return resource && resource->device == device && resource->name == name && resource->index == index;
}

iCloneable* tGUIDIdentifier::clone(i32& code) const
{
    return newCopy(*this, code);
}

void tGUIDIdentifier::writeExternal(iObjectWriter& writer, i32& code) const
{
    device.writeExternal(writer, code);
}

void tGUIDIdentifier::readExternal(iObjectReader& reader, i32& code)
{
    if (code >= 0) device.readExternal(reader, code);
}

u32 tGUIDIdentifier::getHashCode() const
{
    return hashOf(device);
}

u32 tGUIDIdentifier::equalTo(const iResourceIdentifier& other) const
{
    if (const auto* board = cast<tGUIDIdentifier>(&other)) return board->device == device;
    const auto* resource = cast<tGeneralIdentifier>(&other);
    return resource && resource->getGUID() == device;
}

iCloneable* tMaskedIdentifier::clone(i32& code) const
{
    return newCopy(*this, code);
}

void tMaskedIdentifier::writeExternal(iObjectWriter& writer, i32& code) const
{
    writer.writeU32(lineMask, code);
}

void tMaskedIdentifier::readExternal(iObjectReader& reader, i32& code)
{
    if (code >= 0) lineMask = reader.readU32(code);
}

u32 tMaskedIdentifier::getHashCode() const
{
    return lineMask;
}

u32 tMaskedIdentifier::equalTo(const iResourceIdentifier& other) const
{
    const auto* lines = cast<tMaskedIdentifier>(&other);
    return lines && lines->lineMask == lineMask;
}
}
