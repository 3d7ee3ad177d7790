// Finds the input ranges that a channel may use: the front end's candidates, less those that its rules take
// away from a channel of this kind.
//
//     tAIFrontEndIntervalConstraintAlgorithm algorithm(frontEnd->intervals);
//     algorithm.setChannel(channel);
//     for (const tScaledRange* range : algorithm.evaluate(status)) ...
#pragma once

#include "source/qvtarvrlp/analogInputCaps.h"

#include <vector>

class tAIFrontEndIntervalConstraintAlgorithm {
public:
    explicit tAIFrontEndIntervalConstraintAlgorithm(const tIntervalConstraintCaps* caps) : caps(caps) {}

    void setChannel(const tAIChannelCaps& channel)
    {
        positiveInput = channel.positiveInput;
        negativeInput = channel.negativeInput;
    }

    // The candidates in the order in which they are offered. They stay until the next evaluation.
    const std::vector<const tScaledRange*>& evaluate(tStatus2& status);

    // What the rules may ask about the channel.
    u32 bridgeConfiguration = 4; // index, none
    u32 positiveInput = kChosenByConfiguration;
    u32 negativeInput = kChosenByConfiguration;
    u32 terminalConfiguration = kAnyTerminalConfiguration;
    u32 usageType = kAnyUsageType;
    u32 externalChannel = 0;
    std::u16string_view externalChannelName = u"_external_channel"; // no rule of these boards asks for it

private:
    void apply(const tIntervalRule& rule, tStatus2& status);

    const tIntervalConstraintCaps* const caps;
    std::vector<const tScaledRange*> candidates;
};
