// Names of the resources of a board.
#pragma once

#include "platform/qvbrqp/iCloneableExternalizable.h"
#include "platform/qvvoskp/names.h"

namespace nQVDOSK100 {
// The next identifier is borrowed, and belongs to one object: no copy and no stream takes it along.
class iResourceIdentifier : public virtual nQVBRQ100::iCloneableExternalizable {
public:
    QV_CLASS_ID(iResourceIdentifier, nQVBRQ100::iCloneableExternalizable)
    iResourceIdentifier() = default;
    iResourceIdentifier(const iResourceIdentifier&) : nQVBRQ100::iCloneableExternalizable() {}
    iResourceIdentifier& operator=(const iResourceIdentifier&) { return *this; }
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
    const tGUID& getGUID() const { return device; }
    const std::string& getName() const { return name; }
    i32 getIndex() const { return index; }
    void setName(const std::string&, tStatus2&); // -50352, line 129 of includes/qvdosk/tStringIdentifier
    void setIndex(i32, tStatus2&);

private:
    tGUID device;
    std::string name;
    i32 index = 0;
};

class tGUIDIdentifier : public iResourceIdentifier { // the whole board; equals each of its resources
public:
    QV_OBJECT(tGUIDIdentifier, iResourceIdentifier)
    nQVBRQ100::iCloneable* clone(i32& code) const override;
    void writeExternal(iObjectWriter&, i32& code) const override;
    void readExternal(iObjectReader&, i32& code) override;
    u32 getHashCode() const override;
    u32 equalTo(const iResourceIdentifier&) const override;
    explicit tGUIDIdentifier(const tGUID& device = {}) : device(device) {}
    const tGUID& getGUID() const { return device; }

private:
    tGUID device;
};

class tMaskedIdentifier : public iResourceIdentifier { // lines of a port
public:
    QV_OBJECT(tMaskedIdentifier, iResourceIdentifier)
    nQVBRQ100::iCloneable* clone(i32& code) const override;
    void writeExternal(iObjectWriter&, i32& code) const override;
    void readExternal(iObjectReader&, i32& code) override;
    u32 getHashCode() const override;
    u32 equalTo(const iResourceIdentifier&) const override;
    explicit tMaskedIdentifier(u32 lineMask = 0) : lineMask(lineMask) {}
    u32 getLineMask() const { return lineMask; }

private:
    u32 lineMask;
};
}
