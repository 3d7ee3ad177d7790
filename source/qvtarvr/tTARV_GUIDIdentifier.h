// Names a device by its GUID alone, and so all of its resources.
#pragma once

#include "platform/qvvoskp/resourceIdentifiers.h"

namespace nQVUJR100 {
class tTARV_GUIDIdentifier final : public iResourceIdentifier {
public:
    QV_OBJECT(tTARV_GUIDIdentifier, iResourceIdentifier)
    explicit tTARV_GUIDIdentifier(const tGUID& device = {}) : device(device) {}
    const tGUID& getGUID() const { return device; }

    nQVBRQ100::iCloneable* clone(i32& code) const override;
    void writeExternal(iObjectWriter& writer, i32& code) const override;
    void readExternal(iObjectReader& reader, i32& code) override;
    u32 getHashCode() const override;
    u32 equalTo(const iResourceIdentifier& other) const override; // of any class with a GUID

private:
    tGUID device;
};
}
