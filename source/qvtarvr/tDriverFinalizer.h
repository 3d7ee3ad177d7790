// Called by the framework when it unloads a driver. The driver's destructor does all there is to do.
#pragma once

#include "platform/qvvoskp/driverInterfaces.h"

namespace nQVUJR100 {
class tDriverFinalizer final : public nQVDOSK120::iDriverFinalizer {
public:
    QV_OBJECT(tDriverFinalizer, nQVDOSK120::iDriverFinalizer)
    void finalize(tDriverProxy&, tStatus2&) override {}
};
}
