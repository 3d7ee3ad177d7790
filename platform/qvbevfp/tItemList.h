// How experts hand over control operations, terminals and class names, in the order that counts.
#pragma once

#include "platform/qvbevfp/names.h"

#include <vector>

namespace nQVJUV200 {
template <class T> class iItemAdder {
public:
    virtual ~iItemAdder() = default;
    virtual void add(const T& item, tStatus2& status) = 0;
};

template <class T> struct tItemList : iItemAdder<T> {
    std::vector<T> items;
    void add(const T& item, tStatus2& status) override
    {
        if (status.code >= 0) allocating(status.code, [&] { items.push_back(item); });
    }
};
}
