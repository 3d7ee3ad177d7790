// What the routing library writes a route to.
#pragma once

#include "platform/crt/types.h"
#include "platform/qvkwalp/tStatus2.h"

#include <vector>

namespace nQVWEV210 {
struct tRouteValue {
    u32 key;
    u32 value;
};
class iRoutableResource {
public:
    virtual ~iRoutableResource() = default;
    virtual void setValue(u32 key, u32 value, tStatus2&) = 0;
    virtual void setValues(const std::vector<tRouteValue>& values, tStatus2&) = 0;
    // The pool's writeValues calls this straight after setValues with the same status, so it is
    // also reached when setting the values has failed.
    virtual void commitValues(tStatus2&) = 0;
};
}
