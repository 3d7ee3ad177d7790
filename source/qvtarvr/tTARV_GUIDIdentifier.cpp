#include "source/qvtarvr/tTARV_GUIDIdentifier.h"

#include "platform/qvvoskp/brokerObjects.h"

namespace nQVUJR100 {
nQVBRQ100::iCloneable* tTARV_GUIDIdentifier::clone(i32& code) const
{
    return nQVDOSK100::newCopy(*this, code);
}

// In front of the GUID there is a list, always empty here, whose entries are one word each.
void tTARV_GUIDIdentifier::writeExternal(iObjectWriter& writer, i32& code) const
{
    if (code < 0) return;
    writer.writeU32(0, code);
    device.writeExternal(writer, code);
}

void tTARV_GUIDIdentifier::readExternal(iObjectReader& reader, i32& code)
{
    if (code < 0) return;
    for (u32 skipped = reader.readU32(code); skipped > 0 && code >= 0; --skipped) reader.readU32(code);
    device.readExternal(reader, code);
}

u32 tTARV_GUIDIdentifier::getHashCode() const
{
    u32 hash = 0;
    for (const u32 word : device.words) hash ^= word;
    return hash;
}

u32 tTARV_GUIDIdentifier::equalTo(const iResourceIdentifier& other) const
{
    const auto hasSameGUID = [&](const auto* identifier) {
        return identifier && identifier->getGUID() == device;
    };
    return hasSameGUID(nQVBRQ100::cast<nQVDOSK100::tGeneralIdentifier>(&other)) ||
           hasSameGUID(nQVBRQ100::cast<tTARV_GUIDIdentifier>(&other)) ||
           hasSameGUID(nQVBRQ100::cast<nQVDOSK100::tGUIDIdentifier>(&other));
}
}
