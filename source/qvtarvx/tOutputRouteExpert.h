// Routes that export a signal of the task to the terminals that a list attribute names.
#pragma once

#include "includes/qvjuv/tAttribute.h"
#include "platform/qvbevfp/attributeEnums.h"
#include "platform/qvwev2p/tTerminalOperationSpecifier.h"
#include "source/qvtarvx/tRouteExpert.h"

namespace nQVUJX100 {
class tOutputRouteExpert : public tRouteExpert, public virtual tObject {
public:
    QV_OBJECT(tOutputRouteExpert, tObject)
    void addCommitControlOperations(tControlOperations& to, tStatus2& status) override;
    void addUncommitControlOperations(tControlOperations& to, tStatus2& status) override;

    virtual void initializeOutputRoute(const tRouteSite& site, i32 terminalsID, tStatus2& status);
    // The operation terminal, when the list names it, is reserved but driven by something else than this
    // route.
    virtual void specifyOutputRoute(const tWString& source, u32 modifiers, tStatus2& status,
                                    const tWString* operationTerminal = nullptr);

    tAttribute<std::vector<tWString>> terminalsAttribute;

private:
    nQVWEV230::tTerminalOperationSpecifier terminalOperation;
};

class tInvertibleOutputRouteExpert : public tOutputRouteExpert {
public:
    tInvertibleOutputRouteExpert(const tRouteSite& site, i32 terminalsID, i32 polarityID, bool invertPolarity,
                                 tStatus2& status);

    void specifyOutputRouteWithPolarity(const tWString& source, tStatus2& status);

    tAttributeEnum<nQVBEVA100::tPolarity> polarityAttribute;

private:
    bool invertPolarity;
};

// Exports the analog-input sample clock, which leaves the board through the sample pulse.
class tSampleOutputRouteExpert : public tOutputRouteExpert {
public:
    QV_OBJECT(tSampleOutputRouteExpert, tOutputRouteExpert)
    void addCommitControlOperations(tControlOperations& to, tStatus2& status) override;
    void addUncommitControlOperations(tControlOperations& to, tStatus2& status) override;
    void initializeOutputRoute(const tRouteSite& site, i32 terminalsID, tStatus2& status) override;
    void specifyOutputRoute(const tWString& source, u32 modifiers, tStatus2& status,
                            const tWString* operationTerminal = nullptr) override;

private:
    tRouteExpert pulseRoute;
};
}
