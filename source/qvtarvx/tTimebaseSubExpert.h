// The clock from which the sample clock is divided. The capability record of a board names the class.
#pragma once

#include "includes/qvjuv/tOptionalRange.h"
#include "source/qvtarvx/tInputRouteExpert.h"

struct tTimebaseCaps;

namespace nQVUJX100 {
class tTimebaseSubExpert : public virtual tObject {
public:
    QV_CLASS_ID(tTimebaseSubExpert, tObject)

    struct tRequest {
        u32 defaultDivisor;     // of the master timebase, while the user names neither source nor rate
        const char16_t* target; // the terminal that the timebase drives
        bool external = false;  // the sample clock comes from elsewhere
        bool releaseOnly = false;
        bool lowSource = false; // no clock: the target stays low
    };

    virtual void initialize(const tRouteSite& site, const tTimebaseCaps& caps, tStatus2& status);
    virtual f64k getNominalFrequency() const = 0;
    virtual f64k getSourceFrequency(tStatus2& status) = 0; // of what the user names
    virtual void verify(const tRequest& request, tStatus2& status) = 0;
    virtual f64k getVerifiedFrequency(tStatus2& status) = 0;
    virtual void addCommitControlOperations(tControlOperations& to, tStatus2& status) = 0;
    virtual void addUncommitControlOperations(tControlOperations& to, tStatus2& status) = 0;

protected:
    u32 divisorForSourceName(const tWString& source, tStatus2& status) const; // 0: no divided timebase
    tWString nameForDivisor(u32 divisor) const;                               // empty: no such terminal

    nQVWEV220::iTerminalUtilities* terminals = nullptr;
    const tGUID* device = nullptr;
    const tTimebaseCaps* caps = nullptr;
};

// A timebase of one frequency. Terminals of their own give it divided.
class tFixedFreqTimebaseSubExpert : public tTimebaseSubExpert {
public:
    QV_OBJECT(tFixedFreqTimebaseSubExpert, tTimebaseSubExpert)
    void initialize(const tRouteSite& site, const tTimebaseCaps& caps, tStatus2& status) override;
    f64k getNominalFrequency() const override;
    f64k getSourceFrequency(tStatus2& status) override;
    void verify(const tRequest& request, tStatus2& status) override;
    f64k getVerifiedFrequency(tStatus2& status) override;
    void addCommitControlOperations(tControlOperations& to, tStatus2& status) override;
    void addUncommitControlOperations(tControlOperations& to, tStatus2& status) override;

private:
    void selectSource(u32 defaultDivisor, tStatus2& status);

    tAttribute<double> rate{nQVBEVA100::kTimebaseRate};
    bool isRateKnown = false;
    std::unique_ptr<tEdgeInvertibleInputRouteExpert> route;
};
}
