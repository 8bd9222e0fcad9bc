/*
 * Spawns the copies of a view in batches, one batch a frame, between its start and complete calls.
 * A finish request only sets a flag; the running loop reads it on its next pass and spawns all
 * that is left without waiting again.
 */
#include "framework/spare/UIPrewarmer.h"

#include <algorithm>

#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"

namespace ombrik {

DESCRIBE(UIPrewarmer, (_prewarmable, Optional), _instancesPerFrame)

void UIPrewarmer::OnFirstFrame() {
    _prewarmable->OnFinishPrewarmRequest.Add(this, &UIPrewarmer::FinishPrewarmImmediately);
    Prewarm().Forget();
}

// Goes on while the object is inactive: the view may be opened at any time.
Task<> UIPrewarmer::Prewarm() {
    _prewarmable->OnStartPrewarm();
    const int total = _prewarmable->TotalInstances();
    while (_spawnedInstances < total) {
        const int rest = total - _spawnedInstances;
        if (_finishInOneFrame)
            Log::Information(Format("UIPrewarmer: Finished in one frame with {0} instances to spawn.", rest));
        // With 10 instances and 4 a frame, the batches are 4, 4 and 2.
        const int now = _finishInOneFrame ? rest : std::min(_instancesPerFrame, rest);
        for (int i = 0; i < now; ++i) {
            _prewarmable->SpawnInstance();
            ++_spawnedInstances;
        }
        if (!_finishInOneFrame) co_await tasks::NextFrame();
        // Either may have changed during the wait; the view then gets no OnCompletePrewarm.
        if (IsRetired() || !_prewarmable) co_return;
    }
    _prewarmable->OnCompletePrewarm();
}

}  // namespace ombrik
