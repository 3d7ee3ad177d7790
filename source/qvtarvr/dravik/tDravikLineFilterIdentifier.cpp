/*
 * Holds one wanted filter setting for each PFI and KLAV line, so that a task's wishes can travel
 * as a resource identifier. Lines start without a wish, setLineFilter fills them in, and
 * getLineFilterTable shows them. Copying, streaming and comparing work on the fields that the
 * class lists, so a new field belongs in that list.
 */
#include "source/qvtarvr/dravik/tDravikLineFilterIdentifier.h"

namespace nQVUJR100 {
tDravikLineFilterIdentifier::tDravikLineFilterIdentifier()
{
    pfiSettings.fill(kAnyFilter);
    klavSettings.fill(kAnyFilter);
}

void tDravikLineFilterIdentifier::setLineFilter(u32 line, u32 kind, u32 setting, tStatus2& status)
{
    if (status.code < 0) return;
    const auto store = [&](auto& settings) {
        if (line < settings.size())
            settings[line] = setting;
        else
            status.code = -50150;
    };
    if (kind == kPFILine) store(pfiSettings);
    if (kind == kKLAVLine) store(klavSettings);
}

std::span<const u32> tDravikLineFilterIdentifier::getLineFilterTable(u32 kind, const tStatus2& status) const
{
    if (status.code < 0) return {};
    // The span points into this object and must not outlive it.
    if (kind == kPFILine) return pfiSettings;
    if (kind == kKLAVLine) return klavSettings;
    return {};
}

nQVBRQ100::iCloneable* tDravikLineFilterIdentifier::clone(i32& code) const
{
    return nQVDOSK100::newCopy(*this, code);
}

void tDravikLineFilterIdentifier::writeExternal(iObjectWriter& writer, i32& code) const
{
    writeFields(*this, writer, code);
}

void tDravikLineFilterIdentifier::readExternal(iObjectReader& reader, i32& code)
{
    readFields(*this, reader, code);
}

u32 tDravikLineFilterIdentifier::getHashCode() const
{
    // Equal identifiers get equal hashes, but not the reverse: the device is left out, and equal
    // settings cancel in pairs, so 24 untouched lines give 0. equalTo decides.
    u32 hash = 0;
    for (u32 setting : pfiSettings) hash ^= setting;
    for (u32 setting : klavSettings) hash ^= setting;
    return hash;
}

u32 tDravikLineFilterIdentifier::equalTo(const iResourceIdentifier& other) const
{
    const auto* filters = nQVBRQ100::cast<tDravikLineFilterIdentifier>(&other);
    return filters && sameFields(*this, *filters);
}
}
