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
    // The name is a literal. A second registration of a name is ignored. Needs no memory: classes register
    // while their library is loaded, when there is nobody to tell.
    tClassImplementation(const char* fullName, tFactory factory, tDestroy destroy, tClassID id);
    ~tClassImplementation(); // the name is unknown from here on
    tClassImplementation(const tClassImplementation&) = delete;
    tClassImplementation& operator=(const tClassImplementation&) = delete;

private:
    friend class tClass;
    friend struct tRegistry;
    const char* const fullName;
    const tFactory factory;
    const tDestroy destroy;
    const tClassID id;
    mutable const tClassImplementation* next = nullptr; // in the registry
};
}

namespace nSimulation {
std::vector<std::string> getClassNames(); // all registered names, sorted
}
