// The primitives of a board outlive the tasks that use them.
#include "includes/qvhavr/tSingularReserver.h"
#include "source/qvtarvp/cdio/tBaseCDIImmediateTransferPrimitive.h"
#include "source/qvtarvp/cdio/tBaseCDI_DMATransferPrimitive.h"
#include "source/qvtarvp/cdio/tBaseCDOImmediateTransferPrimitive.h"
#include "source/qvtarvp/cdio/tBaseCDO_DMATransferPrimitive.h"
#include "tests/support/tClockedTask.h"
#include "tests/support/tOutputTask.h"

using namespace nQVUJP100;

namespace {
// Holds one primitive without a task for as long as the object lives. The helpers below get it as
// a temporary, so it is released at the end of that statement and the next line can reserve
// another. The status is a member because constructor, steps and destructor share it.
template <class Primitive> struct tAlone : tSingularReserver<Primitive> {
    explicit tAlone(const char* name) { this->reserve({kDevice, name, 0}, nullptr, status); }
    ~tAlone() { this->release(status); }
    tStatus2 status;
};

// The step is a pointer to a member of the primitive, called with nothing linked beforehand.
void expectNoPartner(auto&& primitive, auto step)
{
    ((*primitive).*step)(primitive.status);
    EXPECT_EQ(primitive.status.code, -50004);
}
void expectRun(auto&& primitive)
{
    primitive->commit(primitive.status);
    // Asked at compile time: a primitive that has no arm goes from commit straight to start.
    if constexpr (requires { primitive->arm(primitive.status); }) primitive->arm(primitive.status);
    primitive->start(primitive.status);
    primitive->stop(primitive.status);
    EXPECT_GE(primitive.status.code, 0);
    primitive->uncommit(primitive.status);
}

// What a task has lent them is gone: the sanitizer tells when they still use it.
TEST(EndedTask, IsForgottenByItsPrimitives)
{
    // Declared first, so the board outlives the tasks and the reservations below, which meet the
    // same primitives again.
    tDrivenBoard bench(kModelQ325);
    constexpr u32 kSamples = 100;
    tWaveformTask(kAOByInterrupt, kSamples, false).deploy();
    for (const bool isOutput : {false, true}) {
        // Each task is a temporary that ends at its semicolon, before the next one is made.
        tClockedTask(kByDMA, isOutput, kSamples);
        tClockedTask(kByCaller, isOutput, kSamples);
    }
    using tInputDMA = tBaseCDI_DMATransferPrimitive;
    using tOutputDMA = tBaseCDO_DMATransferPrimitive;
    // With the partner's task gone, -50004 is the right answer; a primitive that had kept the old
    // pointer would go on into freed memory instead.
    expectNoPartner(tAlone<tBaseAO_FIFOPrimitive>(nPrimitiveName::AO_FIFO), &tBaseAO_FIFOPrimitive::arm);
    expectNoPartner(tAlone<tInputDMA>(nPrimitiveName::CDI_DMATransfer), &tInputDMA::registerObservers);
    expectNoPartner(tAlone<tOutputDMA>(nPrimitiveName::CDO_DMATransfer), &tOutputDMA::registerObservers);
    expectRun(tAlone<tBaseAOTimingControllerPrimitive>(nPrimitiveName::AOTiming));
    expectRun(tAlone<tBaseCDIImmediateTransferPrimitive>(nPrimitiveName::CDIImmediateTransfer));
    expectRun(tAlone<tBaseCDOImmediateTransferPrimitive>(nPrimitiveName::CDOImmediateTransfer));
}
}
