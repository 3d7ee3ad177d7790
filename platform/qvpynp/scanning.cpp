/*
 * Holds scan settings for channels and for the task, and answers scanning questions with neutral
 * values: zero times, zero flags and empty names. The setters go through one helper that leaves
 * the member alone once the status carries an error, so a caller can make a row of calls and look
 * at the status at the end. Pin names take one more step, a range check on the communication mode,
 * before they reach that helper.
 */
#include "platform/qvpynp/scanning.h"

namespace nQVPYN100 {
namespace {
template <class T> void assign(T& member, const T& value, tStatus2& status)
{
    // Copying a string or vector can allocate, so the assignment runs inside allocating, which is
    // handed the status code.
    if (status.code >= 0) allocating(status.code, [&] { member = value; });
}

void setPin(tSynchronousScanningMaster::tPinNames& pins, u32 commMode, const tWString& pin, tStatus2& status)
{
    // The check must come before the index is used. With two names per pin, modes 0 and 1 pass and
    // mode 2 gives -50150. An error that is already in the status is kept, not replaced.
    if (status.code >= 0 && commMode >= std::size(pins.names)) status.code = -50150;
    if (status.code >= 0) assign(pins.names[commMode], pin, status);
}
}

// --- tSynchronousScanningProtocol

void tSynchronousScanningProtocol::setChannelName(const tWString& name, tStatus2& status)
{
    assign(channelName, name, status);
}
void tSynchronousScanningProtocol::setRawDataType(u32 code, tStatus2& status)
{
    assign(rawDataType, code, status);
}
u32 tSynchronousScanningProtocol::usesSynchronousScanning(tStatus2&)
{
    return 0;
}
void tSynchronousScanningProtocol::setByteOffset(u32 offset, tStatus2& status)
{
    assign(byteOffset, offset, status);
}
std::u16string tSynchronousScanningProtocol::getName(tStatus2&)
{
    return {};
}
std::u16string tSynchronousScanningProtocol::getRequiredPredecessorName(tStatus2&)
{
    return {};
}
double tSynchronousScanningProtocol::getScanTime(tStatus2& status)
{
    // After an earlier error the answer is 0 rather than the stored time, unlike the constant
    // answers below, which ignore the status.
    return status.code < 0 ? 0 : scanTime;
}
void tSynchronousScanningProtocol::setScanTime(double seconds, tStatus2& status)
{
    assign(scanTime, seconds, status);
}

// --- tTrackHoldProtocol

double tTrackHoldProtocol::getFirstConversionDelay(tStatus2&)
{
    return 0;
}
double tTrackHoldProtocol::getScanOverhead(tStatus2&)
{
    return 0;
}
u32 tTrackHoldProtocol::usesFirstConversionDelay(tStatus2&)
{
    return 0;
}

// --- tSynchronousScanningMaster

void tSynchronousScanningMaster::initialize(const tGUID& newDevice, tStatus2& status)
{
    assign(device, newDevice, status);
}
void tSynchronousScanningMaster::setAccessoryAdvanceOutputTerminalAttribute(i32 id, tStatus2& status)
{
    assign(advanceOutputTerminalAttribute, id, status);
}
void tSynchronousScanningMaster::setAccessoryAdvancePulsePolarityAttribute(i32 id, tStatus2& status)
{
    assign(advancePulsePolarityAttribute, id, status);
}
void tSynchronousScanningMaster::setAdvancePinName(u32 commMode, const tWString& pin, tStatus2& status)
{
    setPin(advancePin, commMode, pin, status);
}
void tSynchronousScanningMaster::setSyncPinName(u32 commMode, const tWString& pin, tStatus2& status)
{
    setPin(syncPin, commMode, pin, status);
}
void tSynchronousScanningMaster::setTrackAndHoldPinName(u32 commMode, const tWString& pin, tStatus2& status)
{
    setPin(trackAndHoldPin, commMode, pin, status);
}
void tSynchronousScanningMaster::setScanningProtocolPtrVtr(
    const std::vector<tSynchronousScanningProtocol*>& newProtocols, tStatus2& status)
{
    // Copies the pointers, not the protocols behind them. This object never deletes them, so their
    // owner must keep them alive while the list is in use.
    assign(protocols, newProtocols, status);
}
const std::vector<tSynchronousScanningProtocol*>& tSynchronousScanningMaster::getScanningProtocolPtrVtr()
{
    return protocols;
}
}
