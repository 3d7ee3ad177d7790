/*
 * Works out properties of the scan list from all channels of a task: an order that respects the
 * accessories' predecessors, the group size and the common ADC timing mode. The functions keep no
 * state and pass failures on through the status.
 */
#include "source/qvtarvx/ai/tAIScanlist.h"

#include "includes/qvhavr/tErrorSource.h"
#include "source/qvtarvrlp/tAIFrontEndCaps.h"

#include <numeric>

namespace nQVUJX100 {
static constexpr tErrorSource kSource{"source/qvtarvx/ai/tAIScanlist"};

std::vector<std::size_t> orderForSynchronousScanning(const tScanningProtocols& protocols, tStatus2& status)
{
    // Who stands behind the wrong one waits until the right one has its place.
    std::vector<std::size_t> order, waiting;
    std::u16string previous;
    for (std::size_t position = 0; position < protocols.size(); ++position) {
        auto* const protocol = protocols[position];
        const std::u16string wanted = protocol ? protocol->getRequiredPredecessorName(status) : u"";
        const bool fits = wanted.empty() || wanted == previous;
        // A waiting channel leaves the previous name alone. If the second of three channels wants
        // to follow the third and the third the first, the order is 0, 2 and position 1 waits.
        if (fits) previous = protocol ? protocol->getName(status) : u"";
        (fits ? order : waiting).push_back(position);
    }
    for (std::size_t place = 0; place < order.size(); ++place) {
        auto* const protocol = protocols[order[place]];
        if (!protocol) continue;
        const std::u16string name = protocol->getName(status);
        const auto follower = std::ranges::find_if(waiting, [&](std::size_t position) {
            // Null protocols name no predecessor and so never wait, which makes this access valid.
            return protocols[position]->getRequiredPredecessorName(status) == name;
        });
        if (follower == waiting.end()) continue;
        // The loop visits the inserted follower next, so whole chains of waiting channels find
        // their places.
        order.insert(order.begin() + static_cast<std::ptrdiff_t>(place) + 1, *follower);
        waiting.erase(follower);
    }
    // Those whose predecessor did not turn up go last, so each position appears exactly once.
    order.insert(order.end(), waiting.begin(), waiting.end());
    return order;
}

u32 findGroupSize(const tAIChannelList& channels, tStatus2& status)
{
    u32 size = 0, run = 1;
    for (std::size_t index = 1; index <= channels.size() && size != 1; ++index, ++run) {
        if (index < channels.size() && channels[index]->hasSameFrontEndSettings(*channels[index - 1], status))
            continue;
        // Runs of 4 and 2 equal neighbours give a group size of 2. Starting from 0 takes over the
        // first run as it is, and an empty list yields 0.
        size = std::gcd(size, run);
        run = 0;
    }
    return size;
}

u32 findADCTimingModeCode(const tAIChannelList& channels, tStatus2& status)
{
    if (status.code < 0) return 0;
    for (const auto& channel : channels)
        if (channel->sharesTaskSettings.getCoercedValue(status))
            return adcTimingModeToCode(channel->adcTimingMode.getCoercedValue(status), status.code);
    kSource.report(status, -200478, 101);
    return 0;
}
}
