// How a run-time learns of errors and of the end.
#pragma once

#include "platform/qvvoskp/names.h"
#include "platform/qvvoskp/tEvent.h"

namespace nQVDOSK110 {
enum tSoftwareActionKind : u32 { kIsDone = 1, kStatus = 2 };

struct tSoftwareAction { // lives for the call only
    u32 kind;
    const tStatus2* reported;
};
struct tSoftwareActionForIsDoneEvent : tSoftwareAction {
    tSoftwareActionForIsDoneEvent() : tSoftwareAction{kIsDone, nullptr} {}
};
struct tSoftwareActionForStatusEvent : tSoftwareAction {
    explicit tSoftwareActionForStatusEvent(const tStatus2& reported) : tSoftwareAction{kStatus, &reported} {}
};

class iSoftwareActionStreamWritable : public virtual tObject {
public:
    QV_CLASS_ID(iSoftwareActionStreamWritable, tObject)
    virtual void write(const tSoftwareAction&, tStatus2&) = 0;
    virtual void registerEvent(u32 kind, tStatus2&) = 0;
    virtual void unregisterEvent(u32 kind, tStatus2&) = 0;
};

// Keeps the first error of a run and tells the one who waits for its end.
class tSoftwareActionStream : public iSoftwareActionStreamWritable {
public:
    QV_OBJECT(tSoftwareActionStream, iSoftwareActionStreamWritable)
    void write(const tSoftwareAction&, tStatus2&) override; // at interrupt level too
    void registerEvent(u32 kind, tStatus2&) override;
    void unregisterEvent(u32 kind, tStatus2&) override;

    u32 getRegistrations(u32 kind) const;
    void reset();                                // before every start
    u32 waitUntilDone(u32 timeoutMs, tStatus2&); // 1 = done; merges the reported status; -200474 on time-out

private:
    u32 registrations[3] = {}; // by kind
    tStatus2 firstError;
    tEvent done{tEvent::manual};
};
}
