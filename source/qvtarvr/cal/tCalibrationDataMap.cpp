/*
 * Stores lists of values under contexts and finds them again by a part of the context. Such a part
 * has no fixed place in the order of the keys, so findEntry walks through the entries and takes
 * the first match; reading, replacing and erasing all go through it. As keys with fewer attributes
 * come first, the match is one with the fewest extra attributes. makeDataMapKey cuts a full
 * context down to the attributes that matter for a lookup.
 */
#include "source/qvtarvr/cal/tCalibrationDataMap.h"

#include "includes/qvhavr/tErrorSource.h"
#include "platform/qvbevfp/attributeIDs.h"
#include "source/qvtarvr/cal/procedureAttributes.h"
#include "source/qvtarvr/cal/values.h"

#include <algorithm>

namespace nQVSEK110 {
static constexpr tErrorSource kSource{"source/qvtarvr/cal/tCalibrationDataMap"};

auto tCalibrationDataMap::findEntry(const tCalibrationContext& context, tStatus2& status) const
    -> tEntries::const_iterator
{
    // An empty context matches the first entry, whatever it is.
    return std::ranges::find_if(entries,
                                [&](const auto& entry) { return entry.first.contains(context, status); });
}

bool tCalibrationDataMap::getValues(const tCalibrationContext& context, tValues& values,
                                    tStatus2& status) const
{
    const auto entry = findEntry(context, status);
    return entry != entries.end() && allocating(status.code, [&] {
               values = entry->second;
               requireWholeCopy(values, entry->second);
           });
}

void tCalibrationDataMap::setValues(const tCalibrationContext& context, const tValues& values,
                                    tStatus2& status)
{
    tCalibrationContext key;
    key.assign(context, status);
    if (status.code < 0) return;
    // Stays true when the allocation fails, so that its error is not followed by the report of a
    // duplicate key.
    bool isNew = true;
    kSource.allocating(status, 206, [&] {
        // Both copies are made before the old entry goes. A failed copy thus loses nothing, and
        // values may even belong to the entry that is erased.
        tValues copy = values;
        requireWholeCopy(copy, values);
        // This can remove a fuller entry: setting {10757} when the first match is {8960, 10757}
        // leaves only the shorter key.
        eraseEntry(context, status);
        isNew = entries.try_emplace(std::move(key), std::move(copy)).second;
    });
    if (!isNew) kSource.report(status, -50150, 204);
}

void tCalibrationDataMap::eraseEntry(const tCalibrationContext& context, tStatus2& status)
{
    if (const auto entry = findEntry(context, status); entry != entries.end()) entries.erase(entry);
}

void tCalibrationDataMap::clearEntries(tStatus2& status)
{
    if (status.code >= 0) entries.clear();
}

tCalibrationContext tCalibrationDataMap::makeDataMapKey(const tCalibrationContext& context, tStatus2& status)
{
    using namespace nQVBEVA100;
    constexpr i32 kNothing = -1;
    constexpr u32 kOptional = 0;
    static constexpr struct {
        i32 id, alternative;
        u32 lineWhenMissing;
    } kParts[] = {
        {kPhysicalChannel, kNothing, 56},   {kAIRangeHigh, kAORangeHigh, 66},
        {kAIRangeLow, kAORangeLow, 76},     {kAdjustmentType, kNothing, 84},
        {kAICoupling, kNothing, kOptional}, {kSampleRate, kNothing, kOptional},
    };
    tCalibrationContext key;
    // The first four parts are required, the last two are left out silently. A context with no
    // input range but an output range from -10 to 10 gets the two output attributes in its key
    // instead.
    for (const auto& part : kParts) {
        nQVBIM100::tValuePtr value;
        if (context.findAttribute(part.id, value, status))
            key.setAttribute(part.id, value, status);
        else if (context.findAttribute(part.alternative, value, status))
            key.setAttribute(part.alternative, value, status);
        else if (part.lineWhenMissing != kOptional && status.code >= 0)
            kSource.report(status, -50150, part.lineWhenMissing);
        if (status.code < 0) return {};
    }
    return key;
}

bool tCalibrationDataMap::getValuesForKey(const tCalibrationContext& context, tValues& values,
                                          tStatus2& status) const
{
    // If the key cannot be made, it is empty, but the failed status keeps it from matching the
    // first entry.
    return getValues(makeDataMapKey(context, status), values, status);
}
}
