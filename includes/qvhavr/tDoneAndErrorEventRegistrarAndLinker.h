// A supervisor's way to the software actions of its run-time: announces the kinds that will come, and lends
// the stream to the primitive that posts them.
#pragma once

#include "includes/qvhavr/tErrorSource.h"
#include "platform/qvvoskp/iPrimitiveSupervisor.h"
#include "platform/qvvoskp/softwareActions.h"

#include <initializer_list>
#include <vector>

class tDoneAndErrorEventRegistrarAndLinker {
public:
    using tStream = nQVDOSK110::iSoftwareActionStreamWritable;

    void link(iRuntimeFacade* facade, tStatus2& status)
    {
        if (status.code < 0) return;
        const tClass wanted = tStream::staticGetClass(status.code);
        stream = nQVBRQ100::strictCast<tStream>(facade->getRuntimeObject(wanted, status), status.code);
    }
    void unlink() { stream = nullptr; }
    tStream* getStream() const { return stream; }

    // Kinds: nQVDOSK110::kIsDone, kStatus.
    void reserve(std::initializer_list<u32> kinds, tStatus2& status)
    {
        for (const u32 kind : kinds) {
            if (status.code < 0) return;
            if (!allocating(status.code, [&] { registered.reserve(registered.size() + 1); })) return;
            stream->registerEvent(kind, status);
            if (status.code >= 0) registered.push_back(kind);
        }
    }
    // Takes back what was announced, whatever the status holds.
    void release(tStatus2& status)
    {
        for (const u32 kind : registered)
            merged(status, [&](tStatus2& scratch) { stream->unregisterEvent(kind, scratch); });
        registered.clear();
    }

    // For primitives that post the actions themselves.
    template <class Primitive> void linkResource(Primitive* primitive, tStatus2& status)
    {
        lend(primitive, stream, status, 82);
    }
    template <class Primitive> void unlinkResource(Primitive* primitive, tStatus2& status)
    {
        lend(primitive, nullptr, status, 101);
    }

private:
    template <class Primitive>
    static void lend(Primitive* primitive, tStream* lent, tStatus2& status, u32 line)
    {
        constexpr tErrorSource kSource{"includes/qvhavr/tDoneAndErrorEventRegistrarAndLinker"};
        if (status.code < 0) return;
        if (!primitive) return kSource.report(status, -50004, line);
        if constexpr (requires { primitive->setDoneSink(lent); })
            primitive->setDoneSink(lent);
        else
            primitive->doneSink = lent;
    }

    tStream* stream = nullptr;
    std::vector<u32> registered;
};
