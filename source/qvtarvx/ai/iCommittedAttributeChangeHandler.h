// Brings a change of one channel to a committed task at once. Names of channels have no letter case.
#pragma once

#include "platform/crt/tWString.h"
#include "platform/qvbevfp/attributes.h"

struct tScaledRange;

namespace nQVUJX100 {
struct tAIInputCodes;

class iCommittedAttributeChangeHandler {
public:
    virtual ~iCommittedAttributeChangeHandler() = default;
    virtual void handleRangeChange(const tWString& channel, const tScaledRange& range, tStatus2& status) = 0;
    virtual void handleTerminalChange(const tWString& channel, const tAIInputCodes& inputs,
                                      tStatus2& status) = 0;
    virtual iAttribute* getChannelAttribute(i32 id, const tWString& channel, tStatus2& status) = 0; // or null
};
}
