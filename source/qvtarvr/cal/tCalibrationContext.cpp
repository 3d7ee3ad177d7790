/*
 * Keeps attributes in a map from id to value and reports trouble through the status. Calls that
 * get a failed status change nothing, so a caller can make several in a row and test once at the
 * end. The typed getters share get, which looks up the id and converts the value. Contexts are
 * compared in two ways: contains asks for a subset, while operator< gives the strict order that a
 * map needs for its keys.
 */
#include "source/qvtarvr/cal/tCalibrationContext.h"

#include "includes/qvhavr/tErrorSource.h"
#include "source/qvtarvr/cal/values.h"

#include <algorithm>

namespace nQVSEK110 {
using nQVBIM100::tValue, nQVBIM100::tValuePtr;

static constexpr tErrorSource kSource{"source/qvtarvr/cal/tCalibrationContext"};

void tCalibrationContext::assign(const tCalibrationContext& other, tStatus2& status)
{
    if (status.code < 0) return;
    kSource.allocating(status, 82, [&] {
        attributes = other.attributes;
        requireWholeCopy(attributes, other.attributes);
    });
}

void tCalibrationContext::clear(tStatus2& status)
{
    if (status.code >= 0) attributes.clear();
}

void tCalibrationContext::setAttribute(i32 id, const tValuePtr& value, tStatus2& status)
{
    if (status.code < 0) return;
    kSource.allocating(status, 95, [&] {
        attributes[id] = value;
        requireWholeCopy(attributes[id], value);
    });
}
void tCalibrationContext::setI32Attribute(i32 id, i32 value, tStatus2& status)
{
    // The conversion comes first. If it fails, setAttribute sees the error and an earlier value
    // stays.
    setAttribute(id, toValue(value, status), status);
}
void tCalibrationContext::setAttributes(const tCalibrationContext& other, tStatus2& status)
{
    for (const auto& [id, value] : other.attributes) setAttribute(id, value, status);
}

bool tCalibrationContext::findAttribute(i32 id, tValuePtr& value, tStatus2& status) const
{
    const auto found = attributes.find(id);
    if (status.code < 0 || found == attributes.end()) return false;
    return allocating(status.code, [&] {
        value = found->second;
        requireWholeCopy(value, found->second);
    });
}
bool tCalibrationContext::findI32Attribute(i32 id, i32& value, tStatus2& status) const
{
    if (status.code < 0 || !attributes.contains(id)) return false;
    // True means that the attribute exists, not that it was converted. One without a value gives
    // true, -1 and the status -89000, so callers must test the status too.
    value = getI32Attribute(id, status);
    return true;
}

// An attribute without a value has none of the wanted type.
template <class T> T tCalibrationContext::get(i32 id, T missing, u32 line, tStatus2& status) const
{
    if (status.code < 0) return missing;
    const auto found = attributes.find(id);
    if (found == attributes.end()) {
        kSource.report(status, -50150, line);
        return missing;
    }
    if (const auto* value = found->second.get()) return tValue<T>(*value, status).get();
    status.code = -89000;
    return missing;
}

i32 tCalibrationContext::getI32Attribute(i32 id, tStatus2& status) const
{
    return get<i32>(id, -1, 308, status);
}
u32 tCalibrationContext::getU32Attribute(i32 id, tStatus2& status) const
{
    return get<u32>(id, 0, 652, status);
}
double tCalibrationContext::getDoubleAttribute(i32 id, tStatus2& status) const
{
    return get<double>(id, 0.0, 444, status);
}
void tCalibrationContext::getDoubleVectorAttribute(i32 id, std::vector<double>& values,
                                                   tStatus2& status) const
{
    // Goes through a local vector so that the caller's one stays untouched on an error.
    auto found = get<std::vector<double>>(id, {}, 551, status);
    if (status.code >= 0) values = std::move(found);
}
tWString tCalibrationContext::getWStringAttribute(i32 id, tStatus2& status) const
{
    return get<tWString>(id, {}, 576, status);
}

bool tCalibrationContext::contains(const tCalibrationContext& other, tStatus2& status) const
{
    // An empty context is contained in every other one. On a failed status the answer is false
    // even then.
    return status.code >= 0 && std::ranges::all_of(other.attributes, [&](const auto& wanted) {
               const auto found = attributes.find(wanted.first);
               return found != attributes.end() && found->second == wanted.second;
           });
}

bool operator<(const tCalibrationContext& a, const tCalibrationContext& b)
{
    if (a.attributes.size() != b.attributes.size()) return a.attributes.size() < b.attributes.size();
    // The maps run by ascending id, and the first differing pair decides. Of {8960, 10757} and
    // {8962, 10757} the second comes first, because 8962 is larger than 8960.
    return std::ranges::lexicographical_compare(a.attributes, b.attributes, [](const auto& a, const auto& b) {
        return a.first != b.first ? a.first > b.first : a.second < b.second;
    });
}
}
