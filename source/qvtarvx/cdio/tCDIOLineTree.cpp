/*
 * Makes the tree create tCDIODeviceNode and tCDIOLineNode, so that the builders find the stream
 * and edge fields these add.
 */
#include "source/qvtarvx/cdio/tCDIOLineTree.h"

#include "platform/qvfuxp/newObject.h"

namespace nQVUJX100 {
using namespace nQVFUX100;

tDeviceNode* tCDIOLineTree::_createDeviceNode(tStatus2& status)
{
    return newObject<tCDIODeviceNode>(status, status);
}

tLineNode* tCDIOLineTree::_createLineNode(u32 line, tSubdeviceNode* subdevice, tStatus2& status)
{
    return newObject<tCDIOLineNode>(status, line, subdevice, status);
}
}
