// Owner of the analog-input channels of a task on one board. Turns them into the board's scan list, and
// brings changes of single channels to a committed task.
//
//     digitizer.createChannelExpert(name, configuration, parent, status); // for each channel, in their order
//     digitizer.prepareScanning(status);
//     tAIScan scan = digitizer.buildScanList(request, status);            // at each verification
#pragma once

#include "source/qvtarvr/ai/settings.h"
#include "source/qvtarvx/ai/iCommittedAttributeChangeHandler.h"
#include "source/qvtarvx/ai/tAIChannelExpert.h"
#include "source/qvtarvx/ai/tAITimingExpert.h"
#include "source/qvtarvx/tAnalogTriggerSubExpert.h"

namespace nQVUJX100 {
struct tAIScanListRequest {
    tAITimingExpert::tTriggerSources triggerSources;
    i32 sampleTimingType = nQVBEVA100::kOnDemand;
    f64k sampleRate = {}; // only for converters with several timing modes
};
struct tAIScan {
    tScanRequest request; // for the timing expert; its trigger source lives until the next build
    tAITransferSettings transfer;
};

class tAIDigitizerSubExpert : public iCommittedAttributeChangeHandler,
                              public nQVJUV200::iAttributeRetrievalStrategy {
public:
    // The site needs no change handler: this is it. `device` is the board's object in the configuration
    // store.
    tAIDigitizerSubExpert(const tAIChannelSite& newSite, const IholqObjectEZPtr& device,
                          tTARVAttributeMap& attributes, tStatus2& status);

    // Null after an error.
    tAIChannelExpert* createChannelExpert(const tWString& name,
                                          const nQVJUV200::tPhysicalChannelConfiguration& configuration,
                                          iChannelExpert* parent, tStatus2& status);
    void removeChannelExpert(const tWString& name); // nothing when there is none
    void prepareScanning(tStatus2& status);         // puts the channels in the order of the scan
    tAIScan buildScanList(const tAIScanListRequest& request, tStatus2& status);
    void routeShuntTerminals(tRouteExpert& route, tStatus2& status); // only where the board has them

    std::span<const std::unique_ptr<tAIChannelExpert>> getChannels() const { return channels; }
    nQVPYN100::tSynchronousScanningMaster* getScanningMaster() { return &scanningMaster; }

    void handleRangeChange(const tWString& channel, const tScaledRange& range, tStatus2& status) override;
    void handleTerminalChange(const tWString& channel, const tAIInputCodes& inputs,
                              tStatus2& status) override;
    iAttribute* getChannelAttribute(i32 id, const tWString& channel, tStatus2& status) override;
    void retrieve(nQVJUV200::tAttributeBase* attribute, tStatus2& status) override;

private:
    // Attributes that tell on which channels the front end has noticed something. Reading whether there are
    // any asks it; after that their names can be read, once.
    struct tFlagGroup {
        tAttribute<std::vector<tWString>> names;
        tAttribute<u32> any;
        u32 controlCode;
        u32 line; // of the error when the names are not ready
        bool areNamesReady = false;
        std::vector<tWString> flagged = {};
    };
    void retrieveFlags(tFlagGroup& group, tStatus2& status);
    void retrieveNames(tFlagGroup& group, tStatus2& status);

    using tChannels = std::vector<std::unique_ptr<tAIChannelExpert>>;
    tChannels::iterator findChannel(const tWString& name);
    nQVUJP100::tAIScanEntry* findScanEntry(const tWString& channel, u32& index, tStatus2& status);
    template <class... Values> void control(u32 code, tStatus2& status, Values... values);

    void timeSynchronousScanning(tScanRequest& scan, tStatus2& status);
    void checkTriggerSources(const tAITimingExpert::tTriggerSources& sources, tStatus2& status) const;
    void limitScanList(tStatus2& status);
    void addScanEntries(const tAIScanListRequest& request, tAIScan& scan, tStatus2& status);
    void checkCoupling(tAIChannelExpert& channel, tStatus2& status) const;
    void setFrontEndTiming(tScanRequest& scan, tStatus2& status);

    tAIChannelSite site;
    tChannels channels;
    nQVPYN100::tSynchronousScanningMaster scanningMaster;
    tSettingsManager<nQVUJR100::tAIScanningFrontEndSettings> frontEnd;
    tSettingsManager<nQVUJR100::tAI_ADCSettings> converter;
    nQVUJP100::tAIScanList& scanList = frontEnd.settings.runtimeData.scanList;
    u32 groupSize = 1; // channels of one scan entry
    tTriggerSourceChannel triggerSource;
    tFlagGroup flagGroups[3];
};
}
