// Writes, reads and compares objects whose class lists its fields once, in the order of the stream:
//
//     struct tExample {
//         u32 first = 0;
//         std::vector<u32> channels;
//         auto fields(auto&& visit) { return visit(first, channels); }
//     };
//     writeFields(example, writer, code);
//     readFields(example, reader, code);
//     if (sameFields(example, other)) ...
//
// A field is a number, a text, a time, a list (its length goes first), an array, an object that streams
// itself or another class with fields(). After an error nothing more is written, and the fields not yet read
// stay.
#pragma once

#include "platform/qvbrqp/iObjectStream.h"
#include "platform/qvbrqp/tGUID.h"
#include "platform/qvkwalp/statusCode.h"
#include "platform/qvvunp/tSSTimeAbsolute.h"

#include <algorithm>
#include <array>
#include <string>
#include <vector>

// A field that travels in another form: streamedAs<u64>(count), or, where the reader takes other values than
// the writer gives, streamedAs<i32, u32>(flag).
template <class Written, class Read, class Field> struct tStreamedAs {
    Field& field;
    bool operator==(const tStreamedAs& other) const { return field == other.field; }
};
template <class Written, class Read = Written, class Field>
tStreamedAs<Written, Read, Field> streamedAs(Field& field)
{
    return {field};
}

// A list to which reading adds, where other lists are replaced.
template <class List> struct tAppended {
    List& list;
};
template <class List> tAppended<List> appended(List& list)
{
    return {list};
}

template <class T>
concept HasFields = requires(T& object)
{
    object.fields([](auto&&...) {});
};

class tFieldWriter {
public:
    tFieldWriter(iObjectWriter& writer, i32& code) : writer(writer), code(code) {}
    void operator()(const auto&... fields) const { (write(fields), ...); }

private:
    void write(i16 value) const { writer.writeI16(value, code); }
    void write(u16 value) const { writer.writeU16(value, code); }
    void write(i32 value) const { writer.writeI32(value, code); }
    void write(u32 value) const { writer.writeU32(value, code); }
    void write(u64 value) const { writer.writeU64(value, code); }
    void write(const std::string& text) const { writer.writeString(text, code); }
    void write(const tSSTimeAbsolute& time) const
    {
        for (u32 word = 4; word-- > 0;) writer.writeU32(time.getWord(word), code);
    }
    template <class Written, class Read, class Field>
    void write(const tStreamedAs<Written, Read, Field>& other) const
    {
        write(static_cast<Written>(other.field));
    }
    template <class T, std::size_t size> void write(const std::array<T, size>& items) const
    {
        for (const T& item : items) write(item);
    }
    template <class T> void write(const std::vector<T>& list) const
    {
        if (list.size() > 0xFFFFFFFF) code = mergeStatusCode(code, -50175);
        write(static_cast<u32>(list.size()));
        for (const T& item : list) write(item);
    }
    template <class List> void write(const tAppended<List>& other) const { write(other.list); }
    template <class T> void write(const T& object) const
    {
        if constexpr (HasFields<T>)
            const_cast<T&>(object).fields(*this);
        else
            object.writeExternal(writer, code);
    }

    iObjectWriter& writer;
    i32& code;
};

class tFieldReader {
public:
    tFieldReader(iObjectReader& reader, i32& code) : reader(reader), code(code) {}
    void operator()(auto&&... fields) const { (read(fields), ...); }

private:
    // Keeps the field when the value did not arrive.
    template <class T> void store(T& field, T value) const
    {
        if (code >= 0) field = std::move(value);
    }
    void read(i16& field) const { store(field, reader.readI16(code)); }
    void read(u16& field) const { store(field, reader.readU16(code)); }
    void read(i32& field) const { store(field, reader.readI32(code)); }
    void read(u32& field) const { store(field, reader.readU32(code)); }
    void read(u64& field) const { store(field, reader.readU64(code)); }
    void read(std::string& field) const { store(field, reader.readString(code)); }
    void read(tSSTimeAbsolute& field) const
    {
        tSSTimeAbsolute time;
        for (u32 word = 4; word-- > 0;) time.setWord(word, reader.readU32(code));
        store(field, time);
    }
    template <class Written, class Read, class Field>
    void read(tStreamedAs<Written, Read, Field>& other) const
    {
        Read value = 0;
        read(value);
        store(other.field, static_cast<Field>(value));
    }
    template <class T, std::size_t size> void read(std::array<T, size>& items) const
    {
        for (T& item : items) read(item);
    }
    template <class T> void read(std::vector<T>& list) const
    {
        if (code >= 0) list.clear();
        append(list);
    }
    template <class List> void read(tAppended<List>& other) const { append(other.list); }

    // The length may be damaged: memory grows only with the items that really arrive. When it runs out, the
    // other items are still taken from the stream.
    template <class T> void append(std::vector<T>& list) const
    {
        i32 memory = 0;
        for (u32 missing = reader.readU32(code); missing > 0 && code >= 0; --missing) {
            T item{};
            read(item);
            if (code >= 0 && memory == 0) allocating(memory, [&] { list.push_back(std::move(item)); });
        }
        code = mergeStatusCode(code, memory);
    }
    template <class T> void read(T& object) const
    {
        if constexpr (HasFields<T>)
            object.fields(*this);
        else
            object.readExternal(reader, code);
    }

    iObjectReader& reader;
    i32& code;
};

template <class T> void writeFields(const T& object, iObjectWriter& writer, i32& code)
{
    if (code >= 0) const_cast<T&>(object).fields(tFieldWriter(writer, code));
}

template <class T> void readFields(T& object, iObjectReader& reader, i32& code)
{
    if (code >= 0) object.fields(tFieldReader(reader, code));
}

template <class T> bool sameFields(const T& a, const T& b);

template <class T> bool sameField(const T& a, const T& b)
{
    if constexpr (requires { a == b; })
        return a == b;
    else if constexpr (HasFields<T>)
        return sameFields(a, b);
    else
        return a.equalTo(b);
}
template <class T> bool sameField(const std::vector<T>& a, const std::vector<T>& b)
{
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                      [](const T& x, const T& y) { return sameField(x, y); });
}
template <class List> bool sameField(const tAppended<List>& a, const tAppended<List>& b)
{
    return sameField(a.list, b.list);
}

template <class T> bool sameFields(const T& a, const T& b)
{
    return const_cast<T&>(a).fields([&](const auto&... ofA) {
        return const_cast<T&>(b).fields([&](const auto&... ofB) { return (sameField(ofA, ofB) && ...); });
    });
}
