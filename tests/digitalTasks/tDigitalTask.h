// A task on the digital lines of port 0, with the parts that its kinds share.
#pragma once

#include "includes/regmapsupport/tRegisterMap.h"
#include "platform/qvfawp/tImmedDigSup.h"
#include "platform/qvgrop/bufferStreams.h"
#include "platform/qvgrop/dmaStreams.h"
#include "platform/qvwev2p/tRouteSupervisor.h"
#include "source/qvtarvp/primitiveNames.h"
#include "tests/support/tDrivenBoard.h"
#include "tests/support/tTask.h"

using enum nQVDOSK100::tActionCode;

// Makes the settings of the parts of a digital task and adds them to the tTask beneath, which
// gives an id for each. Later parts refer to earlier ones by these ids, so the order counts: the
// board's side of a buffer comes before its stream and before the DMA, and the tap before the
// coordinator. Where a total is given, 0 means continuous. Deploying and starting are left to the
// test.
inline constexpr u32 kAllLines = ~0u, kSampleBytes = 4; // of the board with 32 lines
// The values go into the settings as numbers, so they must not be renumbered.
enum tLineMode : u32 { kStaticInput = 0, kStaticOutput = 1, kClockedInput = 6, kClockedOutput = 7 };

struct tDigitalTask : tTask {
    static nQVDOSK100::tGeneralIdentifier getIdentifier(const char* primitive)
    {
        return {kDevice, primitive, 0};
    }
    static nQVFAW110::tImmedDigSettings describeLines(tLineMode mode)
    {
        // Outputs enable and read back all 32 lines, inputs none. A test that wants fewer narrows
        // the masks in the returned settings before it adds them.
        const u32 driven = mode == kStaticOutput || mode == kClockedOutput ? kAllLines : 0;
        nQVFAW110::tImmedDigSettings lines;
        lines.identifier = getIdentifier("ImmedDigPrim");
        lines.lineMode = mode;
        lines.lineMask = kAllLines;
        lines.enabledLines = lines.readMask = driven;
        return lines;
    }

    // A signal becomes the sample clock of clocked input or output.
    u32 addClock(const tRegister& modeRegister, u32 signal)
    {
        constexpr u32 kClockSource = 1;
        nQVWEV220::tRouteSettings route;
        route.device = kDevice;
        // The signal is given twice, as text for the route and as a number for the register: 41
        // becomes the source "41" and a write of 41 to the clock source field.
        route.source = std::to_string(signal);
        route.destinations = {std::to_string(modeRegister.id)};
        route.writes = {{nQVWEV220::kChip, getFieldID(modeRegister.id, kClockSource), signal, 0}};
        return add(route, "nQVWEV220::tRouteSupervisor");
    }

    // What a transfer by DMA needs besides its buffer.
    struct tDMA {
        u32 tap, coordinator;
    };
    tDMA addDMA(u32 buffer, u32 total)
    {
        nQVGRODR100::tDMATapPrimitiveSettings tap;
        tap.setDeviceGUID(kDevice);
        const u32 tapID = add(tap, tap.getSupervisorClassName());
        nQVGRODR100::tDMATransferCoordinatorPrimitiveSettingsEx coordinator;
        coordinator.setDeviceGUID(kDevice);
        coordinator.setRuntimeDMATapPrimitiveID(tapID);
        // Wants the board's side of the buffer, ofBoard in tBuffer, and not the stream that the
        // task reads or writes.
        coordinator.setRuntimeBufferStreamKernelModePrimitiveID(buffer);
        coordinator.setSampleAggregateSizeInBytes(kSampleBytes);
        coordinator.setTotalSampleAggregatesToTransfer(total);
        coordinator.setIsContinuous(total == 0);
        return {tapID, add(coordinator, coordinator.getSupervisorClassName())};
    }

    // The buffer's two sides: the board's, and the one that the task reads or writes.
    struct tBuffer {
        u32 ofBoard, stream;
    };
    tBuffer addInputBuffer(u32 total)
    {
        nQVGRORL100::tBufferInputStreamKernelModeSettings buffer;
        nQVGRORL100::tBufferInputStreamUserModeSettings reader;
        reader.setIsContinuous(total == 0);
        reader.setTotalSampleAggregatesToAcquire(total);
        return addBuffer(buffer, reader);
    }
    // Unlike the input side it sets neither a total nor whether it is continuous; the writer keeps
    // its defaults for both.
    tBuffer addOutputBuffer()
    {
        nQVGRORL100::tBufferOutputStreamKernelModeSettings buffer;
        nQVGRORL100::tBufferOutputStreamUserModeSettings writer;
        return addBuffer(buffer, writer);
    }

    std::vector<u32> readBuffer(u32 stream, u32 count)
    {
        // Appends what it is given, so samples that arrive in several pieces still end up in one
        // vector, in order.
        struct tSamples final : nQVHOLQL100::iWriteable<u8> {
            u32 write(const u8* bytes, u32 byteCount, tStatus2&) override
            {
                const u32* first = reinterpret_cast<const u32*>(bytes);
                // Counts whole samples only, 12 bytes making 3, while all bytes are reported as
                // taken; a piece must therefore end on a sample.
                samples.insert(samples.end(), first, first + byteCount / kSampleBytes);
                return byteCount;
            }
            std::vector<u32> samples;
        } destination;
        auto& reader = find<nQVPIRK100::iBufferInputStreamPrimitiveSupervisor>(stream);
        reader.getBufferReader(status)->read(0, count, 0, 0, 1000, destination, 0, status);
        // Can hold fewer than count samples if the read ended early, so callers check the size
        // before they use it.
        return destination.samples;
    }

private:
    // Serves input and output alike, since each settings object names its own supervisor class.
    // The stream cannot be added before it has the id of the board's side.
    tBuffer addBuffer(auto& buffer, auto& stream)
    {
        const u32 id = add(buffer, buffer.getSupervisorClassName());
        stream.setKernelPrimitiveID(id);
        // Room for 10,000 samples of four bytes, 40,000 bytes in all.
        stream.setMainBufferSizeInSampleAggregates(10'000);
        stream.setSampleAggregateSizeInBytes(kSampleBytes);
        return {id, add(stream, stream.getSupervisorClassName())};
    }
};
