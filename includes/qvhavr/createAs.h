// Creates an object by its full class name and answers the wanted interface of it:
//
//     std::unique_ptr<iDriver> driver = createAs<iDriver>("nQVUJR100::tDriver", status);
//
// Empty with an error when the class is unknown, abstract, or does not have the interface (-89000).
#pragma once

#include "platform/qvbrqp/tClass.h"
#include "platform/qvbrqp/tObject.h"
#include "platform/qvkwalp/tStatus2.h"

#include <memory>

template <class T> std::unique_ptr<T> createAs(const char* className, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    const tClass record = tClass::forName(className, status.code);
    if (status.code < 0) return nullptr;
    std::unique_ptr<tObject> object(record.newInstance(status.code));
    T* wanted = nQVBRQ100::strictCast<T>(object.get(), status.code);
    if (wanted) object.release();
    return std::unique_ptr<T>(wanted);
}
