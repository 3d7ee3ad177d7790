/*
 * Makes and deletes the stream flavours that a terminal points to. Three of the four kinds are the
 * same empty class; only the one for buffered input has content, a reference trigger code.
 */
#include "platform/qvbevfp/terminals.h"

#include "platform/qvbevfp/attributeEnums.h"

namespace nQVFENQ200 {
namespace {
class tStreamFlavor : public iStreamFlavor {};

class tBufferInputStreamFlavor : public iBufferInputStreamFlavor {
public:
    void setReferenceTriggerCode(u32 code, tStatus2& status) override
    {
        if (status.code >= 0) referenceTriggerCode = code;
    }

private:
    u32 referenceTriggerCode = nQVBEVA100::kNoReferenceTrigger;
};

// Null if the status comes in with an error; nothing is allocated then.
template <class T> iStreamFlavor* create(tStatus2& status)
{
    T* flavor = nullptr;
    if (status.code >= 0) allocating(status.code, [&] { flavor = new T; });
    return flavor;
}
}

iStreamFlavor* tStreamFlavorFactory::createInputStreamFlavor(tStatus2& status)
{
    return create<tStreamFlavor>(status);
}
iStreamFlavor* tStreamFlavorFactory::createOutputStreamFlavor(tStatus2& status)
{
    return create<tStreamFlavor>(status);
}
iStreamFlavor* tStreamFlavorFactory::createBufferInputStreamFlavor(tStatus2& status)
{
    return create<tBufferInputStreamFlavor>(status);
}
iStreamFlavor* tStreamFlavorFactory::createBufferOutputStreamFlavor(tStatus2& status)
{
    return create<tStreamFlavor>(status);
}
void tStreamFlavorFactory::destroyStreamFlavor(iStreamFlavor* flavor, tStatus2&)
{
    // Works for both classes because the base has a virtual destructor.
    delete flavor;
}
}
