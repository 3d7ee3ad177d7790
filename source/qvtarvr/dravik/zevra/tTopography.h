// How the terminals of a board are connected: the routing library creates it by class name, one class for
// each variant of the boards.
#pragma once

#include "platform/qvvoskp/brokerObjects.h"
#include "source/qvtarvr/dravik/zevra/tRouteData.h"

namespace nQVUJR100 {
template <tZevraVariantID variant> class tTopography final : public nQVWEV230::iReferenceCountingTopography {
public:
    QV_OBJECT(tTopography, nQVWEV230::iReferenceCountingTopography)

    const nQVWEV210::tTopographyInformation* getTopographyInformation() override // null without a reference
    {
        return tTopographyData::of(variant).get();
    }
    void addReference(i32& code) override { change(&tTopographyData::acquire, code); }
    void releaseReference(i32& code) override { change(&tTopographyData::release, code); }

    nQVBRQ100::iCloneable* clone(i32& code) const override { return nQVDOSK100::newCopy(*this, code); }
    void writeExternal(iObjectWriter&, i32&) const override {} // there is nothing of its own
    void readExternal(iObjectReader&, i32&) override {}

private:
    static void change(void (tTopographyData::*step)(tStatus2&), i32& code)
    {
        tStatus2 status;
        status.code = code;
        (tTopographyData::of(variant).*step)(status);
        code = status.code;
    }
};
}
