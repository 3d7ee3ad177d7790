// How counter tasks ask for filters on the lines from which they take their signals.
#pragma once

#include "platform/crt/tWString.h"
#include "platform/qvbevfp/names.h"
#include "platform/qvvoskp/tControlOperation.h"

namespace nQVWEV220 {
class iTerminalUtilities;
}

namespace nQVYTRR100 {
class iFilterLineManager : public virtual tObject {
public:
    QV_CLASS_ID(iFilterLineManager, tObject)
    virtual void initialize(const tGUID& device, u32 filterCount, iTaskFacade* task,
                            nQVWEV220::iTerminalUtilities* terminals, tStatus2& status) = 0;
    // Attributes of the counter's input: text, u32, double (seconds), and a u32 that boards may not support.
    virtual void requestLineFilter(iAttribute* terminal, iAttribute* enable, iAttribute* minimumPulseWidth,
                                   iAttribute* unsupported, tStatus2& status) = 0;
    virtual void commitFilterSettings(tStatus2& status) = 0;
    virtual void addCommitControlOperations(iItemAdder<tControlOperation>& to, tStatus2& status) = 0;
    virtual void addUncommitControlOperations(iItemAdder<tControlOperation>& to, tStatus2& status) = 0;
    virtual u32 getFilterLine(const tWString& terminal, u32& line, u32& kind,
                              tStatus2& status) = 0; // 1: has one
};
}
