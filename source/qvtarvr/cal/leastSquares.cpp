/*
 * Fits lines and cubics to points by least squares and evaluates the cubics. A line comes in
 * closed form from sums over the points, a cubic from rotations followed by back substitution.
 * Both fits loop over x, so y needs at least as many values.
 */
#include "source/qvtarvr/cal/leastSquares.h"

#include <cmath>

namespace nQVUJR100 {
tLine linearFit(std::span<const double> x, std::span<const double> y, double* residual)
{
    const auto count = static_cast<double>(x.size());
    double sumX = 0.0, sumXX = 0.0, sumY = 0.0, sumXY = 0.0;
    for (std::size_t i = 0; i < x.size(); ++i) {
        sumX += x[i];
        sumXX += x[i] * x[i];
        sumY += y[i];
        sumXY += x[i] * y[i];
    }
    // For the points (0, 1) and (1, 3) this is 1 / (1 - 2) = -1, which gives slope 2 and intercept
    // 1.
    const double scale = 1.0 / (sumX * sumX - count * sumXX);
    const tLine line{(sumY * sumX - sumXY * count) * scale, (sumXY * sumX - sumY * sumXX) * scale};
    if (!residual) return line;
    double sum = 0.0;
    for (std::size_t i = 0; i < x.size(); ++i) sum += std::pow(line.slope * x[i] + line.intercept - y[i], 2);
    *residual = sum / count;
    return line;
}

// Each point is an equation for the coefficients. Rotations fold it into a triangle of four equations, which
// keeps more digits than sums of powers would.
tPolynomial polynomialFit(std::span<const double> x, std::span<const double> y)
{
    constexpr std::size_t kCount = std::tuple_size_v<tPolynomial>, kRightSide = kCount;
    using tEquation = std::array<double, kCount + 1>;
    std::array<tEquation, kCount> triangle{};

    for (std::size_t i = 0; i < x.size(); ++i) {
        tEquation point{1.0, x[i], x[i] * x[i], x[i] * x[i] * x[i], y[i]};
        for (std::size_t j = 0; j < kCount; ++j) {
            // Nothing to rotate away; with an empty diagonal the length would also be 0 and the
            // division 0 / 0.
            if (point[j] == 0.0) continue;
            const double length = std::hypot(triangle[j][j], point[j]);
            // Chosen so that point[j] vanishes: a diagonal of 3 and a point of 4 give length 5,
            // sine 0.8 and cosine 0.6, then a diagonal of 5 and a point of 0.
            const double sine = point[j] / length, cosine = triangle[j][j] / length;
            for (std::size_t k = j; k <= kRightSide; ++k) {
                const double old = triangle[j][k];
                triangle[j][k] = sine * point[k] + cosine * old;
                point[k] = cosine * point[k] - sine * old;
            }
        }
    }

    tPolynomial polynomial{};
    // Solves from the last coefficient up. It takes four different x, or a diagonal element is
    // zero or close to it.
    for (std::size_t k = kCount; k-- > 0;) {
        double rest = triangle[k][kRightSide];
        for (std::size_t m = k + 1; m < kCount; ++m) rest -= triangle[k][m] * polynomial[m];
        polynomial[k] = rest / triangle[k][k];
    }
    return polynomial;
}

double evaluate(const tPolynomial& polynomial, double x)
{
    return polynomial[0] + x * (polynomial[1] + x * (polynomial[2] + x * polynomial[3]));
}
}
