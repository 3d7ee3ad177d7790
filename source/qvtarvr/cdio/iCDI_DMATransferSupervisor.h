// Lets other supervisors of a task reach its clocked digital input by DMA.
#pragma once

#include "platform/qvbrqp/tObject.h"

namespace nQVUJP100 {
class tBaseCDI_DMATransferPrimitive;
}

namespace nQVUJR100 {
class iCDI_DMATransferSupervisor : public virtual tObject {
public:
    QV_CLASS_ID(iCDI_DMATransferSupervisor, tObject)
    virtual nQVUJP100::tBaseCDI_DMATransferPrimitive* getTransfer() const = 0; // null unless reserved
};
}
