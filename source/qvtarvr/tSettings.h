// Base of all settings classes. A settings class carries the part of a task's configuration that one
// supervisor needs. It lists its fields once, in the order of the stream:
//
//     struct tExampleSettings : tSettings<tExampleSettings> {
//         QV_OBJECT(tExampleSettings, tPrimitiveSettings)
//         tGeneralIdentifier identifier;
//         u32 count = 1;
//         auto fields(auto&& visit) { return visit(count, identifier, runtimePrimitiveID); }
//     };
//
// and can then be written, read, compared and cloned. The streams are read by other hosts: order, kinds and
// defaults never change. Supervisors take settings over with own.assignFrom(given, status).
#pragma once

#include "includes/qvhavr/fields.h"
#include "platform/qvvoskp/brokerObjects.h"
#include "platform/qvvoskp/resourceIdentifiers.h"
#include "platform/qvvoskp/tPrimitiveSettings.h"

namespace nQVUJR100 {
using nQVDOSK100::tGeneralIdentifier;

inline constexpr u32 kNotSet = 0xFFFFFFFF;

template <class Self> class tSettings : public tPrimitiveSettings {
public:
    nQVBRQ100::iCloneable* clone(i32& code) const override { return nQVDOSK100::newCopy(self(), code); }
    void writeExternal(iObjectWriter& writer, i32& code) const override { writeFields(self(), writer, code); }
    void readExternal(iObjectReader& reader, i32& code) override { readFields(self(), reader, code); }

    // Copies settings of the same class; -89000 for any other.
    void assignFrom(const iPrimitiveSettings& source, tStatus2& status)
    {
        if (const Self* settings = nQVBRQ100::strictCast<Self>(&source, status.code))
            allocating(status.code, [&] { self() = *settings; });
    }

    friend bool operator==(const Self& a, const Self& b) { return sameFields(a, b); }

private:
    Self& self() { return static_cast<Self&>(*this); }
    const Self& self() const { return static_cast<const Self&>(*this); }
};
}
