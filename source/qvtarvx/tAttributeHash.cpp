#include "source/qvtarvx/tAttributeHash.h"

namespace nQVUJX100 {
namespace {
// clang-format off
constexpr tAttributeHash::tTable kAIChannelExpert({
    6271, 1685, 10745, 5984, 135, 6124, 148, 8661, 100, 8972, 6177, 6283, 6448, 104, 6275, 6139, 6132, 6140,
    6133, 6134, 6392, 6168, 8600, 6147, 6146, 6109, 6284, 6110, 12692, 80, 8922, 6273, 5989, 5988, 6165, 6166,
    2434, 4247, 12288, 10894, 4244, 6438, 6436, 8902, 8901, 10681, 6431, 6432, 6430, 7506, 9048, 8552, 8586,
    10760, 10748, 11976, 6389, 6385});
constexpr tAttributeHash::tTable kAIConversionLevelTimingExpert({
    6227, 8905, 6216, 5378, 4917, 4921, 11996, 11997, 11998, 11999, 12000, 8757, 5153, 5154, 5155, 5156,
    12006, 12007, 12008, 12009, 12010, 8755, 5013, 5014, 5015, 5016, 12001, 12002, 12003, 12004, 12005, 8758,
    4968, 4969, 4976, 4977, 12016, 12017, 12018, 12019, 12020, 4981, 8759, 4979, 4982, 4980, 12021, 12022,
    12023, 12024, 12025, 5160, 6231, 5158, 5161, 5159, 12011, 12012, 12013, 12014, 12015, 5122, 8756, 5120,
    5123, 5121, 12031, 12032, 12033, 12034, 12035, 4887, 4868, 5168, 5172, 11991, 11992, 11993, 11994, 11995,
    5124, 5127, 8739, 8740, 8741, 8742, 8743, 4985, 4992, 8744, 8745, 8746, 8747, 8748, 8814, 5719, 5767,
    5768, 6381, 6382, 5653, 1424, 6251, 5731, 1412, 8980, 9554, 9555, 5269, 4931, 12064, 4966, 10592, 8942,
    8941, 8943, 4885, 4886, 5189, 12063, 5145, 4865, 8734, 8735, 8736, 8737, 8738, 8904, 4932, 6226, 12059,
    6380, 6379, 4869, 4867, 4872, 4864, 4880, 4935, 6230, 6344, 6415, 12062, 5011, 8784, 8783, 9556, 12160});
constexpr tAttributeHash::tTable kAIDeviceExpert({
    6252, 8970, 4625, 8754, 8880, 8903, 8985, 10727, 10726, 10903, 10902, 10905, 10904});
constexpr tAttributeHash::tTable kAIWiringSubExpert({
    8853, 8650, 8658, 8660, 10677, 8655, 8657, 8659, 10676, 8654, 8677, 8649});
constexpr tAttributeHash::tTable kAOChannelExpert({
    6271, 4360, 4361, 8788, 8787, 8789, 6192, 304, 8786, 306, 6194, 6190, 6189, 308, 6204, 6449, 4486, 6287,
    4487, 307, 6188, 6187, 6286, 10895, 12289, 6202, 4484, 6438});
constexpr tAttributeHash::tTable kAOTimingExpert({
    8755, 5013, 5014, 5015, 5016, 8758, 4968, 4969, 4976, 4977, 4981, 8759, 4979, 4982, 4980, 5122, 8756,
    5120, 5123, 5121, 5168, 5172, 5124, 5127, 4985, 4992, 8814, 5719, 5653, 1424, 5731, 1412, 8981, 5269,
    4931, 8608, 12064, 4966, 10592, 8942, 8941, 8943, 4885, 4886, 4865, 8904, 4932, 6226, 12059, 6380, 6379,
    4869, 4867, 4872, 12540, 4864, 4880, 4935, 6230, 6344, 12062, 5011, 8784, 8783, 9556});
constexpr tAttributeHash::tTable kDeprecatedAODeviceExpert({
    6253, 8971, 5203, 8881, 8882});
constexpr tAttributeHash::tTable kCDIODeviceExpertDevice({
    6252, 8970, 6253, 8971, 4625, 8880, 8754, 10729, 10728, 10884, 5203, 8882, 8881});
constexpr tAttributeHash::tTable kCDIODeviceExpertTiming({
    8598, 8597, 8599, 5731, 8980, 8981, 8596, 4865, 4932, 6226, 12540, 4864, 4880, 4935, 8784, 8783});
constexpr tAttributeHash::tTable kDravikFREQOUTChannelExpert({
    6271, 6325, 6438, 4470, 4472, 665, 6357, 4464, 6369});
constexpr tAttributeHash::tTable kDravikFREQOUTTimingExpert({
    8814, 4885, 4886, 4864, 4880, 4935});
// clang-format on
}

constinit const tAttributeHash tAIChannelExpertAttributeHash = kAIChannelExpert;
constinit const tAttributeHash tAIConversionLevelTimingExpertAttributeHash = kAIConversionLevelTimingExpert;
constinit const tAttributeHash tAIDeviceExpertAttributeHash = kAIDeviceExpert;
constinit const tAttributeHash tAIWiringSubExpertAttributeHash = kAIWiringSubExpert;
constinit const tAttributeHash tAOChannelExpertAttributeHash = kAOChannelExpert;
constinit const tAttributeHash tAOTimingExpertAttributeHash = kAOTimingExpert;
constinit const tAttributeHash tDeprecatedAODeviceExpertAttributeHash = kDeprecatedAODeviceExpert;
constinit const tAttributeHash tCDIODeviceExpertDeviceAttributeHash = kCDIODeviceExpertDevice;
constinit const tAttributeHash tCDIODeviceExpertTimingAttributeHash = kCDIODeviceExpertTiming;
constinit const tAttributeHash tDravikFREQOUTChannelExpertAttributeHash = kDravikFREQOUTChannelExpert;
constinit const tAttributeHash tDravikFREQOUTTimingExpertAttributeHash = kDravikFREQOUTTimingExpert;
}
