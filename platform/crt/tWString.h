// Wide text that compares without letter case: names of devices, channels and terminals.
#pragma once

#include "platform/crt/types.h"

#include <string>

namespace nQVBEVS100 {
class tCaseInsensitiveWString {
public:
    tCaseInsensitiveWString() = default;
    tCaseInsensitiveWString(std::u16string text);
    tCaseInsensitiveWString(const char16_t* text);
    const std::u16string& str() const;
    bool empty() const;
    std::size_t size() const;
    i32 find(const tCaseInsensitiveWString& pattern, u32 from = 0) const; // -1: none
    friend bool operator==(const tCaseInsensitiveWString&, const tCaseInsensitiveWString&);
    friend bool operator<(const tCaseInsensitiveWString&, const tCaseInsensitiveWString&);

private:
    std::u16string text_;
};
}
using tWString = nQVBEVS100::tCaseInsensitiveWString;
