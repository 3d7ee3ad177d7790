/*
 * Represents one analog output channel: it holds the channel's attributes and turns them into
 * settings for the converter and for a memory-mapped writer. initializeAnalogOutput has to succeed
 * first, since it stores the site and sets up both settings managers. commitSettings then reads
 * the coerced attributes, commits the converter and, if asked for, the writer. The
 * control-operation methods list what the two need at commit, stop and uncommit, and
 * removeSettings takes both away again.
 */
#include "source/qvtarvx/ao/tAOChannelExpert.h"

#include "includes/qvhavr/tErrorSource.h"
#include "objects/codegen/qvujr/qvtarvx/initializerFor.h"
#include "source/qvtarvp/primitiveNames.h"
#include "source/qvtarvx/sampleTransfers.h"
#include "source/qvtarvx/tReport.h"

namespace nQVUJX100 {
using namespace nQVDOSK100;

namespace {
constexpr tErrorSource kSource{"source/qvtarvx/ao/tAOChannelExpert"};
}

// `first` is the channel whose shared attributes this one adopts, or null if there is none. The
// site is copied, and reference and offset are set up before the attribute map because their
// attributes are added to it.
void tAOChannelExpert::initializeAnalogOutput(const tAOChannelSite& newSite, const tWString& newName,
                                              u32 newIndex, iChannelExpert* newParent,
                                              tAOChannelExpert* first, tStatus2& status)
{
    initialize(newName, newSite.task, newParent, status);
    if (status.code < 0) return;
    site = newSite;
    index = newIndex;
    const tAOCaps& board = getBoard();
    reference.initialize(site, index,
                         {board.references, board.externalReferences, board.externalReferenceLow,
                          board.externalReferenceHigh});
    offset.initialize(
        site, index,
        {board.offsets, board.externalOffsets, board.externalOffsetLow, board.externalOffsetHigh});

    attributes.initialize(task, tAOChannelExpertAttributeHash, status);
    addAttributes(attributes, status, useOnlyOnboardMemory, referenceFlag, rangeHigh, rangeLow,
                  terminalConfiguration, channelType, usageType, voltageUnits, highLimit, lowLimit,
                  currentUnits, transferMechanism, requestCondition, attribute10895, attribute12289,
                  isMemoryMapped, reference.terminal, reference.selection, reference.value, offset.terminal,
                  offset.selection, offset.value, isGroundReferenceEnabled, groundReferenceSwitch,
                  calibrationPolynomial, attribute6438, resolutionType, resolution);
    applyAOChannelDefaults(site.board, &attributes, status);

    const i32 number = static_cast<i32>(index);
    // The converter's settings live on the kernel side and the memory-mapped writer's on the user
    // side. Both use the channel index as their number.
    setUpSettings({task, site.device, kKernelSide},
                  {{converter, nPrimitiveName::AO_DAC, board.classes->dac, number}}, status);
    setUpSettings({task, site.device, kUserSide},
                  {{memoryMapped, "tAOMemoryMappedWriter", board.classes->memoryMapped, number}}, status);
    streamFlavor.reset(nQVFENQ200::tStreamFlavorFactory::createOutputStreamFlavor(status));

    if (!first) return; // all channels must agree on these, also on what a verification made of them
    // The first channel's wish becomes the default here and its coerced value is copied as it
    // stands. The copy is made once, so later changes to the first channel do not follow by
    // themselves.
    const auto takeOver = [&](auto tAOChannelExpert::*attribute) {
        (this->*attribute).setDefaultValue((first->*attribute).getUserDesiredValue(), status);
        (this->*attribute).setCoercedValue((first->*attribute).getCoercedValue(status), status);
    };
    takeOver(&tAOChannelExpert::transferMechanism);
    takeOver(&tAOChannelExpert::requestCondition);
    takeOver(&tAOChannelExpert::attribute10895);
    takeOver(&tAOChannelExpert::attribute12289);
    takeOver(&tAOChannelExpert::isMemoryMapped);
    takeOver(&tAOChannelExpert::isGroundReferenceEnabled);
    takeOver(&tAOChannelExpert::useOnlyOnboardMemory);
}

bool tAOChannelExpert::isReady(tStatus2& status) const
{
    // An earlier error is kept; -50004 appears only when the status was good and no board has been
    // set.
    if (status.code >= 0 && !site.board) kSource.report(status, -50004, 88);
    return status.code >= 0;
}

// ---------------------------------------------------------------------------------------------- attributes

// What the board does not have may belong to the accessory behind it.
iAttribute* tAOChannelExpert::queryChannelAttributePtr(i32 id, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    // The board is tested first because isOffered reads through it.
    iAttribute* const own = site.board && isOffered(id) ? attributes.getAttributePtr(id, status) : nullptr;
    return own || !parent ? own : parent->queryChannelAttributePtr(id, status);
}

bool tAOChannelExpert::isOffered(i32 id) const
{
    // With a single offset there is nothing to choose, so its three attributes are hidden.
    if (id == offset.selection.id || id == offset.terminal.id || id == offset.value.id)
        return getBoard().offsets.size() > 1;
    // Two attributes exist on USB boards only. Hidden attributes stay in the map; just the query
    // from outside passes them by.
    if (id == attribute10895.id || id == attribute12289.id) return site.board->bus->kind == kBusUSB;
    return true;
}

void tAOChannelExpert::exportChannelAttributes(iObjectWriter& writer, tStatus2& status)
{
    // Exports from the whole map, without asking isOffered.
    attributes.exportUserDesiredValues(writer, status);
}

tObject* tAOChannelExpert::queryInterface(const tClass& type, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    // Answers for the output-provider interface itself and leaves other types to the base class.
    if (type == nQVFENQ200::iOutputProviderExpert::staticGetClass(status.code))
        return static_cast<nQVFENQ200::iOutputProviderExpert*>(this);
    return tScalingChannelExpert::queryInterface(type, status);
}

// ------------------------------------------------------------------------------------------------ settings

void tAOChannelExpert::commitSettings(tAOUpdateMode mode, tStatus2& status)
{
    if (!isReady(status)) return;
    // Drops the writer's settings of an earlier commit. Otherwise they would remain after memory
    // mapping has been switched off.
    memoryMapped.remove(status);
    nQVUJR100::tAO_DACSettings& settings = converter.settings;
    settings.channel = index;
    settings.updateMode = mode;
    settings.bipolar = isBipolar;
    settings.referenceFlag = referenceFlag.getCoercedValue(status) != 0;
    settings.referenceCode = reference.getCode(status);
    settings.offsetCode = offset.getCode(status);
    settings.dacMode = getBoard().dacMode;
    converter.commit(status);
    // Comes after the converter's commit, and skips its work if that failed.
    if (isMemoryMapped.getCoercedValue(status)) commitMemoryMappedSettings(mode, status);
    // Runs after success and failure alike, so an error from any step above can be traced to its
    // channel.
    addChannelNameToStatus(status);
}

void tAOChannelExpert::commitMemoryMappedSettings(tAOUpdateMode mode, tStatus2& status)
{
    constexpr u32 kSampleSize = 2;
    if (status.code < 0) return;
    nQVUJR100::tAOMemoryMappedSettings& settings = memoryMapped.settings;
    settings.channel = index;
    // The two flags exclude each other: an alternate device sets memoryMapped whatever the mode,
    // and another device sets word2 if it updates at once.
    settings.word2 = !site.isAlternateDevice && mode == kUpdateAtOnce;
    settings.memoryMapped = site.isAlternateDevice;
    memoryMapped.commit(status);
    // Built after the commit because it needs the writer's runtime ID. It receives a plain pointer
    // to the stream flavour, which this object continues to own.
    terminal = makeTerminal({kUserSide, kSampleSize, memoryMapped.getRuntimeID(), streamFlavor.get(), true});
}

void tAOChannelExpert::removeSettings(tStatus2& status)
{
    // Goes in the reverse order of commitSettings, the writer before the converter.
    memoryMapped.remove(status);
    converter.remove(status);
}

void tAOChannelExpert::addCommitControlOperations(tControlOperations& to, tStatus2& status)
{
    // The converter is listed ahead of the writer, as in commitSettings.
    addControlOperations(to, {{&converter, kCommit}, {&memoryMapped, kCommit}}, status);
}
void tAOChannelExpert::addStopControlOperations(tControlOperations& to, tStatus2& status)
{
    // The converter has no stop operation here; stopping concerns the writer alone.
    addControlOperations(to, {{&memoryMapped, kStop}}, status);
}
void tAOChannelExpert::addUncommitControlOperations(tControlOperations& to, tStatus2& status)
{
    // Keeps the order of the commit list, converter first, unlike removeSettings.
    addControlOperations(to, {{&converter, kUncommit}, {&memoryMapped, kUncommit}}, status);
}
}
