/*
 * Turns the self-calibration section of an EEPROM into one block of 32-bit words and writes it to
 * the calibration property of the device in the configuration store. The update opens the store of
 * the host, finds the property, selects the section, reads the words, then writes and commits
 * them. The layout is given only by the order in which readCalibration adds polynomials and lines,
 * inputs before outputs.
 */
#include "source/qvtarvr/cal/calibrators/tPelraCalHOLQLoader.h"

#include "includes/qvhavr/configurationStore.h"
#include "includes/qvpellox/mxa/nString.h"
#include "platform/qvsolvcfp/tSOLVConfiguration.h"
#include "source/qvtarvp/eeprom/calibrationItems.h"
#include "source/qvtarvr/cal/managers/tTARVEEPROMRuntimeManager.h"

#include <bit>
#include <ranges>

namespace nQVUJR100 {
using namespace nQVUJP100; // items and ranges of a calibration

namespace {
constexpr u32 kConfigurationFlags = 0x40;

constexpr u32 kInputPolynomials = 4;
constexpr u32 kOutputs = 4; // on every board: the data of missing ones is there, too

// A polynomial is its order and four coefficients, a line its gain and offset.
constexpr u32 kPolynomialWords = 5, kLineWords = 2;
// Four polynomials make 20 words, and each calibrated range adds 2: seven ranges would give 34.
constexpr u32 kWordsOfInput =
    kInputPolynomials * kPolynomialWords + std::size(kCalibratedRanges) * kLineWords;
constexpr u32 kWordsOfOutput = kPolynomialWords + std::size(kCalibratedOutputRanges) * kLineWords;

// In bytes; as an index into the words it is 256.
constexpr u32 kImageStart = 1024; // of the EEPROM image behind the calibration data

IholqObjectEZPtr openConfiguration(const std::string& host, tStatus2& status)
{
    const std::u16string name = convertToWideString(host, status);
    status.code = mergeStatusCode(status.code, initializeConfigurationStore());
    if (status.code < 0) return {};
    const bool isLocal = isLocalHostNameW(name.c_str(), status.code);
    i32 result = 0;
    // The local machine is asked for with a null name, others with their own.
    IholqObjectEZPtr configuration =
        getConfigurationStore(kConfigurationFlags, isLocal ? nullptr : name.c_str(), &result);
    // Only failures enter the status; a positive result is dropped.
    if (result < 0) status.code = mergeStatusCode(status.code, result);
    return configuration;
}

IholqObjectEZPtr findCalibrationData(const IholqObjectEZPtr& configuration, const tGUID& device,
                                     tStatus2& status)
{
    constexpr i32 kNoCalibration = -50303;
    IholqObjectEZPtr capability, data;
    const IholqObjectEZPtr member = configuration.findObject(device, status);
    nQVSOLVCF100::tSOLVConfiguration::getCapabilityByCLSID(member, kHolqCalibrationClass, capability, status);
    if (capability) data = capability.getProperty(kHolqCalibrationData, status);
    // Covers a missing capability as well as a missing property, since data is empty in both
    // cases.
    if (!data) status.code = mergeStatusCode(status.code, kNoCalibration);
    return data;
}

// Polynomials and lines, one after another.
class tCalibrationWords {
public:
    // Writes through a bare pointer and knows no end, so the caller must have sized the words for
    // everything it adds.
    tCalibrationWords(tTARVEEPROMRuntimeManager& eeprom, u32* words, tStatus2& status)
        : eeprom(eeprom), next(words), status(status)
    {
    }
    void addPolynomial(u32 subsystem, u32 channel, u32 kind)
    {
        *next++ = eeprom.readCalibrationByte({kOrderItem, subsystem, channel, {}, kind}, status);
        for (const u32 coefficient : {4, 3, 2, 1}) addFloat({coefficient, subsystem, channel, {}, kind});
    }
    // The smallest range first.
    void addLines(u32 subsystem, u32 channel, std::span<const tCalibratedRange> ranges)
    {
        // The tables start with the largest range, hence the walk backwards.
        for (const tCalibratedRange& known : ranges | std::views::reverse)
            for (const u32 item : {kGainItem, kOffsetItem})
                addFloat({item, subsystem, channel, known.range, 0});
    }

private:
    // Keeps the bits of the float instead of converting its value: 1.0 is stored as 0x3F800000.
    void addFloat(const nQVUJP100::tCalibrationItem& item)
    {
        *next++ = std::bit_cast<u32>(eeprom.readCalibrationFloat(item, status));
    }

    tTARVEEPROMRuntimeManager& eeprom;
    u32* next;
    tStatus2& status;
};

std::vector<u32> readCalibration(tTARVEEPROMRuntimeManager& eeprom, const tDeviceCapabilityRecord& record,
                                 tStatus2& status)
{
    const u32 converterCount = record.ai->converterCount;
    // A lab station's block is as large as its whole EEPROM; for other boards the record gives the
    // words of inputs and outputs.
    const u32 size = record.isLabStation ? record.eeprom->sizeInBytes / sizeof(u32)
                                         : record.calibration->aiWordCount + record.calibration->aoWordCount;
    std::vector<u32> words;
    // Guards the unchecked writes below. If an input took 34 words and an output 9, two converters
    // would need 2 * 34 + 4 * 9 = 104.
    if (size < converterCount * kWordsOfInput + kOutputs * kWordsOfOutput)
        status.code = mergeStatusCode(status.code, -50150);
    // On an error the vector goes back empty. Otherwise resize fills it with zeros, which remain
    // wherever nothing is written below.
    if (status.code < 0 || !allocating(status.code, [&] { words.resize(size); })) return words;

    tCalibrationWords calibration(eeprom, words.data(), status);
    for (u32 converter = 0; converter < converterCount; ++converter) {
        for (u32 kind = 1; kind <= kInputPolynomials; ++kind)
            calibration.addPolynomial(kCalibratedInputs, converter, kind);
        calibration.addLines(kCalibratedInputs, converter, kCalibratedRanges);
    }
    for (u32 output = 0; output < kOutputs; ++output) {
        calibration.addPolynomial(kCalibratedOutputs, output, 1);
        calibration.addLines(kCalibratedOutputs, output, kCalibratedOutputRanges);
    }
    const u32 byteCount = size * sizeof(u32);
    // The rest of the image keeps its own offset in the block: an EEPROM of 4096 bytes gives 3072
    // bytes from word 256 on.
    if (record.isLabStation && byteCount > kImageStart)
        eeprom.readBlock(words.data() + kImageStart / sizeof(u32), kImageStart, byteCount - kImageStart,
                         status);
    return words;
}
}

void tPelraCalHOLQLoader::updateCalibrationBlob(const tGUID& device, const std::string& host,
                                                tTARVEEPROMRuntimeManager& eeprom,
                                                const tDeviceCapabilityRecord& record, tStatus2& status)
{
    if (status.code < 0) return;
    const IholqObjectEZPtr configuration = openConfiguration(host, status);
    const IholqObjectEZPtr data = findCalibrationData(configuration, device, status);
    // Has to precede the reading, which takes its values from the selected section. The section
    // stays selected afterwards.
    eeprom.selectSection(nQVUJP100::kSelfCalibrationSection, status);
    const std::vector<u32> words = readCalibration(eeprom, record, status);
    data.writeValue(static_cast<u32>(words.size() * sizeof(u32)), words.data(), status);
    configuration.commit(status);
}
}
