/*
 * Holds a claimed wave on a task that ends when Release is called, directly or by the run's
 * cancellation.
 */
#include "tutorial/FtueWaveGate.h"

#include <utility>

#include "platform/core/Cancellation.h"

namespace ombrik {

Task<> FtueWaveGate::WaitIfClaimedAsync(CancellationToken run) {
    if (!_isClaimed) co_return;
    const TaskSource<> release = _release.emplace();
    const auto cancelling = run.Register([this] { Release(); });
    co_await release.Task();
}

void FtueWaveGate::Release() {
    _isClaimed = false;
    // Emptied before the result is set, so a waiter resuming at once finds IsHolding false.
    if (const auto release = std::exchange(_release, std::nullopt)) release->TrySetResult();
}

}  // namespace ombrik
