// The status object: every operation of the module reports through one.
#pragma once

#include "platform/qvkwalp/statusCode.h"
#include "platform/qvkwalp/tStatus2Description.h"

namespace nQVKWAL100 {
class tStatus2 { // copyable, cheap
public:
    i32 code = 0; // the "status word": pass &status.code or status.code

    bool _isOverriddenBy(i32 newCode) const { return isStatusOverridden(code, newCode); }
    // Component and file are literals and are kept where they stand: interrupts report, too, and must not
    // allocate.
    i32 setCode(i32 newCode, const char* component, const char* file, u32 line);
    i32 setCodeWithDescription(i32 newCode, const iStatus2Description* description, const char* component,
                               const char* file, u32 line);
    void setDescription(const iStatus2Description& description); // code, file and line stay
    void merge(const tStatus2& other);                           // code and details, by the rule
    tStatus2& clear();
    const char* getComponent() const { return component_; } // "" without details
    const char* getFile() const { return file_; }
    u32 getLine() const { return line_; }                                      // 0 without details
    iStatus2Description* getDescription() const { return description_.get(); } // null without one
private:
    u32 line_ = 0;
    const char* component_ = "";
    const char* file_ = "";
    std::shared_ptr<iStatus2Description> description_; // shared with the copies
};
}
using nQVKWAL100::tStatus2;

namespace nQVKWAL100 {
// Work on a scratch status whose outcome is forgotten.
template <class F> auto dropped(F&& work)
{
    tStatus2 scratch;
    return work(scratch);
}
// Work on a scratch status: it runs whatever failed before, and the first error stays.
template <class F> auto merged(tStatus2& status, F&& work)
{
    tStatus2 scratch;
    if constexpr (std::is_void_v<decltype(work(scratch))>) {
        work(scratch);
        status.merge(scratch);
    } else {
        auto result = work(scratch);
        status.merge(scratch);
        return result;
    }
}
// For operations that accept a null status.
template <class F> auto merged(tStatus2* status, F&& work)
{
    if (status) return merged(*status, work);
    return dropped(work);
}
}
using nQVKWAL100::dropped, nQVKWAL100::merged;
