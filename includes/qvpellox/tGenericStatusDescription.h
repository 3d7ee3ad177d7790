// Report items of any kind for an error report: each a key with a GUID or a text.
#pragma once

#include "includes/qvpellox/mxa/nString.h"
#include "platform/qvkwalp/tStatus2.h"

namespace nQVUJR100::nQVPELLOX_1_0 {
class tGenericStatusDescription : public nQVKWAL100::tStatus2Description {
public:
    void addGUIDItem(u32 key, const tGUID& guid) { addReportItem(key, guid, status); }
    void addWStringItem(u32 key, const std::u16string& text)
    {
        allocating(status.code, [&] { addReportItem(key, text, status); });
    }
    void addStringItem(u32 key, const std::string& text)
    {
        addWStringItem(key, convertToWideString(text, status));
    }

private:
    tStatus2 status; // failures to add an item stay out of the status that the description goes to
};
}
