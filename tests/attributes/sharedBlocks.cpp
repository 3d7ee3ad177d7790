// What each expert keeps its attributes and its settings in.
#include "includes/qvjuv/tAttribute.h"
#include "platform/qvkwalp/statusText.h"
#include "platform/qvvoskp/iControlParameterBlock.h"
#include "source/qvtarvr/ao/tAOGroundRefSettings.h"
#include "source/qvtarvx/tSettingsManager.h"
#include "source/qvtarvx/tTARVAttributeMap.h"
#include "tests/attributes/tRecordingFacade.h"

#include <gtest/gtest.h>

namespace {
using namespace nQVUJX100;

// Exercises the attribute map and the settings manager against a facade that logs calls. The map
// tests fill a map through addAttributes, then check lookups, refusals and the order of an export.
// The settings test takes one manager through commit, modify, remove and commit again, and
// compares the facade's log at the end. The tests share a status across steps that must succeed,
// so a single check at the end covers them.
TEST(AttributeMap, holdsEachAttributeOnce)
{
    tRecordingFacade task;
    tTARVAttributeMap map;
    tAttribute<u32> buffer{6253}, sameAgain{6253}, foreign{4932};
    tStatus2 status;
    // A lookup before initialize gives null and no error: the same status must still be 0 below.
    EXPECT_EQ(map.getAttributePtr(6253, status), nullptr);
    map.initialize(&task, tDeprecatedAODeviceExpertAttributeHash, status);
    addAttributes(map, status, buffer);
    EXPECT_EQ(status.code, 0);
    EXPECT_EQ(buffer.owner, &task);

    // Both refusals carry -50150, so the line kept in the status tells them apart: 84 for a second
    // 6253, 80 for the id 4932.
    for (auto [attribute, line] : {std::pair(&sameAgain, 84u), std::pair(&foreign, 80u)}) {
        // A status of its own for each refusal keeps the outer one at 0 for the checks that
        // follow.
        tStatus2 refused;
        map.add(*attribute, refused);
        EXPECT_EQ(refused.code, -50150);
        EXPECT_EQ(refused.getLine(), line);
        EXPECT_NE(nSimulation::toText(refused).find("attribute " + std::to_string(attribute->id)),
                  std::string::npos);
    }
    EXPECT_EQ(map.getAttributePtr(6253, status), &buffer);
    EXPECT_EQ(map.getAttributePtr(4932, status), nullptr);
    map.markAllVerified(status);
    EXPECT_EQ(buffer.verified, 1u);
    EXPECT_EQ(status.code, 0);
}

TEST(AttributeMap, exportsInTheOrderOfItsList)
{
    tTARVAttributeMap map;
    tAttribute<u32> fifo{8971}, buffer{6253};
    tAttribute<double> sleep{8882};
    tStatus2 status;
    map.initialize(nullptr, tDeprecatedAODeviceExpertAttributeHash, status);
    // Added as 8882, 8971, 6253 but expected back as 6253, 8971, 8882, so the order of adding does
    // not matter.
    addAttributes(map, status, sleep, fifo, buffer);

    nQVDOSK100::tFixedSizeControlParameterBlock block(64);
    map.exportUserDesiredValues(block.getObjectWriter(), status);
    for (const auto& [id, size] : {std::pair(6253, 4u), std::pair(8971, 4u), std::pair(8882, 8u)}) {
        // An entry is a u16, the id, the size and then the value. Taking exactly size bytes leads
        // to the next entry: 10 + 4, 10 + 4 and 10 + 8 bytes.
        block.readU16(status);
        EXPECT_EQ(block.readI32(status), id);
        EXPECT_EQ(block.readU32(status), size);
        for (u32 i = 0; i < size; ++i) block.readU8(status);
    }
    EXPECT_EQ(status.code, 0);
}

TEST(SettingsManager, addsOnceThenModifies)
{
    // Outside the inner block, so that it outlives the managers. The last log entry, "release 7",
    // is there by the time they are gone.
    tRecordingFacade task;
    {
        tSettingsManager<nQVUJR100::tAOGroundRefSettings> reference, neverSetUp;
        nQVJUV200::tItemList<tControlOperation> operations;
        tStatus2 status;
        setUpSettings({&task, {}, {}}, {{reference, "AOGroundRef", "tSupervisor"}}, status);
        addControlOperations(operations, {{&reference, 1}}, status);
        reference.commit(status);
        // A second commit modifies instead of adding. Its argument 1 appears in the log as "modify
        // 1 7".
        reference.commit(status, 1);
        // Of these three, the one for reference is kept. The null and the manager that was never
        // set up are passed over without an error, as are operations 1 and 5, which come while
        // reference is not added.
        addControlOperations(operations, {{&reference, 2}, {nullptr, 3}, {&neverSetUp, 4}}, status);
        reference.remove(status);
        // Removing twice is no error and leaves a single "remove 7" in the log.
        reference.remove(status);
        addControlOperations(operations, {{&reference, 5}}, status);
        reference.commit(status);
        EXPECT_EQ(status.code, 0);
        ASSERT_EQ(operations.items.size(), 1u) << "only while they are added";

        // Comes last because it leaves -50004 in the status that the steps above share.
        neverSetUp.commit(status);
        EXPECT_EQ(status.code, -50004);
    }
    EXPECT_EQ(task.log, (std::vector<std::string>{"add tSupervisor 7", "modify 1 7", "remove 7",
                                                  "add tSupervisor 7", "release 7"}));
}
}
