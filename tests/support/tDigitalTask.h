// A task on the digital lines of port 0, with the parts that its kinds share. Samples are numbers here, and
// as many bytes as the port has in the streams.
#pragma once

#include "includes/regmapsupport/tRegisterMap.h"
#include "platform/qvfawp/tImmedDigSup.h"
#include "platform/qvgrop/bufferStreams.h"
#include "platform/qvgrop/dmaStreams.h"
#include "platform/qvwev2p/tRouteSupervisor.h"
#include "source/qvtarvp/primitiveNames.h"
#include "tests/support/tDrivenBoard.h"
#include "tests/support/tTask.h"

#include <cstring>
#include <span>

using enum nQVDOSK100::tActionCode;
using nQVFIP100::iImmedDigPrim;
using enum iImmedDigPrim::tLineMode;

// Describes the lines, clock route, DMA and buffers of a digital task as settings and adds them,
// handing back the ids by which later parts refer to earlier ones. Derived tasks choose the parts,
// deploy them and control them. Tests handle samples as u32, while the streams carry sampleBytes
// bytes for each; fromBytes() and toBytes() convert between the two.
inline constexpr u32 kAllLines = ~0u, kSampleBytes = 4; // of the board with 32 lines

struct tDigitalTask : tTask {
    explicit tDigitalTask(u32 sampleBytes = kSampleBytes) : sampleBytes(sampleBytes) {}

    static nQVDOSK100::tGeneralIdentifier getIdentifier(const char* primitive)
    {
        return {kDevice, primitive, 0};
    }
    // Only fills in the settings. The caller adds them, and can change them before that.
    static nQVFAW110::tImmedDigSettings describeLines(iImmedDigPrim::tLineMode mode, u32 mask = kAllLines)
    {
        // Only the output modes drive lines. For inputs this is 0, so no line is enabled or in the
        // read mask, while lineMask still names the lines in use.
        const u32 driven = mode == kOutput || mode == kClockedOutput ? mask : 0;
        nQVFAW110::tImmedDigSettings lines;
        lines.identifier = getIdentifier("ImmedDigPrim");
        lines.lineMode = mode;
        lines.lineMask = mask;
        lines.enabledLines = lines.readMask = driven;
        return lines;
    }

    // A signal becomes the sample clock of clocked input or output.
    u32 addClock(const tRegister& modeRegister, u32 signal)
    {
        constexpr u32 kClockSource = 1;
        nQVWEV220::tRouteSettings route;
        route.device = kDevice;
        route.source = std::to_string(signal);
        route.destinations = {std::to_string(modeRegister.id)};
        // The route's one register write puts the signal into the clock field of the given mode
        // register; signal 5 is also the source "5" by name.
        route.writes = {{nQVWEV220::kChip, getFieldID(modeRegister.id, kClockSource), signal, 0}};
        return add(route, "nQVWEV220::tRouteSupervisor");
    }

    // What a transfer by DMA needs besides its buffer.
    struct tDMA {
        u32 tap, coordinator;
    };
    // The buffer is the id of the board's side. The tap is added first because the coordinator
    // refers to it, and a total of 0 makes the transfer continuous.
    tDMA addDMA(u32 buffer, u32 total)
    {
        nQVGRODR100::tDMATapPrimitiveSettings tap;
        tap.setDeviceGUID(kDevice);
        const u32 tapID = add(tap, tap.getSupervisorClassName());
        nQVGRODR100::tDMATransferCoordinatorPrimitiveSettingsEx coordinator;
        coordinator.setDeviceGUID(kDevice);
        coordinator.setRuntimeDMATapPrimitiveID(tapID);
        coordinator.setRuntimeBufferStreamKernelModePrimitiveID(buffer);
        coordinator.setSampleAggregateSizeInBytes(sampleBytes);
        coordinator.setTotalSampleAggregatesToTransfer(total);
        coordinator.setIsContinuous(total == 0);
        return {tapID, add(coordinator, coordinator.getSupervisorClassName())};
    }

    // The buffer's two sides: the board's, and the one that the task reads or writes.
    struct tBuffer {
        u32 ofBoard, stream;
    };
    // The reader gets the total, where 0 again means continuous. An output buffer is given no
    // total.
    tBuffer addInputBuffer(u32 total)
    {
        nQVGRORL100::tBufferInputStreamKernelModeSettings buffer;
        nQVGRORL100::tBufferInputStreamUserModeSettings reader;
        reader.setIsContinuous(total == 0);
        reader.setTotalSampleAggregatesToAcquire(total);
        return addBuffer(buffer, reader);
    }
    tBuffer addOutputBuffer()
    {
        nQVGRORL100::tBufferOutputStreamKernelModeSettings buffer;
        nQVGRORL100::tBufferOutputStreamUserModeSettings writer;
        return addBuffer(buffer, writer);
    }

    std::vector<u32> readBuffer(u32 stream, u32 count)
    {
        struct tBytes final : nQVHOLQL100::iWriteable<u8> {
            u32 write(const u8* first, u32 byteCount, tStatus2&) override
            {
                // Appending keeps the samples in order even if the reader delivers them in several
                // calls.
                bytes.insert(bytes.end(), first, first + byteCount);
                // Reports all bytes as taken.
                return byteCount;
            }
            std::vector<u8> bytes;
        } destination;
        auto& reader = find<nQVPIRK100::iBufferInputStreamPrimitiveSupervisor>(stream);
        reader.getBufferReader(status)->read(0, count, 0, 0, 1000, destination, 0, status);
        return fromBytes(destination.bytes);
    }

    std::vector<u32> fromBytes(const std::vector<u8>& bytes) const
    {
        // The division drops an incomplete sample at the end: 10 bytes at 4 a sample give 2. The
        // numbers start at 0, so narrow samples leave the upper bytes clear on a little-endian
        // host.
        std::vector<u32> samples(bytes.size() / sampleBytes);
        for (std::size_t i = 0; i < samples.size(); ++i)
            std::memcpy(&samples[i], &bytes[i * sampleBytes], sampleBytes);
        return samples;
    }
    // Narrow streams keep only the low bytes on a little-endian host: with 1 byte a sample, 300
    // goes out as 44.
    std::vector<u8> toBytes(std::span<const u32> samples) const
    {
        std::vector<u8> bytes(samples.size() * sampleBytes);
        for (std::size_t i = 0; i < samples.size(); ++i)
            std::memcpy(&bytes[i * sampleBytes], &samples[i], sampleBytes);
        return bytes;
    }

    // Has to be 1 to 4, since the copies go to and from a u32.
    const u32 sampleBytes;

private:
    tBuffer addBuffer(auto& buffer, auto& stream)
    {
        // The board's side comes first, because the stream's settings need its id.
        const u32 id = add(buffer, buffer.getSupervisorClassName());
        stream.setKernelPrimitiveID(id);
        // Counted in samples, not bytes: 40,000 bytes at 4 bytes a sample.
        stream.setMainBufferSizeInSampleAggregates(10'000);
        stream.setSampleAggregateSizeInBytes(sampleBytes);
        return {id, add(stream, stream.getSupervisorClassName())};
    }
};
