// Makes settings of a task that reads digital lines with a sample clock or whenever lines change. A change
// clocks the transfer as the sample clock does, or it takes a snapshot of the lines in software.
#pragma once

#include "platform/qvfawp/readers.h"
#include "source/qvtarvp/primitiveNames.h"
#include "source/qvtarvr/cdio/tCDIImmediateTransferSettings.h"
#include "source/qvtarvr/cdio/tCDIInterruptTransferSettings.h"
#include "source/qvtarvr/cdio/tCDI_DMATransferSettings.h"
#include "source/qvtarvr/cdio/tCDI_FIFOSettings.h"
#include "source/qvtarvr/dravik/settings.h"
#include "source/qvtarvx/cdio/tCDIOStreamSettingsBuilder.h"

namespace nQVUJX100 {
// Fits the shared stream builder template to the input direction. This struct names the settings
// types the template works with, and its kRow holds the values and pointers that differ by
// direction. The builder below derives from the template with this struct, answers its questions
// through getRequest and the describe overloads, and extends buildStream and releaseSettings with
// change detection. Both directions work on the same device node, from which the row picks the
// input fields.
struct tCDIOInputStream {
    using tFIFO = nQVUJR100::tCDI_FIFOSettings;
    using tInterruptTransfer = nQVUJR100::tCDIInterruptTransferSettings;
    using tImmediateTransfer = nQVUJR100::tCDIImmediateTransferSettings;
    using tDMATransfer = nQVUJR100::tCDI_DMATransferSettings;
    using tUserModeStream = nQVGRORL100::tBufferInputStreamUserModeSettings;
    using tKernelModeStream = nQVGRORL100::tBufferInputStreamKernelModeSettings;
    using tDMAExpert = nQVGRODX100::iInputDMADataTransferExpert;

    // Pointers to members let the template reach the input fields of a node or of the board's
    // capabilities without knowing the direction. A reused buffer means overwrite here, while the
    // output row names allowRegeneration. The source file also takes its error source from this
    // row, so the two report under one name.
    static constexpr tCDIODirectionRow kRow{
        .source = {"source/qvtarvx/cdio/tCDIOInputStreamSettingsBuilder"},
        .intervalLine = 979,
        .mechanismLine = 204,
        .fifo = {nPrimitiveName::CDI_FIFO, &tCorrelatedDigitalClasses::inputFIFO},
        .interruptTransfer = {nPrimitiveName::CDIInterruptTransfer,
                              &tCorrelatedDigitalClasses::inputInterruptTransfer},
        .immediateTransfer = {nPrimitiveName::CDIImmediateTransfer,
                              &tCorrelatedDigitalClasses::inputImmediateTransfer},
        .dmaTransfer = {nPrimitiveName::CDI_DMATransfer, &tCorrelatedDigitalClasses::inputDMATransfer},
        .getFIFODepth = &tCDIODeviceCapabilities::getInputFIFODepth,
        .mechanism = &tCDIODeviceNode::inputTransferMechanism,
        .isBufferReused = &tCDIODeviceNode::overwrite,
        .interval = &tCDIODeviceNode::inputTransferInterval,
        .intervalID = nQVBEVA100::kInputTransferInterval,
        .endpointChoices = {&tCDIODeviceNode::inputAttribute10896, &tCDIODeviceNode::inputAttribute12290},
        .createFlavor = &nQVFENQ200::tStreamFlavorFactory::createInputStreamFlavor,
        .createBufferFlavor = &nQVFENQ200::tStreamFlavorFactory::createBufferInputStreamFlavor,
        .setStreamID = &nQVFUX100::tChannelGroup::setInputStreamID,
    };
};

class tCDIOInputStreamSettingsBuilder final : public tCDIOStreamSettingsBuilder<tCDIOInputStream> {
public:
    QV_OBJECT(tCDIOInputStreamSettingsBuilder, nQVFUX100::iDigStreamBuilder, iControlProviderExpert)
    void releaseSettings(tStatus2& status) override;

    void addCommitControlOperations(tControlOperations& to, tStatus2& status) override;
    void addStartControlOperations(tControlOperations& to, tStatus2& status) override;
    void addStopControlOperations(tControlOperations& to, tStatus2& status) override;
    void addUncommitControlOperations(tControlOperations& to, tStatus2& status) override;

private:
    tRequest getRequest() const override;
    void setUpMore(const tSettingsPlace& place, tStatus2& status) override;
    void describe(nQVGRORL100::tBufferInputStreamUserModeSettings& stream) const override;
    void describe(nQVUJR100::tCDIInterruptTransferSettings& transfer, tStatus2& status) const override;
    // Not const like the other describe overloads: the output direction's version changes the FIFO
    // settings as well.
    void describe(nQVUJR100::tCDIImmediateTransferSettings& transfer) override;
    void describe(nQVUJR100::tCDI_DMATransferSettings& transfer) const override;
    void describe(nQVGRODX100::iInputDMADataTransferExpert& expert,
                  nQVGRODR100::tDMAConfigParamBlock& hardware, tStatus2& status) const override;

    void buildStream(tStatus2& status) override;
    void buildSnapshots(tStatus2& status);
    // Needs portReaders as setUpMore sized it. Answers 0 when a port is out of range or an earlier
    // step failed, so callers check status rather than the size.
    u32 buildReaders(tStatus2& status);
    void buildChangeDetection(tStatus2& status);
    // Does nothing when the mask equals the one last reserved.
    void reserveWatchedLines(u32 lines, tStatus2& status);

    // For snapshots, readableKey and sampleSize must be filled in before buildChangeDetection
    // commits these settings.
    tSettingsManager<nQVUJR100::tChangeDetectionSettings> changeDetection;
    tSettingsManager<nQVFAW110::tImmedDigSettings> watchedLines; // of port 0, and not the task's
    // Has an entry for each port of the board. Entries of ports outside the task hold no settings
    // after buildReaders has run.
    std::vector<tSettingsManager<nQVFAW100::tImmedDigStreamSettings>> portReaders; // by subdevice
    // In use only while a snapshot spans at least two ports; buildReaders removes it otherwise.
    tSettingsManager<nQVFAW100::tSplittingCombiningSettings> combinedReader;       // of several ports
};
}
