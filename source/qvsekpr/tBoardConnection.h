// A board as calibration procedures reach it: its driver, and what a driver client of their own offers.
//
//     board.open(*device, status);
//     iCalibrationStorage* storage = board.getInterface<iCalibrationStorage>(status); // -89000 without one
#pragma once

#include "platform/qvvoskp/tDriverBroker.h"

#include <memory>

namespace nQVSEKPR4UJR100 {
class tBoardConnection {
public:
    tBoardConnection() = default;
    ~tBoardConnection() { close(); }
    tBoardConnection(const tBoardConnection&) = delete;
    tBoardConnection& operator=(const tBoardConnection&) = delete;

    void open(tDriverProxy& device, tStatus2& status); // in place of the one before
    void close();                                      // ends all interfaces
    tDriverProxy* getDriver() const { return driver.get(); }

    template <class T> T* getInterface(tStatus2& status) const
    {
        if (status.code < 0 || !client) return nullptr;
        tObject* const found = client->getInterface(T::staticGetClass(status.code), status);
        return nQVBRQ100::strictCast<T>(found, status.code);
    }

private:
    std::unique_ptr<tDriverProxy> driver;
    nQVDOSK120::iDriverClient* client = nullptr;
};
}
