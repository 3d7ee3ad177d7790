#include "includes/qvtolgen/implementation.h"

#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvwolt/genericAttributes.h"

namespace nQVUJX100 {
namespace {
using namespace nQVJUV200;

constexpr tErrorSource kSource{"includes/qvtolgen/implementation"};

template <class T, class Descriptor> const Descriptor* descriptorFor(const Descriptor* descriptor)
{
    return descriptor;
}
template <class T> const auto* descriptorFor(const tNumberList& list)
{
    if constexpr (std::is_same_v<T, u32>)
        return list.asUnsigned;
    else
        return list.asSigned;
}

// Writes one default. False, and nothing written, when the attribute is of another type than the row.
struct tSetter {
    iAttribute* attribute;
    const tDefaultRange& range;
    tStatus2& status;

    bool operator()(i32 value) const { return set<i32>(value) || set<u32>(static_cast<u32>(value)); }
    bool operator()(u32 value) const { return (*this)(static_cast<i32>(value)); }
    bool operator()(u64 value) const { return set<u64>(value); }
    bool operator()(double value) const { return set<double>(value); }

    bool operator()(const char16_t* value) const
    {
        tWString text;
        if (!kSource.allocating(status, 59, [&] { text = value; })) return true;
        return set<tWString>(text) || set<tWString, tChannelNameAttributeSerializationStrategy>(text);
    }
    bool operator()(tListOfEmptyText) const
    {
        std::vector<tWString> list;
        if (!kSource.allocating(status, 35, [&] { list.resize(1); })) return true;
        return set<std::vector<tWString>>(list);
    }

    bool operator()(tObserved value) const
    {
        auto* const observable = castToAttribute<tAttributeObservable<i32>>(attribute);
        if (!observable || !observable->observer) return (*this)(value.value);
        const tAttributeObservable<i32> previous = *observable;
        if (!(*this)(value.value)) return false;
        if (status.code >= 0) observable->observer->onAttributeChanged(&previous, observable, status);
        if (status.code < 0) *observable = previous;
        return true;
    }

private:
    template <class T, class S = tAttributeSerializationStrategy> bool set(const T& value) const
    {
        auto* const typed = castToAttribute<tAttribute<T, S>>(attribute);
        if (!typed) return false;
        const auto setWithRange = [&](const auto& range) {
            if constexpr (std::is_same_v<decltype(range), const std::monostate&>) {
                typed->setDefaultValue(value, status);
                return true;
            } else {
                const auto* const descriptor = descriptorFor<T>(range);
                using tInstance = decltype(tRangeFactory::getRangeInstancePtr(*descriptor, status));
                if constexpr (std::is_same_v<tInstance, iRange<T>*>) {
                    typed->setDefaultValue(value, status);
                    if (status.code >= 0)
                        typed->setRange(tRangeFactory::getRangeInstancePtr(*descriptor, status), descriptor);
                    return true;
                } else {
                    return false;
                }
            }
        };
        return std::visit(setWithRange, range);
    }
};
}

void applyDefaults(std::span<const tDefaultRow> set, u32 boardClasses, iAttributeProvider* provider,
                   tStatus2& status)
{
    for (const tDefaultRow& row : set) {
        if (status.code < 0) return;
        if (row.boards && !(row.boards & boardClasses)) continue;
        iAttribute* const attribute = provider->getAttributePtr(row.attribute, status);
        if (attribute && !std::visit(tSetter{attribute, row.range, status}, row.value))
            nQVWOLT100::reportStatusWithPropertyID(row.attribute, -89000, kSource.component, kSource.file, 0,
                                                   status);
    }
}
}
