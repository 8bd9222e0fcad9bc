#pragma once

#include <string>

#include "persistence/records/AdSaves.h"

namespace ombrik {

// A video that is offered during windows of some hours. If nobody watches it, it is missing during the next window.
class TimeLimitedRV {
public:
    explicit TimeLimitedRV(std::string referenceID);

    bool IsAvailable() const;
    void RVTaken();
    void RefreshStatus();  // begins the next window when it is due
    void ModifyInterval(int hours) { _rvRechargeTimeHours = static_cast<float>(hours); }

private:
    bool Has(RVStatus status) const;
    bool IsRunning(RVStatus window) const;
    std::string TagOf(RVStatus window) const;
    void OpenWindow();
    void SetStatus(RVStatus status);
    void Save() const;

    std::string _referenceID;
    float _rvRechargeTimeHours = 24;
    int _maxRVAmount = 1;
    RVInfo _rvInfo;
};

}  // namespace ombrik
