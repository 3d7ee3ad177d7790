// Reads and builds the names of terminals. Nothing here tests whether a terminal exists.
#pragma once

#include "platform/crt/tWString.h"
#include "platform/qvbrqp/tGUID.h"
#include "platform/qvkwalp/tStatus2.h"

namespace nQVWEV220 {
class iTerminalUtilities {
public:
    virtual ~iTerminalUtilities() = default;
    virtual void getTerminalName(const tGUID& device, const tWString& terminal, tWString& fullName,
                                 tStatus2&) = 0;
    // "PFI0" or "Dev1/PFI0" become "/Dev1/PFI0"; empty stays empty.
    virtual void resolveTerminalName(const tWString& name, const tGUID& defaultDevice, tWString& fullName,
                                     tStatus2&) = 0;
    virtual void getTerminalDeviceAndName(const tWString& name, const tGUID& defaultDevice, tGUID& device,
                                          std::string& localName, tStatus2&) = 0;
    virtual u32 isSameTerminal(const tWString& a, const tWString& b, const tGUID& defaultDevice,
                               tStatus2&) = 0;
};
class tTerminalUtilitiesFactory {
public:
    static iTerminalUtilities* createTerminalUtilities(u32 hostIdentifier, const tWString& hostName,
                                                       tStatus2&);
    static void destroyTerminalUtilities(iTerminalUtilities*, tStatus2&); // also on an error status
};
}
