/*
 * Builds and owns what one board offers to tasks, and enters it with the framework. The steps of
 * create make the device object first, then routables and pools for the parts that the capability
 * record and the device object show. Pools gather in one list with name and number, and the
 * framework gets them only when registerResources walks that list. Pools made through lendFrom
 * share the driver's reservation count. Pools and routables point into the device object, so the
 * registration must be undone before the board is deleted.
 */
#include "source/qvtarvr/dravik/zevra/tDriverBoard.h"

#include "includes/qvhavr/createAs.h"
#include "includes/qvhavr/tErrorSource.h"
#include "platform/qvfawp/names.h"
#include "platform/qvtwelp/pools.h"
#include "platform/qvytrrp/tRoutableCtrPair.h"
#include "platform/qvytrrp/tYTRCounterResource.h"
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
#include "source/qvtarvp/primitiveNames.h"
#include "source/qvtarvr/dravik/dio/tChangeDetectionPrimitive.h"
#include "source/qvtarvr/dravik/tDravikLineFilterReservationStrategy.h"
#include "source/qvtarvr/eeprom/progPowerupPrimitives.h"
#include "source/qvtarvr/eeprom/tEEPROMAccessReservationStrategy.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJR100 {
using namespace nQVUJP100;
using namespace nPrimitiveName;

static constexpr tErrorSource kSource{"source/qvtarvr/dravik/zevra/tDriver"};

// deviceInfo and reservationCount are kept as references and must outlive this object. tDriver
// declares both above its board pointer, so they are destroyed after the board. The GUID is a
// copy.
tDriverBoard::tDriverBoard(const tGUID& deviceGUID, const tDeviceInfoRecord& deviceInfo,
                           tSyncAtomicU32& reservationCount)
    : deviceGUID(deviceGUID),
      deviceInfo(deviceInfo),
      reservationCount(reservationCount),
      frontConnectorReserver(deviceGUID),
      pfiReserver(deviceGUID)
{
}

// Defaulted here and not in the header, which only declares some of the owned classes, such as
// iProgPowerupPrim. A unique_ptr can delete its object only where the class is complete.
tDriverBoard::~tDriverBoard() = default;

void tDriverBoard::create(tStatus2& status)
{
    // The order matters: createDevice comes first because the others dereference device, and
    // createChangeDetection precedes lendClockedDigital, which lends its result. A new step
    // belongs behind those whose results it uses.
    constexpr void (tDriverBoard::*kSteps[])(tStatus2&) = {
        &tDriverBoard::createDevice,          &tDriverBoard::createRoutables,
        &tDriverBoard::lendAnalogInput,       &tDriverBoard::lendAnalogOutput,
        &tDriverBoard::createChangeDetection, &tDriverBoard::lendCounters,
        &tDriverBoard::lendClockedDigital,    &tDriverBoard::lendStaticDigital,
        &tDriverBoard::lendLineFilters,       &tDriverBoard::lendPowerupStates,
        &tDriverBoard::lendCalibration,
    };
    // The status is tested before each step, so the first error skips the steps behind it, while a
    // positive code, a warning, lets them go on.
    for (const auto step : kSteps)
        if (status.code >= 0) allocating(status.code, [&] { (this->*step)(status); });
    complete = status.code >= 0;
}

void tDriverBoard::createDevice(tStatus2& status)
{
    device = std::make_unique<tZevraDevice>(deviceInfo.deviceKey, deviceGUID, deviceInfo, status);
    // A device object whose constructor reported an error is dropped, so later code needs to test
    // only for null, as unregisterRoutes does.
    if (status.code < 0) device.reset();
}

// ------------------------------------------------------------------------------------- resources for tasks

// Without a count of its own: the pool counts itself, or does not hold off a power suspend.
template <class Pool, class... Arguments>
void tDriverBoard::enter(const char* name, i32 index, Arguments&&... arguments)
{
    // The list owns the pool and keeps its own copy of the name. Entering is not registering: the
    // framework hears of the pool only in registerResources.
    resources.push_back({name, index, std::make_unique<Pool>(std::forward<Arguments>(arguments)...)});
}

template <class Pool, class Resource>
void tDriverBoard::lendFrom(const char* name, i32 index, Resource* resource)
{
    // The wrapper is given the driver's reservationCount, and confirmPowerSuspend agrees only
    // while that is zero. So a pool lent this way holds off a suspend as long as a task has its
    // resource.
    enter<tRefCountingResourcePoolWrapper<Pool>>(name, index, reservationCount, resource);
}

template <class Resource> void tDriverBoard::lend(const char* name, Resource* resource, i32 index)
{
    // The pool type follows from the static type of the pointer: changeDetection is lent as a
    // tChangeDetectionPrimitive*, though the object made is of a derived class.
    lendFrom<tSingularResourcePool<Resource*>>(name, index, resource);
}

void tDriverBoard::lendAnalogInput(tStatus2&)
{
    if (!device->aiSubsystem) return;
    tAISubsystem& ai = *device->aiSubsystem;
    // The device object decides whether there is analog input, the record which ways of transfer
    // are lent. So the record of a device with an aiSubsystem must have its ai part, with
    // transfers.
    const tAITransferCaps& ways = *device->capabilityRecord->ai->transfers;

    aiRoutable = std::make_unique<tAIRoutable>(ai.timingController);
    lend(AI_ADC, &ai.adc);
    lend(AIDeviceFIFO, &ai.deviceFIFO);
    if (ways.dma) lend(AI_DMATransfer, &ai.dmaTransfer);
    if (ways.immediate) lend(AIImmediateTransfer, &ai.immediateTransfer);
    if (ways.immediateDMA) lend(AIImmediateDMATransfer, &ai.immediateDMATransfer);
    if (ways.interrupt) lend(AIInterruptTransfer, &ai.interruptTransfer);
    lend(AIScanningFrontEnd, &ai.scanningFrontEnd);
    lend(AISubsystem, &ai);
    lend(AITimingController, &ai.timingController);
    lend(AI_WFNSCPrimitive, &ai.wfnscPrimitive);
    // This pool is not given the count, so a task that holds only the trigger does not hold off a
    // suspend. A board without analog input has returned above and lends no trigger.
    if (tDravikAnalogTriggerPrimitive* trigger = device->analogTrigger.get())
        enter<tSingularResourcePool<tDravikAnalogTriggerPrimitive*>>(AnalogTrigger, 0, trigger);
}

tBaseAO_DACPrimitive* tDriverBoard::getDAC(u32 channel) const
{
    const auto& dacs = device->aoSubsystem->dacs;
    // The record says how many channels are lent, the device how many DACs exist. With 4 channels
    // and 2 DACs, channels 0 and 1 get their DAC, while 2 and 3 get a pool around null.
    return channel < dacs.size() ? dacs[channel].get() : nullptr;
}

void tDriverBoard::lendAnalogOutput(tStatus2&)
{
    // Without analog output a dummy takes the place of the routable, so registerRoutes still has
    // an AO entry to hand over.
    if (!device->aoSubsystem) {
        aoRoutable = std::make_unique<tDummyRoutable>();
        return;
    }
    tDravikAOSubsystem& ao = *device->aoSubsystem;
    aoRoutable = std::make_unique<tAORoutable>(*ao.timingController);
    for (u32 channel = 0; channel < device->capabilityRecord->ao->channelCount; ++channel)
        lend(AO_DAC, getDAC(channel), static_cast<i32>(channel));
    lend(AO_FIFO, ao.fifo.get());
    if (device->capabilityRecord->ao->hasGroundReference) lend(AOGroundRef, ao.groundRef.get());
    lend(AOTiming, ao.timingController.get());
}

// Clears the edges that the chip watches, so it comes before the counters, which switch the interrupts on.
void tDriverBoard::createChangeDetection(tStatus2& status)
{
    // lendClockedDigital makes the same test before it lends changeDetection. A device with a
    // cdioSubsystem must have a dioSubsystem as well, since the latches of its ports are used
    // here.
    if (!device->cdioSubsystem) return;
    // Its own errors stay with it: a board that cannot watch its lines is good for all other tasks.
    changeDetection = std::make_unique<tPCIDravikChangeDetectionPrimitive>(
        *device->bus, device->dioSubsystem->latchingPrimitives, deviceInfo, status);
}

void tDriverBoard::lendCounters(tStatus2& status)
{
    // freqOutPrimitive speaks for the whole counter part: without it there are no counters and no
    // routable for them either.
    if (!device->freqOutPrimitive) return;
    counters = std::make_unique<tDravikYTRCompositeContainer>(deviceInfo.deviceKey, *device->bus, status);
    counterRoutable = std::make_unique<nQVYTRR100::tRoutableCtrPair>(&counters->counterPair, status);
    // These resources take the address of the count themselves, so they are entered without the
    // counting wrapper. Both use the one helper, interrupt dispatcher and DMA tap of the
    // container.
    for (const i32 counter : {0, 1})
        enter<nQVYTRR100::tYTRCounterResource>("nQVYTRR100::tYTRCounterResource", counter, &reservationCount,
                                               counter, &counters->ctrHelper, &counters->interruptDispatcher,
                                               &counters->dmaTap, status);
    lend(FREQ_OUT, device->freqOutPrimitive.get());
}

void tDriverBoard::lendClockedDigital(tStatus2&)
{
    if (!device->cdioSubsystem) return;
    tDravikCDIOSubsystem& cdio = *device->cdioSubsystem;
    lend(CDI_DMATransfer, &cdio.cdiDMATransfer);
    lend(CDI_FIFO, &cdio.cdiFIFO);
    lend(CDIInterruptTransfer, &cdio.cdiInterruptTransfer);
    lend(CDIImmediateTransfer, &cdio.cdiImmediateTransfer);
    lend(CDO_DMATransfer, &cdio.cdoDMATransfer);
    lend(CDO_FIFO, &cdio.cdoFIFO);
    lend(CDOInterruptTransfer, &cdio.cdoInterruptTransfer);
    lend(CDOImmediateTransfer, &cdio.cdoImmediateTransfer);
    // A different kind of pool from its singular neighbours, but counted like them through the
    // wrapper.
    lendFrom<tInfiniteResourcePool<iImmedDigWriteRedirector*>>(ImmedDigWriteRedirector, 0,
                                                               &cdio.writeRedirector);
    lend(ChangeDetectionPrim, changeDetection.get());
}

void tDriverBoard::lendStaticDigital(tStatus2& status)
{
    using namespace nQVFAW100;
    using namespace nQVFIP100;
    using nQVFAW120::tDigSingularResourcePool;
    constexpr i32 kChassis = 2; // number of what serves a signal-conditioning chassis, behind the two ports
    if (!device->dioSubsystem) return;
    tDIOSubsystem& dio = *device->dioSubsystem;
    auto* chassis = dio.signalConditioning.get();

    if (chassis) {
        lendFrom<tDigSingularResourcePool<iVORM_HWTimingController*>>(kHWTimingControllerName, kChassis,
                                                                      &chassis->hwTimingController);
        lendFrom<tDigSingularResourcePool<iVORM_SWTimingController*>>(kSWTimingControllerName, kChassis,
                                                                      &chassis->swTimingController);
    }
    constexpr std::size_t kPortEntries = 4; // each port, and its latched levels
    // Two ports with two entries each make 4. Room is made first, so lendPort need not enlarge
    // either list: with 20 resources so far, there is room for 24. If that fails, no port is lent.
    kSource.allocating(status, 1195, [&] { portPools.reserve(kPortEntries); });
    kSource.allocating(status, 1197, [&] { resources.reserve(resources.size() + kPortEntries); });
    if (status.code < 0) return;
    for (const i32 port : {0, 1})
        lendPort(kImmedDigPrimName, port, dio.immedDigPrimitives[port].get(), status);
    for (const i32 port : {0, 1}) lendPort(ImmedDigLatchingPrim, port, &dio.latchingPrimitives[port], status);
    if (chassis) {
        // The name is that of the two ports, so only the number 2 tells this resource from theirs.
        lendFrom<nQVFAW110::tImmedDigResource>(kImmedDigPrimName, kChassis, &chassis->vormImmedDigPrimitive);
        lendFrom<tDigSingularResourcePool<iVORMCommRoutingPrim*>>(kVORMCommRoutingPrimName, kChassis,
                                                                  &chassis->commRoutingPrimitive);
        // The routing primitive belongs to the device, the reservers to this object. They are
        // declared after device and so destroyed before it, which is why unregisterRoutes has to
        // take the pointers back.
        chassis->commRoutingPrimitive.setPortLineReserver(&frontConnectorReserver, status);
        chassis->commRoutingPrimitive.setPFILineReserver(&pfiReserver, status);
    }
}

// A port and its latched levels are the same lines: whoever reserves the one has them.
void tDriverBoard::lendPort(const char* name, i32 index, nQVFIP100::iImmedDigPrim* lines, tStatus2& status)
{
    using tPool = tRefCountingResourcePoolWrapper<tGenericResourcePoolExtStrategy<nQVFIP100::iImmedDigPrim*>>;
    // The shared strategy ties the two together: port 1 and the latches of port 1 both get
    // portStrategies[1]. The entry in resources receives a bare pointer to this pool, which stays
    // valid because portPools is declared above resources and destroyed after it.
    portPools.push_back(std::make_unique<tPool>(reservationCount, lines, portStrategies[index]));
    enter<nQVLUD000::tSharedImmedDigResource>(name, index, portPools.back().get(), lines, status);
}

void tDriverBoard::lendLineFilters(tStatus2&)
{
    // The number is the position in the device's list: the first group is 0, the next 1.
    // Reordering that list changes the numbers under which tasks find the filters.
    for (i32 group = 0; const auto& filters : device->lineFilters)
        lendFrom<tDravikLineFilterResourcePool>(tDravikLineFilterPrimitive, group++, filters.get());
}

void tDriverBoard::lendCalibration(tStatus2&)
{
    const tZevraCalDeviceFunctions& calibration = device->calibrationFunctions;
    // The EEPROM front decides for both: without it the calibration PWM is not lent either.
    if (!calibration.eepromFront) return;
    lendFrom<tEEPROMResourcePool>(nPrimitiveName::tEEPROM, 0, calibration.eepromFront.get());
    lend(CalibrationPWM, calibration.calibrationPWM.get());
}

// ----------------------------------------------------------------------------------------- power-up states

void tDriverBoard::lendPowerupStates(tStatus2& status)
{
    using namespace nQVLUD000;
    constexpr u32 kEntry = 0, kPort = 1, kSplitWidth = 4;
    const tDeviceCapabilityRecord& record = *device->capabilityRecord;
    if (!record.digital) return;
    auto* eeprom = device->calibrationFunctions.eepromFront.get();

    // The kind selects the primitive that supplies the states, and a kind with states needs a
    // device with an EEPROM front. kNoStates makes no primitive, so initializeLines then finds no
    // states.
    switch (record.digital->digitalKind) {
    case kNoStates: break;
    case kStatesOfAllPorts: {
        const auto ports = record.digital->ports;
        // Ports of 2 and 8 lines pass 2 to the primitive; any other pair, such as 8 and 8, passes
        // 3.
        const bool isSmall = ports[0].lineCount == 2 && ports[1].lineCount == 8;
        powerupPrimitive =
            std::make_unique<tDravikProgPowerupPrimitive>(*eeprom, record, isSmall ? 2 : 3, status);
        break;
    }
    case kStatesOfOutputs:
    case kStatesOfDrivenOutputs:
        // Both kinds use entry 0 for port 1. The last argument is 4 on a board with endpoints and
        // 0 otherwise.
        powerupPrimitive = std::make_unique<tDravikSinglePortProgPowerupPrimitive>(
            *eeprom, record, kEntry, kPort, record.usesEndpoints ? kSplitWidth : 0);
    }
    if (powerupPrimitive) lend(kProgPowerupPrimName, powerupPrimitive.get());
    initializeLines(status);
}

void tDriverBoard::applyPowerupStates(tStatus2& status)
{
    // create has already set the lines through lendPowerupStates. This call does it again later,
    // but passes over simulated boards and those without digital lines.
    if (!deviceInfo.simulated && device->dioSubsystem) initializeLines(status);
}

// The first state is that of port 0, unless only the outputs of port 1 have one. Ports without a state become
// inputs.
void tDriverBoard::initializeLines(tStatus2& status)
{
    // Relies on the order of the enumerators: kinds behind kStatesOfDrivenOutputs leave the lines
    // alone. tDriverClient::hasPowerupStates depends on the same order.
    if (device->capabilityRecord->digital->digitalKind > kStatesOfDrivenOutputs) return;
    u32 count = 0;
    tPowerupState* first = powerupPrimitive ? powerupPrimitive->getPowerupStates(&count, status) : nullptr;
    if (status.code < 0) return;
    const std::span states(first, count);
    // One state alone goes to port 1, and port 0 gets an empty span. Three states split into one
    // for port 0 and two for port 1. With none, both spans are empty.
    const std::size_t ofPort0 = count > 1 ? 1 : 0;
    const auto& ports = device->dioSubsystem->immedDigPrimitives;
    ports[0]->initializeLines(states.first(ofPort0), status);
    ports[1]->initializeLines(states.subspan(ofPort0), status);
}

// -------------------------------------------------------------------------------------------------- routes

void tDriverBoard::createRoutables(tStatus2& status)
{
    nQVUJRLP100::nDravik::tDravik& chip = device->bus->getChip();
    dmaReservationStrategy =
        std::make_unique<nQVGRODR100::tVUNDMAReservationStrategy>(deviceInfo.deviceKey, status);
    // Without a class name registrar stays null, and registerResources then skips registerRoutes.
    // The board routable is made all the same.
    const char* registrarClass = device->capabilityRecord->terminals->registrarClass;
    if (registrarClass && *registrarClass)
        registrar = createAs<iZevraRoutableRegistrar>(registrarClass, status);

    // Comes after the registrar because its answer selects the wrapper; without a registrar the
    // plain routable is taken.
    if (registrar && registrar->isFor37Pins())
        boardRoutable = std::make_unique<tDravikWrapperFor37PinZevraRoutable>(chip);
    else
        boardRoutable = std::make_unique<tDravikRoutable>(chip);
    if (device->pllPrimitive) pllRoutable = std::make_unique<tPLLRoutable>(*device->pllPrimitive);
}

static bool contains(tTerminalNames names, std::string_view wanted)
{
    return std::ranges::find(names, wanted) != names.end();
}

void tDriverBoard::registerRoutes(tStatus2& status)
{
    const tDeviceCapabilityRecord& record = *device->capabilityRecord;
    // Ports of 2 and 8 lines, or of 4 and 4, count as having no upper PFI lines. Any other pair,
    // such as 8 and 8, adds the set PFI8_15 below.
    const auto hasUpperPFILines = [&] {
        if (!record.digital) return false;
        const u32 first = record.digital->ports[0].lineCount, second = record.digital->ports[1].lineCount;
        return !(first == 2 && second == 8) && !(first == 4 && second == 4);
    };
    const auto hasTerminal = [&](std::string_view name) {
        return (record.ai && record.ai->trigger && contains(record.ai->trigger->terminals, name)) ||
               (record.ao && contains(record.ao->externalReferences, name));
    };
    // A set that the board lacks leaves null in its place, so the array has nine entries for any
    // board and the registrar has to accept nulls among them.
    const char* const terminalSets[] = {"AI",
                                        record.ao ? "AO" : nullptr,
                                        "CTR0",
                                        "CTR1",
                                        record.terminals->hasTriggerBus ? "TRIGBUS" : nullptr,
                                        hasUpperPFILines() ? "PFI8_15" : nullptr,
                                        device->analogTrigger ? "ATRIG" : nullptr,
                                        hasTerminal("APFI0") ? "APFI0" : nullptr,
                                        hasTerminal("APFI1") ? "APFI1" : nullptr};

    tBoardRoutables routables;
    // For a simulated board the registrar still learns the terminals, but gets none of the
    // routables made here.
    if (!deviceInfo.simulated)
        routables = {boardRoutable.get(), aiRoutable.get(), aoRoutable.get(), pllRoutable.get(),
                     counterRoutable.get()};
    registrar->registerBoard(deviceGUID, deviceInfo.deviceNode, routables, terminalSets, status);
    boardRoutable->endInitialWrites(status);
}

// ------------------------------------------------------------------------------------------- registration

void tDriverBoard::registerResources(nQVDOSK100::tResourcePool& pool, tStatus2& status)
{
    if (status.code < 0) return;
    // The device goes first, with its DMA strategy, then the routes, then the pools.
    // unregisterRoutes undoes the first two in reverse; the pools are for the caller to remove.
    nQVGRODR100::tDeviceRegistrar::registerDevice(deviceGUID, dmaReservationStrategy.get(), status);
    if (registrar) registerRoutes(status);
    // One identifier serves all entries: the GUID stays, while name and index are overwritten on
    // each turn.
    nQVDOSK100::tGeneralIdentifier identifier(deviceGUID, "", 0);
    for (const tResource& resource : resources) {
        identifier.setName(resource.name, status);
        identifier.setIndex(resource.index, status);
        // The framework gets a bare pointer and resources keeps the ownership, so these entries
        // must leave the framework's pool before this object is deleted.
        pool.addResource(identifier, resource.pool.get(), status);
    }
}

void tDriverBoard::unregisterRoutes()
{
    // Each removal has a scratch status, so an error in the first neither reaches the caller nor
    // keeps the second from being tried.
    if (registrar) dropped([&](tStatus2& scratch) { registrar->unregisterBoard(deviceGUID, scratch); });
    dropped([&](tStatus2& scratch) { nQVGRODR100::tDeviceRegistrar::unregisterDevice(deviceGUID, scratch); });
    // device is null after a failed createDevice. Without a chassis no reserver was set, so there
    // is none to take back.
    if (!device || !device->dioSubsystem || !device->dioSubsystem->signalConditioning) return;
    tDravikCommRoutingPrimitive& routing = device->dioSubsystem->signalConditioning->commRoutingPrimitive;
    routing.setPFILineReserver(nullptr, tStatus2());
    routing.setPortLineReserver(nullptr, tStatus2());
}
}
