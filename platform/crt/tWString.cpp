#include "platform/crt/tWString.h"

#include "includes/qvpellox/caseInsensitive.h"

namespace nQVBEVS100 {
namespace {
i32 compare(const std::u16string& a, const std::u16string& b)
{
    return compareCaseInsensitiveUTF16(a.data(), a.data() + a.size(), b.data(), b.data() + b.size());
}
}

tCaseInsensitiveWString::tCaseInsensitiveWString(std::u16string text) : text_(std::move(text)) {}

tCaseInsensitiveWString::tCaseInsensitiveWString(const char16_t* text) : text_(text) {}

const std::u16string& tCaseInsensitiveWString::str() const
{
    return text_;
}

bool tCaseInsensitiveWString::empty() const
{
    return text_.empty();
}

std::size_t tCaseInsensitiveWString::size() const
{
    return text_.size();
}

i32 tCaseInsensitiveWString::find(const tCaseInsensitiveWString& pattern, u32 from) const
{
    return findCaseInsensitiveUTF16(text_.data(), text_.size(), from, pattern.text_.data(),
                                    pattern.text_.size());
}

bool operator==(const tCaseInsensitiveWString& a, const tCaseInsensitiveWString& b)
{
    return compare(a.text_, b.text_) == 0;
}

bool operator<(const tCaseInsensitiveWString& a, const tCaseInsensitiveWString& b)
{
    return compare(a.text_, b.text_) < 0;
}
}
