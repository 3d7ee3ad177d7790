#include "source/qvtarvr/ai/tBaseAIScanningFrontEndSupervisor.h"

#include "source/qvtarvr/tParameterBlockValidateHelper.h"

using namespace nQVDOSK100;

namespace nQVUJR100 {
void tBaseAIScanningFrontEndSupervisor::onDeploy(tStatus2&)
{
    tracker.allow({kCommit, kArm, kDisarm, kUncommit}, settings.actionsAllowed);
}

bool tBaseAIScanningFrontEndSupervisor::runCommand(u32 code, iControlParameterBlock* in,
                                                   iControlParameterBlock*, tStatus2& status)
{
    using enum tAIScanningFrontEndSettings::tControlCode;
    u32 entry;
    switch (code) {
    case kSetRange: {
        tScaledRange range;
        auto& [low, high] = range;
        if (readArgs(in, status, entry, low.mantissa, low.exponent, low.unit, high.mantissa, high.exponent,
                     high.unit))
            primitive->setEntryDigitizerSettings(entry, range, status);
        return true;
    }
    case kSetInputs: {
        i32 positiveInput, negativeInput;
        if (readArgs(in, status, entry, positiveInput, negativeInput))
            primitive->setEntryDigitizerValues(entry, positiveInput, negativeInput, status);
        return true;
    }
    default: return false;
    }
}
}
