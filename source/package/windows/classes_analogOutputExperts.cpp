#include "source/package/windows/classRows.h"

constinit const tClassGroup kAnalogOutputExpertClasses = {};
