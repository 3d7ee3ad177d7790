// How a run-time learns of errors and of the end.
#pragma once

#include "platform/qvvoskp/names.h"

namespace nQVDOSK110 {
struct tSoftwareAction {
    u32 kind;
    const tStatus2* reported;
}; // kind 1 done, 2 status
struct tSoftwareActionForIsDoneEvent : tSoftwareAction {
    tSoftwareActionForIsDoneEvent();
};
struct tSoftwareActionForStatusEvent : tSoftwareAction {
    explicit tSoftwareActionForStatusEvent(const tStatus2& reported);
};
class iSoftwareActionStreamWritable : public virtual tObject {
public:
    QV_CLASS_ID(iSoftwareActionStreamWritable, tObject)
    virtual void write(const tSoftwareAction&, tStatus2&) = 0;
    virtual void registerEvent(u32 kind, tStatus2&) = 0;
    virtual void unregisterEvent(u32 kind, tStatus2&) = 0;
};
class tSoftwareActionStream : public iSoftwareActionStreamWritable {
public:
    QV_OBJECT(tSoftwareActionStream, iSoftwareActionStreamWritable)
    u32 getRegistrations(u32 kind) const;
    void reset();                                // before every start
    u32 waitUntilDone(u32 timeoutMs, tStatus2&); // 1 = done; merges the reported status; -200474 on time-out
};
}
