// The classes that the framework creates by name.
#pragma once

#include "platform/qvbrqp/tClassImplementation.h"

#include <span>

struct tClassRow {
    const char* name;
    nQVBRQ100::tFactory factory;
    nQVBRQ100::tDestroy destroy;
    nQVBRQ100::tClassID id;
};

std::span<const tClassRow> getClassTable();
