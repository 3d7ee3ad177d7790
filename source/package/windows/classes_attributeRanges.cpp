#include "objects/codegen/qvujr/qvtarvx/attributeRangeInitializers.h"
#include "source/package/windows/classRows.h"

#include <array>
#include <utility>

namespace {
using namespace nQVUJX100;

constexpr auto& kSets = nAttributeRanges::kSets;

template <std::size_t... sets> constexpr auto makeRows(std::index_sequence<sets...>)
{
    return std::array{concrete<tAttributeRangeInitializer<sets>>(kSets[sets].className)...};
}
constexpr auto kRows = makeRows(std::make_index_sequence<std::size(kSets)>());
}

constinit const tClassGroup kAttributeRangeClasses = kRows;
