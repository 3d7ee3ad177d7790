#include "source/qvtarvr/tEmptySettings.h"

namespace nQVUJR100 {
tEmptyRuntimeData::tEmptyRuntimeData() {}
tEmptyRuntimeData::tEmptyRuntimeData(const tEmptyRuntimeData&) {}
tEmptyRuntimeData& tEmptyRuntimeData::operator=(const tEmptyRuntimeData&)
{
    return *this;
}
tEmptyRuntimeData::~tEmptyRuntimeData() {}
u32 tEmptyRuntimeData::operator==(const tEmptyRuntimeData&) const
{
    return 1;
}
u32 tEmptyRuntimeData::operator!=(const tEmptyRuntimeData&) const
{
    return 0;
}
void tEmptyRuntimeData::checkStatus(i32&) const {}
void tEmptyRuntimeData::checkStatus(tStatus2&) const {}
void tEmptyRuntimeData::serialize(iObjectWriter&, i32&) const {}
void tEmptyRuntimeData::deserialize(iObjectReader&, i32&) {}

tEmptySettings::tEmptySettings() {}
tEmptySettings::tEmptySettings(const tEmptySettings&) = default;
tEmptySettings& tEmptySettings::operator=(const tEmptySettings&) = default;
tEmptySettings::~tEmptySettings() {}
tObject& tEmptySettings::___BRQGetTObject()
{
    return *this;
}
nQVBRQ100::iCloneable* tEmptySettings::clone(i32& code) const
{
    return tSettings::clone(code);
}
void tEmptySettings::writeExternal(iObjectWriter& writer, i32& code) const
{
    tSettings::writeExternal(writer, code);
}
void tEmptySettings::readExternal(iObjectReader& reader, i32& code)
{
    tSettings::readExternal(reader, code);
}

namespace {
// Other modules link against these inline members: the compiler keeps only those whose address is taken.
[[gnu::used]] void* (*const kCast)(tEmptySettings*, nQVBRQ100::tClassID) = &tEmptySettings::___DUDADECast;
[[gnu::used]] const void* (*const kConstCast)(const tEmptySettings*,
                                              nQVBRQ100::tClassID) = &tEmptySettings::___DUDADECast;
[[gnu::used]] tClass (*const kStaticGetClass)(i32&) = &tEmptySettings::staticGetClass;
}
}
