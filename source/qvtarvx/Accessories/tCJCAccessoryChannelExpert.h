// A channel on an accessory with a cold-junction sensor: knows which channel measures the sensor, and how the
// sensor is described. All else is the board's channel.
#pragma once

#include "platform/qvbevfp/attributeIDs.h"
#include "platform/qvbevfp/expressions.h"
#include "source/qvtarvx/tChannelExpert.h"

namespace nQVUJX100 {
struct tAccessoryChannel;

// Sits between the user and the board's channel in two roles: as an input provider it repeats the
// board's expression, and as an attribute provider it lets a range initializer reach the
// attributes below.
class tCJCAccessoryChannelExpert : public tChannelExpert,
                                   public virtual nQVFENQ200::iInputProviderExpert,
                                   public nQVJUV200::iAttributeProvider {
public:
    // Besides its own class, names the one interface that queryInterface answers for.
    QV_OBJECT(tCJCAccessoryChannelExpert, nQVFENQ200::iInputProviderExpert)
    void applyDefaults(const tAccessoryChannel* entry, const tWString& sensorChannel, tStatus2& status);
    // Called for each channel from the device expert's compile.
    void fetchInputExpression(tStatus2& status);

    iAttribute* queryChannelAttributePtr(i32 id, const tWString& channel, tStatus2& status) override;
    iAttribute* queryChannelAttributePtr(i32 id, tStatus2& status) override;
    void exportChannelAttributes(iObjectWriter& writer, tStatus2& status) override;
    tObject* queryInterface(const tClass& type, tStatus2& status) override;
    // The attributes here are not kept per channel name, so this form finds nothing.
    iAttribute* getAttributePtr(i32, const tWString&, tStatus2&) override { return nullptr; }
    iAttribute* getAttributePtr(i32 id, tStatus2& status) override;
    nQVFENQ200::iInputExpression* getScaledInputExpression(u32& changed, tStatus2& status) override;

private:
    tTextAttribute sensorChannelName{nQVBEVA100::kColdJunctionChannel};
    tAttribute<i32> coldJunctionSource{nQVBEVA100::kColdJunctionSource};
    tTextAttribute sensorRanges{nQVBEVA100::kColdJunctionSensor}; // class that gives the sensor its defaults
    tAttribute<i32> coldJunctionCapability{nQVBEVA100::kColdJunctionCapability}, attribute12218{12218};
    tAttribute<std::vector<double>> attribute12220{12220}, attribute12219{12219};
    // Setting owners, lookup by id and export all run over this list. An attribute added above but
    // not here would have no owner and could not be found. The pointers refer to members of this
    // very object, so a member-by-member copy would point into the original.
    iAttribute* const attributes[7] = {&sensorChannelName,      &coldJunctionSource, &sensorRanges,
                                       &coldJunctionCapability, &attribute12218,     &attribute12220,
                                       &attribute12219};

    // Null until fetchInputExpression has found a provider.
    nQVFENQ200::iInputExpression* inputExpression = nullptr; // the board channel's
    // Written by the provider together with the expression, and handed out with it.
    u32 inputChanged = 0;
};
}
