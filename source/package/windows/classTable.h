// The classes that the framework creates by name: one row a class, one file a group of them.
#pragma once

#include "platform/qvbrqp/tClassImplementation.h"

#include <span>

struct tClassRow {
    const char* name;
    nQVBRQ100::tFactory factory;
    nQVBRQ100::tDestroy destroy;
    nQVBRQ100::tClassID id;
};

using tClassGroup = std::span<const tClassRow>;

extern const tClassGroup kDriverClasses;
extern const tClassGroup kSupervisorClasses;
extern const tClassGroup kSettingsClasses;
extern const tClassGroup kCalibrationClasses;
extern const tClassGroup kExpertClasses;
extern const tClassGroup kAnalogInputExpertClasses;
extern const tClassGroup kAnalogOutputExpertClasses;
extern const tClassGroup kDigitalExpertClasses;
extern const tClassGroup kAttributeRangeClasses;
extern const tClassGroup kCalibrationProcedureClasses;
