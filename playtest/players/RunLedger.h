#pragma once

#include <string>

#include "trials/Lives.h"

namespace ombrik {

// Reports to a Ledger how the present run stands, so that one that is taken up after a kill can be compared with what it
// was. A run that is won, lost or left is nothing.
class RunLedger {
public:
    explicit RunLedger(const LifeReport& report) : _report(report.OfPurse("run")) {}
    void Watch();  // call it after each frame
    void Tell();   // only how the run stands, in the middle of a frame

private:
    const LifeReport _report;
    std::string _state;
    bool _hasLoaded = false;
};

}  // namespace ombrik
