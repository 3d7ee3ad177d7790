// A digital channel on a board whose lines can be clocked. Adds how its samples travel, and attributes of
// each of its lines.
#pragma once

#include "platform/qvfuxp/tDigChannelExpert.h"
#include "source/qvtarvx/cdio/tCDIOLineTree.h"

namespace nQVUJX100 {
struct tCDIOLineAttributes {
    tAttribute<u32> attribute8662{8662};
    tAttribute<double> attribute8663{8663};
    tAttribute<u32> attribute11990{11990};
    tTextAttribute attribute11988{11988};
    tAttribute<double> attribute11989{11989};
    tAttribute<u32> attribute12030{12030};
};

class tCDIOChannelExpert : public nQVFUX100::tDigChannelExpert {
public:
    QV_OBJECT(tCDIOChannelExpert, nQVFUX100::tDigChannelExpert)
    class tCDIOLineInfo final : public tDigLineInfo {
    public:
        tCDIOLineAttributes attributes;
    };

    void initialize(iTaskFacade* newTask, nQVFUX100::tDigDeviceCapabilities* newCapabilities,
                    iChannelExpert* parent, nQVFUX100::tLineTree* newLineTree, const tWString& newName,
                    const nQVJUV200::tPhysicalChannelConfiguration& configuration,
                    nQVJUV200::iDeviceExpert* device, nQVFUX100::tTristateHelper* helper,
                    tStatus2& status) override;
    void compile(tStatus2& status) override;
    void setCoercedAndMarkVerified(tStatus2& status) override; // the values that the device node holds

    using tDigChannelExpert::getAttributePtr, tDigChannelExpert::queryChannelAttributePtr;
    iAttribute* queryChannelAttributePtr(i32 id, tStatus2& status) override; // of the channel's direction
    iAttribute* getAttributePtr(i32 id, tStatus2& status) override;          // of both
    tObject* queryChannelExpertInterfaceChainToChild(const tClass& type, tStatus2& status) override;
    void exportChannelAttributes(iObjectWriter& writer, tStatus2& status) override;
    // What the user wants of the first channel becomes the default of this one: all must agree on it.
    void takeOverTransfer(tCDIOChannelExpert& first, tStatus2& status);

    // Calls `visit` with each transfer attribute of a direction and its place among the choices.
    void visitTransfer(u32 ofDirection, tCDIOTransferChoices& choices, auto&& visit)
    {
        if (ofDirection == 0) {
            visit(inputTransferMechanism, choices.inputTransferMechanism);
            visit(inputRequestCondition, choices.inputRequestCondition);
            visit(inputAttribute12290, choices.inputAttribute12290);
            visit(inputAttribute10896, choices.inputAttribute10896);
        } else {
            visit(outputTransferMechanism, choices.outputTransferMechanism);
            visit(outputRequestCondition, choices.outputRequestCondition);
            visit(outputAttribute12291, choices.outputAttribute12291);
            visit(outputAttribute10897, choices.outputAttribute10897);
            visit(useOnlyOnboardMemory, choices.useOnlyOnboardMemory);
        }
    }

protected:
    tDigLineInfo* _createDigLineInfo(tStatus2& status) override;

private:
    void visitTransfer(auto&& visit); // of both directions
    void visitLines(auto&& visit);    // the attributes of each
    iAttribute* findTransferAttribute(u32 ofDirection, i32 id);
    void deriveDirection(tStatus2& status);
    template <class T> void exportOfLines(tAttribute<T> tCDIOLineAttributes::*attribute,
                                          iObjectWriter& writer, tStatus2& status);

    tCDIODeviceNode* deviceNode = nullptr;
    tAttributeEnum<nQVBEVA100::tDataTransferActiveTransferMode> inputTransferMechanism{
        nQVBEVA100::kDITransferMechanism};
    tAttributeEnum<nQVBEVA100::tInputDataTransferCondition> inputRequestCondition{
        nQVBEVA100::kDIRequestCondition};
    tAttribute<u32> inputAttribute12290{12290}, inputAttribute10896{10896};
    tAttributeEnum<nQVBEVA100::tDataTransferActiveTransferMode> outputTransferMechanism{
        nQVBEVA100::kDOTransferMechanism};
    tAttributeEnum<nQVBEVA100::tOutputDataTransferCondition> outputRequestCondition{
        nQVBEVA100::kDORequestCondition};
    tAttribute<u32> outputAttribute12291{12291}, outputAttribute10897{10897};
    tAttribute<u32> useOnlyOnboardMemory{nQVBEVA100::kDOUseOnlyOnboardMemory};
    u32 busKind = 0;
};
}
