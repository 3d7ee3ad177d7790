#include "source/qvtarvr/tRUMXDeviceCapabilities.h"

#include "includes/qvhavr/tErrorSource.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJR100 {
constexpr tErrorSource kSource{"source/qvtarvr/tRUMXDeviceCapabilities"};

static u32 readProductID(const IholqObjectEZPtr& device, tStatus2& status)
{
    using nQVSOLVCF100::tSOLVConfiguration;
    tSOLVConfiguration* configuration = tSOLVConfiguration::initialize2(device.getStorage(status), status);
    if (!configuration) return 0;
    const tGUID guid = device.getObjectGUID(status);
    const u32 productID = configuration->getDeviceConfiguration()->getProductNumber(guid, status);
    merged(status, [&](tStatus2& scratch) { configuration->finalize(scratch); });
    return productID;
}

void tRUMXDeviceCapabilities::initialize(iTaskFacade* task, IholqObjectEZPtr device, tStatus2& status)
{
    if (status.code < 0) return;
    tBaseDeviceCapabilities::initialize(task, device, status);
    const u32 number = readProductID(device, status);
    if (status.code < 0) return;

    i32 unknownProduct = 0;
    const tDeviceCapabilityRecord* record = findCapabilityRecord(number, unknownProduct);
    if (!record) return kSource.report(status, -50150, 100);
    take(*record);
}

// The framework knows kinds up to 6, though no board of the table goes beyond the named ones.
void tRUMXDeviceCapabilities::takeDigitalKind(u32 kind)
{
    if (kind > 6) return;
    firstDigitalFlag = kind != kNoStates && kind != 6;
    if (firstDigitalFlag) secondDigitalFlag = kind == kStatesOfOutputs || kind == kStatesOfDrivenOutputs;
}

void tRUMXDeviceCapabilities::take(const tDeviceCapabilityRecord& record)
{
    productID = record.productID;
    if (record.digital) takeDigitalKind(record.digital->digitalKind);
    if (record.chain && *record.chain && **record.chain) chainWord = (**record.chain)->value;
    if (record.extra && record.extra->counter) counterValue = *record.extra->counter;
}

u32 tRUMXDeviceCapabilities::getRefusedA(tStatus2& status)
{
    kSource.report(status, -50150, 217);
    return 0;
}

u32 tRUMXDeviceCapabilities::getRefusedB(tStatus2& status)
{
    kSource.report(status, -50150, 228);
    return 0;
}

std::string tRUMXDeviceCapabilities::getRefusedName(tStatus2& status)
{
    kSource.report(status, -50150, 240);
    return "";
}

double tRUMXDeviceCapabilities::getRefusedValueA(tStatus2& status)
{
    kSource.report(status, -50150, 251);
    return -1.0;
}

double tRUMXDeviceCapabilities::getRefusedValueB(tStatus2& status)
{
    kSource.report(status, -50150, 262);
    return -1.0;
}

double tRUMXDeviceCapabilities::getRefusedValueC(tStatus2& status)
{
    kSource.report(status, -50150, 274);
    return -1.0;
}
}
