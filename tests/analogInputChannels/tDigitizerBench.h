// The channels of an analog-input task without the rest of it: nothing is deployed.
//
//     tDigitizerBench bench(0x70B8);
//     tAIChannelExpert& channel = bench.add(u"ai0");
//     bench.set(channel, kMaximum, 1.0);
//     EXPECT_EQ(bench.build(), 0);
#pragma once

#include "platform/qvbevfp/tTask.h"
#include "source/qvtarvx/ai/tAIDigitizerSubExpert.h"
#include "tests/support/tSimulatedTime.h"

using namespace nQVUJX100;

// Add channels, set their attributes, then build. add(), set() and build() clear the status first,
// so it tells about the last of these calls only.
struct tDigitizerBench : tSimulatedTime {
    // The product must be in the table, because the result of the search is dereferenced at once.
    explicit tDigitizerBench(u32 productID) : tDigitizerBench(*findRecord(productID)) {}
    // The record is kept by reference and must outlive the bench.
    explicit tDigitizerBench(const tDeviceCapabilityRecord& record) : record(record)
    {
        attributes.initialize(&task, tAIDeviceExpertAttributeHash, status);
        const tAIChannelSite site{.task = &task, .board = &record, .deviceName = &deviceName};
        digitizer = std::make_unique<tAIDigitizerSubExpert>(site, std::make_shared<tHolqObject>(), attributes,
                                                            status);
        EXPECT_EQ(status.code, 0) << status.getFile() << ' ' << status.getLine();
    }

    // The name is the physical channel's unless another one is given.
    tAIChannelExpert* add(const tWString& input, const tWString& name = {})
    {
        const nQVJUV200::tPhysicalChannelConfiguration configuration({input}, 1, deviceName, {});
        status.clear();
        return digitizer->createChannelExpert(name.empty() ? input : name, configuration, nullptr, status);
    }
    template <class T> i32 set(tAIChannelExpert* channel, i32 id, const T& value)
    {
        status.clear();
        auto* const attribute =
            castToAttributeChecked<tAttribute<T>>(channel->queryChannelAttributePtr(id, status), status);
        // Without an attribute of this id and type nothing is set, and the returned code has to
        // tell.
        if (attribute) attribute->setValue(nQVJUV200::kSetByUser, value, status);
        return status.code;
    }
    template <class T> T get(tAIChannelExpert* channel, i32 id)
    {
        // A status of its own, so that a query does not overwrite what the last build left in
        // status.
        tStatus2 scratch;
        auto* const attribute =
            castToAttributeChecked<tAttribute<T>>(channel->queryChannelAttributePtr(id, scratch), scratch);
        EXPECT_NE(attribute, nullptr) << id;
        return attribute ? attribute->getCoercedValue(scratch) : T{};
    }
    i32 build(const tAIScanListRequest& request = {})
    {
        status.clear();
        // The result replaces the former scan even when the list is refused.
        scan = digitizer->buildScanList(request, status);
        return status.code;
    }

    static const tDeviceCapabilityRecord* findRecord(u32 productID)
    {
        i32 code = 0;
        return findCapabilityRecord(productID, code);
    }

    tStatus2 status;
    nQVTEQ100::tTask task;
    const tDeviceCapabilityRecord& record;
    const tWString deviceName = u"Dev1";
    tTARVAttributeMap attributes;
    // Declared after the task, the name and the attributes that it works with, so that it is
    // destroyed before them.
    std::unique_ptr<tAIDigitizerSubExpert> digitizer;
    tAIScan scan;
};
