#pragma once

#include <optional>

#include "platform/core/Task.h"

namespace ombrik {

// Lets a tutorial hold the next wave until it has shown what it wants to show.
class FtueWaveGate {
public:
    void Claim() { _isClaimed = true; }
    bool IsClaimed() const { return _isClaimed; }
    bool IsHolding() const { return _release.has_value(); }  // a wave waits here

    // Done at once when nobody has claimed the gate. The end of the run releases it too.
    Task<> WaitIfClaimedAsync(CancellationToken run);
    void Release();
    void ResetForNewRun() { Release(); }

private:
    bool _isClaimed = false;
    std::optional<TaskSource<>> _release;
};

}  // namespace ombrik
