// A digital channel: one or more lines of a board. Digital data are read and written raw.
#pragma once

#include "includes/qvjuv/tAttribute.h"
#include "platform/qvbevfp/attributeEnums.h"
#include "platform/qvbevfp/expressions.h"
#include "platform/qvbevfp/iDeviceExpert.h"
#include "platform/qvfuxp/tLineTree.h"

namespace nQVFUX100 {
using namespace nQVJUV200;
using namespace nQVFENQ200;

class tTristateHelper; // never defined: always null

// The id under which getAttributePtr finds the tristate attribute.
inline constexpr i32 kTristateAttributeID = 60001;

// One link in a chain of channel experts: the parent comes with initialize, the child later
// through setChildChannelExpert, and neither is owned. The device expert creates and deletes the
// channel, while the channel group drives it through a compile.
class tDigChannelExpert : public iChannelExpert,
                          public iAttributeProvider,
                          public virtual iInputProviderExpert,
                          public virtual iOutputProviderExpert,
                          public iAttributeTransaction {
public:
    QV_OBJECT(tDigChannelExpert, iInputProviderExpert, iOutputProviderExpert)
    class tDigLineInfo {
    public:
        // Virtual because _createDigLineInfo may answer a derived info, which is deleted through
        // this base.
        virtual ~tDigLineInfo() = default;
        // Points to a node in the line tree, set by addLines right after creation. The info does
        // not delete it; removeNodesFromLineTree hands it back to the tree.
        tLineNode* lineNode = nullptr;
    };
    tDigChannelExpert() = default;
    ~tDigChannelExpert() override;
    tDigChannelExpert(const tDigChannelExpert&) = delete;
    tDigChannelExpert& operator=(const tDigChannelExpert&) = delete;

    // Needs a line tree that is already initialized, since the lines are added here. The parent
    // may be null. This base class makes no use of the device and the helper.
    virtual void initialize(iTaskFacade* newTask, tDigDeviceCapabilities* newCapabilities,
                            iChannelExpert* parent, tLineTree* newLineTree, const tWString& newName,
                            const tPhysicalChannelConfiguration& configuration, iDeviceExpert* device,
                            tTristateHelper* helper, tStatus2& status);
    // A hook that tChannelGroup::compile calls before it asks for the direction, so an override
    // can still influence the answer.
    virtual void compile(tStatus2&) {}
    virtual void setCoercedAndMarkVerified(tStatus2& status);
    virtual void setInputPrimitiveID(u32 id, tStatus2&) { inputPrimitiveID = id; }
    virtual void setOutputPrimitiveID(u32 id, tStatus2&) { outputPrimitiveID = id; }
    // Must come before the delete of a channel whose line tree lives on.
    virtual void removeNodesFromLineTree(tStatus2& status);
    u32 getChannelType(tStatus2& status); // 0 input, 1 output
    const tWString& getName() const { return name; }
    u32 getTristatedLines(const tSubdeviceNode& subdevice); // those of the channel, while it does not drive

    // Stored without taking ownership. A null child ends the walk in
    // queryChannelExpertInterfaceChainToChild.
    void setChildChannelExpert(iChannelExpert* newChild, tStatus2&) override { child = newChild; }
    iAttribute* queryChannelAttributePtr(i32 id, const tWString& channel, tStatus2& status) override;
    iAttribute* queryChannelAttributePtr(i32 id, tStatus2& status) override;
    tObject* queryChannelExpertInterfaceChainToParent(const tClass& type, tStatus2& status) override;
    tObject* queryChannelExpertInterfaceChainToChild(const tClass& type, tStatus2& status) override;
    void exportChannelAttributes(iObjectWriter& writer, tStatus2& status) override;
    iAttribute* getAttributePtr(i32 id, const tWString& channel, tStatus2& status) override;
    iAttribute* getAttributePtr(i32 id, tStatus2& status) override;
    iInputExpression* getScaledInputExpression(u32&, tStatus2&) override { return nullptr; }
    iOutputExpression* getOutputExpression(u32&, tStatus2&) override { return nullptr; }

    // Stay at kNoRuntimeID until the group passes on a stream ID; all channels of a group get the
    // same one.
    u32 inputPrimitiveID = nQVDOSK100::kNoRuntimeID, outputPrimitiveID = nQVDOSK100::kNoRuntimeID;

protected:
    // The caller takes ownership and fills in lineNode. Null makes addLines take the node out of
    // the tree again.
    virtual tDigLineInfo* _createDigLineInfo(tStatus2& status);
    // Called as the last step of initialize, when the committal strategy is already attached.
    virtual void _setTristateDefaultAndRange(tAttribute<u32>* attribute, tStatus2& status);

    iTaskFacade* task = nullptr;
    tDigDeviceCapabilities* capabilities = nullptr;
    tLineTree* lineTree = nullptr;
    iChannelExpert* parentExpert = nullptr;
    std::vector<tDigLineInfo*> lineInfos; // one a line, owned
    tAttributeEnum<nQVBEVA100::tChannelType> channelType{nQVBEVA100::kChannelType};
    // direction is the cached answer of getChannelType. It is worked out only while both flags are
    // set: clearing directionDerivable makes the method return direction as it stands, and
    // directionOpen falls to 0 once the type is clear.
    u32 direction = 0, directionDerivable = 1, directionOpen = 1;

private:
    // Takes lines of a running task off the wire, or drives them again.
    struct tTristateCommittal : iAttributeCommittalStrategy {
        explicit tTristateCommittal(tDigChannelExpert& channel) : channel(channel) {}
        u32 commit(tAttributeBase* attribute, tStatus2& status) override;
        tDigChannelExpert& channel;
        // The value last taken over by commit. It starts at 0 like the attribute's default, so
        // only a real change causes control operations.
        u32 committed = 0;
    };
    void addLines(const tWString& physicalChannel, tStatus2& status);
    tObject* queryInterface(const tClass& type, tStatus2& status);

    tWString name;
    iChannelExpert* child = nullptr;
    tAttribute<u32> attribute6288{6288};
    tAttribute<u32> tristate{kTristateAttributeID};
    // Holds a reference to the enclosing channel, which stays valid because channels are neither
    // copied nor moved.
    tTristateCommittal tristateCommittal{*this};
};

// All channels of a task on one board.
class tChannelGroup : public virtual tObject {
public:
    QV_OBJECT(tChannelGroup, tObject)
    virtual void initialize(tDigDeviceCapabilities* newCapabilities,
                            std::vector<tDigChannelExpert*>* newChannels, tLineTree* newLineTree,
                            tStatus2& status);
    virtual void compile(tStatus2& status); // -200106: they do not agree about their direction
    // Belongs after compile and after the builders have read the attributes.
    virtual void setCoercedAndMarkVerified(tStatus2& status);
    void setInputStreamID(u32 id, tStatus2& status);
    void setOutputStreamID(u32 id, tStatus2& status);
    u32 getDirection() const { return direction; }
    u32 getTristatedLines(const tSubdeviceNode& subdevice) const;

protected:
    tDigDeviceCapabilities* capabilities = nullptr;
    // Borrowed by address, so channels created or disabled later show up here without another
    // call.
    std::vector<tDigChannelExpert*>* channels = nullptr; // the device expert's own list
    tLineTree* lineTree = nullptr;
    // Valid after compile; before that it reads 0, the same as input.
    u32 direction = 0;
};
}
