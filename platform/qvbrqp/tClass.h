// Class records: create objects by full class name.
#pragma once

#include "platform/crt/types.h"

namespace nQVBRQ100 {
// A class is known by the address of its word, so a copy of a word is another ID.
struct tClassIDWord {
    const void* value;
    constexpr tClassIDWord() : value(this) {}
};
using tClassID = const tClassIDWord*;
class tObject;
class tClassImplementation;

class tClass {
public:
    constexpr tClass(tClassID id = nullptr) : id_(id) {}
    static tClass forName(const char* fullName, i32& code);
    tObject* newInstance(i32& code) const;                 // caller owns the object
    void deleteInstance(tObject* object, i32& code) const; // null object: nothing
    // Tells only that an ID is set; whether a class is registered under it shows in
    // getImplementation, with -50004 if not.
    explicit operator bool() const { return id_ != nullptr; }
    bool operator==(const tClass&) const = default;

private:
    const tClassImplementation* getImplementation(i32& code) const;

    tClassID id_;
};
}
using nQVBRQ100::tClass, nQVBRQ100::tObject;
