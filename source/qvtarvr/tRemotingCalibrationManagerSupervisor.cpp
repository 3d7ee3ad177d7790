#include "source/qvtarvr/tRemotingCalibrationManagerSupervisor.h"

#include "includes/qvhavr/createAs.h"
#include "platform/qvvoskp/tDriverBroker.h"

namespace nQVUJR100 {
static constexpr tErrorSource kSource{"source/qvtarvr/tRemotingCalibrationManagerSupervisor"};

tRemotingCalibrationManagerSupervisor::tRemotingCalibrationManagerSupervisor()
    : tActionSupervisor({.source = kSource, .noPrimitive = 0, .unsupported = 337}, {})
{
}

void tRemotingCalibrationManagerSupervisor::onDeploy(tStatus2& status)
{
    allocating(status.code, [&] { driver = std::make_unique<tDriverProxy>(settings.deviceGUID, status); });
}

void tRemotingCalibrationManagerSupervisor::onReserve(tStatus2& status)
{
    manager = createAs<nQVSEK110::iCalibrationManager>(settings.name.c_str(), status);
    if (manager) manager->initialize(driver.get(), status);
    if (status.code < 0) manager.reset();
}

bool tRemotingCalibrationManagerSupervisor::runCommand(u32 code, iControlParameterBlock* in,
                                                       iControlParameterBlock* out, tStatus2& status)
{
    if (!manager) {
        kSource.report(status, -50004, 220);
        return true;
    }
    u32 kind = 0;
    std::u16string text;
    switch (code) {
    case kGetTime:
        if (readArgs(in, status, kind)) {
            tSSTimeAbsolute time;
            manager->getCalibrationTime(time, kind, status);
            writeResults(out, status, time.getWord(3), time.getWord(2), time.getWord(1), time.getWord(0));
        }
        return true;
    case kGetTemperature:
        if (readArgs(in, status, kind))
            writeResults(out, status, manager->getCalibrationTemperature(kind, status));
        return true;
    case kGetText:
        manager->getCalibrationText(text, status);
        writeResults(out, status, text);
        return true;
    case kSetText:
        if (readArgs(in, status, text)) manager->setCalibrationText(text, status);
        return true;
    case kGetTextLimit: writeResults(out, status, manager->getCalibrationTextLimit(status)); return true;
    case kIsSelfCalibrationSupported:
        writeResults(out, status, manager->isSelfCalibrationSupported(status));
        return true;
    case kGetInfoValue: writeResults(out, status, manager->getCalibrationInfoValue(status)); return true;
    case kSelfCalibrate: manager->selfCalibrate(status); return true;
    case kCopySection: manager->copyCalibrationSection(status); return true;
    }
    return false;
}
}
