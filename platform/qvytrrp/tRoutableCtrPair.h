// Routes of the counters.
#pragma once

#include "platform/qvwev2p/iRoutableResource.h"
#include "platform/qvytrrp/taps.h"

namespace nQVYTRR100 {
class tRoutableCtrPair : public nQVWEV210::iRoutableResource { // takes every value: no counter task runs here
public:
    tRoutableCtrPair(nQVYTR100::tCtrPair*, tStatus2&) {}
    void setValue(u32, u32, tStatus2&) override {}
    void setValues(const std::vector<nQVWEV210::tRouteValue>&, tStatus2&) override {}
    void commitValues(tStatus2&) override {}
};
}
