// Changes the sample rate of a running generation: no new commit, no lost samples. Owners attach it to the
// sample-rate attribute after each verification:
//
//     strategy = std::make_unique<tUpdateRateCommittalStrategy>(
//         tUpdateRateSite{.task = task, .engine = settings.getRuntimeID(), ..., .keepDivisor = [this](...)
//         {}}, status);
//     sampleRate.committalStrategy = strategy.get();
#pragma once

#include "includes/qvjuv/tAttribute.h"
#include "includes/qvjuv/tOptionalRange.h"

#include <functional>

namespace nQVUJX100 {
struct tUpdateRateSite {
    iTaskFacade* task = nullptr;
    u32 engine = nQVDOSK100::kNoRuntimeID;      // run-time id of the timing engine's supervisor
    tAttribute<double>* timebaseRate = nullptr; // as verified
    tAttribute<u32>* divisor = nullptr;
    u32 minimumDivisor = 1, maximumDivisor = 1;
    double rate = 0.0; // that the last verification found
    // Brings a divisor that the engine took into the settings, so that the next commit does not undo it.
    std::function<void(u32 divisor, tStatus2& status)> keepDivisor;
};

class tUpdateRateCommittalStrategy : public nQVJUV200::iAttributeCommittalStrategy {
public:
    tUpdateRateCommittalStrategy(tUpdateRateSite newSite, tStatus2& status);
    u32 commit(iAttribute* attribute, tStatus2& status) override;

private:
    u32 change(tAttribute<double>& rate, double wanted, tStatus2& status);
    bool tellEngine(u32 divisor, tStatus2& status); // false: it did not take the divisor

    const tUpdateRateSite site;
    double committedRate;
    tOptionalRange rates; // that the timebase of the last verification can make
};
}
