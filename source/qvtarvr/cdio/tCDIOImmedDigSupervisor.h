// Static levels on the lines that clocked digital output can drive, too. Lines in the mode of clocked output
// get their first levels through its FIFO.
#pragma once

#include "includes/qvhavr/tSingularReserver.h"
#include "platform/qvfawp/tImmedDigSup.h"
#include "source/qvtarvp/dravik/iImmedDigWriteRedirector.h"

namespace nQVUJR100 {
class tCDIOImmedDigSupervisor final : public nQVFAW110::tImmedDigSup {
public:
    QV_OBJECT(tCDIOImmedDigSupervisor, nQVFAW110::tImmedDigSup)

    void reserveResource(tStatus2& status) override;
    void releaseResource(tStatus2& status) override;
    void control(u32 code, iControlParameterBlock* in, iControlParameterBlock* out,
                 tStatus2& status) override;

private:
    void commit(tStatus2& status);
    void setFirstLevels(tStatus2& status);
    void releaseLines(iControlParameterBlock* in, tStatus2& status);
    void driveLines(iControlParameterBlock* in, tStatus2& status);

    tSingularReserver<nQVUJP100::iImmedDigWriteRedirector> redirector;
};
}
