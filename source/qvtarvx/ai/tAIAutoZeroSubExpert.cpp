/*
 * Gives a channel its auto-zero mode and, in the subtracting mode, takes a measured ground channel
 * off the channel's input. A change of `mode` arrives in `onAttributeChanged`, which installs or
 * releases the ground channel; `referenceName` and `reference` remember it. For the scaling,
 * `refreshReference` supplies the subtrahend and `wrapInput` the minuend of the same `difference`
 * expression. `initialize` has to run before the other methods, because they work through the
 * pointers that it keeps. Where the front end has no auto-zero, this object does not observe
 * `mode` and both scaling steps do nothing.
 */
#include "source/qvtarvx/ai/tAIAutoZeroSubExpert.h"

#include "includes/qvhavr/tErrorSource.h"
#include "source/qvtarvx/tReport.h"
#include "source/qvtarvx/tTARVAttributeMap.h"

namespace nQVUJX100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvx/ai/tAIAutoZeroSubExpert"};

constexpr char16_t kGroundChannel[] = u"_aignd_vs_aignd";

using nQVBEVA100::kNone;
constexpr i32 kAutoZeroMode10244 = 10244, kSubtractReference = 10164;
constexpr i32 kModes[] = {kNone, kAutoZeroMode10244, kSubtractReference}; // by their codes
}

void tAIAutoZeroSubExpert::initialize(const tAIChannelSite& newSite, const tWString& newChannelName,
                                      tAITerminalSubExpert& newTerminal, tTARVAttributeMap& map,
                                      tStatus2& status)
{
    if (status.code < 0) return;
    // Addresses are kept here, not copies, so the site, the name and the terminal must outlive
    // this object.
    site = &newSite;
    channelName = &newChannelName;
    terminal = &newTerminal;
    channels = nQVBRQ100::strictCast<nQVJUV200::iChannelTaskFacade>(site->task, status.code);
    addAttributes(map, status, mode, referenceName);
    if (isSupported()) mode.observer = this;
}

tAIAutoZeroSubExpert::~tAIAutoZeroSubExpert()
{
    // `channels` is still null if `initialize` returned early. The channel's name is read here
    // once more and must still exist.
    if (channels) dropped([&](tStatus2& scratch) { dropReference(scratch); });
}

bool tAIAutoZeroSubExpert::isInternalChannel() const
{
    const tWString& name = terminal->getPhysicalChannelName();
    return name.find(u"_cjtemp") >= 0 || name == kGroundChannel;
}

u32 tAIAutoZeroSubExpert::getAutoZeroModeCode(tStatus2& status)
{
    if (status.code < 0) return 0;
    const i32 wanted = mode.getUserDesiredValue();
    // An internal channel has code 0 whatever happens: a user's other choice is an error, a mere
    // default is quietly coerced to none.
    if (isInternalChannel()) {
        if (mode.isSetByUser() && wanted != kNone)
            reportNotAllowed(kSource, status, 44, mode.id, wanted, std::vector<i32>{kNone});
        else
            mode.setCoercedValue(kNone, status);
        return 0;
    }
    // The position in `kModes` is the code: none gives 0, 10244 gives 1 and 10164 gives 2, so the
    // order of that array matters.
    const auto* const known = std::ranges::find(kModes, wanted);
    if (known != std::end(kModes)) return static_cast<u32>(known - kModes);
    kSource.report(status, -50150, 72);
    return 0;
}

bool tAIAutoZeroSubExpert::isAutoZeroMode10244(tStatus2& status)
{
    return mode.getCoercedValue(status) == kAutoZeroMode10244;
}

// Channels without auto-zero go with all others.
void tAIAutoZeroSubExpert::checkAutoZeroMode(bool isFirst, i32& shared, tStatus2& status)
{
    if (status.code < 0) return;
    // `shared` travels from channel to channel, and a none in it gives way to the next mode. With
    // none, 10244, none, 10164 the second channel sets it, the third passes and the fourth is
    // reported.
    if (isFirst || shared == kNone) {
        shared = mode.getUserDesiredValue();
        return;
    }
    const i32 coerced = mode.getCoercedValue(status);
    if (coerced == shared || coerced == kNone) return;
    tReport report;
    report.header(kConflictHeader);
    report.newLine().enumConflict(mode.id, shared);
    report.newLine().enumConflict(mode.id, mode.getUserDesiredValue());
    kSource.report(status, -201098, 126, report);
}

// ------------------------------------------------------------------------------------------ subtraction

bool tAIAutoZeroSubExpert::subtractsReference(u32 line, tStatus2& status)
{
    if (status.code < 0 || !isSupported()) return false;
    const i32 coerced = mode.getCoercedValue(status);
    if (std::ranges::find(kModes, coerced) == std::end(kModes)) kSource.report(status, -50150, line);
    return coerced == kSubtractReference;
}

void tAIAutoZeroSubExpert::refreshReference(u32& changed, tStatus2& status)
{
    if (!subtractsReference(210, status) || !reference) return;
    const tClass type = nQVFENQ200::iInputProviderExpert::staticGetClass(status.code);
    auto* const provider = nQVBRQ100::strictCast<nQVFENQ200::iInputProviderExpert>(
        reference->queryChannelExpertInterfaceChainToParent(type, status), status.code);
    if (provider) difference.setSubtrahendPtr(provider->getScaledInputExpression(changed, status));
}

void tAIAutoZeroSubExpert::wrapInput(nQVFENQ200::iInputExpression*& input, tStatus2& status)
{
    if (!subtractsReference(170, status)) return;
    // The minuend must be taken before `input` is replaced, or the subtraction would refer to
    // itself.
    difference.setMinuendPtr(input);
    input = &difference;
}

void tAIAutoZeroSubExpert::onAttributeChanged(const nQVJUV200::tAttributeBase*,
                                              nQVJUV200::tAttributeBase* attribute, tStatus2& status)
{
    if (status.code < 0) return;
    if (attribute != &mode) return kSource.report(status, -50256, 239);
    allocating(status.code, [&] {
        // This has to precede the switch, so that an internal channel with a subtracting default
        // takes the releasing branch.
        if (isInternalChannel() && !mode.isSetByUser()) mode.setCoercedValue(kNone, status);
        switch (mode.getCoercedValue(status)) {
        case kNone:
        case kAutoZeroMode10244: return releaseReferenceChannel(status);
        case kSubtractReference: return installReferenceChannel(status);
        default: kSource.report(status, -50256, 315);
        }
    });
}

// The ground channel is the task's, hidden from the user and shared by all channels that subtract it.
void tAIAutoZeroSubExpert::installReferenceChannel(tStatus2& status)
{
    // A name that is already there means that this channel is a user of the ground channel; it
    // must not be entered twice.
    if (!referenceName.getCoercedValue(status).empty()) return;
    // For a device "Dev1" this gives "_Dev1/_aignd_vs_aignd".
    const tWString name = u"_" + site->deviceName->str() + u"/" + kGroundChannel;
    if (channels->hasChannel(name, status))
        channels->addUser(name, *channelName, status);
    else
        channels->createChannel({name, *site->deviceName, {kGroundChannel}, {u"_AICustomScale"}},
                                *channelName, status);
    referenceName.setValue(nQVJUV200::kSetByExpert, name, status);
    reference = channels->getChannel(name, status);
    if (!reference) kSource.report(status, -50150, 307);
}

void tAIAutoZeroSubExpert::releaseReferenceChannel(tStatus2& status)
{
    // The name must be dropped before it is cleared, since `dropReference` finds the ground
    // channel by it.
    dropReference(status);
    referenceName.setValue(nQVJUV200::kSetByExpert, u"", status);
    reference = nullptr;
}

void tAIAutoZeroSubExpert::dropReference(tStatus2& status)
{
    const tWString& name = referenceName.getCoercedValue(status);
    if (channels->hasChannel(name, status)) channels->dropUser(name, *channelName, status);
}
}
