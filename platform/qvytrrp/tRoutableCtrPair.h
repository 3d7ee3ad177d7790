// Routes of the counters.
#pragma once

#include "platform/qvwev2p/iRoutableResource.h"
#include "platform/qvytrrp/taps.h"

namespace nQVYTRR100 {
class tRoutableCtrPair : public nQVWEV210::iRoutableResource {
public:
    tRoutableCtrPair(nQVYTR100::tCtrPair*, tStatus2&);
};
}
