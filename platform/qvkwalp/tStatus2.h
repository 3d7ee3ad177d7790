// The status object: every operation of the module reports through one.
#pragma once

#include "platform/qvkwalp/statusCode.h"
#include "platform/qvkwalp/tStatus2Description.h"

#include <string>

namespace nQVKWAL100 {
struct tStatusDetails {
    std::string component, file;
    u32 line = 0;
    std::unique_ptr<iStatus2Description> description;
};

class tStatus2 { // copyable, cheap
public:
    i32 code = 0; // the "status word": pass &status.code or status.code

    bool _isOverriddenBy(i32 newCode) const { return isStatusOverridden(code, newCode); }
    i32 setCode(i32 newCode, const char* component, const char* file, u32 line);
    i32 setCodeWithDescription(i32 newCode, const iStatus2Description* description, const char* component,
                               const char* file, u32 line);
    void setDescription(const iStatus2Description& description); // code, file and line stay
    void merge(const tStatus2& other);                           // code and details, by the rule
    tStatus2& clear();
    const char* getComponent() const; // "" without details
    const char* getFile() const;
    u32 getLine() const;                         // 0 without details
    iStatus2Description* getDescription() const; // null without one; owned by the status
private:
    std::shared_ptr<tStatusDetails> details_;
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
