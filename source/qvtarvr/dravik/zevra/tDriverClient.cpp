/*
 * Speaks for one board on the client's side: it relays control codes to the driver, checks at the
 * start whose board it is, and hands out the interfaces that the board supports. initialize has to
 * come first, since it fetches the driver and finds the capability record by product ID; that
 * record then decides most answers of getInterface. The disabler, the reflector, the calibration
 * manager and the temperature are made when first needed and kept for later calls.
 */
#include "source/qvtarvr/dravik/zevra/tDriverClient.h"

#include "includes/qvhavr/createAs.h"
#include "includes/qvpellox/mxa/nString.h"
#include "source/qvtarvr/cal/managers/tTARVEEPROMRuntimeManager.h"
#include "source/qvtarvr/driverRequests.h"
#include "source/qvtarvr/eeprom/eepromCommands.h"
#include "source/qvtarvr/tNetworkVersion.h"
#include "source/qvtarvr/tRemoteChildDeviceDisabler.h"
#include "source/qvtarvr/tRemotingCalibrationManager.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJR100 {
static constexpr tErrorSource kSource{"source/qvtarvr/dravik/zevra/tDriverClient"};

void tDriverClient::initialize(tDriverProxy& board, tStatus2& status)
{
    // An error that comes in leaves the former binding untouched.
    if (status.code < 0) return;
    record = nullptr;
    isReflectorInitialized = isSimulated = false;
    // The disabler and the temperature were made with the former driver, so they go before driver
    // is replaced.
    childDeviceDisabler.reset(); // of the board before
    temperature.reset();
    driver.reset(board.getDriver(status));
    // Without a driver record stays null, so getInterface offers only what needs no record.
    if (!driver) return;
    isSimulated = queryU32(*driver, tDriver::kIsSimulated, status) != 0;
    record = findCapabilityRecord(queryU32(*driver, tDriver::kGetProductID, status), status.code);
}

// A client that was never bound to a board has no driver.
void tDriverClient::send(u32 code, tStatus2& status)
{
    // The missing driver is turned into an error first, so the test below keeps control from being
    // called on null.
    if (!driver) status.code = mergeStatusCode(status.code, -50150);
    if (status.code >= 0) driver->control(code, nullptr, nullptr, status);
}
void tDriverClient::rebuildDevice(tStatus2& status)
{
    send(tDriver::kRebuild, status);
}
void tDriverClient::suspendDriver(tStatus2& status)
{
    send(tDriver::kSuspend, status);
}
void tDriverClient::resumeDriver(tStatus2& status)
{
    send(tDriver::kResume, status);
}

bool tDriverClient::isLocal(tStatus2& status) const
{
    // Needs a bound driver. The answer picks between the local and the remoting classes for the
    // disabler and the calibration manager.
    const std::string host = driver->getHostName(status);
    return isLocalHostName(host, status.code);
}

// -------------------------------------------------------------------------------------------------- start

namespace {
struct tEEPROMOwner {
    u16 productID = 0;
    std::u16string tag;
};

// A changed byte is read from the chip, not from the image; so the word is changed first. Nobody may write
// that change back.
tEEPROMOwner readOwner(tTARVEEPROMRuntimeManager& eeprom, tStatus2& status)
{
    constexpr u32 kProductIDAddress = 0, kTagLength = 5;
    constexpr u16 kAnyChange = 0;
    tEEPROMOwner owner;
    eeprom.writeCachedBytes(kProductIDAddress, &kAnyChange, sizeof kAnyChange, status);
    eeprom.readBytes(kProductIDAddress, &owner.productID, sizeof owner.productID, status);
    // After an error the image may still hold the changed word, so it is loaded anew. Errors of
    // that go to a scratch status, and the caller sees the one that led here.
    if (status.code < 0) dropped([&](tStatus2& scratch) { eeprom.loadCache(scratch); });
    owner.tag = eeprom.readWString(nQVUJP100::kSecondPasswordRecord, kTagLength, status);
    return owner;
}
}

void tDriverClient::initializeDevice(tStatus2& status)
{
    if (status.code < 0 || isSimulated) return;
    // Without a record there is no product ID to compare with, so the EEPROM is not even opened.
    if (!record) return reportCode(&status.code, -50150);
    tTARVEEPROMRuntimeManager eeprom;
    tEEPROMOwner owner;
    eeprom.open(driver.get(), status);
    // The layers nest: EEPROM open, child devices disabled, board reserved, access for reading.
    // Only inside all four is the owner read, and the child devices are enabled again after the
    // board has been released.
    withEEPROM(eeprom, status, [&] {
        createChildDeviceDisabler(status);
        bracketed(
            status, [&](tStatus2& scratch) { childDeviceDisabler->disableAll(scratch); },
            [&](tStatus2& scratch) { childDeviceDisabler->enableAll(scratch); },
            [&] {
                withReservedBoard(*driver, status, [&] {
                    withEEPROMAccess(eeprom, kForReading, status, [&] { owner = readOwner(eeprom, status); });
                });
            });
    });
    // The EEPROM gives 16 bits, so only the low half of the record's ID counts: 0x17A2B is
    // compared as 0x7A2B. A different ID alone is no error; the board is refused only if its tag
    // is neither of the two known ones as well.
    if (status.code < 0 || owner.productID == static_cast<u16>(record->productID)) return;
    if (owner.tag != kShortMakerTag && owner.tag != kLongMakerTag) kSource.report(status, -200020, 221);
}

void tDriverClient::createChildDeviceDisabler(tStatus2& status)
{
    if (childDeviceDisabler) return;
    allocating(status.code, [&] {
        if (isLocal(status))
            childDeviceDisabler = std::make_unique<tChildDeviceDisabler>(*driver, status);
        else
            childDeviceDisabler = std::make_unique<tRemoteChildDeviceDisabler>(*driver, status);
    });
    // A disabler whose constructor reported an error is dropped, so the next call makes a new one
    // instead of keeping it.
    if (status.code < 0) childDeviceDisabler.reset();
}

// --------------------------------------------------------------------------------------------- interfaces

template <class... T> static bool isOneOf(const tClass& wanted)
{
    // Compares with the class of each T in turn and stops at the first match.
    return ((wanted == tClass(&T::___classID)) || ...);
}

tObject* tDriverClient::getInterface(const tClass& wanted, tStatus2& status)
{
    using namespace nQVHUW100;
    // Null with an unchanged status means that the board does not offer the interface; it is not
    // an error.
    const auto offer = [&](bool isOffered) -> tObject* { return isOffered ? this : nullptr; };
    if (status.code < 0) return nullptr;
    if (isOneOf<nQVDOSK100::iDriverClientCompatibilityAdapter>(wanted)) return this;
    if (isOneOf<nQVKOTRPCServer100::iNetworkVersion>(wanted)) return &getNetworkVersion();
    if (!record) return nullptr;
    if (isOneOf<nQVSEK100::iCalibrationManagerBroker>(wanted)) return offer(record->calibration);
    if (isOneOf<nQVSEK100::iCalibrationTemperature>(wanted)) return getCalibrationTemperature(status);
    if (isOneOf<nQVJUV200::iDigitalPowerupStatesAccessor>(wanted)) return offer(hasPowerupStates());
    // The writeable interface is offered along with the others, though both forms of setAttribute
    // answer with -200197.
    if (isOneOf<iDeviceAttributes, iReadableDeviceAttributes, iWriteableDeviceAttributes>(wanted)) {
        initializeReflector(status);
        return offer(isReflectorInitialized);
    }
    return nullptr;
}

// With the first request for attributes.
void tDriverClient::initializeReflector(tStatus2& status)
{
    // Boards without a chassis part qualify, and those whose chassis has no slot terminals. For
    // the others the flag stays false and getInterface answers null. After an error the next
    // request tries again.
    const bool hasAttributes = !record->chassis || record->chassis->hasNoSlotTerminals;
    if (isReflectorInitialized || !hasAttributes) return;
    const std::string host = driver->getHostName(status);
    reflector.initialize(host, driver->getDeviceGUID(status), record, status);
    isReflectorInitialized = status.code >= 0;
}

void tDriverClient::getAttribute(i32 id, const tWString& physicalChannel, nQVBIM100::tValuePtr& value,
                                 tStatus2& status)
{
    // Without a reflector the value stays as it was and no error is reported.
    if (status.code >= 0 && isReflectorInitialized)
        reflector.getAttribute(id, physicalChannel, value, status);
}
void tDriverClient::setAttribute(i32, const tWString&, const nQVBIM100::iValue&, tStatus2& status)
{
    kSource.report(status, -200197, 477);
}
void tDriverClient::setAttribute(i32, const nQVBIM100::iValue&, tStatus2& status)
{
    kSource.report(status, -200197, 499);
}

bool tDriverClient::hasPowerupStates() const
{
    // A range test, so the kinds with states must stay next to each other in the enumeration.
    return record && record->digital && record->digital->digitalKind >= kStatesOfAllPorts &&
           record->digital->digitalKind <= kStatesOfDrivenOutputs;
}

void tDriverClient::getPowerupExpertClassName(std::string& name, tStatus2& status)
{
    // The name is left unchanged if the board has no power-up states.
    if (status.code < 0 || !hasPowerupStates()) return;
    kSource.allocating(status, 523, [&] { name = "nQVRUMX000::tProgPowerupDeviceExpert"; });
}

// -------------------------------------------------------------------------------------------- calibration

nQVSEK110::iCalibrationManager* tDriverClient::getCalibrationManager(tStatus2& status)
{
    if (status.code < 0 || !record || !record->calibration) return nullptr;
    if (calibrationManager) return calibrationManager.get();

    const char* className = record->calibration->managerClass;
    // The host is tested before the simulation, so a simulated board on another host gets the
    // remoting manager, which is told the record's class below.
    if (!isLocal(status))
        className = "nQVUJR100::tRemotingCalibrationManager";
    else if (isSimulated)
        className = "nQVUJR100::tSimulatedCalibrationManager";
    calibrationManager = createAs<nQVSEK110::iCalibrationManager>(className, status);
    if (!calibrationManager) {
        // The cause is cleared, so the caller sees -200445 whatever createAs reported.
        kSource.report(status.clear(), -200445, 397);
        return nullptr;
    }
    calibrationManager->initialize(driver.get(), status);
    if (auto* const remote = nQVBRQ100::cast<tRemotingCalibrationManager>(calibrationManager.get()))
        remote->setManagerClass(record->calibration->managerClass, status);
    if (status.code < 0) calibrationManager.reset();
    // The client keeps the ownership: the pointer is good until releaseCalibrationManager. After a
    // failed start it is null, and the next call begins anew.
    return calibrationManager.get();
}

void tDriverClient::releaseCalibrationManager(tStatus2&)
{
    calibrationManager.reset();
}

tObject* tDriverClient::getCalibrationTemperature(tStatus2& status)
{
    if (temperature || !record->calibration) return temperature.get();
    allocating(status.code, [&] {
        // The scaler is made first because the temperature is given a bare pointer to it.
        temperatureScaler = std::make_unique<tPelraCalCalibrationTemperatureDataScaler>(driver.get(), record);
        temperature = std::make_unique<tLM50CalibrationTemperature>(*driver, record, temperatureScaler.get(),
                                                                    isSimulated, status);
    });
    if (status.code < 0) temperature.reset();
    return temperature.get();
}
}
