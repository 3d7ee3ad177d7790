/*
 * Passes storing and coefficient requests on to a delegate whose class the context names, and
 * converts values for storage. findDelegate makes a delegate when its class is first asked for,
 * sets it up with this strategy's driver and owner link, and keeps it in delegates for later
 * calls, so initialize has to come first. scale and format work from the context alone and touch
 * no members.
 */
#include "source/qvsekpr/storageStrategies/tBaseScalingStorageStrategy.h"

#include "includes/qvhavr/tErrorSource.h"
#include "source/qvsekpr/tNamedObject.h"
#include "source/qvtarvr/cal/procedureAttributes.h"
#include "source/qvtarvr/cal/tCalibrationContext.h"
#include "source/qvtarvr/cal/values.h"

namespace nQVSEKPR4UJR100 {
using namespace nQVSEK110;

static constexpr tErrorSource kSource{"source/qvsekpr/storageStrategies/tBaseScalingStorageStrategy"};

void tBaseScalingStorageStrategy::initialize(tDriverProxy* device, tStatus2& status)
{
    if (status.code < 0) return;
    if (!device) return kSource.report(status, -50150, 74);
    board.open(*device, status);
    board.getInterface<iCalibrationInfoProvider>(status); // a board without one has no such storage
}

// ----------------------------------------------------------------------------------------------- delegates

void tBaseScalingStorageStrategy::storeData(const tCalibrationContext& context, tCalibrationDataMap& data,
                                            iCalibrationStorage* to, tStatus2& status)
{
    if (auto* const delegate = findDelegate(context, status)) delegate->storeData(context, data, to, status);
}

void tBaseScalingStorageStrategy::getCoefficients(const tCalibrationContext& context,
                                                  tCalibrationDataMap& data,
                                                  std::vector<double>& coefficients, tStatus2& status)
{
    if (auto* const delegate = findDelegate(context, status))
        delegate->getCoefficients(context, data, coefficients, status);
}

// This class takes no owner. A class that is to serve as a delegate has to override this, since
// findDelegate calls it on each new one and gives up on an error.
void tBaseScalingStorageStrategy::setOwner(tBaseScalingStorageStrategy*, tStatus2& status)
{
    kSource.report(status, -50150, 182);
}

// Null on an error.
tBaseScalingStorageStrategy* tBaseScalingStorageStrategy::findDelegate(const tCalibrationContext& context,
                                                                       tStatus2& status)
{
    tBaseScalingStorageStrategy* found = nullptr;
    kSource.allocating(status, 145, [&] {
        const tWString className = context.getWStringAttribute(kDelegateClass, status);
        if (status.code < 0) return;
        // Delegates are kept by class name, so contexts that name the same class share one object
        // and its state.
        const auto known = delegates.find(className);
        if (known != delegates.end()) {
            found = known->second.get();
            return;
        }
        auto made = createNamed<tBaseScalingStorageStrategy>(className, status);
        if (!made) return;
        made->initialize(board.getDriver(), status);
        made->setOwner(this, status);
        // A delegate enters the map once both calls above have succeeded. Otherwise it is
        // destroyed with made, and the next request tries afresh. The map owns it, and callers get
        // a plain pointer.
        if (status.code >= 0) found = delegates.emplace(className, std::move(made)).first->second.get();
    });
    return found;
}

// ---------------------------------------------------------------------------------------------- conversions

double tBaseScalingStorageStrategy::scale(double value, const tCalibrationContext& context, tStatus2& status)
{
    constexpr i32 kPolynomial = 10754;
    std::vector<double> polynomial;
    context.getDoubleVectorAttribute(kPolynomial, polynomial, status);
    double scaled = 0.0;
    // Coefficients run from the lowest power up: 1, 2, 3 at value 2 give 1 + 4 + 12 = 17. An empty
    // polynomial gives 0.0, not the value itself.
    for (std::size_t power = 0; power < polynomial.size(); ++power)
        scaled += polynomial[power] * std::pow(value, power);
    return scaled;
}

// What has no whole part of 64 bits becomes the lowest one.
static i64 getWholePart(double value)
{
    constexpr double kEnd = 0x1p63;
    // 2^63 is a double but one more than the largest i64, hence >= below and < above. A cast from
    // outside this range would be undefined. NaN fails both comparisons and so takes the lowest
    // number too.
    return value >= -kEnd && value < kEnd ? static_cast<i64>(value) : std::numeric_limits<i64>::min();
}

nQVBIM100::tValuePtr tBaseScalingStorageStrategy::format(double value, const tCalibrationContext& context,
                                                         tStatus2& status)
{
    constexpr i32 kStorageType = 10755;
    // Integers go through 64 bits because casting a double straight to a type too small for it is
    // undefined. From there the low bits are kept: 70000.7 becomes 70000 and then 4464 as u16, and
    // -1.5 becomes -1 and then 255 as u8. The lowest i64 ends up as 0 in each of the integer types
    // below.
    const i64 whole = getWholePart(value);
    const i32 type = context.getI32Attribute(kStorageType, status);
    if (status.code < 0) return {};
    switch (type) {
    case 14697: return toValue(static_cast<u8>(whole), status);
    case 14698: return toValue(static_cast<u16>(whole), status);
    case 14699: return toValue(static_cast<i16>(whole), status);
    case 14700:
    case 14701: return toValue(static_cast<u32>(whole), status);
    case 14702: return toValue(static_cast<i32>(whole), status);
    // Takes the value itself, not its whole part, so the fraction survives to float precision.
    case 14703: return toValue(static_cast<float>(value), status);
    }
    kSource.report(status, -50003, 240);
    return {};
}
}
