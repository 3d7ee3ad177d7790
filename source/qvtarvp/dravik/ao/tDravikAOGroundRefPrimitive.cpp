#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "source/qvtarvp/ao/tBaseAOGroundRefPrimitive.h"
#include "source/qvtarvp/dravik/tDravikBus.h"

namespace nQVUJP100 {
using namespace nQVUJRLP100::nDravik;

tBaseAOGroundRefPrimitive::tBaseAOGroundRefPrimitive(tDravikBus& bus, tStatus2& status) : chip(bus.getChip())
{
    disableGroundRef(status);
}

void tBaseAOGroundRefPrimitive::enableGroundRef(tStatus2& status)
{
    switchReference(1, status);
}

void tBaseAOGroundRefPrimitive::disableGroundRef(tStatus2& status)
{
    switchReference(0, status);
}

u32 tBaseAOGroundRefPrimitive::getGroundRef() const
{
    return chip.get(aoGround.reference);
}

void tBaseAOGroundRefPrimitive::switchReference(u32 on, tStatus2& status)
{
    chip.write(aoGround.reference, on, status);
    chip.flushPostedWrites(status);
}
}
