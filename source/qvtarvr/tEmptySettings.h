// Settings without configuration, exported for supervisors of other modules.
#pragma once

#include "source/qvtarvr/tSettings.h"

namespace nQVUJR100 {
// The run-time record without fields. All are equal.
class tEmptyRuntimeData {
public:
    tEmptyRuntimeData();
    tEmptyRuntimeData(const tEmptyRuntimeData&);
    tEmptyRuntimeData& operator=(const tEmptyRuntimeData&);
    ~tEmptyRuntimeData();
    u32 operator==(const tEmptyRuntimeData&) const;
    u32 operator!=(const tEmptyRuntimeData&) const;
    void checkStatus(i32& code) const;
    void checkStatus(tStatus2& status) const;
    void serialize(iObjectWriter& writer, i32& code) const;
    void deserialize(iObjectReader& reader, i32& code);
};

class tEmptySettings : public tSettings<tEmptySettings> {
public:
    QV_OBJECT(tEmptySettings, tPrimitiveSettings)
    tEmptySettings();
    tEmptySettings(const tEmptySettings&);
    tEmptySettings& operator=(const tEmptySettings&);
    ~tEmptySettings() override;
    tObject& ___BRQGetTObject();
    nQVBRQ100::iCloneable* clone(i32& code) const override;
    void writeExternal(iObjectWriter& writer, i32& code) const override;
    void readExternal(iObjectReader& reader, i32& code) override;

    tEmptyRuntimeData runtimeData;

    auto fields(auto&& visit) { return visit(runtimePrimitiveID); }
};
}
