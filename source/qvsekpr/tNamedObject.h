// Calibration contexts name the classes that work on them.
#pragma once

#include "includes/qvhavr/createAs.h"
#include "platform/crt/tWString.h"
#include "platform/qvvoskp/names.h"

namespace nQVSEKPR4UJR100 {
template <class T> std::unique_ptr<T> createNamed(const tWString& className, tStatus2& status)
{
    const std::u16string& text = className.str();
    return createAs<T>(std::string(text.begin(), text.end()).c_str(), status);
}

// One object, which stays as long as the same class is wanted.
template <class T> class tNamedObject {
public:
    T* provide(const tWString& wanted, tDriverProxy* device, tStatus2& status) // null on an error
    {
        if (status.code < 0) return nullptr;
        if (object && className == wanted) return object.get();
        className = wanted;
        object = createNamed<T>(wanted, status);
        if (object) object->initialize(device, status);
        if (status.code < 0) object.reset();
        return object.get();
    }

private:
    tWString className;
    std::unique_ptr<T> object;
};
}
