// Learns from a primitive that its operation has ended.
#pragma once

#include "platform/qvkwalp/tStatus2.h"

namespace nQVUJP100 {
class iDoneObserver {
public:
    virtual ~iDoneObserver() = default;
    virtual void notifyDone(const tStatus2& outcome, tStatus2& status) = 0; // the outcome may be an error
    virtual void signalDone() = 0;
};
}
