/*
 * Turns the line tree of a static digital task into supervisor settings, stream ids and terminals.
 * compile gives each subdevice an entry with a runtime id, fills its settings and adds them to the
 * task, or modifies them if they are already there. It also leaves the id in the subdevice node,
 * where the stream builder picks it up for the stream and its terminals, so compile has to run
 * before buildSettings and getStreamTerminals. The direction of the channel group decides in both
 * builders between input and output.
 */
#include "platform/qvfuxp/settingsBuilders.h"

#include "platform/qvbevfp/tItemList.h"
#include "platform/qvfawp/names.h"

#include <algorithm>

namespace nQVFUX100 {
static const nQVDOSK100::tRegisteredClass<tImmedDigStreamBuilder> kStreamBuilder{
    "nQVFUX100::tImmedDigStreamBuilder"};

void tImmedDigSettingsBuilder::initialize(iTaskFacade* newTask, iDigControlProviderExpert* newRegistry,
                                          tDigDeviceCapabilities* newCapabilities, tLineTree* newLineTree,
                                          tChannelGroup* newGroup, tStatus2& status)
{
    if (status.code < 0) return;
    task = newTask;
    registry = newRegistry;
    capabilities = newCapabilities;
    lineTree = newLineTree;
    group = newGroup;
}

// Returns the entry of this subdevice, known or new, or null when none could be made. The pointer
// leads into the vector and holds only until entries grows or loses an element.
auto tImmedDigSettingsBuilder::provideEntry(tSubdeviceNode& subdevice, tStatus2& status) -> tEntry*
{
    const auto known = std::ranges::find(entries, subdevice.getNumber(), &tEntry::subdevice);
    if (known != entries.end()) return &*known;
    tEntry* added = nullptr;
    allocating(status.code, [&] {
        // Room is made before the id is allocated, so that a lack of memory for the entry shows up
        // while there is no id yet to give back.
        entries.reserve(entries.size() + 1);
        const u32 id = task->allocateRuntimeID(status);
        if (status.code < 0) return;
        added = &entries.emplace_back(tEntry{subdevice.getNumber(), {}, false});
        added->settings.setRuntimePrimitiveID(id, status);
    });
    return added;
}

void tImmedDigSettingsBuilder::compile(tStatus2& status)
{
    if (status.code < 0) return;
    using tLines = nQVFAW110::tImmedDigLines;
    output = group->getDirection();
    for (tSubdeviceNode* subdevice : lineTree->getSubdevices()) {
        tEntry* const entry = provideEntry(*subdevice, status);
        if (!entry) return;
        nQVFAW110::tImmedDigSettings& settings = entry->settings;
        const u32 lines = subdevice->getLineMask();
        subdevice->immediatePrimitiveID = settings.getRuntimePrimitiveID(status);
        settings.lineMode = output ? tLines::kOutput : tLines::kInput;
        settings.lineMask = lines;
        settings.readMask = output ? lines : 0; // they keep their level when they begin to drive
        settings.enabledLines = output ? lines & ~group->getTristatedLines(*subdevice) : 0;
        const std::string supervisor = _populateIDAndAdditionalSettings(
            settings, subdevice, subdevice->getLines(), capabilities->getDeviceGUID(),
            nQVFAW100::kImmedDigPrimName, status);
        if (status.code < 0) return;
        // Settings that the task already has are modified under their id; add is for the first
        // time and after a removal.
        if (entry->isAdded)
            task->modify(settings, {2, 0}, 1, status);
        else
            task->add(settings, supervisor, {2, 0}, status);
        // Once added stays added: a failed modify must not make remove skip the entry.
        entry->isAdded = entry->isAdded || status.code >= 0;
    }
    registry->addProvider(this, 1, 1, status);
}

std::string tImmedDigSettingsBuilder::_populateIDAndAdditionalSettings(
    nQVFAW110::tImmedDigSettings& settings, tSubdeviceNode* subdevice, const std::vector<tLineNode*>&,
    const tGUID& device, const std::string& primitiveName, tStatus2&)
{
    settings.identifier = {device, primitiveName, static_cast<i32>(subdevice->getNumber())};
    return "nQVFAW110::tImmedDigSup";
}

void tImmedDigSettingsBuilder::remove(tEntry& entry, tStatus2& status)
{
    const u32 id = entry.settings.getRuntimePrimitiveID(status);
    if (entry.isAdded) task->remove(id, {2, 0}, status);
    entry.isAdded = false;
}

void tImmedDigSettingsBuilder::removeSubdevice(tSubdeviceNode* subdevice, tStatus2& status)
{
    if (status.code < 0) return;
    const auto entry = std::ranges::find(entries, subdevice->getNumber(), &tEntry::subdevice);
    if (entry == entries.end()) return;
    remove(*entry, status);
    // The id is read from the entry, so the entry goes last; the settings leave the task before
    // their id is released.
    task->releaseRuntimeID(entry->settings.getRuntimePrimitiveID(status), status);
    entries.erase(entry);
}

void tImmedDigSettingsBuilder::removeAllSettingsFromRuntime(tStatus2& status)
{
    if (status.code < 0) return;
    // Entries and ids stay, so a later compile adds the settings again under the same ids.
    for (tEntry& entry : entries) remove(entry, status);
}

void tImmedDigSettingsBuilder::addCommitControlOperations(iItemAdder<tControlOperation>& to, tStatus2& status)
{
    for (const tEntry& entry : entries)
        if (entry.isAdded)
            to.add({entry.settings.getRuntimePrimitiveID(status), nQVDOSK100::kCommit}, status);
}

tImmedDigStreamBuilder::~tImmedDigStreamBuilder()
{
    // A destructor has nobody to report to, so errors end in this scratch status.
    tStatus2 scratch;
    tStreamFlavorFactory::destroyStreamFlavor(inputFlavor, scratch);
    tStreamFlavorFactory::destroyStreamFlavor(outputFlavor, scratch);
}

void tImmedDigStreamBuilder::initialize(iTaskFacade*, iDigControlProviderExpert*, tDigDeviceCapabilities*,
                                        tLineTree* newLineTree, tChannelGroup* newGroup, tStatus2& status)
{
    if (status.code < 0) return;
    lineTree = newLineTree;
    group = newGroup;
    inputFlavor = tStreamFlavorFactory::createInputStreamFlavor(status);
    outputFlavor = tStreamFlavorFactory::createOutputStreamFlavor(status);
}

void tImmedDigStreamBuilder::buildSettings(tStatus2& status)
{
    if (status.code < 0 || lineTree->getSubdevices().empty()) return;
    // One id stands for the whole stream: that of the first subdevice, even if there are several.
    const u32 id = lineTree->getSubdevices().front()->immediatePrimitiveID;
    if (group->getDirection())
        group->setOutputStreamID(id, status);
    else
        group->setInputStreamID(id, status);
}

void tImmedDigStreamBuilder::getStreamTerminals(iItemAdder<tTerminal>& to, u32& changed, tStatus2& status)
{
    if (status.code < 0) return;
    for (const tSubdeviceNode* subdevice : lineTree->getSubdevices()) {
        if (subdevice->getLines().empty()) continue; // left behind by a channel that was refused
        tTerminal terminal;
        terminal.setEnvironment({2, 0});
        terminal.setRawDataWidth(subdevice->getBytePortWidth());
        terminal.setPrimitiveID(subdevice->immediatePrimitiveID);
        terminal.setStreamFlavorPtr(group->getDirection() ? outputFlavor : inputFlavor);
        to.add(terminal, status);
    }
    // Set even when no terminal was added.
    changed = 1;
}
}
