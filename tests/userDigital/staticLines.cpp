// Static lines by name: each line that a task names is the one that moves, and no other one does.
#include "platform/qvfuxp/tDigChannelExpert.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "tests/userDigital/tLinesTask.h"

namespace {
// The constructor turns the capability record of the model under test into one row a channel, and
// the tests hold each row against all pins of the board at once.
struct StaticLines : testing::TestWithParam<tModel> {
    struct tLine {
        tWString name;
        u32 subdevice, number; // where the task finds it in its data
        u64 pin;               // port 0 in the low half, PFI lines in the high half
        u32 scanBytes;
        bool isOutput, isInput;
    };

    StaticLines()
    {
        i32 code = 0;
        const tDeviceCapabilityRecord& record = *findCapabilityRecord(GetParam().productID, code);
        for (const tDigitalChannelCaps& channel : record.terminals->digitalChannels) {
            const bool isPFI = GetParam().fixedPorts || channel.subdevice == 1;
            const u32 first = GetParam().fixedPorts && channel.subdevice == 1 ? 6 : 0;
            // Without fixed ports, subdevice 1 counts as 16 lines whatever the port table says, so
            // a scan takes two bytes even for a single line of it.
            const u32 lineCount = channel.subdevice == 1 && !GetParam().fixedPorts
                                      ? 16
                                      : record.digital->ports[channel.subdevice].lineCount;
            u64 pin = 0;
            // A channel without a list of lines still takes one pass, for its own line; a port
            // collects one bit for each of its lines.
            for (u32 line = 0; line < std::max<std::size_t>(channel.lines.size(), 1); ++line)
                pin |= u64{1} << (channel.line + line + first + (isPFI ? 32 : 0));
            const tPortDirection direction = record.digital->ports[channel.subdevice].direction;
            lines.push_back({u"Dev1/" + std::u16string(channel.name), channel.subdevice, channel.line, pin,
                             lineCount <= 8    ? 1u
                             : lineCount <= 16 ? 2u
                                               : 4u,
                             direction != kInputPort, direction != kOutputPort});
        }
    }
    // The PFI levels become 64 bits wide before the shift, as a 32-bit value cannot be shifted by
    // 32.
    u64 getPins() const { return bench.board.getLines() | u64{bench.board.getPFI()} << 32; }
    void setPins(u64 levels)
    {
        bench.board.setLines(~0u, static_cast<u32>(levels));
        bench.board.setPFI(0xFFFF, static_cast<u32>(levels >> 32));
    }

    tDrivenBoard bench{GetParam()};
    std::vector<tLine> lines; // and ports
};
}

TEST_P(StaticLines, MoveTheirOwnPinAlone)
{
    for (const tLine& line : lines) {
        SCOPED_TRACE(testing::PrintToString(line.name.str()));
        // Levels left by the row before must not count, because the comparison below takes in all
        // the pins.
        setPins(0);
        // The task ends with each pass and so gives its lines back; a port and its single lines
        // are rows of their own and overlap.
        tLinesTask task(line.name, kDigitalOutputChannel, line.scanBytes);
        if (!line.isOutput) {
            EXPECT_EQ(task.start(), -200012);
            continue;
        }
        ASSERT_EQ(task.start(), 0) << task.report();
        // All bits are written even when the channel is one line, so the bits of foreign lines
        // have to be ignored. The second round shows that the line can rise again after it fell.
        for (const u32 levels : {~0u, 0u, ~0u, 0u}) {
            EXPECT_EQ(task.put({levels}), 1u) << task.report();
            EXPECT_EQ(getPins(), levels ? line.pin : 0);
        }
        EXPECT_EQ(task.stop(), 0) << task.report();
    }
}

TEST_P(StaticLines, AreReadAlone)
{
    for (const tLine& line : lines) {
        if (!line.isInput) continue;
        SCOPED_TRACE(testing::PrintToString(line.name.str()));
        tLinesTask task(line.name, kDigitalInputChannel, line.scanBytes);
        ASSERT_EQ(task.start(), 0) << task.report();
        // Scans count from the first line of their half: PFI9 is bit 41 of the pins and, less 32,
        // bit 9 of the scan.
        const u32 offset = GetParam().fixedPorts || line.subdevice == 1 ? 32 : 0;
        const u32 own = static_cast<u32>(line.pin >> offset);
        // First the line alone is high, then everything but the line. The one finds a wrong bit
        // position, the other a foreign line that leaks into the data.
        setPins(line.pin);
        EXPECT_EQ(task.get(1), std::vector{own}) << task.report();
        setPins(~line.pin);
        EXPECT_EQ(task.get(1), std::vector{0u}) << task.report();
    }
}

// Half of the lines belong to one task, the others to the next; each task may leave its lines.
TEST_P(StaticLines, OfTwoTasksDoNotDisturbEachOther)
{
    const tWString port = GetParam().fixedPorts ? u"Dev1/port1" : u"Dev1/port0";
    const u32 offset = GetParam().fixedPorts ? 32 + 6 : 0;
    const u32 scanBytes = GetParam().cdioWidth == 4 ? 4 : 1;
    setPins(0);
    tLinesTask first(port.str() + u"/line0", kDigitalOutputChannel, scanBytes);
    first.put({0}), first.put({1});
    {
        tLinesTask second(port.str() + u"/line1", kDigitalOutputChannel, scanBytes);
        second.put({0}), second.put({~0u});
        EXPECT_EQ(getPins() >> offset & 3, 3u);
        tLinesTask refused(port, kDigitalOutputChannel, scanBytes);
        EXPECT_LT(refused.start(), 0) << "some lines belong to others";
        first.put({0});
        EXPECT_EQ(getPins() >> offset & 3, 2u);
    }
    EXPECT_EQ(first.status.code, 0);
    EXPECT_EQ(getPins() >> offset & 3, 2u) << "a line keeps its level";
    tLinesTask next(port.str() + u"/line1", kDigitalOutputChannel, scanBytes);
    // Nothing has been written by this task, so the level has to come from what the line already
    // had.
    next.expectGood(next.start());
    EXPECT_EQ(getPins() >> offset & 3, 2u) << "and does not blink when the next task takes it";
}

// GoogleTest needs a unique name of letters and digits for each parameter; the product number is
// one and tells which model failed.
INSTANTIATE_TEST_SUITE_P(Layouts, StaticLines, testing::ValuesIn(kModels),
                         [](const auto& info) { return std::to_string(info.param.productID); });

TEST(StaticLinesTask, MayUseLinesOfSeveralPortsInAnyOrder)
{
    tDrivenBoard bench(kModelQ325);
    tUserTask task(u"Dev1/port2/line0, Dev1/PFI1, Dev1/port0/line31, Dev1/line0", kDigitalOutputChannel);
    const u8 scan[] = {1, 0, 0, 0x80, 2, 1}; // port 0, then the PFI lines
    const u8 off[sizeof scan] = {};
    task.task.write(off, 1, 0, task.status);
    task.task.write(scan, 1, 0, task.status);
    EXPECT_EQ(task.status.code, 0) << task.report();
    EXPECT_EQ(bench.board.getLines(), 0x80000001);
    EXPECT_EQ(bench.board.getPFI(), 0x0102u);
}

TEST(StaticLinesTask, ReadsBackTheOutputsOfABoardWithFixedPorts)
{
    tDrivenBoard bench(kModelQ316);
    // This temporary task is gone after the statement; its level 5 stays on the outputs and is
    // read back below.
    tLinesTask(u"Dev1/port1", kDigitalOutputChannel).put({5});
    tLinesTask inputs(u"Dev1/port0", kDigitalInputChannel), outputs(u"Dev1/port1", kDigitalInputChannel);
    // The mask 0x3F stops at PFI5, since the outputs that are read back begin at PFI6.
    bench.board.setPFI(0x3F, 0x2A);
    inputs.expectGood(inputs.start());
    ASSERT_EQ(outputs.start(), 0) << outputs.report();
    EXPECT_EQ(inputs.get(1), std::vector{0x2Au});
    EXPECT_EQ(outputs.get(1), std::vector{5u});
}

// Until then the pin belongs to whoever exports a signal there.
TEST(StaticLinesTask, TakesAFixedOutputWithItsFirstValue)
{
    constexpr u32 kSourcesOfPFI6To8 = 0x1D4; // register
    tDrivenBoard bench(kModelQ301);
    tUserTask exporting(u"Dev1/ai0", kAnalogInputChannel);
    exporting.setChannel(kMinimum, -1.0), exporting.setChannel(kMaximum, 1.0);
    const auto exportTo = [&](const tWString& terminal) {
        exporting.setTiming(kSampleTimingType, kSampleClock);
        exporting.setTiming(kSampleClockExport, tNames{terminal});
        EXPECT_EQ(exporting.commit(), 0) << exporting.report();
    };
    // Both pins have carried an exported signal before the digital tasks come, so their routing is
    // not fresh.
    exportTo(u"PFI6"), exportTo(u"PFI7");
    exporting.uncommit();

    tLinesTask first(u"Dev1/port1/line0", kDigitalOutputChannel),
        second(u"Dev1/port1/line1", kDigitalOutputChannel);
    first.expectGood(first.start());
    second.expectGood(second.start());
    tLinesTask(u"Dev1/port1/line2", kDigitalOutputChannel).start(); // and never writes
    exportTo(u"PFI8");
    // The register has five bits for each of three lines, and PFI8 is the third: 0x1F << 10 =
    // 0x7C00. The field is kept to show that taking its neighbours leaves it alone.
    const u32 ofPFI8 = *bench.board.lastWrite(kSourcesOfPFI6To8) & 0x7C00;
    first.put({1});
    // There is no mask after the shift, so the lines above PFI6 have to be low too.
    EXPECT_EQ(bench.board.getPFI() >> 6, 1u);
    second.put({~0u});
    EXPECT_EQ(bench.board.getPFI() >> 6, 3u);
    EXPECT_EQ(*bench.board.lastWrite(kSourcesOfPFI6To8) & 0x7C00, ofPFI8);
    exporting.uncommit();
    EXPECT_EQ(bench.board.getPFI() >> 6, 3u);
}

TEST(StaticLinesTask, RefusesWhatItsLinesCannotDoTogether)
{
    tDrivenBoard bench(kModelQ318);
    tUserTask task(u"Dev1/port0/line3", kDigitalInputChannel);
    EXPECT_EQ(task.create(u"Dev1/port0", kDigitalInputChannel), -200371) << "line 3 twice";
    EXPECT_EQ(task.create(u"Dev1/port0/line8", kDigitalInputChannel), -200170) << "no such line";
    EXPECT_EQ(task.create(u"Dev1/port0/line4", kAnalogInputChannel), -200170) << "no voltage either";
    EXPECT_EQ(task.verify(), 0) << "refused channels leave no lines behind";
    EXPECT_EQ(task.create(u"Dev1/port1/line0, Dev1/port1/line0", kDigitalInputChannel), -200371);
    EXPECT_EQ(task.commit(), 0) << "and no port";
    // Each channel is good by itself, so create accepts the output; the mixed directions are found
    // by verify, which looks at the whole task.
    EXPECT_EQ(task.create(u"Dev1/port0/line4", kDigitalOutputChannel), 0);
    EXPECT_EQ(task.verify(), -200106) << "one of them is an output";
}

TEST(StaticLinesTask, TakesLinesOffTheWire)
{
    constexpr i32 kTristate = nQVFUX100::kTristateAttributeID;
    tDrivenBoard bench(kModelQ318);
    for (const tWString port : {u"Dev1/port0", u"Dev1/port1"}) {
        const auto getPins = [&] {
            return port == u"Dev1/port0" ? bench.board.getLines() : bench.board.getPFI() & 0xFF;
        };
        const std::vector<tWString> released = {port.str() + u"/line1"};
        // Lines of port 1 are PFI lines and share their 16-line data, hence two bytes a scan.
        tLinesTask task(port.str() + u"/line0:1", kDigitalOutputChannel, port == u"Dev1/port0" ? 1 : 2);
        task.put({0}), task.put({3});
        EXPECT_EQ(getPins(), 3u);

        task.expectGood(task.setChannel(kTristate, 1u, released)); // at once, while the task runs
        EXPECT_EQ(getPins(), 1u);
        // Nothing is written in between: the line comes back with the level of the last put.
        task.expectGood(task.setChannel(kTristate, 0u, released));
        EXPECT_EQ(getPins(), 3u);

        task.expectGood(task.stop());
        task.expectGood(task.setChannel(kTristate, 1u, released)); // and from the next start on
        task.expectGood(task.start());
        EXPECT_EQ(getPins(), 1u);
        // A write reaches the line's level but does not put a released line back on the wire.
        task.put({3});
        EXPECT_EQ(getPins(), 1u);
    }
}

TEST(StaticLinesTask, CannotTakeFixedOutputsOffTheWire)
{
    tDrivenBoard bench(kModelQ301);
    tLinesTask task(u"Dev1/port1/line0", kDigitalOutputChannel);
    EXPECT_EQ(task.setChannel(nQVFUX100::kTristateAttributeID, 1u), -200077);
    EXPECT_EQ(task.start(), 0) << task.report();
}
