// The layers of a channel: each is given its parent, the layer nearer to the hardware, when it is
// initialised, and learns its child, the layer nearer to the user, later. Attributes are looked for towards
// the hardware.
#pragma once

#include "includes/qvjuv/tAttribute.h"
#include "includes/qvjuv/tOptionalRange.h"
#include "platform/qvbevfp/iChannelExpert.h"

namespace nQVUJX100 {
using nQVJUV200::iChannelExpert;

class tChannelExpert : public iChannelExpert {
public:
    virtual void initialize(const tWString& newName, iTaskFacade* newTask, iChannelExpert* newParent,
                            tStatus2& status);
    // The part of this layer that answers the interface; null: it has none.
    virtual tObject* queryInterface(const tClass& type, tStatus2& status) = 0;

    void setChildChannelExpert(iChannelExpert* newChild, tStatus2&) override { child = newChild; }
    tObject* queryChannelExpertInterfaceChainToParent(const tClass& type, tStatus2& status) override;
    tObject* queryChannelExpertInterfaceChainToChild(const tClass& type, tStatus2& status) override;

    void addChannelNameToStatus(tStatus2& status) const; // to an error that names no channel yet
    const tWString& getName() const { return name; }

protected:
    // Gives an attribute the value that the expert has derived. While the task runs, an attribute refuses
    // even the value that it has.
    template <class T> static void derive(tAttribute<T>& attribute, const T& value, tStatus2& status)
    {
        if (attribute.getState() != nQVJUV200::kSetByExpert || attribute.getUserDesiredValue() != value)
            attribute.setValue(nQVJUV200::kSetByExpert, value, status);
    }

    tWString name;
    iTaskFacade* task = nullptr;
    iChannelExpert* child = nullptr;
    iChannelExpert* parent = nullptr;
};

// The place of a channel's layer in the chain of scalings between the hardware's values and the user's.
class tChannelExpertScaler : public virtual nQVJUV200::iChannelExpertScaler {
public:
    QV_CLASS_ID(tChannelExpertScaler, nQVJUV200::iChannelExpertScaler)
    enum tDirection : u32 {
        kToUser = 0,       // through this layer and on to the user
        kToHardware = 1,   // back through this layer and on to the hardware
        kFromHardware = 2, // a hardware value, as this layer gives it on
        kFromUser = 3,     // a user's value, as this layer gives it on
    };

    double scale(double value, u32 selector, u32 direction, u32 p3, u32* indicator,
                 tStatus2& status) override;

protected:
    virtual double scaleForward(double value, u32 selector, u32 p3, u32* indicator, tStatus2& status) = 0;
    virtual double scaleReverse(double value, u32 selector, u32 p3, u32* indicator, tStatus2& status) = 0;
    virtual iChannelExpertScaler* findNextScaler(tStatus2& status) = 0;
    void attachPreviousScaler(iChannelExpert* parent, tStatus2& status);
    iChannelExpertScaler* getNextScaler(tStatus2& status); // looked for once, at its first use

private:
    iChannelExpertScaler* previous = nullptr;
    iChannelExpertScaler* next = nullptr;
    bool isNextResolved = false;
};

// A channel that scales, and so can tell whether a limit in the user's units fits the hardware.
class tScalingChannelExpert : public tChannelExpert, public tChannelExpertScaler {
public:
    QV_CLASS_ID(tScalingChannelExpert, tChannelExpertScaler)
    void initialize(const tWString& newName, iTaskFacade* newTask, iChannelExpert* newParent,
                    tStatus2& status) override;
    tObject* queryInterface(const tClass& type, tStatus2& status) override;

protected:
    iChannelExpertScaler* findNextScaler(tStatus2& status) override;

    // Reports a limit outside the range, in the user's units. Where scaling turns the range round, the report
    // names the other limit of the pair.
    void verifyLimitAttribute(tAttribute<double>& limit, const tOptionalRange& range, double tolerance,
                              i32 oppositeID, bool isInput, tStatus2& status);
};

// Reports a value outside the scaled range. The bounds are those before scaling; the indicator is not 0 when
// scaling turned them round.
struct tScaledLimits {
    double low, high;        // in the user's units
    double minimum, maximum; // before scaling
    u32 indicator = 0;
};
void reportLimitAgainstScale(tAttribute<double>& limit, double value, const tScaledLimits& limits,
                             iChannelExpert* channel, bool isInput, tStatus2& status);
}
