#include "platform/qvkwalp/tStatus2.h"

namespace nQVKWAL100 {
i32 tStatus2::setCode(i32 newCode, const char* component, const char* file, u32 line)
{
    return setCodeWithDescription(newCode, nullptr, component, file, line);
}

// Without memory for the details the code is stored alone.
i32 tStatus2::setCodeWithDescription(i32 newCode, const iStatus2Description* description,
                                     const char* component, const char* file, u32 line)
{
    if (!_isOverriddenBy(newCode)) return 0;
    code = newCode;
    details_.reset();
    i32 memory = 0;
    allocating(memory, [&] {
        auto copy = description ? description->copy() : nullptr;
        details_ = std::make_shared<tStatusDetails>(component, file, line, std::move(copy));
    });
    return newCode;
}

void tStatus2::setDescription(const iStatus2Description& description)
{
    i32 memory = 0;
    allocating(memory, [&] {
        details_ = std::make_shared<tStatusDetails>(getComponent(), getFile(), getLine(), description.copy());
    });
}

void tStatus2::merge(const tStatus2& other)
{
    if (_isOverriddenBy(other.code)) *this = other;
}

tStatus2& tStatus2::clear()
{
    return *this = {};
}

const char* tStatus2::getComponent() const
{
    return details_ ? details_->component.c_str() : "";
}

const char* tStatus2::getFile() const
{
    return details_ ? details_->file.c_str() : "";
}

u32 tStatus2::getLine() const
{
    return details_ ? details_->line : 0;
}

iStatus2Description* tStatus2::getDescription() const
{
    return details_ ? details_->description.get() : nullptr;
}
}
