// Static digital lines that are also PFI terminals, at run time.
#pragma once

#include "platform/qvfawp/tImmedDigSup.h"
#include "source/qvtarvr/dravik/dio/tDravikPFIDigReserver.h"

#include <optional>

namespace nQVUJR100 {
// Keeps routes from driving the lines of the task.
class tDravikPFIDigSupervisor : public nQVFAW110::tImmedDigSup {
public:
    QV_OBJECT(tDravikPFIDigSupervisor, nQVFAW110::tImmedDigSup)
    tDravikPFIDigSupervisor() = default;

    void reserveResource(tStatus2& status) override;
    void releaseResource(tStatus2& status) override;

protected:
    // PFI lines behind the lines of the task's port; without a map line n is PFIn.
    using tMap = tDravikPFIDigReserver::tMap;
    tDravikPFIDigSupervisor(tMap inputs, tMap outputs) : inputs(inputs), outputs(outputs) {}

private:
    struct tTerminals {
        tDravikPFIDigReserver reserver;
        u32 lines;
    };
    const tMap inputs, outputs;
    std::optional<tTerminals> reserved; // what this object holds, whatever its settings have become
};

// Lines that cannot change their direction.
class tDravikFixedDirectionDigSupervisor : public tDravikPFIDigSupervisor {
public:
    QV_OBJECT(tDravikFixedDirectionDigSupervisor, tDravikPFIDigSupervisor)
    using tDravikPFIDigSupervisor::tDravikPFIDigSupervisor;
    void control(u32 code, iControlParameterBlock* in, iControlParameterBlock* out,
                 tStatus2& status) override; // takes a commit only
};

// Boards with 37 pins: PFI0 to PFI5 are the inputs, PFI6 to PFI9 the outputs.
class tDravik37PinDigSupervisor final : public tDravikFixedDirectionDigSupervisor {
public:
    QV_OBJECT(tDravik37PinDigSupervisor, tDravikFixedDirectionDigSupervisor)
    tDravik37PinDigSupervisor();
};
}
