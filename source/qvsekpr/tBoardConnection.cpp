/*
 * Holds a board's driver and a driver client made from its GUID and host name; close destroys the
 * client before releasing the driver.
 */
#include "source/qvsekpr/tBoardConnection.h"

namespace nQVSEKPR4UJR100 {
using nQVDOSK120::tDriverBroker;

void tBoardConnection::open(tDriverProxy& device, tStatus2& status)
{
    close();
    driver.reset(device.getDriver(status));
    if (!driver) return;
    const std::string host = driver->getHostName(status);
    tObject* const made = tDriverBroker::createDriverClient(driver->getDeviceGUID(status), host, status);
    client = nQVBRQ100::strictCast<nQVDOSK120::iDriverClient>(made, status.code);
    // An object of another type leaves client null, so close would never destroy it.
    if (made && !client)
        dropped([&](tStatus2& scratch) { tDriverBroker::destroyDriverClient(made, scratch); });
}

void tBoardConnection::close()
{
    if (client) dropped([&](tStatus2& scratch) { tDriverBroker::destroyDriverClient(client, scratch); });
    client = nullptr;
    driver.reset();
}
}
