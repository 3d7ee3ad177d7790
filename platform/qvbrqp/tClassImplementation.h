// Registration of one class with the broker, from load to unload.
#pragma once

#include "platform/qvbrqp/tObject.h"

#include <string>
#include <vector>

namespace nQVBRQ100 {
using tFactory = tObject* (*)(i32& code);
using tDestroy = void (*)(tObject* object, i32& code);
class tClassImplementation {
public:
    // The name is copied. A second registration of a name is ignored.
    tClassImplementation(const char* fullName, tFactory factory, tDestroy destroy, tClassID id);
    ~tClassImplementation(); // the name is unknown from here on
    tClassImplementation(const tClassImplementation&) = delete;
    tClassImplementation& operator=(const tClassImplementation&) = delete;

private:
    friend class tClass;
    const tFactory factory;
    const tDestroy destroy;
    const tClassID id;
};
}

namespace nSimulation {
std::vector<std::string> getClassNames(); // all registered names, sorted
}
