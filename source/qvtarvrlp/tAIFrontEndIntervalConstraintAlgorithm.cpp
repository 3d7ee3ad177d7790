/*
 * Narrows a front end's input ranges to those its rules leave for one channel. An evaluation
 * starts with the full list of ranges and runs the rules over it in turn; a rule can only remove,
 * so what remains has passed all that applied. The channel's properties must be set before the
 * evaluation, since the rules read them through member pointers.
 */
#include "source/qvtarvrlp/tAIFrontEndIntervalConstraintAlgorithm.h"

#include "includes/qvhavr/tErrorSource.h"

constexpr tErrorSource kSource{"source/qvtarvrlp/tAIFrontEndIntervalConstraintAlgorithm"};

using tAlgorithm = tAIFrontEndIntervalConstraintAlgorithm;

// What a rule of each kind compares with its values, and whether it removes its target or all others.
struct tRuleKind {
    // A rule applies when this property equals its first value and, unless propertyB is null, that
    // one equals the second.
    u32 tAlgorithm::*propertyA;
    u32 tAlgorithm::*propertyB;
    bool keepsTarget;
};
// A rule's kind is the position in this table, so new kinds belong at the end.
static constexpr tRuleKind kRuleKinds[] = {
    {&tAlgorithm::positiveInput, nullptr, false},                            // 0
    {&tAlgorithm::negativeInput, nullptr, false},                            // 1
    {&tAlgorithm::terminalConfiguration, nullptr, false},                    // 2
    {&tAlgorithm::positiveInput, &tAlgorithm::terminalConfiguration, false}, // 3
    {&tAlgorithm::negativeInput, &tAlgorithm::terminalConfiguration, false}, // 4
    {&tAlgorithm::positiveInput, nullptr, true},                             // 5
    {&tAlgorithm::negativeInput, nullptr, true},                             // 6
    {&tAlgorithm::terminalConfiguration, nullptr, true},                     // 7
    {&tAlgorithm::positiveInput, &tAlgorithm::terminalConfiguration, true},  // 8
    {&tAlgorithm::negativeInput, &tAlgorithm::terminalConfiguration, true},  // 9
    {&tAlgorithm::usageType, nullptr, false},                                // 10
    {&tAlgorithm::bridgeConfiguration, nullptr, false},                      // 11
    {&tAlgorithm::externalChannel, nullptr, false},                          // 12
};

const std::vector<const tScaledRange*>& tAlgorithm::evaluate(tStatus2& status)
{
    // An earlier error or absent caps leave the list of the previous evaluation in place.
    if (status.code < 0 || !caps) return candidates;
    candidates.clear();
    const auto addAll = [&] {
        for (const tRangeCode& code : caps->codes) candidates.push_back(code.range);
    };
    if (!allocating(status.code, addAll)) return candidates;
    for (const tIntervalRule& rule : caps->rules) apply(rule, status);
    return candidates;
}

void tAlgorithm::apply(const tIntervalRule& rule, tStatus2& status)
{
    if (rule.kind >= std::size(kRuleKinds)) return kSource.report(status, -50150, 227);
    const tRuleKind& kind = kRuleKinds[rule.kind];
    if (this->*kind.propertyA != rule.valueA) return;
    if (kind.propertyB && this->*kind.propertyB != rule.valueB) return;
    // Ranges are compared by address, so a target must be the very object that the range codes
    // point to. A rule that keeps its target empties the list if an earlier rule has removed that
    // target.
    std::erase_if(candidates,
                  [&](const tScaledRange* range) { return (range == rule.target) != kind.keepsTarget; });
}
