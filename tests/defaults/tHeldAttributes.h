// Some attributes, as an expert holds them.
#pragma once

#include "includes/qvjuv/tAttribute.h"

#include <algorithm>
#include <vector>

// Answers attribute lookups by a linear search over pointers that it does not delete; the lookup
// that also takes a string ignores it and forwards. An unknown id gives null and leaves the status
// as it was.
struct tHeldAttributes final : nQVJUV200::iAttributeProvider {
    std::vector<iAttribute*> attributes;

    explicit tHeldAttributes(std::initializer_list<iAttribute*> attributes) : attributes(attributes) {}
    iAttribute* getAttributePtr(i32 id, const tWString&, tStatus2& status) override
    {
        return getAttributePtr(id, status);
    }
    iAttribute* getAttributePtr(i32 id, tStatus2&) override
    {
        const auto found = std::ranges::find(attributes, id, &iAttribute::id);
        return found == attributes.end() ? nullptr : *found;
    }
};
