/*
 * Checks that an observable attribute tells its observer of a change and that the observer can
 * refuse it through the status. The observer records each pair of old and new value, which the
 * test compares with the values it set.
 */
#include "platform/qvbevfp/userAttributes.h"

#include <gtest/gtest.h>

namespace {
// Takes values up to 5.
struct tCeiling : nQVJUV200::iAttributeObserver {
    void onAttributeChanged(const iAttribute* previous, iAttribute* attribute, tStatus2& status) override
    {
        // The cast to a reference throws std::bad_cast if the attribute does not hold a double.
        const auto valueOf = [](const iAttribute* each) {
            return dynamic_cast<const tAttribute<double>&>(*each).getUserDesiredValue();
        };
        // Recorded before the limit is checked, so the refused 7 is in the list too.
        changes.push_back({valueOf(previous), valueOf(attribute)});
        if (valueOf(attribute) > 5) status.code = -200077;
    }
    std::vector<std::pair<double, double>> changes;
};

TEST(UserAttributes, tellTheirObserverWhichMayRefuse)
{
    tCeiling ceiling;
    nQVTEQ100::tTask task;
    tStatus2 status;
    tAttributeObservable<double> attribute;
    attribute.observer = &ceiling;
    attribute.setDefaultValue(1.0, status);

    // The second 3 changes nothing and is not reported. The 7 is refused, which leaves the
    // attribute at 3.
    for (const double value : {3.0, 3.0, 7.0}) nQVTEQ100::setAttribute(task, &attribute, value, status);
    EXPECT_EQ(status.code, -200077);
    EXPECT_EQ(ceiling.changes, (std::vector<std::pair<double, double>>{{1, 3}, {3, 7}}));
    EXPECT_EQ(attribute.getUserDesiredValue(), 3.0);
    EXPECT_EQ(attribute.getCoercedValue(status), 3.0);
}
}
