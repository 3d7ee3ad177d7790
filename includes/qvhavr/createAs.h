// Creates an object by its full class name and answers the wanted interface of it:
//
//     std::unique_ptr<iDriver> driver = createAs<iDriver>("nQVUJR100::tDriver", status);
//
// Empty with an error when the class is unknown, abstract, or does not have the interface (-89000).
#pragma once

#include "platform/qvvoskp/brokerObjects.h"

template <class T> std::unique_ptr<T> createAs(const char* className, tStatus2& status)
{
    return std::unique_ptr<T>(nQVDOSK100::createObject<T>(className, status).release());
}
