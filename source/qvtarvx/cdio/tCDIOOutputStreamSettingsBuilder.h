// Makes settings of a task that drives digital lines with a sample clock. The task can read back what the
// lines of its first port show.
#pragma once

#include "platform/qvfawp/readers.h"
#include "source/qvtarvp/primitiveNames.h"
#include "source/qvtarvr/cdio/tCDOImmediateTransferSettings.h"
#include "source/qvtarvr/cdio/tCDOInterruptTransferSettings.h"
#include "source/qvtarvr/cdio/tCDO_DMATransferSettings.h"
#include "source/qvtarvr/cdio/tCDO_FIFOSettings.h"
#include "source/qvtarvx/cdio/tCDIOStreamSettingsBuilder.h"

namespace nQVUJX100 {
// Fits the shared stream builder template to the output direction, with the settings types here
// and the direction's values in kRow. The builder below derives from the template, supplies the
// request condition and the describe overloads, and adds a read-back chain that the input
// direction does not have: lineReader reads the port, readBackStream reads through lineReader, and
// readBackTerminal offers the result next to the output terminals. The chain follows the
// template's own build and is removed ahead of its settings.
struct tCDIOOutputStream {
    using tFIFO = nQVUJR100::tCDO_FIFOSettings;
    using tInterruptTransfer = nQVUJR100::tCDOInterruptTransferSettings;
    using tImmediateTransfer = nQVUJR100::tCDOImmediateTransferSettings;
    using tDMATransfer = nQVUJR100::tCDO_DMATransferSettings;
    using tUserModeStream = nQVGRORL100::tBufferOutputStreamUserModeSettings;
    using tKernelModeStream = nQVGRORL100::tBufferOutputStreamKernelModeSettings;
    using tDMAExpert = nQVGRODX100::iOutputDMADataTransferExpert;

    // Has the same fields as the input row, so the template needs no branch for them. A reused
    // buffer means allowRegeneration here: samples may be written again, where input would
    // overwrite unread ones. The capability pointer picks the output FIFO's depth, which
    // getRequest and the byte counts build on.
    static constexpr tCDIODirectionRow kRow{
        .source = {"source/qvtarvx/cdio/tCDIOOutputStreamSettingsBuilder"},
        .intervalLine = 749,
        .mechanismLine = 0,
        .fifo = {nPrimitiveName::CDO_FIFO, &tCorrelatedDigitalClasses::outputFIFO},
        .interruptTransfer = {nPrimitiveName::CDOInterruptTransfer,
                              &tCorrelatedDigitalClasses::outputInterruptTransfer},
        .immediateTransfer = {nPrimitiveName::CDOImmediateTransfer,
                              &tCorrelatedDigitalClasses::outputImmediateTransfer},
        .dmaTransfer = {nPrimitiveName::CDO_DMATransfer, &tCorrelatedDigitalClasses::outputDMATransfer},
        .getFIFODepth = &tCDIODeviceCapabilities::getOutputFIFODepth,
        .mechanism = &tCDIODeviceNode::outputTransferMechanism,
        .isBufferReused = &tCDIODeviceNode::allowRegeneration,
        .interval = &tCDIODeviceNode::outputTransferInterval,
        .intervalID = nQVBEVA100::kOutputTransferInterval,
        .endpointChoices = {&tCDIODeviceNode::outputAttribute10897, &tCDIODeviceNode::outputAttribute12291},
        .createFlavor = &nQVFENQ200::tStreamFlavorFactory::createOutputStreamFlavor,
        .createBufferFlavor = &nQVFENQ200::tStreamFlavorFactory::createBufferOutputStreamFlavor,
        .setStreamID = &nQVFUX100::tChannelGroup::setOutputStreamID,
    };
};

class tCDIOOutputStreamSettingsBuilder final : public tCDIOStreamSettingsBuilder<tCDIOOutputStream> {
public:
    QV_OBJECT(tCDIOOutputStreamSettingsBuilder, nQVFUX100::iDigStreamBuilder, iControlProviderExpert)
    void releaseSettings(tStatus2& status) override;
    // Overridden only to add the read-back terminal; changed is left to the base class.
    void getStreamTerminals(iItemAdder<nQVFENQ200::tTerminal>& to, u32& changed, tStatus2& status) override;

    void addCommitControlOperations(tControlOperations& to, tStatus2& status) override;
    void addStartControlOperations(tControlOperations& to, tStatus2& status) override;
    void addStopControlOperations(tControlOperations& to, tStatus2& status) override;
    void addUncommitControlOperations(tControlOperations& to, tStatus2& status) override;

private:
    // The pair is a condition code and a sample count. The count feeds the prefill of the
    // transfers and the FIFO request in bytes, so a change here reaches several settings.
    tRequest getRequest() const override;
    void setUpMore(const tSettingsPlace& place, tStatus2& status) override;
    void describe(nQVGRORL100::tBufferOutputStreamUserModeSettings& stream) const override;
    void describe(nQVUJR100::tCDOInterruptTransferSettings& transfer, tStatus2& status) const override;
    // Also clears a flag in the FIFO settings, so it cannot be const like the others.
    void describe(nQVUJR100::tCDOImmediateTransferSettings& transfer) override;
    void describe(nQVUJR100::tCDO_DMATransferSettings& transfer) const override;
    void describe(nQVGRODX100::iOutputDMADataTransferExpert& expert,
                  nQVGRODR100::tDMAConfigParamBlock& hardware, tStatus2& status) const override;

    void buildStream(tStatus2& status) override;
    // Covers the first port of the line tree only, and does nothing for a tree without ports.
    void buildReadBack(tStatus2& status);
    // The FIFO repeats by itself what it holds.
    bool isRepeatedOnboard() const { return node->useOnlyOnboardMemory.value && node->allowRegeneration; }

    // Its runtime id is the link to readBackStream, so both have to be set up and built together.
    tSettingsManager<nQVFAW100::tImmedDigStreamSettings> lineReader;
    tSettingsManager<nQVFAW100::tDigStreamSettings> readBackStream;
    // Filled by buildReadBack and handed out by getStreamTerminals, so the build has to come
    // first.
    nQVFENQ200::tTerminal readBackTerminal;
    // Made in setUpMore and kept here, because buildReadBack passes only its bare pointer to the
    // terminal.
    tFrameworkObject<nQVFENQ200::iStreamFlavor> readBackFlavor;
};
}
