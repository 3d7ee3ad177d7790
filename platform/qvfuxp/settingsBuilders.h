// What turns the lines of a digital task into run-time settings, and who passes control operations on.
#pragma once

#include "platform/qvbevfp/terminals.h"
#include "platform/qvfawp/tImmedDigSup.h"
#include "platform/qvfuxp/tDigChannelExpert.h"

namespace nQVFUX100 {
// Passes the task's operations on: commit and start in the order of registration, stop and uncommit in
// reverse. The flags are always 1 and mean nothing.
class iDigControlProviderExpert : public iControlProviderExpert {
public:
    // A builder registers itself here through addProvider. The registry keeps plain pointers and
    // deletes none of them, so a provider has to outlive its registration.
    QV_CLASS_ID(iDigControlProviderExpert, iControlProviderExpert)
    virtual void addProvider(iControlProviderExpert* provider, u32, u32, tStatus2& status) = 0;
    // Forgets the registrations and leaves the providers alive. startCompile calls it, so the list
    // starts empty at each compile.
    virtual void clear(tStatus2& status) = 0;
};

// The device expert owns one of these, initializes it once and hands it out as the task's
// iTerminalProviderExpert. In each compile the unused subdevices are removed first and
// buildSettings follows.
class iDigStreamBuilder : public iTerminalProviderExpert {
public:
    QV_CLASS_ID(iDigStreamBuilder, iTerminalProviderExpert)
    virtual void initialize(iTaskFacade* task, iDigControlProviderExpert* registry,
                            tDigDeviceCapabilities* capabilities, tLineTree* lineTree, tChannelGroup* group,
                            tStatus2& status) = 0;
    // Runs after the channel group has compiled, so the group's direction is already settled.
    virtual void buildSettings(tStatus2& status) = 0;
    // Called while the node is still in the line tree, so the pointer may be read during the call
    // but not kept after it.
    virtual void removeSubdevice(tSubdeviceNode* subdevice, tStatus2& status) = 0;
    virtual void releaseSettings(tStatus2& status) = 0;
};

// One settings object for each subdevice: direction, lines and first levels.
class tImmedDigSettingsBuilder : public virtual tObject, public virtual iControlProviderExpert {
public:
    QV_OBJECT(tImmedDigSettingsBuilder, iControlProviderExpert)
    virtual void initialize(iTaskFacade* newTask, iDigControlProviderExpert* newRegistry,
                            tDigDeviceCapabilities* newCapabilities, tLineTree* newLineTree,
                            tChannelGroup* newGroup, tStatus2& status);
    // Comes after tChannelGroup::compile and before the stream builder's buildSettings.
    virtual void compile(tStatus2& status);
    // startCompile calls this before the tree drops the node, so settings can still be matched to
    // it.
    virtual void removeSubdevice(tSubdeviceNode* subdevice, tStatus2& status);
    virtual void removeAllSettingsFromRuntime(tStatus2& status);

    // Commit is the one phase in which this builder has operations. The other three overrides add
    // nothing, so the registry can call it in every phase.
    void addCommitControlOperations(iItemAdder<tControlOperation>& to, tStatus2& status) override;
    void addStartControlOperations(iItemAdder<tControlOperation>&, tStatus2&) override {}
    void addStopControlOperations(iItemAdder<tControlOperation>&, tStatus2&) override {}
    void addUncommitControlOperations(iItemAdder<tControlOperation>&, tStatus2&) override {}

protected:
    // May replace identifier and mode; answers the class of the supervisor.
    virtual std::string _populateIDAndAdditionalSettings(nQVFAW110::tImmedDigSettings& settings,
                                                         tSubdeviceNode* subdevice,
                                                         const std::vector<tLineNode*>& lines,
                                                         const tGUID& device,
                                                         const std::string& primitiveName, tStatus2& status);
    // Borrowed, like lineTree, task, registry and group: the device expert deletes its builders
    // before the objects they point to.
    tDigDeviceCapabilities* capabilities = nullptr;
    tLineTree* lineTree = nullptr;
    u32 output = 0;

private:
    // Names its subdevice by a number and not by a node pointer, so an entry does not dangle when
    // the tree drops the node.
    struct tEntry {
        u32 subdevice;
        nQVFAW110::tImmedDigSettings settings;
        bool isAdded;
    };
    tEntry* provideEntry(tSubdeviceNode& subdevice, tStatus2& status);
    void remove(tEntry& entry, tStatus2& status);

    iTaskFacade* task = nullptr;
    iDigControlProviderExpert* registry = nullptr;
    tChannelGroup* group = nullptr;
    // Entries are held by value, so a pointer to one ends when the vector grows or loses an
    // earlier element.
    std::vector<tEntry> entries;
};

// On-demand tasks: their data pass through the immediate supervisors.
class tImmedDigStreamBuilder : public iDigStreamBuilder {
public:
    QV_OBJECT(tImmedDigStreamBuilder, iDigStreamBuilder)
    tImmedDigStreamBuilder() = default;
    ~tImmedDigStreamBuilder() override;
    // The flavors are raw pointers and the class has its own destructor, so a copy would share
    // them with the original.
    tImmedDigStreamBuilder(const tImmedDigStreamBuilder&) = delete;
    tImmedDigStreamBuilder& operator=(const tImmedDigStreamBuilder&) = delete;

    // Only the line tree and the group are kept; the task, the registry and the capabilities have
    // no member here.
    void initialize(iTaskFacade*, iDigControlProviderExpert*, tDigDeviceCapabilities*, tLineTree* newLineTree,
                    tChannelGroup* newGroup, tStatus2& status) override;
    void buildSettings(tStatus2& status) override;
    // The members hold nothing for a single subdevice, so there is nothing to take back here or in
    // releaseSettings.
    void removeSubdevice(tSubdeviceNode*, tStatus2&) override {}
    void releaseSettings(tStatus2&) override {}
    void getStreamTerminals(iItemAdder<tTerminal>& to, u32& changed, tStatus2& status) override;

private:
    tLineTree* lineTree = nullptr;
    tChannelGroup* group = nullptr;
    iStreamFlavor *inputFlavor = nullptr, *outputFlavor = nullptr;
};
}
