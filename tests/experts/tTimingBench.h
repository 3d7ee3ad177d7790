// A timing expert of analog input without the channels around it, on a task that runs nothing.
#pragma once

#include "includes/qvhavr/toInteger.h"
#include "objects/codegen/qvujr/qvtarvx/initializerFor.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "source/qvtarvx/tTimingExpert.h"
#include "source/qvtarvx/taskTriggers.h"
#include "tests/support/tDrivenBoard.h"
#include "tests/support/tKeepingTask.h"

#include <gtest/gtest.h>

// Gives tests a timing expert with its triggers on a simulated board and a task that only keeps
// what it is told. The expert and the trigger experts work with pointers to the task and the
// terminals, so these sit in a base class that is built first and destroyed last. Tests set
// attributes by id, call one of the verify methods and read coerced values, the clock or the
// task's routes and settings. The verify methods, get and set clear the shared status first, so a
// code must be read before the next of these calls.
struct tTimingSurroundings { // outlive the expert, which gives its ids back to the task
    tDrivenBoard board;
    tKeepingTask<nQVUJR100::tAnalogTriggerSettings> task;
    std::unique_ptr<nQVWEV220::iTerminalUtilities> terminals;
};

struct tTimingBench : tTimingSurroundings, nQVUJX100::tTimingExpert {
    explicit tTimingBench(const tModel& model = kModelQ318) : tTimingSurroundings{tDrivenBoard(model), {}, {}}
    {
        const tDeviceCapabilityRecord* const record = findCapabilityRecord(model.productID, status.code);
        terminals.reset(nQVWEV220::tTerminalUtilitiesFactory::createTerminalUtilities(0, {}, status));
        initializeTiming({&task, std::make_shared<tHolqObject>(), terminals.get(), kDevice, record},
                         nQVUJX100::tAIConversionLevelTimingExpertAttributeHash, u"ai/SampleClock", status);
        const nQVUJX100::tRouteSite routes = getRouteSite();
        analogTrigger = std::make_unique<nQVUJX100::tAnalogTriggerSubExpert>(&task, terminals.get(), kDevice,
                                                                             *record, status);
        // The analog trigger has to exist by now, because the three trigger experts are told at
        // construction whether the board has one.
        const bool hasAnalogTrigger = !analogTrigger->isDisabled();
        start = std::make_unique<nQVUJX100::tStartTriggerExpert>(routes, hasAnalogTrigger, u"ai/StartTrigger",
                                                                 status);
        reference = std::make_unique<nQVUJX100::tReferenceTriggerExpert>(routes, hasAnalogTrigger,
                                                                         u"ai/ReferenceTrigger", status);
        pause = std::make_unique<nQVUJX100::tPauseTriggerExpert>(routes, hasAnalogTrigger, u"ai/PauseTrigger",
                                                                 status);
        addAttributes(attributes, status, sampleTiming, acquisitionType);
        // The defaults go to attributes found in the collection, so the bench's own two are added
        // before this, and the user's values are set after it.
        nQVUJX100::applyAITimingDefaults(record, &attributes, status);
        sampleTiming.setValue(nQVJUV200::kSetByUser, nQVBEVA100::kSampleClock, status);
        acquisitionType.setValue(nQVJUV200::kSetByUser, nQVBEVA100::kFinite, status);
        EXPECT_EQ(status.code, 0) << status.getFile() << ' ' << status.getLine();
    }

    // As the timing of analog input does it; answers the code.
    i32 verifyClock()
    {
        status.clear();
        tDivisors divisors;
        // Starts from the rate the user asked for and not from the coerced one, so a second run
        // begins with the same 3000 and not with 3000.3.
        const u32 divisor =
            findTimebaseDivisorRange(sampleRate.getUserDesiredValue(), 2, 0xFFFFFFFF, divisors, status);
        verifyTimebase({divisor, u"ai/SampleClockTimebase"}, false, status);
        // Divides the timebase verified one step earlier, so the two calls cannot change places.
        clock = verifySampleClock({2, 0xFFFFFFFF, u"ai/SampleClock", floorToU32WithTolerance, true}, status);
        return status.code;
    }
    i32 verifyReference()
    {
        status.clear();
        verifyReferenceClock(status);
        verifyTimebaseExport(status);
        return status.code;
    }
    i32 verifyTriggers(const nQVUJX100::tTriggerSourceChannel* channel = nullptr, double rate = 1000.0)
    {
        status.clear();
        // Forgets what the triggers asked for in the last run. Otherwise a level changed between
        // two runs could conflict with its own old value.
        analogTrigger->reset();
        const nQVUJX100::tTriggerRequest request{sampleTiming, *analogTrigger, channel};
        delayTicks = start->verify(request, {rate, 2.0e7, nullptr, 2, 0xFFFFFFFF}, status);
        pretriggerSamples = reference->verify(request, acquisitionType, status);
        pause->verify(request, status);
        // Comes last, when start, reference and pause trigger have all had the chance to ask for
        // the analog trigger.
        analogTrigger->verify(status);
        return status.code;
    }
    double getNumber(i32 id) { return get<tAttribute<double>>(id).getCoercedValue(status); }

    template <class A> A& get(i32 id)
    {
        status.clear();
        A* const attribute = castToAttribute<A>(attributes.getAttributePtr(id, status));
        EXPECT_NE(attribute, nullptr) << id;
        return *attribute;
    }
    template <class T> void set(i32 id, const T& value)
    {
        // T selects the attribute class and has to match it exactly. A text literal would be
        // deduced as an array, hence the set<tWString> in the tests.
        get<tAttribute<T>>(id).setValue(nQVJUV200::kSetByUser, value, status);
        EXPECT_EQ(status.code, 0) << id;
    }

    using tTimingExpert::findTimebaseDivisorRange, tTimingExpert::tDivisors, tTimingExpert::timebase,
        tTimingExpert::sampleClockRoute, tTimingExpert::verifySampleClock, tTimingExpert::verifyTimebase;
    tAttributeEnum<nQVBEVA100::tSampleTimingType> sampleTiming{nQVBEVA100::kSampleTimingType};
    tAttributeEnum<nQVBEVA100::tAcquisitionType> acquisitionType{nQVBEVA100::kAcquisitionType};
    std::unique_ptr<nQVUJX100::tAnalogTriggerSubExpert> analogTrigger;
    std::unique_ptr<nQVUJX100::tStartTriggerExpert> start;
    std::unique_ptr<nQVUJX100::tReferenceTriggerExpert> reference;
    std::unique_ptr<nQVUJX100::tPauseTriggerExpert> pause;
    tSampleClock clock;
    u32 delayTicks = 0;
    u64 pretriggerSamples = 0;
    tStatus2 status;
};
