#include "source/package/windows/classRows.h"
#include "source/qvtarvr/dravik/dio/tChangeDetectionPrimitive.h"
#include "source/qvtarvr/dravik/zevra/iZevraRoutableRegistrar.h"
#include "source/qvtarvr/dravik/zevra/tDriver.h"
#include "source/qvtarvr/dravik/zevra/tDriverClient.h"
#include "source/qvtarvr/dravik/zevra/tTopography.h"
#include "source/qvtarvr/tAttributeReflector.h"
#include "source/qvtarvr/tDriverFinalizer.h"
#include "source/qvtarvr/tDriverInitializer.h"
#include "source/qvtarvr/tNetworkVersion.h"
#include "source/qvtarvr/tRUMXDeviceCapabilities.h"
#include "source/qvtarvr/tTARV_GUIDIdentifier.h"

namespace {
using namespace nQVUJR100; // the variants

constexpr tClassRow kRows[] = {
    // Driver
    concrete<nQVUJR100::tDriver>("nQVUJR100::tDriver"),
    concrete<nQVUJR100::tDriverInitializer>("nQVUJR100::tDriverInitializer"),
    concrete<nQVUJR100::tDriverFinalizer>("nQVUJR100::tDriverFinalizer"),
    concrete<nQVUJR100::tDriverClient>("nQVUJR100::tDriverClient"),
    concrete<nQVUJR100::tNetworkVersion>("nQVUJR100::tNetworkVersion"),
    concrete<nQVUJR100::tTARV_GUIDIdentifier>("nQVUJR100::tTARV_GUIDIdentifier"),

    // Routes, by variant of the boards
    abstract<nQVUJR100::iZevraRoutableRegistrar>("nQVUJR100::iZevraRoutableRegistrar"),
    concrete<tZevraRoutableRegistrar<kNoKLAV37Pin>>("nQVUJR100::tNoKLAV37PinRoutableRegistrar"),
    concrete<tZevraRoutableRegistrar<kNoKLAV>>("nQVUJR100::tNoKLAVRoutableRegistrar"),
    concrete<tZevraRoutableRegistrar<kPXI37Pin>>("nQVUJR100::tPXI37PinRoutableRegistrar"),
    concrete<tZevraRoutableRegistrar<kPXI>>("nQVUJR100::tPXIRoutableRegistrar"),
    concrete<tZevraRoutableRegistrar<kKLAV37Pin>>("nQVUJR100::tKLAV37PinRoutableRegistrar"),
    concrete<tZevraRoutableRegistrar<kKLAV>>("nQVUJR100::tKLAVRoutableRegistrar"),
    concrete<tTopography<kNoKLAV37Pin>>("nNoKLAVZevra37Pin::tTopography"),
    concrete<tTopography<kNoKLAV>>("nNoKLAVZevra::tTopography"),
    concrete<tTopography<kPXI37Pin>>("nPXIZevra37Pin::tTopography"),
    concrete<tTopography<kPXI>>("nPXIZevra::tTopography"),
    concrete<tTopography<kKLAV37Pin>>("nKLAVZevra37Pin::tTopography"),
    concrete<tTopography<kKLAV>>("nKLAVZevra::tTopography"),

    // What a board can do
    concrete<nQVUJR100::tAttributeReflector>("nQVUJR100::tAttributeReflector"),
    concrete<nQVUJR100::tRUMXDeviceCapabilities>("nQVUJR100::tRUMXDeviceCapabilities"),

    // Primitives
    abstract<nQVUJR100::tChangeDetectionPrimitive>("nQVUJR100::tChangeDetectionPrimitive"),
    concrete<nQVUJR100::tPCIDravikChangeDetectionPrimitive>("nQVUJR100::tPCIDravikChangeDetectionPrimitive"),
};
}

constinit const tClassGroup kDriverClasses = kRows;
