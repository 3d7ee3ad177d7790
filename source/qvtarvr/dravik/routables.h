// What the routing library writes the board's routes to. One routable for each block of the hardware that
// routes go through; they borrow what they write to.
#pragma once

#include "platform/qvwev2p/iRoutableResource.h"
#include "source/qvtarvp/ai/runtimeData.h"

#include <array>
#include <optional>

namespace nQVUJRLP100::nDravik {
class tDravik;
}

namespace nQVUJP100 {
class tBaseAITimingControllerPrimitive;
class tBaseAOTimingControllerPrimitive;
class tDravikPLLPrimitive;
}

namespace nQVUJR100 {
using nQVWEV210::iRoutableResource, nQVWEV210::tRouteValue;

// The chip's own routes. A key is the number of a field, and its value is written at once.
class tDravikRoutable : public iRoutableResource {
public:
    explicit tDravikRoutable(nQVUJRLP100::nDravik::tDravik& chip) : chip(chip) {}

    void setValue(u32 key, u32 value, tStatus2& status) override;
    void setValues(const std::vector<tRouteValue>& values, tStatus2& status) override; // as one step
    void commitValues(tStatus2&) override {}

    // Until then, writes to the routes and directions of digital lines are dropped: the library clears all
    // routes when it gets to know the board, and the lines must keep the states of their power-up.
    void endInitialWrites(const tStatus2& status);

private:
    bool isDropped(u32 key, tStatus2& status) const;

    nQVUJRLP100::nDravik::tDravik& chip;
    bool filtersInitialWrites = true;
};

// On boards with 37 pins PFI6 to PFI9 have output drivers: no route turns them into inputs.
class tDravikWrapperFor37PinZevraRoutable final : public tDravikRoutable {
public:
    using tDravikRoutable::tDravikRoutable;
    void setValue(u32 key, u32 value, tStatus2& status) override;
    void setValues(const std::vector<tRouteValue>& values, tStatus2& status) override;
};

// Base of the others: they collect values, and hand them on with the commit.
class tCollectingRoutable : public iRoutableResource {
public:
    void setValues(const std::vector<tRouteValue>& values, tStatus2& status) override
    {
        for (const auto& [key, value] : values) setValue(key, value, status);
    }
};

// The reference clock. Its ratio takes effect with the next choice of a reference.
class tPLLRoutable final : public tCollectingRoutable {
public:
    explicit tPLLRoutable(nQVUJP100::tDravikPLLPrimitive& pll) : pll(pll) {}
    void setValue(u32 key, u32 value, tStatus2& status) override;
    void commitValues(tStatus2& status) override;

private:
    nQVUJP100::tDravikPLLPrimitive& pll;
    std::array<std::optional<u32>, 3> staged; // by key
};

// Clocks and triggers of the analog inputs. Each commit hands over all of them.
class tAIRoutable final : public tCollectingRoutable {
public:
    explicit tAIRoutable(nQVUJP100::tBaseAITimingControllerPrimitive& timing) : timing(timing) {}
    void setValue(u32 key, u32 value, tStatus2& status) override;
    void commitValues(tStatus2& status) override;

private:
    nQVUJP100::tBaseAITimingControllerPrimitive& timing;
    nQVUJP100::tAITriggerRecord triggers;
};

// Clocks and triggers of the analog outputs: pairs of a signal and its polarity. A commit hands over those
// that changed.
class tAORoutable final : public tCollectingRoutable {
public:
    explicit tAORoutable(nQVUJP100::tBaseAOTimingControllerPrimitive& timing) : timing(timing) {}
    void setValue(u32 key, u32 value, tStatus2& status) override;
    void commitValues(tStatus2& status) override;

private:
    struct tSignal {
        std::array<u32, 2> values; // select, flag
        bool isChanged;
    };
    nQVUJP100::tBaseAOTimingControllerPrimitive& timing;
    std::array<tSignal, 4> signals = {};
};

// In place of the analog outputs, on boards without any.
class tDummyRoutable final : public tCollectingRoutable {
public:
    void setValue(u32, u32, tStatus2&) override {}
    void commitValues(tStatus2&) override {}
};
}
