// Static digital lines that cannot be taken off the wire.
#pragma once

#include "source/qvtarvx/dio/tTARVDigDeviceExpert.h"

namespace nQVUJX100 {
// Gives the task channel experts that hold the tristate attribute at 0. Everything else, including
// the check that output lines can drive, is inherited from `tTARVDigDeviceExpert`.
class tNonTristatingDigDeviceExpert : public tTARVDigDeviceExpert {
public:
    QV_OBJECT(tNonTristatingDigDeviceExpert, tTARVDigDeviceExpert)

protected:
    nQVFUX100::tDigChannelExpert* _createChannelExpert(tStatus2& status) override;
};

class tNonTristatingDigChannelExpert : public nQVFUX100::tDigChannelExpert {
public:
    QV_OBJECT(tNonTristatingDigChannelExpert, nQVFUX100::tDigChannelExpert)

protected:
    void _setTristateDefaultAndRange(tAttribute<u32>* attribute, tStatus2& status) override;
};
}
