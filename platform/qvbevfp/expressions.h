// From raw samples to the user's units and back: expressions that channel experts hold by value and link.
#pragma once

#include "platform/qvbevfp/names.h"
#include "platform/qvvoskp/tControlOperation.h"

#include <vector>

namespace nQVFENQ200 {
enum tRawDataType : u32 { kRawU16 = 3, kRawI16 = 4, kRawU32 = 5, kRawI32 = 6 };

// Setters only store. An expression without an input gives 0.
class iInputExpression {
public:
    virtual ~iInputExpression() = default;
    virtual double evaluate(const u8* scan) const = 0;
};
class tInputDataSpecification : public iInputExpression { // innermost: one raw sample
public:
    double evaluate(const u8* scan) const override;
    u32 getStreamPrimitiveID() const { return streamPrimitiveID; }
    void setStreamPrimitiveID(u32 runtimeID) { streamPrimitiveID = runtimeID; }
    u32 getByteOffset() const { return byteOffset; }
    void setByteOffset(u32 offset) { byteOffset = offset; }
    u32 getDataType() const { return dataType; }
    void setDataType(u32 rawDataType) { dataType = rawDataType; }

private:
    u32 streamPrimitiveID = nQVDOSK100::kNoRuntimeID;
    u32 byteOffset = 0;
    u32 dataType = 0;
};
class tInputPolynomialScaleExpression : public iInputExpression { // sum of c[k] * x^k
public:
    double evaluate(const u8* scan) const override;
    void setScalingValues(const std::vector<double>& c) { coefficients = c; }
    void setInputPtr(iInputExpression* expression) { input = expression; }

private:
    std::vector<double> coefficients;
    iInputExpression* input = nullptr;
};
class tInputPieceWisePolynomialScaleExpression
    : public iInputExpression { // piece i from breakpoint i upwards
public:
    double evaluate(const u8* scan) const override;
    void setScalingValues(const std::vector<std::vector<double>>& polynomials,
                          const std::vector<double>& breakpointsOfPieces)
    {
        pieces = polynomials;
        breakpoints = breakpointsOfPieces;
    }
    void setInputPtr(iInputExpression* expression) { input = expression; }

private:
    std::vector<std::vector<double>> pieces;
    std::vector<double> breakpoints;
    iInputExpression* input = nullptr;
};
class tInputLinearScaleExpression : public iInputExpression {
public:
    double evaluate(const u8* scan) const override;
    void setScalingValues(double newFactor, double newOffset)
    {
        factor = newFactor;
        offset = newOffset;
    }
    void setInputPtr(iInputExpression* expression) { input = expression; }

private:
    double factor = 1, offset = 0;
    iInputExpression* input = nullptr;
};
class tInputSubtractExpression : public iInputExpression {
public:
    double evaluate(const u8* scan) const override;
    void setMinuendPtr(iInputExpression* expression) { minuend = expression; }
    void setSubtrahendPtr(iInputExpression* expression) { subtrahend = expression; }

private:
    iInputExpression *minuend = nullptr, *subtrahend = nullptr;
};

// Output runs the other way: from the head, which gets the user's value, to the end, which stores the sample.
class iOutputExpression {
public:
    virtual ~iOutputExpression() = default;
    virtual void write(double value, u8* scan, tStatus2& status) const = 0;
};
class tOutputLimitVerifyingExpression : public iOutputExpression { // head
public:
    // Outside the scaled limits a value is refused, inside them it is clipped to the coerced limits.
    void write(double value, u8* scan, tStatus2& status) const override;
    void setScaledLimits(double min, double max)
    {
        scaledMin = min;
        scaledMax = max;
    }
    void setCoercedScaledLimits(double min, double max)
    {
        coercedMin = min;
        coercedMax = max;
    }
    void setOutputPtr(iOutputExpression* expression) { output = expression; }

private:
    double scaledMin = 0, scaledMax = 0, coercedMin = 0, coercedMax = 0;
    iOutputExpression* output = nullptr;
};
class tOutputLinearScaleExpression : public iOutputExpression {
public:
    void write(double value, u8* scan, tStatus2& status) const override;
    void setScalingValues(double newSlope, double newIntercept)
    {
        slope = newSlope;
        intercept = newIntercept;
    }
    void setOutputPtr(iOutputExpression* expression) { output = expression; }

private:
    double slope = 1, intercept = 0;
    iOutputExpression* output = nullptr;
};
class tOutputPolynomialScaleExpression { // kept beside the chain
public:
    void setScalingValues(std::vector<double> c) { coefficients = std::move(c); }

private:
    std::vector<double> coefficients;
};
class tOutputDataSpecification : public iOutputExpression { // end: rounds to nearest, saturates, stores
public:
    void write(double value, u8* scan, tStatus2& status) const override;
    void setStreamPrimitiveID(u32 runtimeID) { streamPrimitiveID = runtimeID; }
    void setByteOffset(u32 offset) { byteOffset = offset; }
    void setDataType(u32 rawDataType) { dataType = rawDataType; }

private:
    u32 streamPrimitiveID = nQVDOSK100::kNoRuntimeID;
    u32 byteOffset = 0;
    u32 dataType = 0;
};

// Null: the channel delivers no data. Providers only ever write 1 to `changed`: clear it first.
class iInputProviderExpert : public virtual tObject {
public:
    QV_CLASS_ID(iInputProviderExpert, tObject)
    virtual iInputExpression* getScaledInputExpression(u32& changed, tStatus2& status) = 0;
};
class iOutputProviderExpert : public virtual tObject {
public:
    QV_CLASS_ID(iOutputProviderExpert, tObject)
    virtual iOutputExpression* getOutputExpression(u32& changed, tStatus2& status) = 0;
};

// Samples a channel that hold one second, within limits; a rate that is unknown passes 0.
u32 getDefaultContinuousBufferSize(double rate, tStatus2& status);
}
