// Tells the framework what kind of board a device of the configuration store is.
#pragma once

#include "platform/qvfuxp/tDigDeviceCapabilities.h"
#include "platform/qvtwelp/deviceCapabilities.h"

struct tDeviceCapabilityRecord;

namespace nQVUJR100 {
class tRUMXDeviceCapabilities : public nQVRUMX000::tBaseDeviceCapabilities,
                                public nQVFUX100::tDigDeviceCapabilities {
public:
    QV_OBJECT(tRUMXDeviceCapabilities, nQVRUMX000::tBaseDeviceCapabilities, nQVFUX100::tDigDeviceCapabilities)

    using nQVFUX100::tDigDeviceCapabilities::initialize;
    void initialize(iTaskFacade* task, IholqObjectEZPtr device, tStatus2& status) override;

    u32 getFirstDigitalFlag() override { return firstDigitalFlag; }
    u32 getSecondDigitalFlag() override { return secondDigitalFlag; }
    u32 getProductID() override { return productID; }
    u32 getChainWord() override { return chainWord; }
    double getCounterValue() override { return counterValue; }
    u32 getTrue() override { return 1; }
    u32 getFalseA() override { return 0; }
    u32 getFalseB() override { return 0; }
    u32 getFalseC() override { return 0; }

    // Boards of this family do not support these questions.
    u32 getRefusedA(tStatus2& status) override;
    u32 getRefusedB(tStatus2& status) override;
    std::string getRefusedName(tStatus2& status) override;
    double getRefusedValueA(tStatus2& status) override;
    double getRefusedValueB(tStatus2& status) override;
    double getRefusedValueC(tStatus2& status) override;

private:
    void take(const tDeviceCapabilityRecord& record);
    void takeDigitalKind(u32 kind);

    u32 firstDigitalFlag = 0;
    u32 secondDigitalFlag = 1;
    u32 productID = 0;
    u32 chainWord = 0;
    double counterValue = 0.0;
};
}
