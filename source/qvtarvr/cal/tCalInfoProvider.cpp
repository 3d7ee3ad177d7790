/*
 * Answers questions about a board's calibration from the tables in its capability record. A record
 * has to be taken up by initialize or useRecord first; until then isReady makes the queries fail.
 * Contexts are built from the request or from an empty one, and extend adds the attributes that a
 * table lists. It gets their values from getValue, which converts a table attribute at its first
 * use and keeps the result until another record is chosen.
 */
#include "source/qvtarvr/cal/tCalInfoProvider.h"

#include "includes/qvpellox/mxa/nString.h"
#include "source/qvtarvr/cal/procedureAttributes.h"
#include "source/qvtarvr/cal/values.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

#include <algorithm>

namespace nQVUJR100 {
using namespace nQVSEK110;
using nQVBIM100::tValuePtr;

constexpr i32 kUnknown = -50003, kInvalid = -50150;

void tCalInfoProvider::initialize(u32 productID, tStatus2& status)
{
    if (status.code < 0) return;
    // When the search fails, useRecord returns at once and changes nothing. With info null,
    // isReady then refuses instead of answering for the board before.
    info = nullptr; // also when there is no such board
    useRecord(findCapabilityRecord(productID, status.code), status);
}

void tCalInfoProvider::useRecord(const tDeviceCapabilityRecord* record, tStatus2& status)
{
    if (status.code < 0) return;
    board = record;
    // A non-null info also means that board and board->calibration are set. The queries follow
    // both without a test of their own and rely on this.
    info = record->calibration ? record->calibration->informationTable : nullptr;
    // The keys are addresses of attributes in the record before, so the values must go with it.
    values.clear();
    if (!info) status.code = kInvalid;
}

bool tCalInfoProvider::isReady(tStatus2& status) const
{
    // An earlier error keeps its code. Warnings are positive and pass.
    if (status.code >= 0 && !info) status.code = kInvalid;
    return status.code >= 0;
}

void tCalInfoProvider::getInfoValue(const tCalibrationContext&, i32 id, tValuePtr& value, tStatus2& status)
{
    if (!isReady(status)) return;
    const tCalibrationCaps& calibration = *board->calibration;
    const auto answer = [&](u32 number) { value = toValue(number, status); };
    switch (id) {
    case kHasSelfCalibration: return answer(calibration.hasSelfCalibration);
    case kHasExternalCalibration: return answer(calibration.hasExternalCalibration);
    case kBoardInformation: return answer(calibration.informationValue);
    case kTextLimit:
        if (info->records) return answer(info->records->textLimit);
        break;
    case kCollectorClass:
        allocating(status.code,
                   [&] { value = toValue(tWString(convertToWideString(info->name, status)), status); });
        return;
    }
    // Reached by an unknown id and by kTextLimit on a board without records. The value is left as
    // it was.
    status.code = kUnknown;
}

// --------------------------------------------------------------------------------------------- contexts

void tCalInfoProvider::getCollectionContexts(const tCalibrationContext& request,
                                             std::vector<tCalibrationContext>& out, tStatus2& status)
{
    constexpr i32 kTellsTypes = 10758, kTypeWith = 14731, kTypeWithout = 14732;
    if (!isReady(status)) return;
    // The request must not be an element of out, because it is read only after this.
    out.clear();
    i32 type = 0;
    // A type in the request is binding. Without one, the mere presence of attribute 10758 picks
    // 14731 and its absence 14732, but a board with a single adjustment gets the type of that one
    // in either case.
    if (!request.findI32Attribute(kAdjustmentType, type, status)) {
        tValuePtr found;
        type = request.findAttribute(kTellsTypes, found, status) ? kTypeWith : kTypeWithout;
        if (info->adjustments.size() == 1) type = info->adjustments.front().type;
    }
    // findI32Attribute also returns true for a type that it could not convert, so the status has
    // to be tested before the type is used.
    if (status.code < 0) return;
    const auto adjustment = std::ranges::find(info->adjustments, type, &tCalInfo::tAdjustment::type);
    if (adjustment == info->adjustments.end()) {
        status.code = kInvalid;
        return;
    }
    allocating(status.code, [&] {
        for (const tCalInfoContext& measurement : adjustment->measurements) {
            // Each context starts as a copy of the request. Where both have the same id, the
            // measurement's value replaces the one from the request.
            out.emplace_back().assign(request, status);
            extend(out.back(), measurement, status);
        }
    });
}

void tCalInfoProvider::getStorageContexts(u32 section, std::vector<tCalibrationContext>& out,
                                          tStatus2& status)
{
    using tRecords = tCalInfo::tRecords;
    if (!isReady(status)) return;
    out.clear();
    const bool isSelf = section == kSelfCalibrationSection && board->calibration->hasSelfCalibration;
    if (!isSelf && section != kExternalCalibrationSection) {
        status.code = kUnknown;
        return;
    }
    // A default tRecords stands in when the board has none, so the flags below need no null test.
    const tRecords records = info->records ? *info->records : tRecords{};
    const auto& [time, temperature] = getStamps(section);
    allocating(status.code, [&] {
        // Stamps are told by their id alone and get an empty value: for the external section the
        // time is 6245 and the temperature 6247.
        if (records.hasTime) out.emplace_back().setAttribute(time, {}, status);
        if (records.hasTemperature) out.emplace_back().setAttribute(temperature, {}, status);
        for (const auto& [isKept, text] : {std::pair{records.hasText, nQVUJP100::kCalibrationTextRecord},
                                           {records.hasSecondPassword, nQVUJP100::kSecondPasswordRecord},
                                           {records.hasPassword, nQVUJP100::kPasswordRecord}})
            if (isKept) out.emplace_back().setI32Attribute(kTextRecordAttribute, text, status);
        for (const tCalInfoContext& result : info->results) extend(out.emplace_back(), result, status);
    });
}

void tCalInfoProvider::getCalDataContext(const tCalibrationContext& context, i32 dataType,
                                         tCalibrationContext& out, tStatus2& status)
{
    if (!isReady(status)) return;
    tCalibrationContext found;
    allocating(status.code, [&] {
        // The first place of this type whose condition the context contains ends the search, so a
        // narrow condition has to stand before a wider one. An empty condition fits every context.
        for (const tCalInfo::tDataPlace& place : info->dataPlaces) {
            tCalibrationContext condition;
            if (place.dataType != dataType) continue;
            extend(condition, place.condition, status);
            if (!context.contains(condition, status)) continue;
            found.assign(context, status);
            return extend(found, place.addition, status);
        }
    });
    // Written only at the end, so out may be the same object as context.
    out = status.code < 0 ? tCalibrationContext() : std::move(found);
}

void tCalInfoProvider::extend(tCalibrationContext& context, tCalInfoContext by, tStatus2& status)
{
    for (const tCalInfoAttribute* attribute : by) {
        if (status.code < 0) return;
        // getValue runs before the call, so an attribute whose value fails to convert sets the
        // status and is not added.
        context.setAttribute(attribute->id, getValue(*attribute, status), status);
    }
}

// ----------------------------------------------------------------------------------------------- values

namespace {
// Turns each alternative of an attribute's variant into a value. The overloads for text are no
// templates and therefore win over the templates, so a text is not taken for a number.
struct tValueMaker {
    tStatus2& status;

    tValuePtr operator()(std::monostate) const
    {
        status.code = kUnknown;
        return {};
    }
    template <class Number> tValuePtr operator()(Number number) const { return toValue(number, status); }
    template <class Number> tValuePtr operator()(std::span<const Number> list) const
    {
        if (!list.data()) status.code = kInvalid;
        return toValue(std::vector<Number>(list.begin(), list.end()), status);
    }
    tValuePtr operator()(const char* text) const { return toValue(widen(text), status); }
    tValuePtr operator()(std::span<const char* const> list) const
    {
        std::vector<tWString> texts;
        for (const char* text : list) texts.push_back(widen(text));
        return toValue(std::move(texts), status);
    }

    tWString widen(const char* text) const { return convertToWideString(text, status); }
};
}

const tValuePtr& tCalInfoProvider::getValue(const tCalInfoAttribute& attribute, tStatus2& status)
{
    // The address of the attribute is the key, so the tables must stay in place while their record
    // is in use. A conversion that yields nothing leaves an empty entry and is tried again, with
    // its error, at the next request.
    tValuePtr& value = values[&attribute];
    if (!value.get()) value = std::visit(tValueMaker{status}, attribute.value);
    return value;
}
}
