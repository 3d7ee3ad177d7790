// What all sample clocks have in common: rate, divisor, source, the timebase behind them and the reference
// clock. Turns a rate into a divisor, and adds the clock path's control operations in order.
#pragma once

#include "platform/qvbevfp/iDeviceExpert.h"
#include "source/qvtarvx/tOutputRouteExpert.h"
#include "source/qvtarvx/tRefClkSubExpert.h"
#include "source/qvtarvx/tTARVAttributeMap.h"
#include "source/qvtarvx/tTimebaseSubExpert.h"
#include "source/qvtarvx/tWEVRouteSpecifierStrategy.h"

struct tDeviceCapabilityRecord;

namespace nQVUJX100 {
// What a timing expert gets from its device expert.
struct tTimingSite {
    iTaskFacade* task = nullptr;
    IholqObjectEZPtr configuration; // the board's object in the configuration store
    nQVWEV220::iTerminalUtilities* terminals = nullptr;
    tGUID device;
    const tDeviceCapabilityRecord* capabilities = nullptr;
};

class tTimingExpert : public virtual nQVJUV200::iTimingExpert {
public:
    QV_OBJECT(tTimingExpert, nQVJUV200::iTimingExpert)
    ~tTimingExpert() override;

    iAttribute* getAttribute(i32 id, tStatus2& status) override;
    void exportUserDesiredValues(iObjectWriter& writer, tStatus2& status) override;

    virtual void addCommitControlOperations(tControlOperations& to, tStatus2& status);
    virtual void addUncommitControlOperations(tControlOperations& to, tStatus2& status);
    // Nothing here; the chip's analog trigger is armed after the commit and disarmed before the uncommit.
    virtual void addArmControlOperations(tControlOperations&, tStatus2&) {}
    virtual void addDisarmControlOperations(tControlOperations&, tStatus2&) {}

    tTARVAttributeMap attributes;
    tAttribute<double> sampleRate{nQVBEVA100::kSampleRate};
    tAttribute<u32> sampleDivisor{nQVBEVA100::kSampleDivisor};

protected:
    using tDivisors = std::span<const u32>;

    void initializeTiming(const tTimingSite& site, const tAttributeHash& hash, const char16_t* sampleClock,
                          tStatus2& status);
    tRouteSite getRouteSite(); // for the routes of derived experts

    struct tSampleClockRequest {
        u32 minimumDivisor, maximumDivisor;
        const char16_t* target;
        u32 (*toDivisor)(double ratio);
        bool needsRate = false; // an external clock must have one that can be true
        bool releaseOnly = false;
        // A clock that divides in steps: its divisor is the step times one of the ascending quotients.
        u32 divisorStep = 0;                 // 0: any divisor will do
        std::span<const u32> quotients = {}; // empty: any
    };
    struct tSampleClock {
        tTextAttribute* externalSource = nullptr; // null: the board's own clock
        f64k rate;                                // an external clock of unknown rate gives 0.0
        u32 quotient = 0;                         // the divisor in steps, when this verification chose it
    };
    tSampleClock verifySampleClock(const tSampleClockRequest& request, tStatus2& status);

    // Drives the target from a terminal, or from the sample clock's source when the terminal is empty.
    void routeTerminal(const tWString& terminal, const tWString& target, tStatus2& status);
    // `ignoreExternal`: the timebase is set up as for the board's own clock.
    f64k verifyTimebase(tTimebaseSubExpert::tRequest request, bool ignoreExternal, tStatus2& status);
    // Leaves those divisors of the timebase that reach the rate, and answers the first; 0 without any.
    u32 findTimebaseDivisorRange(const f64k& rate, u32 minimumFactor, u32 maximumFactor, tDivisors& divisors,
                                 tStatus2& status);
    void verifyReferenceClock(tStatus2& status);
    void verifyTimebaseExport(tStatus2& status);

    // Every verification asks first: -50004 after an initialisation that did not reach its end.
    bool isReady(tStatus2& status) const
    {
        if (status.code >= 0 && !isComplete) status.code = -50004;
        return status.code >= 0;
    }

    bool isComplete = false; // the derived expert says so
    const tDeviceCapabilityRecord* capabilities = nullptr;
    tTimingSite site;
    u32 isAlternateDevice = 0;
    tDivisors timebaseDivisors;
    bool isClockExternal = false;
    std::unique_ptr<tRefClkSubExpert> referenceClock; // null: the board has none
    std::unique_ptr<tTimebaseSubExpert> timebase;
    std::unique_ptr<tEdgeInvertibleInputRouteExpert> sampleClockRoute;

private:
    void createTimebase(const tRouteSite& routes, tStatus2& status);
    void createExport(const tRouteSite& routes, tStatus2& status);
    u32 coerceOwnRate(const tSampleClockRequest& request, tStatus2& status); // answers the quotient
    u32 chooseSampleDivisor(const tSampleClockRequest& request, const f64k& frequency, tStatus2& status);
    void checkOnboardSource(tStatus2& status);

    tWEVRouteSpecifierStrategyParamBlock routeStrategy;
    tTextAttribute sampleClockTerminal{nQVBEVA100::kSampleClockTerminal};
    std::unique_ptr<tOutputRouteExpert> exportRoute; // null: nothing to export
    const char16_t* exportTerminal = nullptr;
};
}
