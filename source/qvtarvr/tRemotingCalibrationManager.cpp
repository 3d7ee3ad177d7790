#include "source/qvtarvr/tRemotingCalibrationManager.h"

#include "includes/qvhavr/bracketed.h"
#include "includes/qvpellox/mxa/nString.h"
#include "source/qvtarvr/driverRequests.h"
#include "source/qvtarvr/tRemotingCalibrationManagerSupervisor.h"

namespace nQVUJR100 {
using tBlock = nQVDOSK100::tFixedSizeControlParameterBlock;
using tCommand = tRemotingCalibrationManagerSupervisor::tCommand;

static constexpr tErrorSource kSource{"source/qvtarvr/tRemotingCalibrationManager"};
constexpr u32 kAllBits = 0xFFFFFFFF;

void tRemotingCalibrationManager::initialize(tDriverProxy* board, tStatus2& status)
{
    if (status.code < 0) return;
    if (!board) return reportCode(&status.code, -50150);
    settings.productID = queryU32(*board, tDriver::kGetProductID, status);
    settings.deviceGUID = board->getDeviceGUID(status);
    allocating(status.code, [&] {
        host = board->getHostName(status);
        environment = {kUserSide, host};
    });
    runtime.create(host, status);
    if (status.code >= 0) settings.runtimePrimitiveID = runtime->allocateHandle(status);
}

void tRemotingCalibrationManager::setManagerClass(const char* className, tStatus2& status)
{
    if (status.code >= 0) allocating(status.code, [&] { settings.name = className; });
}

// ------------------------------------------------------------------------------------------- the other side

template <class Steps> void tRemotingCalibrationManager::withSupervisor(tStatus2& status, Steps&& steps)
{
    if (status.code < 0) return;
    if (!runtime || isLocalHostName(host, status.code)) return kSource.report(status, -50150, 391);
    const auto deploy = [&](tStatus2& scratch) {
        runtime.deploy(settings, "nQVUJR100::tRemotingCalibrationManagerSupervisor", environment, scratch);
    };
    const auto remove = [&](tStatus2& scratch) {
        runtime.remove(settings.runtimePrimitiveID, environment, scratch);
    };
    bracketed(status, deploy, remove, steps);
}

void tRemotingCalibrationManager::send(u32 command, iControlParameterBlock* in, iControlParameterBlock* out,
                                       tStatus2& status)
{
    runtime->control({settings.runtimePrimitiveID, command}, in, out, status);
}

u32 tRemotingCalibrationManager::query(u32 command, tStatus2& status)
{
    u32 answer = 0;
    tBlock out(sizeof answer);
    send(command, nullptr, &out, status);
    readArgs(&out, status, answer);
    return answer;
}

u32 tRemotingCalibrationManager::request(u32 command, u32 onError, tStatus2& status)
{
    u32 answer = 0;
    withSupervisor(status, [&] { answer = query(command, status); });
    return status.code < 0 ? onError : answer;
}

// ------------------------------------------------------------------------------------------------- requests

void tRemotingCalibrationManager::selfCalibrate(tStatus2& status)
{
    constexpr i32 kMissingComponent = -200157;
    if (status.code < 0) return;
    withSupervisor(status, [&] { send(tCommand::kSelfCalibrate, nullptr, nullptr, status); });
    if (status.code == kMissingComponent) kSource.report(status.clear(), -200545, 337);
}

void tRemotingCalibrationManager::getCalibrationTime(tSSTimeAbsolute& time, u32 kind, tStatus2& status)
{
    u32 words[4] = {};
    withSupervisor(status, [&] {
        tBlock in(sizeof kind), out(sizeof words);
        writeResults(&in, status, kind);
        send(tCommand::kGetTime, &in, &out, status);
        readArgs(&out, status, words[3], words[2], words[1], words[0]);
    });
    time = {};
    for (u32 i = 0; i < std::size(words) && status.code >= 0; ++i) time.setWord(i, words[i]);
}

double tRemotingCalibrationManager::getCalibrationTemperature(u32 kind, tStatus2& status)
{
    double degrees = 0;
    withSupervisor(status, [&] {
        tBlock in(sizeof kind), out(sizeof degrees);
        writeResults(&in, status, kind);
        send(tCommand::kGetTemperature, &in, &out, status);
        readArgs(&out, status, degrees);
    });
    return status.code < 0 ? -1.0 : degrees;
}

void tRemotingCalibrationManager::getCalibrationText(std::u16string& text, tStatus2& status)
{
    constexpr u32 kLongestText = 65535;
    withSupervisor(status, [&] {
        const u32 limit = query(tCommand::kGetTextLimit, status);
        if (status.code >= 0 && limit > kLongestText) status.code = -50150;
        if (status.code < 0) return;
        tBlock out(2 * limit + 8);
        send(tCommand::kGetText, nullptr, &out, status);
        readArgs(&out, status, text);
    });
    if (status.code < 0) text.clear();
}

void tRemotingCalibrationManager::setCalibrationText(const std::u16string& text, tStatus2& status)
{
    withSupervisor(status, [&] {
        tBlock in(static_cast<u32>(2 * text.size() + 4));
        writeResults(&in, status, text);
        send(tCommand::kSetText, &in, nullptr, status);
    });
}

u32 tRemotingCalibrationManager::getCalibrationTextLimit(tStatus2& status)
{
    return request(tCommand::kGetTextLimit, kAllBits, status);
}
u32 tRemotingCalibrationManager::isSelfCalibrationSupported(tStatus2& status)
{
    return request(tCommand::kIsSelfCalibrationSupported, 0, status);
}
u32 tRemotingCalibrationManager::getCalibrationInfoValue(tStatus2& status)
{
    return request(tCommand::kGetInfoValue, kAllBits, status);
}

void tRemotingCalibrationManager::openSession(const std::u16string&, void*&, tStatus2& status)
{
    kSource.unsupported(status, 126);
}
void tRemotingCalibrationManager::closeSession(u32, void*&, tStatus2& status)
{
    kSource.unsupported(status, 137);
}
void tRemotingCalibrationManager::changePassword(const std::u16string&, const std::u16string&,
                                                 tStatus2& status)
{
    kSource.unsupported(status, 205);
}
void tRemotingCalibrationManager::copyCalibrationSection(tStatus2& status)
{
    kSource.unsupported(status, 374);
}
}
