#pragma once

#include <map>
#include <memory>
#include <vector>

#include "platform/core/Cancellation.h"
#include "run/flow/IWave.h"

namespace ombrik {

// Plays the waves of a run one after another: the steps before a wave, its combat, and the steps after it.
// The run holds this object as long as it lasts, and the loop until it has reported the end.
class WaveService : public std::enable_shared_from_this<WaveService> {
public:
    ~WaveService() { Dispose(); }

    void RegisterWave(std::shared_ptr<IWave> wave);
    // Steps run in the order of registration. Without `isPersistent` a step runs only once, so a revive doesn't repeat it.
    void RegisterPreWaveHook(const std::shared_ptr<IWave>& wave, std::shared_ptr<IWaveHook> hook,
                             bool isPersistent);
    void RegisterPostWaveHook(const std::shared_ptr<IWave>& wave, std::shared_ptr<IWaveHook> hook,
                              bool isPersistent);

    // Returns how the run has ended. If it is cancelled, raises a CancelledError.
    Task<CompletionStatus> RunWaveLoop(int startWave, bool isRevive);
    // Ends that many waves without playing them, beginning with the current one.
    void CompleteWave(CompletionStatus status, int wavesToComplete);
    // Cancels everything that is still waiting.
    void Dispose() { _run.Cancel(); }

    int WaveIndex() const { return _waveIndex; }
    int WaveCount() const { return static_cast<int>(_waves.size()); }
    const std::shared_ptr<IWave>& CurrentWave() const { return _currentWave; }
    const std::shared_ptr<IWave>& GetWave(int index) const {
        return _waves.at(static_cast<std::size_t>(index));
    }

private:
    struct WaveHook {
        std::shared_ptr<IWaveHook> Hook;
        bool IsPersistent;
    };
    using Hooks = std::map<std::shared_ptr<IWave>, std::vector<WaveHook>>;

    void BeginWave();
    Task<> ExecuteWaveHooksAsync(std::shared_ptr<IWave> wave, bool isPreWave, bool isRevive);
    bool SkipsWave();

    Hooks _preWaveHooks, _postWaveHooks;
    std::vector<std::shared_ptr<IWave>> _waves;
    CancellationSource _run;
    TaskSource<> _skip;  // of the current wave
    std::shared_ptr<IWave> _currentWave;
    int _waveIndex = 0;
    int _wavesToSkip = 0;
    CompletionStatus _skipCompletionStatus = CompletionStatus::SUCCESS;
};

}  // namespace ombrik
