// Names the source file whose errors a status reports. One constant at the top of a source file:
//
//     constexpr tErrorSource kSource{"source/qvtarvp/ai/tBaseAI_ADCPrimitive"};
//     ...
//     return kSource.report(status, -50256, 139);
//
// The line belongs to the error site and never changes, whatever happens to the file.
#pragma once

#include "platform/qvkwalp/tStatus2.h"

struct tErrorSource {
    const char* file;
    const char* component = "qvujrp";

    void report(tStatus2& status, i32 code, u32 line) const { status.setCode(code, component, file, line); }
    void report(tStatus2* status, i32 code, u32 line) const
    {
        if (status) report(*status, code, line);
    }

    void report(tStatus2& status, i32 code, u32 line,
                const nQVKWAL100::iStatus2Description& description) const
    {
        status.setCodeWithDescription(code, &description, component, file, line);
    }

    // The operation exists, but not on this class of objects.
    void unsupported(tStatus2& status, u32 line) const { report(status, -50256, line); }

    // Runs work that may allocate; a failed allocation is reported at the line.
    template <class F> bool allocating(tStatus2& status, u32 line, F&& work) const
    {
        i32 code = 0;
        if (::allocating(code, work)) return true;
        report(status, code, line);
        return false;
    }
};
