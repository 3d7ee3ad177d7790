// Brings a change of one channel to a committed task at once. The channel goes by its name.
#pragma once

#include "platform/crt/tWString.h"
#include "platform/qvkwalp/tStatus2.h"

struct tScaledRange;

namespace nQVUJX100 {
struct tAIInputCodes;

class iCommittedAttributeChangeHandler {
public:
    virtual ~iCommittedAttributeChangeHandler() = default;
    virtual void handleRangeChange(const tWString& channel, const tScaledRange& range, tStatus2& status) = 0;
    virtual void handleTerminalChange(const tWString& channel, const tAIInputCodes& inputs,
                                      tStatus2& status) = 0;
};
}
