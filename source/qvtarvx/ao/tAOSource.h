// Where the converter of an output takes its reference from, or its offset: a voltage of the board, or a
// terminal.
//
// Terminals are sources, and so are the outputs of the board, except for the channel's own.
#pragma once

#include "includes/qvjuv/tAttribute.h"
#include "platform/qvbevfp/attributeEnums.h"
#include "source/qvtarvx/ao/tAOChannelSite.h"

namespace nQVUJX100 {
struct tAOTerminal;

class tAOSource {
public:
    struct tOptions { // of the board
        std::span<const double> voltages;
        tTerminalNames terminals;
        double externalLow, externalHigh; // volts
    };
    tAOSource(i32 selectionID, i32 terminalID, i32 valueID)
        : selection(selectionID), terminal(terminalID), value(valueID)
    {
    }
    void initialize(const tAOChannelSite& newSite, u32 newChannel, const tOptions& newOptions);

    bool isExternal(tStatus2& status);
    void verifyTerminal(tStatus2& status); // of an external source
    double verifyValue(tStatus2& status);  // answers the volts that the user asked for
    i32 getCode(tStatus2& status);         // for the converter, after the verification

    tAttributeEnum<nQVBEVA100::tSourceSelection> selection;
    tTextAttribute terminal;
    tAttribute<double> value; // volts; the user tells those of a terminal

private:
    const tAOTerminal* findAllowed(std::string_view name) const;
    tWString getFullName(const char* name, tStatus2& status) const;

    const tAOChannelSite* site = nullptr;
    u32 channel = 0;
    tOptions options{};
    i32 terminalCode = 0;
};
}
