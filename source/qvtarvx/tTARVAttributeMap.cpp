/*
 * Keeps pointers to an expert's attributes in a table whose places the hash assigns by id.
 * Initialising must come first, since it sizes the table; the attributes must outlive their
 * entries, as the map does not own them.
 */
#include "source/qvtarvx/tTARVAttributeMap.h"

#include "source/qvtarvx/tReport.h"

namespace nQVUJX100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvx/tTARVAttributeMap"};
}

void tTARVAttributeMap::initialize(iTaskFacade* newOwner, const tAttributeHash& newHash, tStatus2& status)
{
    if (status.code < 0) return;
    owner = newOwner;
    hash = &newHash;
    reset(status);
}

void tTARVAttributeMap::reset(tStatus2& status)
{
    if (status.code < 0 || !hash) return;
    attributes.clear();
    // Clearing first makes each new place null, which stands for an attribute that the expert
    // lacks.
    allocating(status.code, [&] { attributes.resize(hash->getCount()); });
}

void tTARVAttributeMap::add(iAttribute& attribute, tStatus2& status)
{
    if (status.code < 0) return;
    attribute.owner = owner;
    const u32 index = hash ? hash->indexOf(attribute.id) : tAttributeHash::kNotHeld;
    const auto refuse = [&](u32 line) {
        kSource.report(status, -50150, line, tReport().property(attribute.id));
    };
    // Without a hash the table is empty, so this also refuses attributes added before
    // initialising.
    if (index >= attributes.size()) return refuse(80); // no place in tAttributeHash.cpp
    // A second attribute with the same id is refused and the first keeps its place.
    if (attributes[index]) return refuse(84);
    attributes[index] = &attribute;
}

// The channel is ignored: one attribute serves all channels.
iAttribute* tTARVAttributeMap::getAttributePtr(i32 id, const tWString&, tStatus2& status)
{
    return getAttributePtr(id, status);
}

iAttribute* tTARVAttributeMap::getAttributePtr(i32 id, tStatus2& status)
{
    if (status.code < 0 || !hash) return nullptr;
    const u32 index = hash->indexOf(id);
    // An unknown or unregistered id gives null and leaves the status alone, so callers must test
    // the pointer.
    return index < attributes.size() ? attributes[index] : nullptr;
}

void tTARVAttributeMap::exportUserDesiredValues(iObjectWriter& writer, tStatus2& status) const
{
    for (const iAttribute* attribute : attributes)
        if (attribute && status.code >= 0) attribute->exportUserDesiredValue(writer, status);
}

void tTARVAttributeMap::markAllVerified(tStatus2& status)
{
    if (status.code < 0) return;
    for (iAttribute* attribute : attributes)
        if (attribute) attribute->verified = 1;
}
}
