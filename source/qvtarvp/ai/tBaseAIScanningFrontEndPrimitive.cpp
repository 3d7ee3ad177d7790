// The part that keeps the scan list.
#include "source/qvtarvp/ai/tBaseAIScanningFrontEndPrimitive.h"

#include "includes/qvhavr/tErrorSource.h"

namespace nQVUJP100 {
constexpr tErrorSource kSource{"source/qvtarvp/ai/tBaseAIScanningFrontEndPrimitive"};

void tBaseAIScanningFrontEndPrimitive::configure(const tAIScanningFrontEndRuntimeData& given,
                                                 tStatus2& status)
{
    if (status.code < 0) return;
    // The copy is complete before it replaces the settings, so a failed allocation leaves the
    // earlier scan list in place.
    allocating(status.code, [&] { settings = tAIScanningFrontEndRuntimeData(given); });
}

// For the committed task, from its next run on, and for the next commit.
template <class Change>
void tBaseAIScanningFrontEndPrimitive::changeEntry(u32 index, u32 line, tStatus2& status, Change&& change)
{
    if (status.code < 0) return;
    // The index is checked against the settings, which the next commit will take, and not against
    // the committed list.
    if (index >= settings.scanList.size()) return kSource.report(status, -50150, line);
    // The committed list may be shorter, or empty before the first commit, so each list is checked
    // by itself. With four entries in the settings and two committed, index 3 changes the settings
    // alone and index 1 changes both.
    for (tAIScanList* list : {&settings.scanList, &committed.scanList})
        if (index < list->size()) change((*list)[index]);
    // The flag is set even if only the settings had such an entry.
    scanListChanged = true;
}

void tBaseAIScanningFrontEndPrimitive::setEntryDigitizerSettings(u32 index, const tScaledRange& range,
                                                                 tStatus2& status)
{
    changeEntry(index, 111, status, [&](tAIScanEntry& entry) { entry.range = range; });
}

void tBaseAIScanningFrontEndPrimitive::setEntryDigitizerValues(u32 index, i32 positiveInput,
                                                               i32 negativeInput, tStatus2& status)
{
    changeEntry(index, 131, status, [&](tAIScanEntry& entry) {
        entry.positiveInput = positiveInput;
        entry.negativeInput = negativeInput;
    });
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
