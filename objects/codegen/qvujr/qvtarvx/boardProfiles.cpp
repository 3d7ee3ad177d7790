// What the defaults of each model depend on. The rows of defaultRows.cpp are marked with the same words.
#include "objects/codegen/qvujr/qvtarvx/boardDefaults.h"

namespace nQVUJX100 {
// clang-format off
static constexpr tBoardProfile kBoardProfiles[] = {
    // id    input    convert    limits       triggers          output          digital lines
    {0x7171, k16Bits, k600Ticks, k3Limits,    kDigitalTriggers, k5V,            kAbsent,       kFirstModel}, // PCI-Q301
    {0x70B0, k16Bits, k80Ticks,  k4Limits,    kDigitalTriggers, kAbsent,        kClockedLines},              // PCI-Q306
    {0x70AF, k16Bits, k80Ticks,  k4Limits,    kDigitalTriggers, k10V,           kClockedLines},              // PCI-Q307
    {0x71BC, k16Bits, k80Ticks,  k4Limits,    kDigitalTriggers, k10V,           kClockedLines},              // PCI-Q307 (37-pin)
    {0x70F2, k16Bits, k80Ticks,  k4Limits,    kDigitalTriggers, kAbsent,        kClockedLines},              // PCI-Q308
    {0x716C, k16Bits, k80Ticks,  k4Limits,    kDigitalTriggers, k10V,           kClockedLines},              // PCI-Q309
    {0x70AA, k16Bits, k80Ticks,  k4Limits,    kDigitalTriggers, k10V,           kClockedLines},              // PCI-Q310
    {0x716B, k16Bits, k80Ticks,  k4Limits,    kDigitalTriggers, k10V,           kAbsent},                    // PCI-Q311
    {0x7279, k16Bits, k80Ticks,  k4Limits,    kDigitalTriggers, k10V,           kAbsent},                    // PCI-Q312
    {0x7209, k16Bits, k80Ticks,  k4Limits,    kDigitalTriggers, k10V,           kAbsent},                    // PCI-Q313
    {0x7281, k16Bits, k80Ticks,  kOpenLimits, kDigitalTriggers, k10V,           kAbsent},                    // PCI-Q314
    {0x720B, k16Bits, k80Ticks,  kOpenLimits, kDigitalTriggers, k20mA,          kAbsent},                    // PCI-Q315
    {0x727B, k16Bits, k80Ticks,  kOpenLimits, kDigitalTriggers, k20mA,          kAbsent},                    // PCI-Q316
    {0x70B4, k16Bits, k20Ticks,  k7Limits,    kAnalogTriggers,  kAbsent,        kClockedLines},              // PCI-Q317
    {0x70B8, k16Bits, k20Ticks,  k7Limits,    kAnalogTriggers,  k11V,           kClockedLines},              // PCI-Q318
    {0x71BD, k16Bits, k20Ticks,  k7Limits,    kAnalogTriggers,  k11V,           kClockedLines},              // PCI-Q318 (37-pin)
    {0x70B7, k16Bits, k20Ticks,  k7Limits,    kAnalogTriggers,  kAbsent,        kClockedLines},              // PCI-Q319
    {0x71E0, k16Bits, k26Ticks,  k7Limits,    kAnalogTriggers,  k11V,           kClockedLines},              // PCI-Q320
    {0x70AB, k16Bits, k20Ticks,  k7Limits,    kAnalogTriggers,  k11V,           kClockedLines},              // PCI-Q321
    {0x70B6, k18Bits, k40Ticks,  k7Limits,    kAnalogTriggers,  kAbsent,        kClockedLines},              // PCI-Q322
    {0x70BD, k18Bits, k40Ticks,  k7Limits,    kAnalogTriggers,  k11VWithOffset, kClockedLines},              // PCI-Q323
    {0x71BE, k18Bits, k40Ticks,  k7Limits,    kAnalogTriggers,  k11VWithOffset, kClockedLines},              // PCI-Q323 (37-pin)
    {0x70BC, k18Bits, k40Ticks,  k7Limits,    kAnalogTriggers,  kAbsent,        kClockedLines},              // PCI-Q324
    {0x70AC, k18Bits, k40Ticks,  k7Limits,    kAnalogTriggers,  k11VWithOffset, kClockedLines},              // PCI-Q325
    {0x7307, k16Bits, k80Ticks,  k4Limits,    kDigitalTriggers, k10V,           kClockedLines},              // PCI-UDMAR
    {0x7352, k16Bits, k80Ticks,  k4Limits,    kDigitalTriggers, k10V,           kClockedLines},              // PCI-UDMAR68
    {0x717D, k16Bits, k20Ticks,  k7Limits,    kAnalogTriggers,  k11V,           kClockedLines},              // PCIe-Q318
    {0x717F, k16Bits, k20Ticks,  k7Limits,    kAnalogTriggers,  k11V,           kClockedLines},              // PCIe-Q321
    {0x70AE, k16Bits, k80Ticks,  k4Limits,    kDigitalTriggers, kAbsent,        kClockedLines},              // PXI-Q306
    {0x70B5, k16Bits, k80Ticks,  k4Limits,    kDigitalTriggers, k10V,           kClockedLines},              // PXI-Q307
    {0x70F3, k16Bits, k80Ticks,  k4Limits,    kDigitalTriggers, kAbsent,        kClockedLines},              // PXI-Q308
    {0x716D, k16Bits, k80Ticks,  k4Limits,    kDigitalTriggers, k10V,           kClockedLines},              // PXI-Q309
    {0x70B1, k16Bits, k80Ticks,  k4Limits,    kDigitalTriggers, k10V,           kClockedLines},              // PXI-Q310
    {0x7177, k16Bits, k80Ticks,  k4Limits,    kDigitalTriggers, k10V,           kAbsent},                    // PXI-Q311
    {0x727A, k16Bits, k80Ticks,  k4Limits,    kDigitalTriggers, k10V,           kAbsent},                    // PXI-Q312
    {0x720A, k16Bits, k80Ticks,  k4Limits,    kDigitalTriggers, k10V,           kAbsent},                    // PXI-Q313
    {0x7282, k16Bits, k80Ticks,  kOpenLimits, kDigitalTriggers, k10V,           kAbsent},                    // PXI-Q314
    {0x720C, k16Bits, k80Ticks,  kOpenLimits, kDigitalTriggers, k20mA,          kAbsent},                    // PXI-Q315
    {0x727C, k16Bits, k80Ticks,  kOpenLimits, kDigitalTriggers, k20mA,          kAbsent},                    // PXI-Q316
    {0x70B9, k16Bits, k20Ticks,  k7Limits,    kAnalogTriggers,  kAbsent,        kClockedLines},              // PXI-Q317
    {0x70AD, k16Bits, k20Ticks,  k7Limits,    kAnalogTriggers,  k11V,           kClockedLines},              // PXI-Q318
    {0x70BA, k16Bits, k20Ticks,  k7Limits,    kAnalogTriggers,  kAbsent,        kClockedLines},              // PXI-Q319
    {0x71E1, k16Bits, k26Ticks,  k7Limits,    kAnalogTriggers,  k11V,           kClockedLines},              // PXI-Q320
    {0x70B2, k16Bits, k20Ticks,  k7Limits,    kAnalogTriggers,  k11V,           kClockedLines},              // PXI-Q321
    {0x70BB, k18Bits, k40Ticks,  k7Limits,    kAnalogTriggers,  kAbsent,        kClockedLines},              // PXI-Q322
    {0x70BF, k18Bits, k40Ticks,  k7Limits,    kAnalogTriggers,  k11VWithOffset, kClockedLines},              // PXI-Q323
    {0x70BE, k18Bits, k40Ticks,  k7Limits,    kAnalogTriggers,  kAbsent,        kClockedLines},              // PXI-Q324
    {0x70B3, k18Bits, k40Ticks,  k7Limits,    kAnalogTriggers,  k11VWithOffset, kClockedLines},              // PXI-Q325
    {0x72E8, k16Bits, k20Ticks,  k7Limits,    kAnalogTriggers,  k11V,           kClockedLines},              // PXIe-Q318
    {0x72E9, k16Bits, k20Ticks,  k7Limits,    kAnalogTriggers,  k11V,           kClockedLines},              // PXIe-Q321
    {0x7269, kAbsent, kAbsent,   kAbsent,     kAbsent,          kAbsent,        kAbsent},                    // no defaults at all
};
// clang-format on

std::span<const tBoardProfile> getBoardProfiles()
{
    // The span refers to a static table, so it stays valid for the whole run and the caller frees
    // nothing. Rows are not sorted by product ID (0x7171 comes before 0x70B0), which rules out a
    // binary search. getClasses() joins the columns of a row: 0x7171 has bits 0, 2, 7, 11, 13 and
    // 19, which makes 0x82885. It is the only row with kFirstModel; the others leave out the last
    // column and get kLaterModels. Therefore 0x7269, with kAbsent in each written column, still
    // yields 0x100000 and not 0.
    return kBoardProfiles;
}
}
