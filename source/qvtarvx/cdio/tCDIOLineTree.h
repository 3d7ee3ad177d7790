// The lines of a digital task on a board whose lines can be clocked. The device node is where the experts of
// the task leave what the stream builders make settings of.
#pragma once

#include "platform/qvbevfp/attributeEnums.h"
#include "platform/qvfuxp/tLineTree.h"
#include "platform/qvvoskp/tControlOperation.h"

namespace nQVUJX100 {
struct tCDIOLineAttributes;

enum tStreamKind : u32 {
    kOnDemandStream = 0,
    kSampleClockStream = 1,
    kHardwareChangeStream = 2, // a change of lines clocks the transfer
    kSoftwareChangeStream = 3, // a change of lines takes a snapshot
};

// A value, and whether the user chose it.
template <class T> struct tChoice {
    T value;
    u32 isSet = 0;
};

// How the samples of a task travel: what its channels ask for, and then what the board does.
struct tCDIOTransferChoices {
    tChoice<i32> inputTransferMechanism{nQVBEVA100::kTransferByDMA};
    tChoice<i32> inputRequestCondition{nQVBEVA100::kInputNotEmpty};
    tChoice<u32> inputAttribute12290{0}, inputAttribute10896{0}; // for USB
    tChoice<i32> outputTransferMechanism{nQVBEVA100::kTransferByDMA};
    tChoice<i32> outputRequestCondition{nQVBEVA100::kOutputNotFull};
    tChoice<u32> outputAttribute12291{0}, outputAttribute10897{0}; // for USB
    tChoice<u32> useOnlyOnboardMemory{0};
};

class tCDIODeviceNode final : public nQVFUX100::tDeviceNode, public tCDIOTransferChoices {
public:
    QV_OBJECT(tCDIODeviceNode, nQVFUX100::tDeviceNode)
    using tDeviceNode::tDeviceNode;

    tStreamKind streamKind = kOnDemandStream;
    u32 bufferSize = 0; // samples a channel, in the computer
    i32 sampleMode = nQVBEVA100::kFinite;
    u32 samplesPerChannel = 0;
    u32 allowRegeneration = 0;                                 // from the buffer in the computer
    u32 overwrite = 0;                                         // unread samples
    double sampleRate = 0.0;                                   // hertz
    u32 inputTransferInterval = 0, outputTransferInterval = 0; // samples; 0: none
    i32 waitMode = nQVBEVA100::kYield;
    u32 sleepTimeMs = 0;

    u32 samplesFitOnboard = 0; // all samples of a finite output fit into the FIFO
    u64 onboardSampleCount = 0;

    // Change detection
    u32 changeDetectionRuntimeID = nQVDOSK100::kNoRuntimeID;
    u32 changeDetectionCommitted = 0;
    std::vector<u32> risingEdgeMasks, fallingEdgeMasks; // by subdevice: lines that are not the task's
    u32 changeDetectionAttribute8784 = 0xFFFFFFFF;
    u32 lastCombinedMask = 0;
};

class tCDIOLineNode final : public nQVFUX100::tLineNode {
public:
    QV_OBJECT(tCDIOLineNode, nQVFUX100::tLineNode)
    using tLineNode::tLineNode;

    u32 detectsFallingEdges = 0, detectsRisingEdges = 0;
    const tCDIOLineAttributes* attributes = nullptr; // the channel expert's
};

class tCDIOLineTree final : public nQVFUX100::tLineTree {
public:
    QV_OBJECT(tCDIOLineTree, nQVFUX100::tLineTree)

protected:
    nQVFUX100::tDeviceNode* _createDeviceNode(tStatus2& status) override;
    nQVFUX100::tLineNode* _createLineNode(u32 line, nQVFUX100::tSubdeviceNode* subdevice,
                                          tStatus2& status) override;
};
}
