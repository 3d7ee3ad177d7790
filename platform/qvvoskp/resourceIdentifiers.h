// Names of the resources of a board.
#pragma once

#include "platform/qvbrqp/iCloneableExternalizable.h"
#include "platform/qvvoskp/names.h"

namespace nQVDOSK100 {
class iResourceIdentifier : public virtual nQVBRQ100::iCloneableExternalizable {
public:
    QV_CLASS_ID(iResourceIdentifier, nQVBRQ100::iCloneableExternalizable)
    virtual u32 getHashCode() const = 0;
    virtual u32 equalTo(const iResourceIdentifier& other) const = 0;
    virtual const iResourceIdentifier* getNextIdentifier() const { return next; }
    virtual void setNextIdentifier(const iResourceIdentifier* identifier) { next = identifier; }

private:
    const iResourceIdentifier* next = nullptr;
};
class tGeneralIdentifier : public iResourceIdentifier { // one resource of a board
public:
    QV_OBJECT(tGeneralIdentifier, iResourceIdentifier)
    nQVBRQ100::iCloneable* clone(i32& code) const override;
    void writeExternal(iObjectWriter&, i32& code) const override;
    void readExternal(iObjectReader&, i32& code) override;
    u32 getHashCode() const override;
    u32 equalTo(const iResourceIdentifier&) const override;
    tGeneralIdentifier() = default;
    tGeneralIdentifier(const tGUID& device, std::string name, i32 index);
    const tGUID& getGUID() const;
    const std::string& getName() const;
    i32 getIndex() const;
    void setName(const std::string&, tStatus2&); // -50352, line 129 of includes/qvdosk/tStringIdentifier
    void setIndex(i32, tStatus2&);
};
class tGUIDIdentifier : public iResourceIdentifier {
public:
    QV_OBJECT(tGUIDIdentifier, iResourceIdentifier)
    explicit tGUIDIdentifier(const tGUID& device = {});
    const tGUID& getGUID() const;
};
class tMaskedIdentifier : public iResourceIdentifier {
public:
    QV_OBJECT(tMaskedIdentifier, iResourceIdentifier)
    explicit tMaskedIdentifier(u32 lineMask = 0);
    u32 getLineMask() const;
};
}
