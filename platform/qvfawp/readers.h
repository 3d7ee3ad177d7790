// Readers that turn ports into samples.
#pragma once

#include "platform/qvvoskp/iPrimitiveSupervisor.h"
#include "platform/qvvoskp/tPrimitiveSettings.h"

#include <utility>

namespace nQVFAW100 {
class iDigReadable {
public:
    virtual ~iDigReadable() = default;
    virtual u32 read(void* destination, u32 bytes, tStatus2&) = 0; // bytes stored
};
class iDigReadablePrimSup : public virtual tObject {
public:
    QV_CLASS_ID(iDigReadablePrimSup, tObject)
    virtual iDigReadable* getDigReadable(tStatus2&) = 0;
};
class tImmedDigStreamSettings : public tPrimitiveSettings {
public:
    QV_OBJECT(tImmedDigStreamSettings, tPrimitiveSettings)
    u32 lineMask = 0, primitiveID = nQVDOSK100::kNoRuntimeID, width = 0, word4 = 4;
};
class tDigStreamSettings : public tPrimitiveSettings {
public:
    QV_OBJECT(tDigStreamSettings, tPrimitiveSettings)
    u32 readableID = nQVDOSK100::kNoRuntimeID, width = 0, word3 = 4, word4 = 1;
};
class tSplittingCombiningSettings : public tPrimitiveSettings {
public:
    QV_OBJECT(tSplittingCombiningSettings, tPrimitiveSettings)
    void setReadables(const std::vector<std::pair<u32, u32>>& idAndBytes,
                      tStatus2&); // -50352, line 100 of includes/qvfaw/tSplittingCombiningSettings
    u32 word = 4;
};
}
