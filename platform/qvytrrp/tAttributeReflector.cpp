/*
 * Answers requests for counter attributes with one fixed code and leaves `value` untouched; an
 * earlier error in the status stays.
 */
#include "platform/qvytrrp/tAttributeReflector.h"

namespace nQVYTRR100 {
void tAttributeReflector::initialize(u32, tStatus2&) {}

void tAttributeReflector::getAttribute(i32, const tWString&, nQVBIM100::tValuePtr&, tStatus2& status)
{
    if (status.code >= 0) status.code = -200197; // not reflected: a normal answer
}
}
