// Connects the converters' ground reference, or takes it off, while a task runs: when the user changes
// attribute 304.
#pragma once

#include "platform/qvbevfp/attributes.h"

namespace nQVUJX100 {
class tGroundDACReferenceCommittalStrategy final : public nQVJUV200::iAttributeCommittalStrategy {
public:
    // `supervisor` is the run-time id of the ground reference's.
    void setUp(u32 supervisor, u32 connectCode, u32 disconnectCode, iTaskFacade* newTask);
    void setGroundReferenceEnabled(u32 value) { isEnabled = value; }
    u32 commit(nQVJUV200::tAttributeBase* attribute, tStatus2& status) override;

private:
    iTaskFacade* task = nullptr;
    nQVDOSK100::tControlOperation connect, disconnect;
    u32 isEnabled = 0;
    u32 lastCommitted = 0;
    bool isFirstCommit = true; // nobody knows yet what the board has
};
}
