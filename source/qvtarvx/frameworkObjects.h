// Objects that come from factories of the framework, as owners that give them back:
//
//     tFrameworkObject<nQVFENQ200::iStreamFlavor>
//     flavor{tStreamFlavorFactory::createOutputStreamFlavor(status)};
#pragma once

#include "platform/qvbevfp/names.h"
#include "platform/qvwev2p/iTerminalUtilities.h"

namespace nQVFENQ200 {
class iStreamFlavor;
}
namespace nQVGRODX100 {
class iInputDMADataTransferExpert;
class iOutputDMADataTransferExpert;
}

namespace nQVUJX100 {
struct tGiveBack {
    void operator()(nQVWEV220::iTerminalUtilities* utilities) const;
    void operator()(nQVFENQ200::iStreamFlavor* flavor) const;
    void operator()(nQVGRODX100::iInputDMADataTransferExpert* expert) const;
    void operator()(nQVGRODX100::iOutputDMADataTransferExpert* expert) const;
};
template <class T> using tFrameworkObject = std::unique_ptr<T, tGiveBack>;

// For the terminals as the host of the task names them. -89000 when the task does not know its host.
tFrameworkObject<nQVWEV220::iTerminalUtilities> createTerminalUtilities(iTaskFacade* task, tStatus2& status);
}
