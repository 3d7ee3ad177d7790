/*
 * Forwards the calls of the user's library to a task or to a list of attribute transactions, and
 * turns channel texts into lists of names. The forwarding functions mostly test the status first,
 * so after an earlier failure they leave the task alone; destroying a task is the exception. A
 * task is created here, handed out as a raw pointer and owned by the caller until it comes back to
 * be destroyed. The parser cuts its text at commas, trims each item and expands a range into
 * single names.
 */
#include "platform/qvbevfp/iTask.h"

#include "platform/qvbevfp/attributes.h"
#include "platform/qvbevfp/tTask.h"
#include "platform/qvsolvcfp/physicalChannels.h"

namespace nQVWOLT100 {
const tWString tConstCache::emptyStrW;

void getTimingAttributePtrList(iTask* task, const std::vector<tWString>&, i32 id,
                               std::vector<iAttribute*>& out, tStatus2& status)
{
    if (status.code >= 0) task->getTimingAttributes(id, out, status);
}

void getChannelAttributeList(iTask* task, i32 id, const std::vector<tWString>& channels,
                             std::vector<iAttribute*>& out, std::vector<iAttributeTransaction*>& transactions,
                             tStatus2& status)
{
    if (status.code >= 0) task->getChannelAttributes(id, channels, out, transactions, status);
}

void beginAttributeTransaction(const std::vector<iAttributeTransaction*>& transactions, i32 id,
                               tStatus2& status)
{
    // The status is tested anew for each transaction, so the first failure keeps the later ones
    // from beginning. Those that have begun are not ended here.
    for (iAttributeTransaction* transaction : transactions)
        if (status.code >= 0) transaction->begin(id, status);
}

void endAttributeTransaction(const std::vector<iAttributeTransaction*>& transactions, i32 id,
                             tStatus2& status)
{
    for (iAttributeTransaction* transaction : transactions)
        if (status.code >= 0) transaction->end(id, status);
}

void getChannelAttributeErrorContext(iTask* task, i32, const std::vector<tWString>& channels, u32 index,
                                     tWString& context, tStatus2& status)
{
    if (status.code < 0) return;
    allocating(status.code, [&] {
        // An empty list stands for all channels, so the index then counts in order of creation.
        // Otherwise it counts in the list: of two names, index 1 gives the second and index 2 an
        // empty text.
        if (channels.empty())
            context = task->getChannelName(index);
        else
            context = index < channels.size() ? channels[index] : tWString();
    });
}

void setAttributeStateNotVerified(iTask* task, tStatus2& status)
{
    if (status.code >= 0) task->setNotVerified(status);
}

void verifyAttributes(iTask* task, tStatus2& status)
{
    if (status.code >= 0) task->verify(status);
}

void MAPICreateTask(iTask*& task, const tWString&, const tWString&, const tWString&, void*, const tWString&,
                    tStatus2& status)
{
    // Cleared before the status is looked at, so a caller whose creation failed holds null and no
    // stale pointer.
    task = nullptr;
    std::unique_ptr<nQVTEQ100::tTask> created;
    if (status.code >= 0) allocating(status.code, [&] { created = std::make_unique<nQVTEQ100::tTask>(); });
    task = created.release();
}

void MAPIDestroyTask(iTask* task, void*, tStatus2&)
{
    // The status is not consulted, because a task must also go away after a failure. Deleting null
    // does nothing.
    delete task;
}

void MAPICreateChannel(iTask* task, const tWString&, const tWString& channels, u32, i32 channelType, i32,
                       const tWString&, std::vector<tWString>& created, tStatus2& status)
{
    if (status.code >= 0) task->createChannels(channels, channelType, created, status);
}

void parseNameToComponentsW(const tWString& name, tWString& device, tWString& channel)
{
    // There is no status parameter, so a failed parse stays in the scratch status and the caller
    // is not told of it.
    dropped([&](tStatus2& scratch) {
        nQVSOLVCF100::parseFullyQualifiedPhysicalChannel(name, device, channel, scratch);
    });
}

namespace {
constexpr char16_t kBlanks[] = u" \t";

std::u16string trimmed(const std::u16string& text)
{
    const std::size_t first = text.find_first_not_of(kBlanks);
    // A text of blanks only has to be caught first, since there is no first character to cut from.
    // For " ai0 " first is 1 and the last other character is at 3, which gives a length of 3.
    return first == std::u16string::npos ? u""
                                         : text.substr(first, text.find_last_not_of(kBlanks) + 1 - first);
}

// The number at the end of a text, which begins at `start`. False: there is none, or it is too large.
bool readNumber(const std::u16string& text, std::size_t start, u32& number)
{
    // Nine digits reach 999999999 at most, which fits into a u32, so the multiplication below
    // cannot overflow. Ten digits could.
    constexpr std::size_t kMostDigits = 9;
    if (start >= text.size() || text.size() - start > kMostDigits) return false;
    number = 0;
    for (std::size_t i = start; i < text.size(); ++i) {
        if (text[i] < u'0' || text[i] > u'9') return false;
        number = number * 10 + (text[i] - u'0');
    }
    return true;
}

std::size_t findNumber(const std::u16string& text)
{
    // In "dev/ai12" the last character that is no digit is at 5, so the number begins at 6. A text
    // of digits only gives 0, and one without a number at its end gives its size, which readNumber
    // refuses.
    const std::size_t last = text.find_last_not_of(u"0123456789");
    return last == std::u16string::npos ? 0 : last + 1;
}

std::u16string toText(u32 number)
{
    const std::string digits = std::to_string(number);
    return {digits.begin(), digits.end()};
}

// "dev/ai0:2" names ai0, ai1 and ai2 of dev; "dev/ai0:dev/ai2" and "ai2:0" work, too. False: no such range.
bool expandRange(const std::u16string& item, std::vector<tWString>& names)
{
    constexpr u32 kMostNames = 65536;
    const std::size_t colon = item.find(u':');
    if (colon == std::u16string::npos) {
        names.emplace_back(item);
        return true;
    }
    // A blank next to the colon is allowed. Only the first colon divides, so a second one stays in
    // the right part and makes the range fail below.
    const std::u16string from = trimmed(item.substr(0, colon)), to = trimmed(item.substr(colon + 1));
    const std::size_t fromNumber = findNumber(from), toNumber = findNumber(to);
    const std::u16string stem = from.substr(0, fromNumber);
    u32 first = 0, last = 0;
    if (!readNumber(from, fromNumber, first) || !readNumber(to, toNumber, last)) return false;
    // If the right side is only a number, it borrows the stem of the left. Otherwise its own stem
    // has to be equal: "dev/ai0:dev/ai2" passes, but "dev/ai0:ao2" is refused.
    if (toNumber && tWString(to.substr(0, toNumber)) != tWString(stem)) return false;
    // The smaller number is subtracted from the larger, as an unsigned difference would wrap
    // otherwise. A difference of 65535 makes 65536 names, the most that one item may give.
    if ((first < last ? last - first : first - last) >= kMostNames) return false;
    // The end is tested after the name is added, so the last number is included and a count down
    // to 0 stops before it would wrap. Equal ends give one name.
    for (u32 number = first;; first < last ? ++number : --number) {
        // The number is written afresh, so leading zeros are lost: "ai08:10" gives ai8, ai9 and
        // ai10.
        names.emplace_back(stem + toText(number));
        if (number == last) return true;
    }
}
}

void parseColonSyntaxStringToVectorW(const tWString& text, std::vector<tWString>& names, tStatus2& status)
{
    constexpr i32 kInvalidRange = -200170; // as for a channel that does not exist
    names.clear();
    if (status.code < 0) return;
    allocating(status.code, [&] {
        std::size_t start = 0;
        // For "ai0:2, ai5" the items start at 0 and 6. The last one ends at the size 10, which
        // moves start to 11 and ends the loop.
        while (start <= text.size() && status.code >= 0) {
            const std::size_t end = std::min(text.str().find(u',', start), text.size());
            const std::u16string item = trimmed(text.str().substr(start, end - start));
            // Empty items are skipped, so "ai0,,ai2" gives two names. A bad range ends the loop,
            // and the names of the items before it stay in the list.
            if (!item.empty() && !expandRange(item, names)) status.code = kInvalidRange;
            start = end + 1;
        }
    });
}
}
