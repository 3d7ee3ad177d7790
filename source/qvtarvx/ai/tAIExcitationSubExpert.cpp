#include "source/qvtarvx/ai/tAIExcitationSubExpert.h"

#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvhavr/tolerance.h"
#include "source/qvtarvx/tReport.h"
#include "source/qvtarvx/tTARVAttributeMap.h"

namespace nQVUJX100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvx/ai/tAIExcitationSubExpert"};

// Kinds of excitation records
constexpr u32 kSelectable = 1, kStatedByUser = 2, kNoExcitation = 3;
constexpr tTaggedValue kStatedRecord{kStatedByUser, {}}, kEmptyRecord{kNoExcitation, {}};

constexpr double kExcitationTolerance = 1e-9;

double valueOf(const tTaggedValue& record)
{
    return scaleByPowerOfTenExponent(record.value);
}
bool isSame(const tTaggedValue& a, const tTaggedValue& b)
{
    i32 dropped = 0;
    return taggedValueEquals(a, b, dropped);
}
bool isOffered(const tTaggedValue& record, const std::vector<const tTaggedValue*>& candidates)
{
    return std::ranges::any_of(candidates, [&](const auto* candidate) { return isSame(*candidate, record); });
}
bool isSelectable(const tTaggedValue& record, u16 unit)
{
    return record.kind == kSelectable && record.value.unit == unit;
}
template <class T> std::vector<T> sortedSet(std::vector<T> values)
{
    std::ranges::sort(values);
    values.erase(std::unique(values.begin(), values.end()), values.end());
    return values;
}
}

void tAIExcitationSubExpert::initialize(const tAIChannelSite& site, tTARVAttributeMap& map, tStatus2& status)
{
    frontEnd = &site.getFrontEnd();
    caps = frontEnd->excitation;
    addAttributes(map, status, source, value, actualValue, quantity, kind, attribute6140);
}

bool tAIExcitationSubExpert::isVerified() const
{
    return source.verified && value.verified && actualValue.verified && kind.verified &&
           attribute6140.verified;
}

void tAIExcitationSubExpert::verify(const tAIMeasurement& measurement, tStatus2& status)
{
    if (status.code < 0 || isVerified()) return;
    chosen = &kNotChosen;
    const tAICurrentCaps* const current =
        measurement.kind == kCurrentMeasurement ? frontEnd->current : nullptr;
    if (caps && !current) {
        choose(measurement, status);
    } else {
        // A current is measured as the voltage over a resistor, which is no excitation but counts like one
        // unless the front end's own ranges are volts.
        const bool isScaled = current && !current->range;
        factors = isScaled ? tExcitationFactors{true, current->ohms, current->ohms} : tExcitationFactors{};
        chosen = &kEmptyRecord;
        value.setCoercedValue(0.0, status);
    }
    for (iAttribute* attribute :
         std::initializer_list<iAttribute*>{&source, &value, &actualValue, &quantity, &kind, &attribute6140})
        if (status.code >= 0) attribute->verified = 1;
}

void tAIExcitationSubExpert::choose(const tAIMeasurement& measurement, tStatus2& status)
{
    const i32 wantedQuantity = quantity.getUserDesiredValue();
    if (wantedQuantity != nQVBEVA100::kVoltage && wantedQuantity != nQVBEVA100::kCurrent)
        return kSource.report(status, -50150, 139);
    const u16 unit = wantedQuantity == nQVBEVA100::kVoltage ? kVolts : kAmperes;
    const tCandidates candidates = getCandidates(measurement);
    const bool isOnlyChoice = candidates.size() == 1 && value.isDefaultValueInEffect();
    const double request = isOnlyChoice ? valueOf(*candidates[0]) : value.getUserDesiredValue();

    const tTaggedValue* const record = chooseBySource(candidates, unit, request, status);
    if (!record) return;
    chosen = record;
    const double chosenValue = record->kind == kStatedByUser ? request : valueOf(*record);
    value.setCoercedValue(chosenValue, status);

    const bool isBridge = measurement.kind == kBridgeMeasurement;
    if (isBridge && attribute6140.isAttributeValueSet() && attribute6140.getUserDesiredValue() == 0)
        return kSource.report(status, -201127, 276);
    factors = {isBridge || measurement.kind == kResistanceMeasurement, value.getUserDesiredValue(),
               chosenValue};
    if (actualValue.isAttributeValueSet())
        factors.requested = factors.actual = actualValue.getCoercedValue(status);
}

auto tAIExcitationSubExpert::getCandidates(const tAIMeasurement& measurement) const -> tCandidates
{
    const u32 properties[] = {measurement.channel->positiveInput, measurement.channel->negativeInput,
                              measurement.usageType};
    tCandidates candidates(caps->candidates.begin(), caps->candidates.end());
    for (const tExcitationRule& rule : caps->rules)
        if (properties[rule.kind] == rule.value) std::erase(candidates, rule.removed);
    return candidates;
}

// Null with an error when the board has no such excitation.
const tTaggedValue* tAIExcitationSubExpert::chooseBySource(const tCandidates& candidates, u16 unit,
                                                           double request, tStatus2& status) const
{
    const i32 wanted = source.getUserDesiredValue();
    if (wanted == nQVBEVA100::kInternal) return chooseInternal(candidates, unit, request, status);
    if (wanted == nQVBEVA100::kExternal && isOffered(kStatedRecord, candidates)) return &kStatedRecord;
    if (wanted == nQVBEVA100::kNone && isOffered(kEmptyRecord, candidates)) return &kEmptyRecord;
    reportSource(candidates, status);
    return nullptr;
}

const tTaggedValue* tAIExcitationSubExpert::chooseInternal(const tCandidates& candidates, u16 unit,
                                                           double request, tStatus2& status) const
{
    const bool canBeNone = isOffered(kEmptyRecord, candidates);
    const auto hasUnit = [=](const tTaggedValue* record) { return isSelectable(*record, unit); };
    if (std::ranges::none_of(candidates, hasUnit) && !(canBeNone && candidates.size() == 1)) {
        reportQuantity(candidates, status);
        return nullptr;
    }
    if (canBeNone && isNearlyEqual(request, kExcitationTolerance, 0.0)) return &kEmptyRecord;

    const tTaggedValue& stated = unit == kVolts ? caps->maximumVoltage : caps->maximumCurrent;
    double maximum = stated.kind ? valueOf(stated) : 0.0;
    if (!stated.kind)
        for (const tTaggedValue* record : candidates) maximum = std::max(maximum, valueOf(*record));

    const tTaggedValue* best = nullptr;
    if (!isDefinitelyGreater(request, kExcitationTolerance, maximum))
        for (const tTaggedValue* record : candidates)
            if (hasUnit(record) && approxLessOrEqual(valueOf(*record), kExcitationTolerance, request) &&
                (!best || valueOf(*record) >= valueOf(*best)))
                best = record;
    if (!best) reportValue(candidates, unit, status);
    return best;
}

void tAIExcitationSubExpert::reportSource(const tCandidates& candidates, tStatus2& status) const
{
    using namespace nQVBEVA100;
    std::vector<i32> allowed;
    for (const tTaggedValue* record : candidates) switch (record->kind) {
        case kSelectable: allowed.push_back(kInternal); break;
        case kStatedByUser: allowed.push_back(kExternal); break;
        case kNoExcitation: allowed.insert(allowed.end(), {kInternal, kNone}); break;
        default: return kSource.report(status, -50150, 423);
        }
    reportNotAllowed(kSource, status, 434, source.id, source.getUserDesiredValue(), sortedSet(allowed));
}

void tAIExcitationSubExpert::reportQuantity(const tCandidates& candidates, tStatus2& status) const
{
    std::vector<i32> allowed;
    for (const tTaggedValue* record : candidates) {
        if (record->kind != kSelectable) continue;
        const u16 unit = record->value.unit;
        if (unit != kVolts && unit != kAmperes) return kSource.report(status, -50150, 459);
        allowed.push_back(unit == kVolts ? nQVBEVA100::kVoltage : nQVBEVA100::kCurrent);
    }
    reportNotAllowed(kSource, status, 474, quantity.id, quantity.getUserDesiredValue(), allowed);
}

void tAIExcitationSubExpert::reportValue(const tCandidates& candidates, u16 unit, tStatus2& status) const
{
    std::vector<double> allowed;
    for (const tTaggedValue* record : candidates)
        if (isSelectable(*record, unit)) allowed.push_back(valueOf(*record));
    if (isOffered(kEmptyRecord, candidates)) allowed.push_back(0.0);
    reportNotAllowed(kSource, status, 505, value.id, value.getUserDesiredValue(), sortedSet(allowed));
}

void tAIExcitationSubExpert::checkCommonExcitation(bool isFirst, const tTaggedValue*& shared,
                                                   tStatus2& status)
{
    if (status.code < 0) return;
    if (isFirst) shared = chosen;
    if (!caps || caps->differsByChannel || chosen == shared) return;

    tReport report;
    report.header(kConflictHeader);
    if (chosen->kind != shared->kind || !isNearlyEqual(valueOf(*chosen), kTolerance, valueOf(*shared))) {
        report.newLine().enumConflict(source.id, source.getUserDesiredValue());
        report.newLine().conflict(value.id, value.getUserDesiredValue());
    }
    if (chosen->value.unit != shared->value.unit)
        report.newLine().enumConflict(quantity.id, quantity.getUserDesiredValue());
    kSource.report(status, -200257, 341, report);
}
}
