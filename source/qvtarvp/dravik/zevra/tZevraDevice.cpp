/*
 * Opens a board and builds the objects for the functions it has. findBoard turns the device key
 * into a node of the device tree and a capability record; build then opens the bus, takes the chip
 * from it and hands these to the subsystems. The record decides which members are made, and the
 * rest stay null. One status runs through all steps, so a step may start with the error of an
 * earlier one.
 */
#include "source/qvtarvp/dravik/zevra/tZevraDevice.h"

#include "includes/qvhavr/tErrorSource.h"
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "platform/qvvunp/iDeviceTree.h"
#include "source/qvtarvp/dravik/ao/tDravikAOSubsystem.h"
#include "source/qvtarvp/dravik/referenceVoltage.h"
#include "source/qvtarvp/dravik/tDravikAnalogTriggerPrimitive.h"
#include "source/qvtarvp/dravik/tDravikBus.h"
#include "source/qvtarvp/dravik/tDravikCDIOSubsystem.h"
#include "source/qvtarvp/dravik/tDravikFREQOUTPrimitive.h"
#include "source/qvtarvp/dravik/tDravikPLLPrimitive.h"
#include "source/qvtarvp/dravik/tPCIDravikLineFilterPrimitive.h"
#include "source/qvtarvp/dravik/zevra/ai/tAISubsystem.h"
#include "source/qvtarvp/dravik/zevra/dio/tDIOSubsystem.h"
#include "source/qvtarvrlp/counterDevices.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJP100 {
using namespace nQVUJRLP100::nDravik;

static constexpr tErrorSource kSource{"source/qvtarvp/dravik/zevra/tZevraDevice"};

tZevraDevice::tZevraDevice(u32 deviceKey, const tGUID& deviceGUID, const tDeviceInfoRecord& deviceInfo,
                           tStatus2& status)
    : deviceGUID(deviceGUID), deviceInfo(deviceInfo)
{
    findBoard(deviceKey, status);
    // build dereferences deviceNode and capabilityRecord, so it runs only after findBoard has set
    // both without an error.
    if (status.code >= 0) allocating(status.code, [&] { build(status); });
}

tZevraDevice::~tZevraDevice() = default;

void tZevraDevice::findBoard(u32 deviceKey, tStatus2& status)
{
    constexpr u32 kProductID = 2;
    if (status.code < 0) return;
    iDeviceTree* tree = iDeviceTree::getDeviceTree();
    if (!tree) return kSource.report(status, -50352, 136);
    deviceNode = tree->getNode(deviceKey, &status.code);
    if (status.code < 0) return;
    capabilityRecord = findCapabilityRecord(deviceNode->getNumber(kProductID, &status.code), status.code);
    if (status.code < 0) return;

    // Only PCI and PXI boards and their Express forms go on to build. For another bus
    // capabilityRecord stays set, but the error keeps build from running.
    switch (capabilityRecord->bus->kind) {
    case kBusPCI:
    case kBusPXI:
    case kBusPCIExpress:
    case kBusPXIExpress: return;
    default: kSource.report(status, -50150, 173);
    }
}

// Goes on after most errors: what was built stays until the destructor.
void tZevraDevice::build(tStatus2& status)
{
    const tDeviceCapabilityRecord& record = *capabilityRecord;
    // For a board marked as unsupported this reports the fact and answers false, so the analog
    // subsystem behind the call is not built.
    const auto isSupported = [&](u32 line) {
        if (record.isUnsupported) kSource.unsupported(status, line);
        return !record.isUnsupported;
    };
    bus = std::make_unique<tDravikBus>(*deviceNode, record, deviceGUID, status);
    // The chip that all later steps use comes from the bus, so a bus that failed to open ends the
    // build.
    if (status.code < 0) return;
    tDravik& chip = bus->getChip();

    // A process that was killed may have left FIFOs on DMA channels that others get now.
    for (const tRegister& selects : std::initializer_list<tRegister>{analogDMA, correlatedDMA, counterDMA})
        chip.write(selects, 0, status, kForce);
    resetStaticAIControl(status);
    calibrationFunctions =
        createCalDeviceFunctions(record, chip, isSimulatedBoard(*deviceNode, &status.code), status);
    if (record.ai && isSupported(373))
        aiSubsystem = std::make_unique<tAISubsystem>(*record.ai, *bus, deviceInfo, status);
    chip.set(frequencyOutput.bit11, 1, status);
    chip.write(frequencyOutput.bit12, 1, status);
    if (record.ao && isSupported(396))
        aoSubsystem = std::make_unique<tDravikAOSubsystem>(record, *bus, deviceInfo, status);
    buildDigital(status);
    if (status.code < 0) return;

    for (const tLineGroupCaps& lines : record.lineGroups)
        lineFilters.push_back(std::make_unique<tPCIDravikLineFilterPrimitive>(chip, lines));
    buildAnalogTrigger(status);
    if (record.hasPLL) pllPrimitive = std::make_unique<tDravikPLLPrimitive>(chip);
    // Called for its report alone, so a board without analog parts is reported too.
    isSupported(476);
}

void tZevraDevice::resetStaticAIControl(tStatus2& status)
{
    const tDeviceCapabilityRecord& record = *capabilityRecord;
    const auto write = [&](u32 element, u32 value) {
        bus->getChip().write(staticAIControl[element], value, status, kForce);
    };
    for (const u32 element : {0, 1, 2}) write(element, 0);
    if (record.ao && record.ao->usesUpperStaticControl)
        for (const u32 element : {4, 5, 6, 7}) write(element, 0);

    // Boards with more than 64 inputs, except for the oldest.
    const tAIFIFOCaps* inputs = record.ai ? record.ai->timing->frontEnd->layout : nullptr;
    const bool isOldest = record.modelName == "PCI-Q309" || record.modelName == "PXI-Q309";
    // A board with 80 inputs gets 1 in element 3, one with exactly 64 does not. Without a record
    // for inputs the pointer is null and the element is not written.
    if (inputs && inputs->channelCount > 64 && !isOldest) write(3, 1);
}

void tZevraDevice::buildDigital(tStatus2& status)
{
    const tDeviceCapabilityRecord& record = *capabilityRecord;
    tDravik& chip = bus->getChip();
    if (record.correlatedDigital)
        cdioSubsystem =
            std::make_unique<tDravikCDIOSubsystem>(*record.correlatedDigital, *bus, deviceInfo, status);

    // Takes the error of the lookup, so that a product without a counter descriptor just goes
    // without freqOutPrimitive and status stays as it was.
    i32 scratch = 0;
    if (findCounterDeviceDescriptor(record.productID, scratch))
        freqOutPrimitive = std::make_unique<tDravikFREQOUTPrimitive>(chip, deviceInfo);

    if (record.digital) dioSubsystem = std::make_unique<tDIOSubsystem>(chip, *record.digital, status);
    if (status.code < 0) return;
    // Set last, because dioSubsystem is built after cdioSubsystem. The redirector gets a plain
    // pointer to primitive 0; the header declares dioSubsystem first, so it is destroyed after the
    // redirector.
    if (cdioSubsystem) cdioSubsystem->writeRedirector.setTarget(dioSubsystem->immedDigPrimitives[0].get());
}

void tZevraDevice::buildAnalogTrigger(tStatus2& status)
{
    const tDeviceCapabilityRecord& record = *capabilityRecord;
    if (!record.ai || !record.ai->trigger) return;
    tDravik& chip = bus->getChip();
    // The trigger takes both by reference, number 1 first, so they have to exist before it. The
    // header also declares them before it, so they are destroyed after it.
    generalPWM0 = std::make_unique<tDravikGeneralPWMPrimitive>(chip, 0);
    generalPWM1 = std::make_unique<tDravikGeneralPWMPrimitive>(chip, 1);
    analogTrigger = std::make_unique<tDravikAnalogTriggerPrimitive>(*generalPWM1, *generalPWM0,
                                                                    *record.ai->trigger, chip, status);
}
}
