// From what the user asked for to the range of the converter: the smallest that holds the limits, as far as
// the user did not choose bounds, reference or offset.
#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvhavr/tolerance.h"
#include "source/qvtarvx/ao/tAOChannelExpert.h"
#include "source/qvtarvx/tReport.h"

#include <cmath>

namespace nQVUJX100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvx/ao/tAOChannelExpert"};

// Low and high ends of a range or of a pair of limits, in volts, or in amperes for current
// outputs. Low is expected not to lie above high; nothing here enforces it.
struct tBounds {
    double low, high;

    // Ends that coincide count as contained, and kTolerance keeps rounding from pushing a limit
    // out of its range. Thus -10..10 contains -10..10, and the search for a reference need not
    // move on to a larger one.
    bool contains(const tBounds& other) const
    {
        return approxGreaterOrEqual(other.low, kTolerance, low) &&
               approxLessOrEqual(other.high, kTolerance, high);
    }
    tBounds movedBy(double offset) const { return {low + offset, high + offset}; }
};

// Current outputs have one range, whatever the reference. The pointer is tested first because a
// board may come without a record for currents.
bool hasFixedRange(const tAOCaps& board) // of current outputs
{
    return board.current && board.current->enabled;
}

// What the converter puts out with a reference.
tBounds getRange(const tAOCaps& board, double reference, bool isBipolar)
{
    if (hasFixedRange(board)) return {board.current->low, board.current->high};
    // The offset is not included; callers add it with movedBy. With a reference of 5 this gives
    // -5..5 when bipolar, and unipolarLow..5 otherwise.
    return {isBipolar ? -reference : board.unipolarLow, reference};
}
// Goes by what the board can do, not by the channel's isBipolar. The checks of the user's
// reference and bounds need this, as they run before chooseRange has settled the polarity.
tBounds getWidestRange(const tAOCaps& board, double reference)
{
    return getRange(board, reference, board.isBipolar);
}

// What the user asked for, as a conflict.
tConflictReport describeWishes(std::initializer_list<const tAttribute<double>*> attributes)
{
    // Reports the desired values rather than the coerced ones, so that the user finds the numbers
    // that were asked for.
    tConflictReport report;
    for (const tAttribute<double>* attribute : attributes)
        report.value(attribute->id, attribute->getUserDesiredValue());
    return report;
}
}

// The order matters: verifyRange settles reference, offset and polarity, and verifyLimits then
// reads them to cut the limits. The scaling reads the resulting outputRange and limits, so this
// has to succeed before buildOutputExpression. scaleForward and scaleReverse call it as well, so
// it must stay repeatable.
void tAOChannelExpert::verify(tStatus2& status)
{
    if (!isReady(status)) return;
    allocating(status.code, [&] {
        resolution.setCoercedValue(getBoard().resolutionBits, status);
        startAnew(status, isMemoryMapped);
        verifyTerminals(status);
        verifyRange(status);
        verifyLimits(status);
        const i32 mechanism = transferMechanism.getUserDesiredValue(); // not one that a verification chose
        if (isMemoryMapped.getCoercedValue(status) &&
            (mechanism == nQVBEVA100::kTransferByInterrupt || mechanism == nQVBEVA100::kTransferByDMA))
            reportConflict(kSource, status, -200169, 61, isMemoryMapped, transferMechanism);
        attributes.markAllVerified(status);
    });
}

void tAOChannelExpert::verifyTerminals(tStatus2& status)
{
    // The board's tables cannot tell the voltage at a terminal, so the user has to state it. The
    // later steps compute the range from that value.
    if (reference.isExternal(status)) {
        if (!reference.value.isSetByUser())
            kSource.report(status, -200540, 70, tReport().attribute(reference.selection));
        // The reference cannot be tied to ground and taken from a terminal at the same time.
        if (isGroundReferenceEnabled.getCoercedValue(status))
            reportConflict(kSource, status, -200974, 72, isGroundReferenceEnabled, reference.selection);
        reference.verifyTerminal(status);
    }
    if (offset.isExternal(status)) {
        if (!offset.value.isSetByUser())
            kSource.report(status, -201502, 77, tReport().attribute(offset.selection));
        offset.verifyTerminal(status);
    }
}

// --------------------------------------------------------------------------------------------------- range

// The low bound of the unipolar ranges asks for one of them, whichever holds the limits.
bool tAOChannelExpert::isRangeWanted() const
{
    // With a unipolarLow of 0, a low bound of 0 alone leaves the reference open, while -5 alone
    // asks for a certain range. A reference or a high bound asks for one in either case.
    return reference.value.isSetByUser() || rangeHigh.isSetByUser() ||
           (rangeLow.isSetByUser() && !isUnipolarWanted());
}

// A low bound left at its default does not count as a wish, even if it equals unipolarLow.
bool tAOChannelExpert::isUnipolarWanted() const
{
    return getBoard().isUnipolar && rangeLow.isSetByUser() &&
           isNearlyEqual(rangeLow.getUserDesiredValue(), kTolerance, getBoard().unipolarLow);
}

// Where the board has both polarities, the low bound decides. While the user leaves it open, both will do.
bool tAOChannelExpert::isPolarityOffered(bool bipolar) const
{
    const tAOCaps& board = getBoard();
    if (!board.isUnipolar || !board.isBipolar) return bipolar == (board.isBipolar != 0);
    // On a board with both polarities and a unipolarLow of 0, a low bound of -10 admits just
    // bipolar and one of 0 just unipolar.
    return !rangeLow.isSetByUser() || bipolar != isUnipolarWanted();
}

// Settles the reference wish first, then the offset, then checks the limits, and chooses the range
// last, since the choice needs the other three. A wanted reference takes precedence over wanted
// bounds, which are then merely checked against it.
void tAOChannelExpert::verifyRange(tStatus2& status)
{
    const tAOCaps& board = getBoard();
    if (reference.value.isSetByUser())
        applyWantedReference(status);
    else if (isRangeWanted())
        applyWantedBounds(status);
    const bool isOffsetWanted = offset.value.isSetByUser();
    // Without a wish, the first offset in the board's list applies, so that list must not be
    // empty.
    const double volts = isOffsetWanted ? offset.verifyValue(status) : board.offsets.front();
    offset.value.setCoercedValue(volts, status);

    // Tests the limits against what the board can put out at all, before they steer the choice of
    // a range.
    const tOptionalRange reach = getReach(status);
    verifyLimitAttribute(highLimit, reach, kTolerance, lowLimit.id, false, status);
    verifyLimitAttribute(lowLimit, reach, kTolerance, highLimit.id, false, status);
    // After a failure the reference may have no coerced value, and the choice below would rest on
    // it.
    if (status.code < 0) return;

    const tBounds wanted{lowLimit.getUserDesiredValue(), highLimit.getUserDesiredValue()};
    if (!isRangeWanted()) {
        // The offset is added to the converter's range, so the limits are moved back by it before
        // the comparison. With an offset of 5, limits of 0..10 need -5..5 from the converter,
        // which a board of -10..10 can give.
        if (isOffsetWanted && !tBounds{board.low, board.high}.contains(wanted.movedBy(-volts)))
            return kSource.report(status, board.hasExternalReference ? -200869 : -200870, 112,
                                  describeWishes({&lowLimit, &highLimit, &offset.value}));
        return chooseRange(board.references, volts, status);
    }
    const double wantedReference = reference.value.getCoercedValue(status);
    // The wanted range leaves one candidate, so this call merely settles the polarity and sets the
    // coerced bounds.
    chooseRange({&wantedReference, 1}, volts, status);
    if (!isOffsetWanted) {
        // An offset could help, but changes the range that the user asked for.
        const tBounds range = getRange(board, wantedReference, isBipolar);
        const auto reaches = [&](double other) { return range.movedBy(other).contains(wanted); };
        const auto found = std::ranges::find_if(board.offsets, reaches);
        // Reports when another offset of the board would reach the limits and the first one does
        // not. If none would, verifyLimits cuts the limits or refuses them.
        if (found != board.offsets.end() && *found != volts) reportUnreachableLimits(status);
    }
}

// Takes the smallest of these references with which the output reaches the limits, unipolar where it can be;
// the largest when there is none.
void tAOChannelExpert::chooseRange(std::span<const double> references, double shift, tStatus2& status)
{
    const tBounds wanted{lowLimit.getUserDesiredValue(), highLimit.getUserDesiredValue()};
    const auto reaches = [&](double volts) {
        // Reads isBipolar at the time of the call, so the loop below must set it before it
        // searches.
        return getRange(getBoard(), volts, isBipolar).movedBy(shift).contains(wanted);
    };
    auto found = references.end();
    // Unipolar goes first because its steps are finer for the same reference. The search takes the
    // first match, so references must ascend. With references 5 and 10, no offset and a
    // unipolarLow of 0, limits of 0..7 give unipolar 10, and limits of -3..4 give bipolar 5.
    for (const bool bipolar : {false, true}) {
        if (found != references.end() || !isPolarityOffered(bipolar)) continue;
        isBipolar = bipolar;
        found = std::ranges::find_if(references, reaches);
    }
    // When nothing fits, isBipolar keeps the last polarity tried, and verifyLimits deals with the
    // part of the limits that is out of reach.
    const double volts = found == references.end() ? references.back() : *found;
    const tBounds range = getRange(getBoard(), volts, isBipolar);
    reference.value.setCoercedValue(volts, status);
    // The bounds go out without the shift; verifyLimits adds the offset again for outputRange.
    rangeHigh.setCoercedValue(range.high, status);
    rangeLow.setCoercedValue(range.low, status);
}

void tAOChannelExpert::applyWantedReference(tStatus2& status)
{
    const double volts = reference.verifyValue(status);
    // The polarity is still open here, so a low bound of -5 must pass with a reference of 5 on a
    // bipolar board.
    const tBounds range = getWidestRange(getBoard(), volts);
    const auto refuse = [&](const tAttribute<double>& bound) {
        kSource.report(status, -200077, 129, describeWishes({&bound, &reference.value}));
    };
    // Bounds narrower than the reference pass, wider ones are refused: with a reference of 5, a
    // high bound of 4 is accepted and one of 10 gives -200077.
    if (rangeHigh.isSetByUser() &&
        isDefinitelyGreater(rangeHigh.getUserDesiredValue(), kTolerance, range.high))
        refuse(rangeHigh);
    if (rangeLow.isSetByUser() && isDefinitelyLess(rangeLow.getUserDesiredValue(), kTolerance, range.low))
        refuse(rangeLow);
    reference.value.setCoercedValue(volts, status);
}

// Turns the bounds into the first reference of the board whose range holds them. On an error the
// reference stays unset, and verifyRange stops on the status.
void tAOChannelExpert::applyWantedBounds(tStatus2& status)
{
    const tAOCaps& board = getBoard();
    const bool isLowWanted = rangeLow.isSetByUser(), isHighWanted = rangeHigh.isSetByUser();
    const double low = rangeLow.getUserDesiredValue(), high = rangeHigh.getUserDesiredValue();
    if (isLowWanted && isHighWanted) {
        // Written as a negation so that equal bounds and NaN are refused too.
        if (!(low < high))
            return kSource.report(status, -200082, 147,
                                  tReport().value(rangeLow.id, low).value(rangeHigh.id, high));
        if (hasFixedRange(board) && !isUnipolarWanted())
            return reportNotAllowed(kSource, status, 150, rangeLow.id, low, std::vector{board.unipolarLow});
    }
    // A low bound alone stands for both, a high one for itself.
    const tBounds wanted{isLowWanted ? low : board.unipolarLow, isHighWanted ? high : -low};
    // With references 5 and 10 on a bipolar board, a low bound of -5 alone becomes -5..5 and takes
    // 5. Bounds of -10 and 5 take 10, as the range is symmetric.
    const auto reaches = [&](double volts) { return getWidestRange(board, volts).contains(wanted); };
    const auto found = std::ranges::find_if(board.references, reaches);
    if (found != board.references.end()) {
        reference.value.setCoercedValue(*found, status);
        return;
    }

    const double largest = board.references.back();
    // Decides which bound to blame. With 10 as the largest reference, a high bound of 12 is named
    // itself; for -12 and 5 it is the low one.
    const bool isHighBeyond = isHighWanted && isDefinitelyGreater(std::abs(high), kTolerance, largest);
    const tAttribute<double>& beyond = isHighBeyond ? rangeHigh : rangeLow;
    kSource.report(status, -200077, 160,
                   tReport().outside(beyond.id, beyond.getUserDesiredValue(), -largest, largest));
}

// -------------------------------------------------------------------------------------------------- limits

// What an output of the board can have at all.
tOptionalRange tAOChannelExpert::getReach(tStatus2& status)
{
    const tAOCaps& board = getBoard();
    // An external source comes first, since its voltage rather than the board's own range then
    // decides what can be reached.
    if (reference.isExternal(status) || offset.isExternal(status))
        return {board.externalReferenceLow, board.externalReferenceHigh};
    if (hasFixedRange(board)) return {board.current->low, board.current->high};
    return {board.low, board.high};
}

void tAOChannelExpert::verifyLimits(tStatus2& status)
{
    if (status.code < 0) return;
    const double volts = reference.value.getCoercedValue(status),
                 shift = offset.value.getCoercedValue(status);
    const double low = lowLimit.getUserDesiredValue(), high = highLimit.getUserDesiredValue();
    // Limits that merely touch the range count as unreachable: with a reference of 5 and no
    // offset, limits of 5..8 are reported. This applies to a range that the user asked for;
    // otherwise the limits are cut below.
    if (isRangeWanted() && (shift + volts <= low || shift - volts >= high))
        return reportUnreachableLimits(status);

    const tOptionalRange reach = getReach(status);
    const tBounds range = getRange(getBoard(), volts, isBipolar).movedBy(shift);
    // Intersects the wanted limits with the chosen range and the reach. A bipolar range of -5..5
    // with limits of -5..8 leaves -5..5.
    const tBounds verified{std::max({low, range.low, reach.getMinimum(status)}),
                           std::min({high, range.high, reach.getMaximum(status)})};
    lowLimit.setCoercedValue(verified.low, status);
    highLimit.setCoercedValue(verified.high, status);
    // An empty intersection is an error; a single value, with both ends equal, is accepted.
    if (verified.high < verified.low)
        return kSource.report(status, -200082, 205, describeWishes({&highLimit, &lowLimit, &offset.value}));
    // Kept for the scaling: outputRange gives the width of a code, limits what the limiter lets
    // through. Both include the offset and are replaced on success alone.
    outputRange = {range.low, range.high};
    limits = {verified.low, verified.high};
}

// The limits lie where the range that the user asked for does not reach.
void tAOChannelExpert::reportUnreachableLimits(tStatus2& status)
{
    struct tCodes {
        i32 byReference, byBounds;
    };
    constexpr tCodes kWithOffset{-200866, -200871}, kOffsetMayHelp{-200867, -200872},
        kWithoutOffset{-200868, -200873};
    // The user's own offset takes precedence. Otherwise the message depends on whether the board
    // has terminals for an external offset, which could still bring the limits into range.
    const tCodes codes = offset.value.isSetByUser()            ? kWithOffset
                         : !getBoard().externalOffsets.empty() ? kOffsetMayHelp
                                                               : kWithoutOffset;
    tConflictReport report = describeWishes({&lowLimit, &highLimit});
    // Names just the wishes that the user expressed, as coerced values or defaults are no part of
    // the conflict.
    for (const tAttribute<double>* wish : {&reference.value, &rangeHigh, &rangeLow, &offset.value})
        if (wish->isSetByUser()) report.value(wish->id, wish->getUserDesiredValue());
    kSource.report(status, reference.value.isSetByUser() ? codes.byReference : codes.byBounds, 232, report);
}
}
