// Driver parameters from two INI files; the first one wins. The files are read at every look-up.
#pragma once

#include "includes/qvhavr/iGlobalDriverParametersDataProvider.h"

namespace nQVHAVR100 {
class tFileDriverParametersDataProvider final : public iGlobalDriverParametersDataProvider {
public:
    tFileDriverParametersDataProvider(const char* firstFile, const char* secondFile)
        : files{firstFile, secondFile}
    {
    }
    // An error in the first file ends the search.
    bool getU32Parameter(const std::string& section, const std::u16string& key, u32& value,
                         tStatus2& status) override;

private:
    const char* const files[2];
};
}
