#pragma once

#include <optional>

#include "platform/core/Task.h"

namespace ombrik {

// Lets a tutorial delay the next wave until it has shown everything.
class FtueWaveGate {
public:
    void Claim() { _isClaimed = true; }
    bool IsClaimed() const { return _isClaimed; }
    bool IsHolding() const { return _release.has_value(); }  // whether a wave is waiting

    // Ends at once if nobody has claimed the gate, and in any case at the end of the run.
    Task<> WaitIfClaimedAsync(CancellationToken run);
    void Release();
    void ResetForNewRun() { Release(); }

private:
    bool _isClaimed = false;
    std::optional<TaskSource<>> _release;
};

}  // namespace ombrik
