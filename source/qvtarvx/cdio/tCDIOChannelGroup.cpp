/*
 * Brings the transfer settings of all channels in a group down to one set and stores it in the
 * device node. initialize fetches the USB default, and compile lets the base class finish before
 * it merges. The merge works on a copy of the node's choices, so a contradiction between channels
 * leaves the node as it was.
 */
#include "source/qvtarvx/cdio/tCDIOChannelGroup.h"

#include "includes/qvhavr/tErrorSource.h"
#include "source/qvtarvx/cdio/tCDIOChannelExpert.h"
#include "source/qvtarvx/cdio/tCDIODeviceCapabilities.h"
#include "source/qvtarvx/tReport.h"

namespace nQVUJX100 {
using namespace nQVBEVA100;
using namespace nQVFUX100;
using nQVBRQ100::strictCast;

namespace {
constexpr tErrorSource kSource{"source/qvtarvx/cdio/tCDIOChannelGroup"};

// Of a group without channels.
void setStartValues(u32 direction, u32 usbDefault, tCDIOTransferChoices& choices)
{
    constexpr u32 kUSBBytes = 32768;
    if (direction == 0) {
        choices.inputTransferMechanism = {kTransferImmediate};
        choices.inputRequestCondition = {kInputHalfFull};
        choices.inputAttribute12290 = {usbDefault};
        choices.inputAttribute10896 = {kUSBBytes};
    } else {
        choices.outputTransferMechanism = {kTransferImmediate};
        choices.outputRequestCondition = {10240};
        choices.outputAttribute12291 = {usbDefault};
        choices.outputAttribute10897 = {kUSBBytes};
        choices.useOnlyOnboardMemory = {0};
    }
}
}

void tCDIOChannelGroup::initialize(tDigDeviceCapabilities* newCapabilities,
                                   std::vector<tDigChannelExpert*>* newChannels, tLineTree* newLineTree,
                                   tStatus2& status)
{
    tChannelGroup::initialize(newCapabilities, newChannels, newLineTree, status);
    const auto* const board = strictCast<tTARVDigDeviceCapabilities>(capabilities, status.code);
    const tDeviceCapabilityRecord* const record = board ? board->getRecord(status) : nullptr;
    // On other buses usbDefault stays 0 and this is no error; on USB a record without the USB part
    // is one.
    if (!record || record->bus->kind != kBusUSB) return;
    const tCorrelatedDigitalCaps* const correlated = record->correlatedDigital;
    if (!correlated || !correlated->usb) return kSource.report(status, -50150, 46);
    usbDefault = correlated->usb->attribute12290;
}

void tCDIOChannelGroup::compile(tStatus2& status)
{
    tChannelGroup::compile(status);
    if (status.code >= 0) mergeTransferChoices(status);
}

// By what the user asked for: what became of it is older than the channels added since.
void tCDIOChannelGroup::mergeTransferChoices(tStatus2& status)
{
    auto* const node = strictCast<tCDIODeviceNode>(&lineTree->getDeviceNodeRef(), status.code);
    if (!node) return;
    tCDIOTransferChoices merged = *node;
    // The first channel overwrites all of these, so they last only if there is none. The choices
    // of the other direction keep what the node had.
    setStartValues(direction, usbDefault, merged);
    bool isFirst = true;
    for (tDigChannelExpert* each : *channels) {
        auto* const channel =
            strictCast<tCDIOChannelExpert>(static_cast<nQVFENQ200::iInputProviderExpert*>(each), status.code);
        if (!channel) return;
        tReport report;
        bool isContradiction = false;
        // A differing value counts even if the user never set it. Say three channels want 1 by
        // default, 1 by the user and 2: the second turns the choice into 1 with isSet true, and
        // the third is reported with -200106. The report gathers each differing attribute of that
        // channel, and later channels are not looked at.
        channel->visitTransfer(direction, merged, [&](const auto& attribute, auto& choice) {
            if (isFirst) {
                choice = {attribute.getUserDesiredValue(), attribute.isSetByUser()};
            } else if (attribute.getUserDesiredValue() == choice.value) {
                choice.isSet |= attribute.isSetByUser();
            } else {
                report.property(attribute.id);
                isContradiction = true;
            }
        });
        if (isContradiction)
            return kSource.report(status, -200106, 88,
                                  report.item(kDeviceItem, capabilities->getDeviceGUID())
                                      .item(kChannelItem, channel->getName()));
        isFirst = false;
    }
    // Assigns only the part of the node that holds the choices; its other members, such as
    // streamKind, stay untouched.
    static_cast<tCDIOTransferChoices&>(*node) = merged;
}
}
