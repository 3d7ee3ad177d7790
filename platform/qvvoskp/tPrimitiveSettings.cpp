#include "platform/qvvoskp/tPrimitiveSettings.h"

#include "platform/qvvoskp/brokerObjects.h"

namespace nQVDOSK100 {
nQVBRQ100::iCloneable* tPrimitiveSettings::clone(i32& code) const
{
    return newCopy(*this, code);
}

void tPrimitiveSettings::writeExternal(iObjectWriter& writer, i32& code) const
{
    if (code >= 0) writer.writeU32(runtimePrimitiveID, code);
}

void tPrimitiveSettings::readExternal(iObjectReader& reader, i32& code)
{
    if (code >= 0) runtimePrimitiveID = reader.readU32(code);
}

void tPrimitiveSettings::setRuntimePrimitiveID(u32 id, tStatus2& status)
{
    if (status.code >= 0) runtimePrimitiveID = id;
}

u32 tPrimitiveSettings::getRuntimePrimitiveID(tStatus2& status) const
{
    return status.code < 0 ? 0 : runtimePrimitiveID;
}
}
