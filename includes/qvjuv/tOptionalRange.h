// Doubles that may be unknown, alone and as the bounds of a range. To read an unknown one is an error.
#pragma once

#include "includes/qvhavr/tErrorSource.h"

#include <optional>

class f64k {
public:
    f64k() = default;
    f64k(double value) : value(value) {}

    bool isKnown() const { return value.has_value(); }
    double get(tStatus2& status) const
    {
        constexpr tErrorSource kSource{"f64k"};
        if (!value) kSource.report(status, -213706, 53);
        return status.code < 0 ? 0.0 : *value;
    }
    double valueOr(double other) const { return value.value_or(other); }
    bool operator==(const f64k&) const = default;

private:
    std::optional<double> value;
};

class tOptionalRange {
public:
    tOptionalRange() = default;
    tOptionalRange(double minimum, double maximum) : minimum(minimum), maximum(maximum) {}

    double getMinimum(tStatus2& status) const { return minimum.get(status); }
    double getMaximum(tStatus2& status) const { return maximum.get(status); }
    void setFirst(double value, tStatus2& status)
    {
        if (status.code >= 0) minimum = value;
    }
    void setSecond(double value, tStatus2& status)
    {
        if (status.code >= 0) maximum = value;
    }
    // An unknown minimum is open; an unknown maximum excludes every value.
    bool contains(double value, const tStatus2& status) const
    {
        if (status.code < 0 || !maximum.isKnown()) return false;
        return maximum.valueOr(0) >= value && !(minimum.isKnown() && minimum.valueOr(0) > value);
    }
    bool excludes(double value, const tStatus2& status) const
    {
        return status.code >= 0 && !contains(value, status);
    }
    bool isKnown() const { return minimum.isKnown() && maximum.isKnown(); }
    bool operator==(const tOptionalRange&) const = default;
    double span(tStatus2& status) const { return getMaximum(status) - getMinimum(status); }

private:
    f64k minimum, maximum;
};

// Where the value lies in the first range, in the second: both ends of one fall on those of the other.
inline double mapValueBetweenRanges(double value, const tOptionalRange& from, const tOptionalRange& to,
                                    tStatus2& status)
{
    const double fromMinimum = from.getMinimum(status), toMinimum = to.getMinimum(status);
    const double scaled = to.span(status) * (value - fromMinimum) / from.span(status); // exact at both ends
    return status.code < 0 ? 0.0 : scaled + toMinimum;
}
