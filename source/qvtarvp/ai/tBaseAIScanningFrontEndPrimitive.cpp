// The part that keeps the scan list.
#include "source/qvtarvp/ai/tBaseAIScanningFrontEndPrimitive.h"

#include "includes/qvhavr/tErrorSource.h"

namespace nQVUJP100 {
constexpr tErrorSource kSource{"source/qvtarvp/ai/tBaseAIScanningFrontEndPrimitive"};

void tBaseAIScanningFrontEndPrimitive::configure(const tAIScanningFrontEndRuntimeData& given,
                                                 tStatus2& status)
{
    if (status.code < 0) return;
    allocating(status.code, [&] {
        tAIScanningFrontEndRuntimeData copy = given;
        if (copy.scanList != settings.scanList) scanListChanged = true;
        settings = std::move(copy);
    });
    state.set(kIdle);
}

void tBaseAIScanningFrontEndPrimitive::setEntryDigitizerSettings(u32 index, const tScaledRange& range,
                                                                 tStatus2& status)
{
    if (tAIScanEntry* entry = changeEntry(index, 111, status)) entry->range = range;
}

void tBaseAIScanningFrontEndPrimitive::setEntryDigitizerValues(u32 index, i32 positiveInput,
                                                               i32 negativeInput, tStatus2& status)
{
    tAIScanEntry* entry = changeEntry(index, 131, status);
    if (!entry) return;
    entry->positiveInput = positiveInput;
    entry->negativeInput = negativeInput;
}

tAIScanEntry* tBaseAIScanningFrontEndPrimitive::changeEntry(u32 index, u32 line, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    if (index >= settings.scanList.size()) {
        kSource.report(status, -50150, line);
        return nullptr;
    }
    scanListChanged = true;
    return &settings.scanList[index];
}

void tBaseAIScanningFrontEndPrimitive::start(tStatus2& status)
{
    kSource.unsupported(status, 63);
}

void tBaseAIScanningFrontEndPrimitive::stop(tStatus2& status)
{
    kSource.unsupported(status, 68);
}

void tBaseAIScanningFrontEndPrimitive::control(tStatus2& status)
{
    kSource.unsupported(status, 99);
}
}
