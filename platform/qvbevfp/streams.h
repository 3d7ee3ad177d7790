// Streams between a task and its supervisors.
#pragma once

#include "platform/qvvoskp/iPrimitiveSupervisor.h"
#include "platform/qvvunp/tSSTimeAbsolute.h"

namespace nQVHOLQL100 {
// Only declared, which is enough for the reference that iBufferReader takes. Code that calls its
// methods needs the full definition.
template <class T> class iWriteable; // qvgrop
}

namespace nQVPIRK100 {
// Lets a read report times beside the samples: the caller passes a sink, and the stream can call
// it back during the read.
class iTimingSink {
public:
    virtual ~iTimingSink() = default;
    virtual void setFirstSampleTime(const tSSTimeAbsolute& time, tStatus2& status) = 0;
    virtual void setSampleInterval(const tSSTimeAbsolute& interval, tStatus2& status) = 0;
};
// The buffer has no type, so the caller and the stream have to agree on the sample format and on
// the size that `count` needs.
class iInputStream {
public:
    virtual ~iInputStream() = default;
    virtual u32 read(u32 count, u32 timeoutMs, void* buffer, const u8* mask, iTimingSink* sink,
                     tStatus2& status) = 0;
    virtual u32 query(tStatus2& status) = 0;
};
// The mask has u16 elements here but u8 in iInputStream, so one array cannot serve both
// directions.
class iOutputStream {
public:
    virtual ~iOutputStream() = default;
    virtual u32 write(u32 count, u32 timeoutMs, const void* data, const u16* channelMask,
                      tStatus2& status) = 0;
    virtual u32 query(tStatus2& status) = 0;
};
// Writes to an iWriteable instead of plain memory and, unlike the two streams above, offers no
// query.
class iBufferReader {
public:
    virtual ~iBufferReader() = default;
    virtual u32 read(u32, u32 aggregates, u32, u32, u32 timeoutMs, nQVHOLQL100::iWriteable<u8>& to, u32,
                     tStatus2& status) = 0;
};
// This and the next two inherit virtually, so a supervisor that offers several kinds of stream
// still has one iPrimitiveSupervisor.
class iInputStreamPrimitiveSupervisor : public virtual iPrimitiveSupervisor {
public:
    QV_CLASS_ID(iInputStreamPrimitiveSupervisor, iPrimitiveSupervisor)
    virtual iInputStream* getInputStream(tStatus2& status) = 0;
};
class iOutputStreamPrimitiveSupervisor : public virtual iPrimitiveSupervisor {
public:
    QV_CLASS_ID(iOutputStreamPrimitiveSupervisor, iPrimitiveSupervisor)
    virtual iOutputStream* getOutputStream(tStatus2& status) = 0;
};
class iBufferInputStreamPrimitiveSupervisor : public virtual iPrimitiveSupervisor {
public:
    QV_CLASS_ID(iBufferInputStreamPrimitiveSupervisor, iPrimitiveSupervisor)
    virtual iBufferReader* getBufferReader(tStatus2& status) = 0;
};
}
