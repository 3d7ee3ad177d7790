// Names of the measurement framework that are used everywhere.
#pragma once

#include "platform/qvvoskp/names.h"

namespace nQVHOLQL100 {
template <class T> class iWriteable; // qvgrop
}
namespace nQVJUV200 {
class tAttributeBase;
class iTaskFacade;
class iChannelTaskFacade;
class iControlProviderExpert;
class iAttributeTransaction;
template <class T> class iItemAdder;
using iAttribute = tAttributeBase; // one class under both names
}
using nQVJUV200::iAttribute, nQVJUV200::iTaskFacade, nQVJUV200::iChannelTaskFacade,
    nQVJUV200::iControlProviderExpert, nQVJUV200::iAttributeTransaction, nQVJUV200::iItemAdder;
