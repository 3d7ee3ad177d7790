// Enters the routes of a board in the routing library. The board's record names the class, one for each
// variant of the boards.
#pragma once

#include "platform/qvbrqp/tGUID.h"
#include "platform/qvbrqp/tObject.h"
#include "platform/qvkwalp/tStatus2.h"
#include "source/qvtarvr/dravik/zevra/zevraVariants.h"

class iDeviceNode;
namespace nQVWEV210 {
class iRoutableResource;
class tRoutingDeviceNode;
}

namespace nQVUJR100 {
// Borrowed from registration to unregistration. Null: the board lacks it, or there is no hardware.
struct tBoardRoutables {
    nQVWEV210::iRoutableResource *chip = nullptr, *analogInput = nullptr, *analogOutput = nullptr,
                                 *pll = nullptr, *counters = nullptr;
};

class iZevraRoutableRegistrar : public virtual tObject {
public:
    QV_CLASS_ID(iZevraRoutableRegistrar, tObject)

    bool isFor37Pins() const { return getZevraVariant(variant).has37Pins; }

    // Of the terminal sets, null pointers and those that the variant does not have are passed over. Answers
    // the board's entry, which the routing library owns; null after an error.
    nQVWEV210::tRoutingDeviceNode* registerBoard(const tGUID& device, iDeviceNode* node,
                                                 const tBoardRoutables& routables,
                                                 std::span<const char* const> terminalSets, tStatus2& status);
    void unregisterBoard(const tGUID& device, tStatus2& status);

    // Keeps the routes of a board from all tasks.
    void reserveAll(const tGUID& device, tStatus2& status);
    void releaseAll(const tGUID& device, tStatus2& status);

protected:
    explicit iZevraRoutableRegistrar(tZevraVariantID variant) : variant(variant) {}

private:
    const tZevraVariantID variant;
};

template <tZevraVariantID ofBoard> class tZevraRoutableRegistrar final : public iZevraRoutableRegistrar {
public:
    QV_OBJECT(tZevraRoutableRegistrar, iZevraRoutableRegistrar)
    tZevraRoutableRegistrar() : iZevraRoutableRegistrar(ofBoard) {}
};
}
