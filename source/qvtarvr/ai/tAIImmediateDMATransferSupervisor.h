// Serves a task's reads out of a ring that a DMA channel fills by itself.
#pragma once

#include "source/qvtarvr/ai/tBaseAIImmediateTransferSupervisor.h"

namespace nQVUJR100 {
class tAIImmediateDMATransferSupervisor final
    : public tBaseAIImmediateTransferSupervisor<nQVUJP100::tBaseAIImmediateDMATransferPrimitive> {
public:
    QV_OBJECT(tAIImmediateDMATransferSupervisor, nQVPIRK100::iInputStreamPrimitiveSupervisor)
    void requestCancel(tStatus2& status) override;

private:
    void reservePrimitive(tStatus2& status) override;
    void releasePrimitive(tStatus2& status) override;
    void configure(tStatus2& status) override;
    void onLink(nQVDOSK100::iPrimitiveSupervisorMap* map, tStatus2& status) override;
    void onLinkResource(tStatus2& status) override;
    void onUnlinkResource(tStatus2& status) override;
    void onUnlink(tStatus2& status) override;

    nQVDOSK110::iSchedulerActionSupervisor* scheduler = nullptr; // null: none
};
}
