// The attributes of one expert by their ids. They are members of the expert, which registers them once:
//
//     attributes.initialize(task, tAOChannelExpertAttributeHash, status);
//     addAttributes(attributes, status, maximum, minimum, reference);
#pragma once

#include "platform/qvbevfp/attributes.h"
#include "source/qvtarvx/tAttributeHash.h"

#include <vector>

namespace nQVUJX100 {
class tTARVAttributeMap : public nQVJUV200::iAttributeProvider {
public:
    void initialize(iTaskFacade* newOwner, const tAttributeHash& newHash, tStatus2& status);
    void add(iAttribute& attribute, tStatus2& status);
    void reset(tStatus2& status); // forgets all attributes

    iAttribute* getAttributePtr(i32 id, const tWString& channel, tStatus2& status) override;
    iAttribute* getAttributePtr(i32 id, tStatus2& status) override;

    void exportUserDesiredValues(iObjectWriter& writer, tStatus2& status) const; // in the order of the hash
    void markAllVerified(tStatus2& status);

private:
    const tAttributeHash* hash = nullptr;
    iTaskFacade* owner = nullptr;
    std::vector<iAttribute*> attributes; // by index of the hash; null: the expert has none
};

template <class... Attributes>
void addAttributes(tTARVAttributeMap& map, tStatus2& status, Attributes&... attributes)
{
    (map.add(attributes, status), ...);
}

// Each verification starts from what the user wants, not from what the last one made of it.
template <class... Attributes> void startAnew(tStatus2& status, Attributes&... attributes)
{
    (attributes.setCoercedValue(attributes.getUserDesiredValue(), status), ...);
}
}
