/*
 * Plays registered waves by index: the pre-wave hooks, then the combat, then the post-wave hooks,
 * each awaited before the next begins. CompleteWave may cut in while the loop is suspended: it
 * sets the number of waves to skip and completes _skip, and the loop acts on that number when it
 * resumes. The token of _run reaches every hook and wave, so cancelling it ends the whole run.
 */
#include "run/flow/WaveService.h"

#include <algorithm>

#include "run/bookkeeping/GameProgressManager.h"

namespace ombrik {

void WaveService::RegisterWave(std::shared_ptr<IWave> wave) {
    if (std::ranges::find(_waves, wave) == _waves.end()) _waves.push_back(std::move(wave));
}

void WaveService::RegisterPreWaveHook(const std::shared_ptr<IWave>& wave, std::shared_ptr<IWaveHook> hook,
                                      bool isPersistent) {
    // A null hook is dropped here, so a factory that has nothing to offer can pass its result
    // straight on.
    if (wave && hook) _preWaveHooks[wave].push_back({std::move(hook), isPersistent});
}

void WaveService::RegisterPostWaveHook(const std::shared_ptr<IWave>& wave, std::shared_ptr<IWaveHook> hook,
                                       bool isPersistent) {
    if (wave && hook) _postWaveHooks[wave].push_back({std::move(hook), isPersistent});
}

Task<CompletionStatus> WaveService::RunWaveLoop(int startWave, bool isRevive) {
    // Keeps the service alive while the loop is suspended, even if the run lets go of it.
    const auto keptAlive = weak_from_this().lock();
    _currentWave = nullptr;
    _waveIndex = startWave;
    _wavesToSkip = 0;
    _skipCompletionStatus = CompletionStatus::SUCCESS;
    while (_waveIndex < WaveCount()) {
        if (!SkipsWave()) {
            BeginWave();
            co_await ExecuteWaveHooksAsync(_currentWave, true, isRevive && _waveIndex == startWave);
        }
        // If 2 waves are completed during the pre-wave hooks of wave 3, this branch counts down to
        // 1, wave 4 passes without BeginWave or hooks and brings it to 0, and wave 5 plays as
        // usual. Each skipped wave still counts as won.
        if (SkipsWave()) {
            if (_skipCompletionStatus == CompletionStatus::FAIL) co_return CompletionStatus::FAIL;
            --_wavesToSkip;
            GameProgressManager::Instance()->OnWinWave();
            ++_waveIndex;
            continue;
        }
        // Comes before the combat, because a post-wave hook may have to watch what happens during
        // it, as WaitPopupCloseWaveHook does.
        for (const WaveHook& entry : _postWaveHooks[_currentWave]) entry.Hook->WaveBegins(_run.Token());
        const bool isLast = _waveIndex + 1 >= WaveCount();
        const auto outcome = co_await _currentWave->StartWave(_waveIndex, isLast, _run.Token());
        if (outcome == CompletionStatus::FAIL) co_return CompletionStatus::FAIL;
        co_await ExecuteWaveHooksAsync(_currentWave, false, false);
        _wavesToSkip = std::max(_wavesToSkip - 1, 0);
        ++_waveIndex;
    }
    co_return CompletionStatus::SUCCESS;
}

void WaveService::BeginWave() {
    // A completed source stays completed, so without a new one an earlier skip would cut short the
    // hooks of this wave too.
    _skip = {};
    _currentWave = GetWave(_waveIndex);
    for (const WaveHook& entry : _preWaveHooks[_currentWave]) entry.Hook->WaveBegins(_run.Token());
}

bool WaveService::SkipsWave() { return _wavesToSkip >= 1; }

Task<> WaveService::ExecuteWaveHooksAsync(std::shared_ptr<IWave> wave, bool isPreWave, bool isRevive) {
    Hooks& all = isPreWave ? _preWaveHooks : _postWaveHooks;
    // A copy, because a hook registered while a step is awaited could move the elements of the
    // original vector.
    const std::vector<WaveHook> hooks = all[wave];
    const Task<> skip = _skip.Task();
    const CancellationToken token = _run.Token();
    for (const WaveHook& entry : hooks) {
        const Task<> step = entry.Hook->Execute(token, isRevive);
        step.WhenDone([hook = entry.Hook] {});  // keeps the step alive: a skipped one runs on
        if (entry.Hook->Skippable()) {
            // Once the skip is set, it wins at every later skippable hook as well, so each of them
            // is started and then completed at once. Hooks that can't be skipped are still awaited
            // to their end.
            co_await tasks::WhenAny({step, skip});
            if (SkipsWave()) entry.Hook->CompleteNow();
            if (step.IsDone()) step.Result();
        } else {
            co_await step;
        }
        token.ThrowIfCancelled();
    }
    std::erase_if(all[wave], [](const WaveHook& entry) { return !entry.IsPersistent; });
}

void WaveService::CompleteWave(CompletionStatus status, int wavesToComplete) {
    if (!_currentWave) return;
    // In the moments after a victory the next fight is meant.
    const bool isWon = GameProgressManager::Instance()->WonFights() > _waveIndex;
    // The limit is applied before the addition, so a huge number can't overflow. If fight 3 is
    // already won, a request for 1 wave becomes 2: the loop uses up one for wave 3 after its
    // hooks, and the other skips wave 4.
    _wavesToSkip = std::min(wavesToComplete, WaveCount()) + isWon;
    _skipCompletionStatus = status;
    _skip.TrySetResult();
    _currentWave->SkipWave(status);
}

}  // namespace ombrik
