// How hooks make their objects: null with a status when there is no memory, or after an error.
#pragma once

#include "platform/qvkwalp/tStatus2.h"

namespace nQVFUX100 {
template <class Made, class... Arguments> Made* newObject(tStatus2& status, Arguments&&... arguments)
{
    Made* object = nullptr;
    if (status.code >= 0) allocating(status.code, [&] { object = new Made(arguments...); });
    return object;
}
}
