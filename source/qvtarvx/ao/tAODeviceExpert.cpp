/*
 * Creates a tDeprecatedAODeviceExpert in initialize and passes the later calls on to it with their
 * arguments unchanged. initialize has to come first, because without the wrapped expert there is
 * nothing to forward to. Queries and createChannel then return null and the other plain forwards
 * do nothing, while analyzeChannels and compile set -50004.
 */
#include "source/qvtarvx/ao/tAODeviceExpert.h"

#include "source/qvtarvx/ao/tDeprecatedAODeviceExpert.h"

namespace nQVUJX100 {
void tAODeviceExpert::initialize(iTaskFacade* task, IholqObjectEZPtr device, tStatus2& status)
{
    // An earlier failure leaves the wrapped expert unmade, and the methods below are written to
    // cope with that.
    if (status.code < 0) return;
    allocating(status.code, [&] { wrapped = std::make_unique<tDeprecatedAODeviceExpert>(); });
    // The pointer is still null if the allocation failed. The device is handed over by move, so it
    // must not be used here afterwards.
    if (wrapped) wrapped->initialize(task, std::move(device), status);
}

void tAODeviceExpert::setParentExpert(iDeviceExpert* parent, tStatus2& status)
{
    if (wrapped) wrapped->setParentExpert(parent, status);
}
void tAODeviceExpert::addChildExpert(iDeviceExpert* child, tStatus2& status)
{
    if (wrapped) wrapped->addChildExpert(child, status);
}
nQVJUV200::iChannelExpert*
tAODeviceExpert::createChannel(const tWString& name, const nQVJUV200::tPhysicalChannelConfigurationItr& at,
                               tStatus2& status)
{
    // Null without a wrapped expert, with the status left as it was.
    return wrapped ? wrapped->createChannel(name, at, status) : nullptr;
}
void tAODeviceExpert::disableChannel(const tWString& name, tStatus2& status)
{
    if (wrapped) wrapped->disableChannel(name, status);
}
void tAODeviceExpert::exportDeviceAttributes(iObjectWriter& writer, tStatus2& status)
{
    if (wrapped) wrapped->exportDeviceAttributes(writer, status);
}

// A verification without the wrapped expert must not look like a success.
void tAODeviceExpert::analyzeChannels(tStatus2& status)
{
    if (status.code >= 0 && !wrapped) status.code = -50004;
    // The line above turns a null pointer into a negative status, so this test also guards the
    // dereference.
    if (status.code >= 0) wrapped->analyzeChannels(status);
}
void tAODeviceExpert::analyzeTiming(tStatus2& status)
{
    if (wrapped) wrapped->analyzeTiming(status);
}
void tAODeviceExpert::compile(tStatus2& status)
{
    // Checked here too, so that a caller who skips analyzeChannels still gets an error. An earlier
    // error code is kept.
    if (status.code >= 0 && !wrapped) status.code = -50004;
    if (status.code >= 0) wrapped->compile(status);
}

tObject* tAODeviceExpert::queryExpertInterface(const tClass& type, tStatus2& status)
{
    return wrapped ? wrapped->queryExpertInterface(type, status) : nullptr;
}
iAttribute* tAODeviceExpert::queryDeviceAttributePtr(i32 id, const tWString& channel, tStatus2& status)
{
    return wrapped ? wrapped->queryDeviceAttributePtr(id, channel, status) : nullptr;
}
iAttribute* tAODeviceExpert::queryDeviceAttributePtr(i32 id, tStatus2& status)
{
    return wrapped ? wrapped->queryDeviceAttributePtr(id, status) : nullptr;
}
}
