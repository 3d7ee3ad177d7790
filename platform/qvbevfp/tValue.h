// Values of any type, as attributes and calibration data carry them.
#pragma once

#include "platform/crt/tWString.h"
#include "platform/qvkwalp/tStatus2.h"
#include "platform/qvvunp/tSSTimeAbsolute.h"

#include <cmath>
#include <compare>
#include <limits>
#include <memory>
#include <tuple>
#include <vector>

namespace nQVBIM100 {
// The types that a value can have, in the order in which values of different types sort.
using tNumbers = std::tuple<i32, u32, u8, u16, i16, float, double>;
using tValueTypes = decltype(std::tuple_cat(
    tNumbers(),
    std::tuple<tWString, tSSTimeAbsolute, std::vector<i32>, std::vector<double>, std::vector<tWString>>()));

// Position of T in tValueTypes: 0 for i32, 6 for double, 7 for tWString. Values of different types
// sort by it, so moving a tuple entry changes that order.
template <class T> constexpr u32 typeIndex()
{
    return []<class... Types>(std::tuple<Types...>*) {
        // Each mismatch adds one and yields false, and the first match ends the fold: u8 passes
        // i32 and u32 and gets 2.
        u32 index = 0;
        (void)((std::is_same_v<T, Types> || (++index, false)) || ...);
        // Without this, a foreign type would pass all twelve and get the index 12.
        static_assert((std::is_same_v<T, Types> || ...), "not a value type");
        return index;
    }(static_cast<tValueTypes*>(nullptr));
}

class iValue {
public:
    virtual ~iValue() = default;
    virtual std::unique_ptr<iValue> clone(tStatus2& status) const = 0;
    virtual bool equals(const iValue& other) const = 0;
    virtual bool less(const iValue& other) const = 0;

    // Equal indices are what permits the casts to tValue in equals, less and the converting
    // constructor, so a class must return the index of its real type.
    virtual u32 getTypeIndex() const = 0;
};

template <class T> std::weak_ordering compareValues(const T& a, const T& b)
{
    return a <=> b;
}
// Comparing doubles with <=> gives a partial order, which does not convert to the weak one
// returned here. By strong_order, -0.0 comes before 0.0 and is not equal to it.
inline std::weak_ordering compareValues(double a, double b)
{
    return std::strong_order(a, b); // also tells where a NaN stands
}
inline std::weak_ordering compareValues(float a, float b)
{
    return std::strong_order(a, b);
}
inline std::weak_ordering compareValues(const tWString& a, const tWString& b)
{
    if (a == b) return std::weak_ordering::equivalent;
    return a < b ? std::weak_ordering::less : std::weak_ordering::greater;
}
// For double elements the overload above must already be declared here, since argument-dependent
// lookup finds nothing for a built-in type.
template <class T> std::weak_ordering compareValues(const std::vector<T>& a, const std::vector<T>& b)
{
    // The first difference decides, {1, 9} before {2}; if there is none, the shorter list comes
    // first, {1} before {1, 0}.
    for (std::size_t i = 0; i < a.size() && i < b.size(); ++i)
        if (const auto order = compareValues(a[i], b[i]); order != 0) return order;
    return a.size() <=> b.size();
}

// Real numbers outside the range of an integer become its nearest end.
template <class To, class From> To convertNumber(From number)
{
    // Only real to integer is limited: 300.7 becomes 255 as u8, and 2.9 is cut to 2. Between
    // integers the cast wraps, so the i32 -1 becomes 255 as u8.
    if constexpr (std::is_floating_point_v<From> && std::is_integral_v<To>) {
        // A NaN fails both range checks below and would reach the cast, which is undefined for it.
        if (std::isnan(number)) return 0;
        const double value = number;
        if (value <= std::numeric_limits<To>::min()) return std::numeric_limits<To>::min();
        if (value >= std::numeric_limits<To>::max()) return std::numeric_limits<To>::max();
    }
    return static_cast<To>(number);
}

template <class T> class tValue : public iValue {
public:
    explicit tValue(T value) : value_(std::move(value)) {}
    // Any number converts to any other number. Every other mismatch is -89000 and a default value.
    tValue(const iValue& other, tStatus2& status);
    const T& get() const { return value_; }

    std::unique_ptr<iValue> clone(tStatus2& status) const override
    {
        std::unique_ptr<iValue> copy;
        if (status.code >= 0) allocating(status.code, [&] { copy = std::make_unique<tValue>(*this); });
        return copy;
    }
    bool equals(const iValue& other) const override
    {
        // The index is compared first because the cast needs it; the i32 1 and the double 1.0 are
        // therefore not equal.
        return getTypeIndex() == other.getTypeIndex() &&
               compareValues(value_, static_cast<const tValue&>(other).value_) == 0;
    }
    bool less(const iValue& other) const override
    {
        if (getTypeIndex() != other.getTypeIndex()) return getTypeIndex() < other.getTypeIndex();
        return compareValues(value_, static_cast<const tValue&>(other).value_) < 0;
    }
    u32 getTypeIndex() const override { return typeIndex<T>(); }

private:
    T value_{};
};

template <class T> tValue<T>::tValue(const iValue& other, tStatus2& status)
{
    if (status.code < 0) return;
    if (other.getTypeIndex() == getTypeIndex()) {
        allocating(status.code, [&] { value_ = static_cast<const tValue&>(other).value_; });
        return;
    }
    if constexpr (std::is_arithmetic_v<T>) {
        const auto convertFrom = [&]<class Number>(const Number*) {
            if (other.getTypeIndex() != typeIndex<Number>()) return false;
            value_ = convertNumber<T>(static_cast<const tValue<Number>&>(other).get());
            return true;
        };
        // Asks the number types in turn until one fits. For a float 300.0 into a u8, five say no,
        // float matches and 255 is stored.
        const bool converted = [&]<class... Numbers>(std::tuple<Numbers...>*) {
            return (convertFrom(static_cast<const Numbers*>(nullptr)) || ...);
        }(static_cast<tNumbers*>(nullptr));
        if (converted) return;
    }
    status.code = -89000;
}

class tValuePtr { // owns one value or none
public:
    tValuePtr() = default;
    explicit tValuePtr(const iValue& value) { store(value); } // clones
    tValuePtr(const tValuePtr& other) { *this = other; }
    tValuePtr(tValuePtr&&) = default;
    tValuePtr& operator=(tValuePtr&&) = default;
    tValuePtr& operator=(const tValuePtr& other)
    {
        // The clone is made before the old value is released, so assigning an object to itself
        // works.
        value_ = other.value_ ? cloned(*other.value_) : nullptr;
        return *this;
    }
    void store(const iValue& value) { value_ = cloned(value); } // replaces; the last one counts
    const iValue* get() const { return value_.get(); }          // null when empty
    friend bool operator==(const tValuePtr& a, const tValuePtr& b)
    {
        return a.value_ && b.value_ ? a.value_->equals(*b.value_) : !a.value_ && !b.value_;
    }
    friend bool operator<(const tValuePtr& a, const tValuePtr& b) // an empty one comes first
    {
        // Two empty ones give false, as a strict order needs.
        return a.value_ && b.value_ ? a.value_->less(*b.value_) : !a.value_ && b.value_;
    }

private:
    // A failed copy holds nothing.
    static std::unique_ptr<iValue> cloned(const iValue& value)
    {
        // The error stays in the scratch status, so a caller can tell a failed copy only by get()
        // being null.
        return dropped([&](tStatus2& scratch) { return value.clone(scratch); });
    }

    std::unique_ptr<iValue> value_;
};
}
