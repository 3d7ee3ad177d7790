// A quantity of a task: the default, what the user asked for, and what became of it.
//
//     tAttribute<double> rate{kSampleRate};
//     rate.setDefaultValue(1000.0, status);        // from the board's defaults
//     rate.setValue(kSetByUser, 3000.0, status);   // the user's wish; the range may refuse it
//     rate.setCoercedValue(3000.3, status);        // what the expert can offer
//
// The framework uses this header too: it includes nothing but platform headers.
#pragma once

#include "platform/qvbevfp/attributes.h"
#include "platform/qvbevfp/ranges.h"

#include <bit>
#include <vector>

namespace nQVJUV200 {
enum tValueState : u32 {
    kDefault = 0,
    kSetByUser = 1,
    kSetByExpert = 2, // derived from other attributes
    kNothingSet = 3,  // not even a default
};

// How texts travel: as values, or as names of channels and terminals.
struct tAttributeSerializationStrategy {};
struct tChannelNameAttributeSerializationStrategy {};

namespace nExport {
enum tKind : u16 { kI32 = 1, kU32, kU64, kDouble, kText, kI32List, kDoubleList, kTextList };
constexpr u16 kIsChosenDefault = 0x8000; // beside the kind: the user wants what is the default, too

constexpr tKind kindOf(const i32&)
{
    return kI32;
}
constexpr tKind kindOf(const u32&)
{
    return kU32;
}
constexpr tKind kindOf(const u64&)
{
    return kU64;
}
constexpr tKind kindOf(const double&)
{
    return kDouble;
}
inline tKind kindOf(const tWString&)
{
    return kText;
}
inline tKind kindOf(const std::vector<i32>&)
{
    return kI32List;
}
inline tKind kindOf(const std::vector<double>&)
{
    return kDoubleList;
}
inline tKind kindOf(const std::vector<tWString>&)
{
    return kTextList;
}

template <class T> u32 sizeOf(const T&)
{
    return sizeof(T);
}
inline u32 sizeOf(const tWString& text)
{
    return static_cast<u32>(text.size() * 2);
}
template <class T> u32 sizeOf(const std::vector<T>& list)
{
    u32 size = 4;
    for (const T& item : list) size += sizeOf(item) + (std::is_same_v<T, tWString> ? 4 : 0);
    return size;
}

inline void write(i32 value, iObjectWriter& to, i32& code)
{
    to.writeI32(value, code);
}
inline void write(u32 value, iObjectWriter& to, i32& code)
{
    to.writeU32(value, code);
}
inline void write(u64 value, iObjectWriter& to, i32& code)
{
    to.writeU64(value, code);
}
inline void write(double value, iObjectWriter& to, i32& code)
{
    to.writeU64(std::bit_cast<u64>(value), code);
}
inline void write(const tWString& text, iObjectWriter& to, i32& code)
{
    for (const char16_t unit : text.str()) to.writeU16(unit, code);
}
template <class T> void write(const std::vector<T>& list, iObjectWriter& to, i32& code)
{
    to.writeU32(static_cast<u32>(list.size()), code);
    for (const T& item : list) {
        if constexpr (std::is_same_v<T, tWString>) to.writeU32(sizeOf(item), code);
        write(item, to, code);
    }
}

inline void read(i32& value, u32, iObjectReader& from, i32& code)
{
    value = from.readI32(code);
}
inline void read(u32& value, u32, iObjectReader& from, i32& code)
{
    value = from.readU32(code);
}
inline void read(u64& value, u32, iObjectReader& from, i32& code)
{
    value = from.readU64(code);
}
inline void read(double& value, u32, iObjectReader& from, i32& code)
{
    value = std::bit_cast<double>(from.readU64(code));
}
inline void read(tWString& text, u32 size, iObjectReader& from, i32& code)
{
    std::u16string units;
    for (u32 left = size / 2; left > 0 && code >= 0; --left)
        units += static_cast<char16_t>(from.readU16(code));
    text = tWString(std::move(units));
}
template <class T> void read(std::vector<T>& list, u32, iObjectReader& from, i32& code)
{
    for (u32 left = from.readU32(code); left > 0 && code >= 0; --left) {
        T item{};
        read(item, std::is_same_v<T, tWString> ? from.readU32(code) : 0, from, code);
        list.push_back(std::move(item));
    }
}
}

template <class T, class S = tAttributeSerializationStrategy> class tAttribute : public tAttributeBase {
public:
    explicit tAttribute(i32 id = 0) : tAttributeBase(id) {}

    // The three questions of the experts.
    bool isSetByUser() const { return state == kSetByUser; }
    bool isDefaultValueInEffect() const { return state == kDefault; }
    bool isAttributeValueSet() const { return state != kDefault; } // also when there is no default yet

    u32 getState() const { return state; }
    const T& getDefaultValue() const { return defaultValue; }
    const T& getUserDesiredValue() const { return userDesiredValue; }
    const T& getCoercedValue(tStatus2& status)
    {
        _invokeRetrievalStrategy(status);
        return coercedValue;
    }

    void setDefaultValue(const T& value, tStatus2& status)
    {
        if (status.code < 0) return;
        T copies[3];
        if (!copying(status, [&] { std::fill_n(copies, 3, value); })) return;
        defaultValue = std::move(copies[0]);
        userDesiredValue = std::move(copies[1]);
        coercedValue = std::move(copies[2]);
        state = kDefault;
        verified = 0;
    }

    // Stores a wish: 1 when anything changed.
    u32 _setValue(u32 newState, const T& value, tStatus2& status)
    {
        if (status.code < 0) return 0;
        if (!committalStrategy && owner && owner->isRunning(status)) {
            setStatusAndDescription(-200557, status);
            return 0;
        }
        if (value == userDesiredValue && newState == state) return 0;

        T desired{}, coerced{};
        if (!copying(status, [&] { desired = value, coerced = value; })) return 0;
        if (coercer) coercer->coerce(coerced, id, coercionWord, status);
        if (status.code < 0) return 0;
        verified = 0;
        state = newState;
        userDesiredValue = std::move(desired);
        coercedValue = std::move(coerced);
        return 1;
    }

    // The same, and hands the change to a committed task at once; the attribute stays as it was when the task
    // refuses. Non-zero: the task has to be verified again.
    u32 setValue(u32 newState, const T& value, tStatus2& status)
    {
        if (!committalStrategy) return _setValue(newState, value, status);
        if (status.code < 0) return 0;
        T desired{}, coerced{};
        if (!copying(status, [&] { desired = userDesiredValue, coerced = coercedValue; })) return 0;
        const u32 oldState = state, oldVerified = verified;

        _setValue(newState, value, status);
        const u32 result = _invokeCommittalStrategy(status);
        if (status.code >= 0) return result;

        state = oldState;
        verified = oldVerified;
        userDesiredValue = std::move(desired);
        coercedValue = std::move(coerced);
        return 0;
    }

    // 1 when the value changed. State and verified mark stay.
    u32 setCoercedValue(const T& value, tStatus2& status)
    {
        if (status.code < 0 || value == coercedValue) return 0;
        return copying(status, [&] { coercedValue = value; }) ? 1 : 0;
    }

    void markVerified(tStatus2& status)
    {
        if (status.code >= 0) verified = 1;
    }

    // The allowed values; the word is the range's descriptor.
    void setRange(const iRange<T>* range, const void* descriptor)
    {
        coercer = range;
        coercionWord = descriptor;
    }
    const iRange<T>* getRange() const { return coercer; }

    // Takes the values over, but not the range.
    void restoreFrom(const tAttribute& saved, tStatus2& status)
    {
        T copies[3];
        const auto copyAll = [&] {
            copies[0] = saved.defaultValue;
            copies[1] = saved.userDesiredValue;
            copies[2] = saved.coercedValue;
        };
        if (status.code < 0 || !copying(status, copyAll)) return;
        tAttributeBase::operator=(saved);
        state = saved.state;
        defaultValue = std::move(copies[0]);
        userDesiredValue = std::move(copies[1]);
        coercedValue = std::move(copies[2]);
    }

    // What an expert has derived stays behind: the task that is loaded derives its own.
    void exportUserDesiredValue(iObjectWriter& writer, tStatus2& status) const override
    {
        if (status.code < 0) return;
        const T& value = isSetByUser() ? userDesiredValue : defaultValue;
        const u16 mark = isSetByUser() && value == defaultValue ? nExport::kIsChosenDefault : 0;
        writer.writeU16(nExport::kindOf(value) | mark, status.code);
        writer.writeI32(id, status.code);
        writer.writeU32(nExport::sizeOf(value), status.code);
        nExport::write(value, writer, status.code);
    }
    void importUserDesiredValue(iObjectReader& reader, tStatus2& status) override
    {
        if (status.code < 0) return;
        const u16 kind = reader.readU16(status.code);
        const i32 attributeID = reader.readI32(status.code);
        const u32 size = reader.readU32(status.code);
        if (status.code < 0) return;
        const bool isChosen = kind & nExport::kIsChosenDefault;
        if ((kind & ~nExport::kIsChosenDefault) != nExport::kindOf(userDesiredValue) || attributeID != id)
            return reportForeign(status);

        T value{};
        if (!copying(status, [&] { nExport::read(value, size, reader, status.code); })) return;
        if (status.code < 0) return;
        if (nExport::sizeOf(value) != size) return reportForeign(status);
        // A default without the mark is nobody's choice. It need not even lie in the range.
        const bool isUntouched = state == kDefault || state == kNothingSet;
        if (isChosen || !isUntouched || !(value == userDesiredValue)) _setValue(kSetByUser, value, status);
    }

private:
    static constexpr const char* kFile = "includes/qvjuv/tAttribute";
    static constexpr u32 kCopyLine = !std::is_same_v<T, tWString>                         ? 513
                                     : std::is_same_v<S, tAttributeSerializationStrategy> ? 445
                                                                                          : 454;
    template <class F> static bool copying(tStatus2& status, F&& work)
    {
        i32 code = 0;
        if (allocating(code, work)) return true;
        status.setCode(code, "qvujrp", kFile, kCopyLine);
        return false;
    }
    void reportForeign(tStatus2& status) const { setStatusAndDescription(-89000, status, "qvujrp", kFile); }

    u32 state = kNothingSet;
    T defaultValue{}, userDesiredValue{}, coercedValue{};
    const iRange<T>* coercer = nullptr;
    const void* coercionWord = nullptr;
};

template <class E> class tAttributeEnum : public tAttribute<i32> {
public:
    using tAttribute<i32>::tAttribute;
};

// Somebody else has to know about each change. Telling the observer is the work of who sets the value.
template <class T, class S = tAttributeSerializationStrategy> class tAttributeObservable
    : public tAttribute<T, S> {
public:
    using tAttribute<T, S>::tAttribute;
    iAttributeObserver* observer = nullptr; // not owned
};

using tNameAttribute = tAttribute<tWString, tChannelNameAttributeSerializationStrategy>;
using tTextAttribute = tAttribute<tWString>;

// Null when the attribute holds values of another type.
template <class A> A* castToAttribute(iAttribute* attribute)
{
    return dynamic_cast<A*>(attribute);
}
// The same, and then the status holds -89000 and names the attribute.
template <class A> A* castToAttributeChecked(iAttribute* attribute, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    constexpr const char* kFile = "includes/qvjuv/tAttribute";
    A* const typed = dynamic_cast<A*>(attribute);
    if (!attribute)
        status.setCode(-89000, "qvujrp", kFile, 0);
    else if (!typed)
        attribute->setStatusAndDescription(-89000, status, "qvujrp", kFile);
    return typed;
}
}
using nQVJUV200::castToAttribute, nQVJUV200::castToAttributeChecked, nQVJUV200::tAttribute,
    nQVJUV200::tAttributeEnum, nQVJUV200::tAttributeObservable, nQVJUV200::tNameAttribute,
    nQVJUV200::tTextAttribute;
