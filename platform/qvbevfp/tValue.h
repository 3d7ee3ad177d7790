// Values of any type, as attributes and calibration data carry them.
#pragma once

#include "platform/crt/tWString.h"
#include "platform/qvkwalp/tStatus2.h"

#include <memory>
#include <vector>

namespace nQVBIM100 {
class iValue {
public:
    virtual ~iValue() = default;
    virtual std::unique_ptr<iValue> clone(tStatus2& status) const = 0;
    virtual bool equals(const iValue& other) const = 0;
    virtual bool less(const iValue& other) const = 0;
};
template <class T> class tValue : public iValue {
public:
    explicit tValue(T value);
    tValue(const iValue& other, tStatus2& status); // converts
    const T& get() const;
};
class tValuePtr { // owns one value or none
public:
    tValuePtr() = default;
    explicit tValuePtr(const iValue& value); // clones
    tValuePtr(const tValuePtr&);
    tValuePtr& operator=(const tValuePtr&);
    void store(const iValue& value); // replaces; may be called again, the last one counts
    const iValue* get() const;       // null when empty
    friend bool operator==(const tValuePtr&, const tValuePtr&);
    friend bool operator<(const tValuePtr&, const tValuePtr&);
};
}
