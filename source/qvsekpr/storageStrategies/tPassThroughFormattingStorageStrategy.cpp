/*
 * Picks one collected coefficient by an attribute of the context, scales it and hands the
 * formatted value to the storage. storeData gets its numbers through getCoefficients, and an error
 * from there or from reading the attribute ends the work before anything is stored. No state is
 * kept between calls.
 */
#include "source/qvsekpr/storageStrategies/tPassThroughFormattingStorageStrategy.h"

#include "includes/qvhavr/tErrorSource.h"
#include "source/qvtarvr/cal/tCalibrationDataMap.h"
#include "source/qvtarvr/cal/values.h"

namespace nQVSEKPR4UJR100 {
static constexpr tErrorSource kSource{
    "source/qvsekpr/storageStrategies/tPassThroughFormattingStorageStrategy"};

// They are the first or the second value of the context's data.
void tPassThroughFormattingStorageStrategy::getCoefficients(const tCalibrationContext& context,
                                                            tCalibrationDataMap& data,
                                                            std::vector<double>& coefficients,
                                                            tStatus2& status)
{
    tCalibrationDataMap::tValues values;
    data.getValuesForKey(context, values, status);
    if (status.code < 0) return;
    // An empty first value falls through to the second, and the first one present decides alone.
    // If it cannot be converted, the error stays in status, the second is not tried and
    // coefficients keeps what it had.
    for (std::size_t i = 0; i < values.size() && i < 2; ++i) {
        if (!values[i].get()) continue;
        auto found = fromValue<std::vector<double>>(values[i], status);
        if (status.code >= 0) coefficients = std::move(found);
        return;
    }
    kSource.report(status, -225349, 142);
}

void tPassThroughFormattingStorageStrategy::storeData(const tCalibrationContext& context,
                                                      tCalibrationDataMap& data,
                                                      nQVSEK110::iCalibrationStorage* to, tStatus2& status)
{
    constexpr i32 kCoefficientAttribute = 10717;
    constexpr struct {
        i32 coefficient;
        std::size_t index;
        u32 lineWhenMissing;
    } kCoefficients[] = {{14684, 1, 85}, {14685, 0, 99}};

    allocating(status.code, [&] {
        std::vector<double> coefficients;
        getCoefficients(context, data, coefficients, status);
        const i32 wanted = context.getI32Attribute(kCoefficientAttribute, status);
        if (status.code < 0) return;
        // 14684 takes index 1 and 14685 index 0. With coefficients {0.5, 2.0}, 14684 stores the
        // scaled 2.0; with {0.5} alone it reports -50150. Another attribute value matches no row
        // and ends in -50003.
        for (const auto& [coefficient, index, lineWhenMissing] : kCoefficients) {
            if (coefficient != wanted) continue;
            if (index >= coefficients.size()) return kSource.report(status, -50150, lineWhenMissing);
            const double scaled = scale(coefficients[index], context, status);
            return to->storeValue(context, format(scaled, context, status), status);
        }
        kSource.report(status, -50003, 110);
    });
}
}
