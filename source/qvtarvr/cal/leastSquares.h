// Lines and cubics through measured points.
#pragma once

#include "platform/crt/types.h"

#include <array>
#include <span>

namespace nQVUJR100 {
struct tLine {
    double slope, intercept;
};
// Through points of at least two different x; else the numbers are not finite. The residual is the mean
// squared distance in y.
tLine linearFit(std::span<const double> x, std::span<const double> y, double* residual = nullptr);

using tPolynomial = std::array<double, 4>; // coefficients, the constant first
tPolynomial polynomialFit(std::span<const double> x, std::span<const double> y);
double evaluate(const tPolynomial& polynomial, double x);
}
