// Names of the resource layer that are used everywhere.
#pragma once

#include "platform/crt/types.h"
#include "platform/qvbrqp/iObjectStream.h"
#include "platform/qvbrqp/tGUID.h"
#include "platform/qvbrqp/tObject.h"
#include "platform/qvkwalp/tStatus2.h"

#include <string>

namespace nQVDOSK100 {
struct tControlOperation;
class iControlParameterBlock;
class tEnvironmentID;
class iResourceIdentifier;
class iPrimitiveSettings;
class tPrimitiveSettings;
class iReservationStrategy;
class iLeafResourcePool;
class iRuntimeFacade;
class iPrimitiveSupervisor;
}
namespace nQVDOSK120 {
template <class T> class iTypeSafeResource;
class tDriverProxy;
}
using nQVDOSK100::tControlOperation, nQVDOSK100::iControlParameterBlock, nQVDOSK100::tEnvironmentID,
    nQVDOSK100::iResourceIdentifier, nQVDOSK100::iPrimitiveSettings, nQVDOSK100::tPrimitiveSettings,
    nQVDOSK100::iReservationStrategy, nQVDOSK100::iLeafResourcePool, nQVDOSK100::iRuntimeFacade,
    nQVDOSK100::iPrimitiveSupervisor, nQVDOSK120::iTypeSafeResource, nQVDOSK120::tDriverProxy;
