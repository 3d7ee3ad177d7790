/*
 * Ties framework objects to the factories that made them, so that each goes back through the
 * matching destroy call when its owner ends. createTerminalUtilities asks the task for its host
 * and returns the utilities already wrapped in such an owner.
 */
#include "source/qvtarvx/frameworkObjects.h"

#include "platform/qvbevfp/iTaskFacade.h"
#include "platform/qvgrop/tDMAExpert.h"
#include "platform/qvwev2p/iPrimitiveSettingsManager.h"

namespace nQVUJX100 {
using nQVFENQ200::tStreamFlavorFactory, nQVGRODX100::tDMAExpertFactory, nQVWEV220::tTerminalUtilitiesFactory;

// The pointer type picks the overload. unique_ptr does not call it for null, and an error while
// destroying ends in the scratch status, as a deleter has no caller to tell.
void tGiveBack::operator()(nQVWEV220::iTerminalUtilities* utilities) const
{
    dropped(
        [&](tStatus2& scratch) { tTerminalUtilitiesFactory::destroyTerminalUtilities(utilities, scratch); });
}
void tGiveBack::operator()(nQVFENQ200::iStreamFlavor* flavor) const
{
    dropped([&](tStatus2& scratch) { tStreamFlavorFactory::destroyStreamFlavor(flavor, scratch); });
}
void tGiveBack::operator()(nQVGRODX100::iInputDMADataTransferExpert* expert) const
{
    dropped([&](tStatus2& scratch) { tDMAExpertFactory::destroyInputExpert(expert, scratch); });
}
void tGiveBack::operator()(nQVGRODX100::iOutputDMADataTransferExpert* expert) const
{
    dropped([&](tStatus2& scratch) { tDMAExpertFactory::destroyOutputExpert(expert, scratch); });
}

tFrameworkObject<nQVWEV220::iTerminalUtilities> createTerminalUtilities(iTaskFacade* task, tStatus2& status)
{
    auto* const host = nQVBRQ100::strictCast<nQVWEV220::iPrimitiveSettingsManager>(task, status.code);
    if (!host) return {};
    tWString name;
    const u32 identifier = host->getHostIdentifier(status);
    host->getHostName(name, status);
    // The owner takes the pointer at once, so no path can lose it; a null result simply makes an
    // empty owner.
    return tFrameworkObject<nQVWEV220::iTerminalUtilities>(
        tTerminalUtilitiesFactory::createTerminalUtilities(identifier, name, status));
}
}
