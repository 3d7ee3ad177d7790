// The ring buffer between a board and the reader or writer of a task.
#pragma once

#include "platform/qvgrop/iReadable.h"
#include "platform/qvvoskp/softwareActions.h"

namespace nQVGRORL100 {
class iBufferWriteable : public nQVHOLQL100::iWriteable<u8> { // input: the buffer takes
public:
    virtual u32 writeFrom(nQVHOLQL100::iReadable<u8>* source, u32 count, tStatus2&) = 0;
};
class iBufferReadable : public nQVHOLQL100::iReadable<u8> { // output: the buffer gives
public:
    virtual u32 readInto(nQVHOLQL100::iWriteable<u8>* destination, u32 count, tStatus2&) = 0;
};
class tStreamBuffer : public iBufferWriteable, public iBufferReadable {
public:
    void configure(u32 sampleAggregates, u32 aggregateBytes, u64 totalSampleAggregates, u32 reuse,
                   tStatus2&); // total 0: no end
    u32 waitForData(u32 count, u32 timeoutMs, tStatus2&);
    u32 waitForSpace(u32 count, u32 timeoutMs, tStatus2&);
    void setSoftwareActions(nQVDOSK110::iSoftwareActionStreamWritable*); // null: nothing is posted
};
}
