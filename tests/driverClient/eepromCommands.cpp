// Every command of the EEPROM supervisor with blocks of the right size, and with one byte less.
#include "source/qvtarvr/eeprom/eepromCommands.h"
#include "platform/qvvoskp/iControlParameterBlock.h"
#include "source/qvtarvr/cal/managers/tTARVEEPROMRuntimeManager.h"
#include "tests/driverClient/tClientBench.h"

namespace {
struct tCommandBench : tClientBench {
    tCommandBench()
    {
        EXPECT_EQ(load(), 0);
        settings.identifier = tGeneralIdentifier(kBoard, "tEEPROM", 0);
        runtime.create("", status);
        settings.runtimePrimitiveID = runtime->allocateHandle(status);
        runtime.add(settings, "nQVUJR100::tEEPROMSupervisor", {}, status);
        runtime.start(status);
        send(kBeginWriteAccess, {}, 0);
        EXPECT_EQ(status.code, 0);
    }
    ~tCommandBench()
    {
        send(kEndAccess, {}, 0);
        runtime.destroy(status);
    }

    // The answer ends in a byte that nobody may touch. Size 0: no block.
    tStatus2 send(u32 code, std::vector<u8> request, u32 answerSize)
    {
        tStatus2 outcome;
        answer.assign(answerSize + 1, 0xEE);
        nQVDOSK100::tFixedSizeControlParameterBlock in(request.data(), static_cast<u32>(request.size())),
            out(answer.data(), answerSize);
        runtime->control({settings.runtimePrimitiveID, code}, request.empty() ? nullptr : &in,
                         answerSize ? &out : nullptr, outcome);
        EXPECT_EQ(answer.back(), 0xEE);
        return outcome;
    }

    tStatus2 status;
    tEEPROMSettings settings;
    tRuntimeHost runtime;
    std::vector<u8> answer;
};

std::vector<u8> block(std::initializer_list<u32> words, u32 dataSize = 0)
{
    std::vector<u8> bytes;
    for (const u32 word : words)
        for (const u32 shift : {0, 8, 16, 24}) bytes.push_back(static_cast<u8>(word >> shift));
    bytes.resize(bytes.size() + dataSize, 'A');
    return bytes;
}

// Gain of the 1 V range of input 0.
std::vector<u8> itemBlock(u32 size, u32 dataSize = 0)
{
    constexpr u32 kVoltsUnit = 1 << 16;
    return block({3, 1, 0, ~0u, kVoltsUnit, 1, kVoltsUnit, 0, size}, dataSize);
}

constexpr u32 kInBlock = 47; // line of the check that is common to all values

TEST(EEPROMCommands, CheckTheirBlocks)
{
    const struct {
        u32 code;
        std::vector<u8> request;
        u32 answerSize;
        u32 errorLine; // one byte less in the request, or in the answer when there are no bytes to write
        i32 result = 0;
    } cases[] = {
        {1, {}, 0, 0},
        {4, {}, 0, 0},
        {255, block({14693}), 0, kInBlock},
        {256, {}, 4, kInBlock},
        {257, block({14694}), 8, kInBlock},
        {258, block({14694}), 8, kInBlock, -50256},
        {259, {}, 4, kInBlock},
        {260, block({6}), 6, 250},
        {262, {}, 0, 0},
        {264, block({800, 4}, 4), 0, 293},
        {265, block({800, 4}, 4), 0, 321},
        {266, block({800, 4}), 4, 342},
        {267, block({800, 4}), 4, 363},
        {268, block({800, 2, 50}), 100, 385},
        {269, {}, 0, 0},
        {271, {}, 0, 0},
        {273, itemBlock(4, 4), 0, 429},
        {274, itemBlock(4, 4), 0, 457},
        {275, itemBlock(4), 4, 488},
        {276, itemBlock(4), 4, 518},
        {277, block({14689, 4}, 4), 0, 545},
        {278, block({14689, 4}, 4), 0, 572},
        {279, block({14689, 4}), 4, 599},
        {280, block({14689, 4}), 4, 626},
        {281, block({14690, 4}, 4), 0, 653},
        {282, block({14690, 4}, 4), 0, 680},
        {283, block({14690, 4}), 4, 706},
        {284, block({14690, 4}), 4, 733},
        {286, {}, 4, kInBlock},
        {285, {}, 0, 0}, // ends the access
        {263, {}, 0, 0},
        {261, {}, 0, 0},
        {270, {}, 0, 0},
    };
    tCommandBench bench;
    for (const auto& [code, request, answerSize, errorLine, result] : cases) {
        SCOPED_TRACE(code);
        EXPECT_EQ(bench.send(code, request, answerSize).code, result);
        if (errorLine == 0) continue;

        const tEEPROMBytes before = *bench.bytes;
        const bool isShortAnswer = answerSize != 0;
        std::vector<u8> shorter = request;
        if (!isShortAnswer) shorter.pop_back();
        const tStatus2 refused = bench.send(code, shorter, isShortAnswer ? answerSize - 1 : 0);
        EXPECT_EQ(refused.code, result ? result : -50150);
        if (!result) {
            EXPECT_EQ(refused.getLine(), errorLine);
        }
        EXPECT_EQ(*bench.bytes, before);

        if (!request.empty()) {
            EXPECT_EQ(bench.send(code, {}, answerSize).code, -50004);
        }
        if (answerSize != 0) {
            EXPECT_EQ(bench.send(code, request, 0).code, -50004);
        }
    }
}

TEST(EEPROMCommands, RefuseWhatWouldLeaveTheirBlocks)
{
    std::vector<u8> tooShort = itemBlock(4);
    tooShort.resize(27);
    const std::vector<u8> shorter(tooShort.begin(), tooShort.end() - 1);
    const struct {
        u32 code;
        std::vector<u8> request;
        i32 result;
        u32 errorLine;
    } cases[] = {
        {268, block({0, 0x10000, 0x10000}), -50150, 385},
        {264, block({800, ~0u}, 4), -50150, 293},
        {275, tooShort, -50150, kInBlock},
        {275, shorter, -50150, 837},
        {275, itemBlock(2), -50005, 357},
        {267, block({1023, 2}), -50010, 0},
        {265, block({1023, 2}, 2), -50013, 0},
        {272, {}, -50150, 797},
        {2, {}, -50150, 797},
    };
    tCommandBench bench;
    for (const auto& [code, request, result, errorLine] : cases) {
        const tStatus2 refused = bench.send(code, request, 8);
        EXPECT_EQ(refused.code, result) << code;
        EXPECT_EQ(refused.getLine(), errorLine) << code;
    }
}

TEST(EEPROMClient, WritesWhatItReads)
{
    constexpr u32 kText = nQVUJP100::kCalibrationTextRecord;
    tClientBench bench;
    EXPECT_EQ(bench.load(), 0);
    tStatus2 status;
    tDriverProxy driver(kBoard, status);
    tTARVEEPROMRuntimeManager eeprom;

    eeprom.open(&driver, status);
    eeprom.endTransaction(status);
    EXPECT_EQ(status.code, 0) << "nothing to end";
    EXPECT_EQ(eeprom.getSection(status), 14693u);
    EXPECT_EQ(std::exchange(status.code, 0), -50150) << "not connected";

    withEEPROM(eeprom, kForWriting, status, [&] {
        const struct {
            std::u16string written, found;
        } texts[] = {
            {u"", u""}, {u"AB", u"AB"}, {u"ABCDEFG", u"ABCDE"}, {std::u16string(u"AB\0C", 4), u"AB"}};
        for (const auto& [written, found] : texts) {
            eeprom.writeWString(kText, written, status);
            EXPECT_EQ(eeprom.readWString(kText, 5, status), found);
            eeprom.writeCachedWString(kText, written, status);
            EXPECT_EQ(eeprom.readCachedWString(kText, 5, status), found);
        }
        const nQVUJP100::tCalibrationItem coefficient{4, 2, 1, {}, 1}, order{5, 2, 1, {}, 1};
        eeprom.writeCalibrationFloat(coefficient, 1.5f, status);
        eeprom.writeCalibrationByte(order, 2, status);
        EXPECT_EQ(eeprom.readCalibrationFloat(coefficient, status), 1.5f);
        EXPECT_EQ(eeprom.readCalibrationByte(order, status), 2);
        EXPECT_EQ(eeprom.queryContentMap(status), 0u);
        EXPECT_NE((*bench.bytes)[400 + 140 + 49], 2) << "cached";
        eeprom.flushCache(status);
        EXPECT_EQ((*bench.bytes)[400 + 140 + 49], 2);
    });
    EXPECT_EQ(status.code, 0) << status.getFile() << status.getLine();
}
}
