// A task as its user sees it, and the functions of the user's library.
#pragma once

#include "platform/crt/tWString.h"
#include "platform/qvbevfp/names.h"

#include <vector>

namespace nQVTEQ100 {
// The steps build on each other in tTask: start commits first, commit verifies first, and uncommit
// stops first. A user may therefore call start alone.
class iTask {
public:
    // Virtual because MAPIDestroyTask deletes the task through this type.
    virtual ~iTask() = default;
    virtual void createChannels(const tWString& physicalChannels, i32 channelType,
                                std::vector<tWString>& created, tStatus2& status) = 0;
    virtual void getTimingAttributes(i32 id, std::vector<iAttribute*>& out, tStatus2& status) = 0;
    virtual void getChannelAttributes(i32 id, const std::vector<tWString>& channels, // none: all
                                      std::vector<iAttribute*>& out,
                                      std::vector<iAttributeTransaction*>& transactions,
                                      tStatus2& status) = 0;
    // Not pure: a task that does not override it reports an empty name, which
    // getChannelAttributeErrorContext passes on as its context.
    virtual tWString getChannelName(u32) const { return {}; } // in order of creation
    // In tTask this only lowers a flag. What is deployed stays so until a later commit replaces
    // it.
    virtual void setNotVerified(tStatus2& status) = 0;
    // Cheap to repeat: tTask returns at once while an earlier success still holds.
    virtual void verify(tStatus2& status) = 0;
    virtual void commit(tStatus2& status) = 0;
    virtual void start(tStatus2& status) = 0;
    // On a task that does not run, tTask sends no stop operations.
    virtual void stop(tStatus2& status) = 0;     // always
    virtual void uncommit(tStatus2& status) = 0; // always
};
}

// These only forward to the task or to the transactions. Arguments without a name are always empty.
namespace nQVWOLT100 {
using nQVTEQ100::iTask;
// The channels are accepted but not used, since timing attributes are asked for by number only.
void getTimingAttributePtrList(iTask*, const std::vector<tWString>& channels, i32 id,
                               std::vector<iAttribute*>& out, tStatus2&);
void getChannelAttributeList(iTask*, i32 id, const std::vector<tWString>& channels,
                             std::vector<iAttribute*>& out, std::vector<iAttributeTransaction*>&, tStatus2&);
void beginAttributeTransaction(const std::vector<iAttributeTransaction*>&, i32 id, tStatus2&);
void endAttributeTransaction(const std::vector<iAttributeTransaction*>&, i32 id, tStatus2&);
// The index counts in `channels`, or over all channels of the task if that list is empty. An index
// beyond the list gives an empty text.
void getChannelAttributeErrorContext(iTask*, i32 id, const std::vector<tWString>& channels, u32 index,
                                     tWString& context, tStatus2&); // the channel's name
void setAttributeStateNotVerified(iTask*, tStatus2&);
void verifyAttributes(iTask*, tStatus2&);
// Sets `task` to null on failure. On success the caller owns it and has to hand it to
// MAPIDestroyTask.
void MAPICreateTask(iTask*& task, const tWString& name, const tWString&, const tWString&, void* registrar,
                    const tWString& text, tStatus2&);
void MAPIDestroyTask(iTask* task, void* registrar, tStatus2&); // always
void MAPICreateChannel(iTask*, const tWString&, const tWString& channels, u32 number, i32 channelType,
                       i32 lineGrouping, const tWString&, std::vector<tWString>& created, tStatus2&);
void parseNameToComponentsW(const tWString& name, tWString& device, tWString& channel);  // "dev/chan"
// Clears `names` first, even if the status has failed already, so nothing of an earlier call
// remains.
void parseColonSyntaxStringToVectorW(const tWString& text, std::vector<tWString>& names, // "ai0:2, ai5"
                                     tStatus2&);
struct tConstCache {
    static const tWString emptyStrW;
};
}
