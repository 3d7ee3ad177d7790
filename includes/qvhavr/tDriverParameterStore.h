// Remembers the driver parameters that were found, so that each is looked up only once.
#pragma once

#include "includes/qvhavr/iGlobalDriverParametersDataProvider.h"
#include "platform/crt/tCriticalSection.h"

#include <map>
#include <utility>

class tDriverParameterStore final : public nQVHAVR100::iGlobalDriverParametersDataProvider {
public:
    explicit tDriverParameterStore(iGlobalDriverParametersDataProvider& provider) : provider(provider) {}
    bool getU32Parameter(const std::string& section, const std::u16string& key, u32& value,
                         tStatus2& status) override;

private:
    iGlobalDriverParametersDataProvider& provider;
    tCriticalSection lock;
    std::map<std::pair<std::string, std::u16string>, u32> cache;
};
