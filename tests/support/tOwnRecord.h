// A copy of a model's record for boards that the table does not list. Change the parts of it:
//
//     tOwnRecord record(0x70B8);
//     record.bus.kind = kBusUSB;
//     ... hand `record.board` to the expert
#pragma once

#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

struct tOwnRecord {
    explicit tOwnRecord(u32 productID) : tOwnRecord(*find(productID)) {}
    tOwnRecord(const tOwnRecord&) = delete;
    tOwnRecord& operator=(const tOwnRecord&) = delete;

    tDeviceCapabilityRecord board;
    tBusCaps bus;
    tTerminalCaps terminals;
    tCalibrationCaps calibration;
    tAICaps ai;
    tAITransferCaps transfers;
    tAITimingCaps timing;
    tAIConverterCaps converter;
    tAIFrontEndCaps frontEnd;

private:
    explicit tOwnRecord(const tDeviceCapabilityRecord& model)
        : board(model),
          bus(*model.bus),
          terminals(*model.terminals),
          calibration(*model.calibration),
          ai(*model.ai),
          transfers(*ai.transfers),
          timing(*ai.timing),
          converter(*timing.converter),
          frontEnd(*timing.frontEnd)
    {
        board.bus = &bus;
        board.terminals = &terminals;
        board.calibration = &calibration;
        board.ai = &ai;
        ai.transfers = &transfers;
        ai.timing = &timing;
        timing.converter = &converter;
        timing.frontEnd = &frontEnd;
    }
    static const tDeviceCapabilityRecord* find(u32 productID)
    {
        i32 code = 0;
        return findCapabilityRecord(productID, code);
    }
};
