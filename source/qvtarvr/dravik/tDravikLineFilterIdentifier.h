// Names the board's line filters together with the setting that a task wants on each line.
#pragma once

#include "source/qvtarvr/dravik/tDravikLineFilterSettings.h"

#include <span>

namespace nQVUJR100 {
class tDravikLineFilterIdentifier : public iResourceIdentifier {
public:
    QV_OBJECT(tDravikLineFilterIdentifier, iResourceIdentifier)
    tDravikLineFilterIdentifier();

    // A line that the board does not have is refused with -50150. Other kinds of lines have no filter:
    // nothing is stored.
    void setLineFilter(u32 line, u32 kind, u32 setting, tStatus2& status);
    std::span<const u32> getLineFilterTable(u32 kind, const tStatus2& status) const; // by line; or empty

    nQVBRQ100::iCloneable* clone(i32& code) const override;
    void writeExternal(iObjectWriter& writer, i32& code) const override;
    void readExternal(iObjectReader& reader, i32& code) override;
    u32 getHashCode() const override;
    u32 equalTo(const iResourceIdentifier& other) const override;

    tGUID deviceGUID;
    std::array<u32, 16> pfiSettings;
    std::array<u32, 8> klavSettings;

    auto fields(auto&& visit) { return visit(deviceGUID, pfiSettings, klavSettings); }
};
}
