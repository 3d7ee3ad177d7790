// Static digital lines: the general supervisor and the readers over it.
#include "platform/qvbevfp/streams.h"
#include "platform/qvfawp/names.h"
#include "platform/qvfawp/pools.h"
#include "platform/qvfawp/readers.h"
#include "platform/qvfawp/tImmedDigSup.h"
#include "platform/qvvoskp/iControlParameterBlock.h"
#include "platform/qvvoskp/tResourcePool.h"
#include "tests/support/tTask.h"

#include <gtest/gtest.h>

#include <sstream>

using namespace nQVDOSK110;
using namespace nQVFAW100;
using nQVFAW110::tImmedDigSettings;

namespace {
const tGUID kDevice{{3, 1, 3, 1}};

// Stands for the port's hardware. It keeps the levels and writes down the order of writes and mode
// changes, which is what the tests compare.
class tPort : public nQVFIP100::iImmedDigPrim {
public:
    u32 read(u32 lines, u32* value, tStatus2&) override
    {
        *value = levels & lines;
        return 1;
    }
    u32 write(u32 lines, u32 value, tStatus2&) override
    {
        // Lines outside the mask keep their level: with levels 1, writing 2 to the mask 2 gives 3.
        levels = (levels & ~lines) | (value & lines);
        log << "write " << lines << "=" << (value & lines) << " ";
        return 1;
    }
    void configureLines(u32 lines, u32 mode, tStatus2&) override
    {
        log << "mode " << lines << "=" << mode << " ";
    }
    // Empties the log as it is read, so the next comparison sees just what came after this one.
    std::string takeLog()
    {
        const std::string text = log.str();
        log.str("");
        return text;
    }
    u32 levels = 0;
    std::ostringstream log;
};

class DigitalLines : public testing::Test, protected tTask {
protected:
    DigitalLines()
    {
        // The supervisor finds the port by its identifier, so the resource must be in the pool
        // before a test deploys its settings.
        pool->addResource(port0, &resource, status);
        lines.identifier = port0;
        lines.lineMask = 0x0F;
    }
    ~DigitalLines() override
    {
        // The task ends first, so that its supervisors give the port back. Only then can the check
        // demand that nothing is reserved, and the resource be taken out of the pool before the
        // member it points to is gone.
        end();
        EXPECT_EQ(resource.isPartiallyReserved(status), 0u);
        pool->removeResource(port0, status);
        EXPECT_EQ(status.code, 0);
    }
    i32 control(u32 handle, u32 code, nQVDOSK100::iControlParameterBlock* in = nullptr)
    {
        // The outcome has its own status. Codes that a test expects to fail would otherwise stay
        // in the shared one, which must be 0 at the end.
        tStatus2 outcome;
        runtime->control({handle, code}, in, nullptr, outcome);
        return outcome.code;
    }

    // The status used here belongs to the base class, which is complete before the members are
    // initialized. The port is likewise declared before the resource that points to it.
    nQVDOSK100::tResourcePool* pool = nQVDOSK100::tResourcePool::instance(status);
    const nQVDOSK100::tGeneralIdentifier port0{kDevice, kImmedDigPrimName, 0};
    tPort port;
    nQVFAW110::tImmedDigResource resource{&port};
    tImmedDigSettings lines;
};
}

TEST_F(DigitalLines, takeDirectionAndFirstLevelsAtCommit)
{
    // Lines 0 to 3; 0 and 1 drive, 1 begins high, 0 keeps its level.
    lines.enabledLines = 3;
    lines.initialValueMask = lines.initialValues = 2;
    const struct {
        u32 lineMode, readMask, skip;
        const char* log;
    } cases[] = {
        {0, 0, 0, "mode 12=0 "},
        {6, 0, 0, "mode 12=6 "},
        {1, 0, 0, "mode 12=0 mode 3=1 "},
        {1, 3, 0, "mode 12=0 write 3=3 mode 3=1 "},
        {7, 3, 0, "mode 12=0 write 15=3 mode 3=7 "},
        {1, 3, 1, ""},
    };
    const u32 handle = add(lines, "nQVFAW110::tImmedDigSup");
    deploy();
    for (const auto& test : cases) {
        // Set again for each case, because the writes of the case before have changed the levels.
        port.levels = 1;
        lines.lineMode = test.lineMode;
        lines.readMask = test.readMask;
        lines.skip = test.skip;
        // The changed settings go to the supervisor that is already there, under the same handle.
        // Control code 1 then commits them to the port.
        runtime->getSupervisor(handle, status)->deploy(lines, status);
        EXPECT_EQ(control(handle, 1), 0);
        EXPECT_EQ(port.takeLog(), test.log) << test.lineMode;
    }
}

TEST_F(DigitalLines, areReleasedAndDrivenAgainByControlCodes)
{
    lines.lineMode = 1;
    lines.enabledLines = 0x0F;
    const u32 handle = add(lines, "nQVFAW110::tImmedDigSup");
    deploy();
    u32 mask = 0x18; // line 4 is not the task's
    nQVDOSK100::tFixedSizeControlParameterBlock block(&mask, 4), half(&mask, 2);
    EXPECT_EQ(control(handle, 256, &block), 0);
    EXPECT_EQ(control(handle, 1), 0);
    EXPECT_EQ(control(handle, 257, &block), 0);
    EXPECT_EQ(control(handle, 1), 0);
    EXPECT_EQ(port.takeLog(), "mode 8=0 mode 8=0 mode 7=1 mode 8=1 mode 0=0 mode 15=1 ");

    // The mask is required, and as a whole word: no block and a block of two bytes are refused
    // with different codes. Of the plain codes, 4 is accepted and 2 is not.
    EXPECT_EQ(control(handle, 256), -50004);
    EXPECT_EQ(control(handle, 257, &half), -50150);
    EXPECT_EQ(control(handle, 4), 0);
    EXPECT_EQ(control(handle, 2), -50256);
}

TEST_F(DigitalLines, readAsSamples)
{
    tImmedDigStreamSettings low, high;
    // Both readers stand over one primitive, each with its own part of the port. Settings are
    // added from the bottom up, since each needs the ID of what it reads from.
    low.primitiveID = high.primitiveID = add(lines, "nQVFAW110::tImmedDigSup");
    low.lineMask = 0x0F;
    low.width = 1;
    high.lineMask = 0xFF00;
    high.width = 2;
    tSplittingCombiningSettings both;
    // The second number of each pair is the width of that reader in bytes, 1 and 2, which together
    // make the 3 bytes of the stream above.
    both.setReadables({{add(low, kImmedDigReaderSupName), 1}, {add(high, kImmedDigReaderSupName), 2}},
                      status);
    tDigStreamSettings stream;
    stream.readableID = add(both, "nQVFAW100::tDigCombiningReaderSup");
    stream.width = 3;
    const u32 handle = add(stream, kDigInputStreamSupName);
    deploy();

    port.levels = 0x1234;
    auto& supervisor = find<nQVPIRK100::iInputStreamPrimitiveSupervisor>(handle);
    u8 scans[6] = {};
    EXPECT_EQ(supervisor.getInputStream(status)->read(2, 0, scans, nullptr, nullptr, status), 2u);
    // From 0x1234 the low reader keeps 4. The high one keeps 0x1200, which arrives as the bytes 0
    // and 0x12, low byte first. The levels do not change between the two scans, so the three bytes
    // are repeated.
    EXPECT_EQ(std::vector<u8>(scans, scans + 6), (std::vector<u8>{4, 0, 0x12, 4, 0, 0x12}));
}
