// Registration of one class with the broker, from load to unload.
#pragma once

#include "platform/qvbrqp/tObject.h"

#include <string>
#include <vector>

namespace nQVBRQ100 {
using tFactory = tObject* (*)(i32& code);
using tDestroy = void (*)(tObject* object, i32& code);
class tClassImplementation { // not copyable
public:
    tClassImplementation(const char* fullName, tFactory factory, tDestroy destroy, tClassID id);
    ~tClassImplementation(); // the name is unknown from here on
};
}
