// Brings the line filters that a task wants to the chip.
#pragma once

#include "source/qvtarvp/dravik/tPCIDravikLineFilterPrimitive.h"
#include "source/qvtarvr/dravik/tDravikLineFilterIdentifier.h"
#include "source/qvtarvr/tActionSupervisor.h"

namespace nQVUJR100 {
class tDravikLineFilterSupervisor final
    : public tActionSupervisor<tDravikLineFilterSupervisor, nQVUJP100::tPCIDravikLineFilterPrimitive,
                               tDravikLineFilterSettings> {
public:
    QV_OBJECT(tDravikLineFilterSupervisor, iPrimitiveSupervisor)
    tDravikLineFilterSupervisor();

    void initialize(const iPrimitiveSettings& given, iRuntimeFacade* runtime, tStatus2& status) override;

private:
    static const tAction kActions[];
    void onDeploy(tStatus2& status) override;
    void onReserve(tStatus2&) override { granted = filters; }
    void setFilters(tStatus2& status);

    tDravikLineFilterIdentifier filters; // goes to the pool behind the identifier of the settings
    tDravikLineFilterIdentifier granted; // what the pool has agreed to; new settings wait for the next time
};
}
