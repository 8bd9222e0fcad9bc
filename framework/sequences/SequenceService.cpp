/*
 * Keeps an entry with a number and a cancellation source for each started runner. StartNewSequence
 * adds the entry and starts the runner, whose callback at the end empties the entry with that
 * number. Update first sweeps out emptied entries, then steps the others, once per frame or in
 * fixed lengths. Run and Cancel reach the same methods through a cached reference to the service.
 */
#include "framework/sequences/SequenceService.h"

#include <algorithm>

#include "framework/BaseGameContext.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(SequenceService)

void SequenceService::StartNewSequence(const std::shared_ptr<SequenceRunner>& runner) {
    if (!runner) return;
    if (runner->CurrentActiveItem()) {  // it is running already, so it is started again
        if (const auto found = Find(*runner); found != _running.end()) CleanFinishedRunner(found->Number);
    }
    // The number stands for the run, not the runner: a late callback of an earlier run can't empty
    // the entry of a newer one.
    const std::int64_t number = ++_lastNumber;
    // Added before the start, because instant steps call back inside StartSequenceAsync.
    _running.push_back({number, runner, CancellationSource(), runner->StepLength()});
    const CancellationToken token = _running.back().Source.Token();
    runner->StartSequenceAsync([this, number](SequenceRunner&) { CleanFinishedRunner(number); }, token)
        .Forget();
}

std::vector<SequenceService::Running>::iterator SequenceService::Find(const SequenceRunner& runner) {
    return std::ranges::find(_running, &runner, [](const Running& each) { return each.Runner.get(); });
}

void SequenceService::CancelSequence(const std::shared_ptr<SequenceRunner>& runner) {
    if (!runner) return;
    if (const auto found = Find(*runner); found != _running.end()) found->Source.Cancel();
}

void SequenceService::CleanFinishedRunner(std::int64_t number) {
    // Numbers only rise and entries are appended, so the list is sorted. A number that is gone
    // already has no effect.
    const auto found = std::ranges::lower_bound(_running, number, {}, &Running::Number);
    if (found == _running.end() || found->Number != number) return;
    // Holds the runner until the list is in order again.
    const auto ended = std::exchange(found->Runner, nullptr);
    if (found + 1 == _running.end()) _running.pop_back();  // most are over as soon as they have begun
}

bool SequenceService::HasRunningSequences() const {
    return std::ranges::any_of(_running, [](const Running& each) { return bool(each.Runner); });
}

void SequenceService::Update(float deltaTime) {
    std::erase_if(_running, [](const Running& each) { return !each.Runner; });
    // Walks backwards, because a runner that ends may be removed. Most runners wait for their next step, and
    // aren't touched until then.
    for (std::size_t i = _running.size(); i-- > 0;) {
        // One step can end several runners: if it removes the last two of five, place 3 no longer
        // exists.
        if (i >= _running.size()) continue;
        const float length = _running[i].StepLength;
        if (length == 0) {
            Step(i, deltaTime);
            continue;
        }
        _running[i].RemainingTime += deltaTime;
        // With a length of 0.25 and a frame of 0.625 there are two steps, and 0.125 is kept for
        // the next frame. The place is checked again because a step may remove the entry.
        while (i < _running.size() && _running[i].RemainingTime >= length) {
            _running[i].RemainingTime -= length;
            Step(i, length);
        }
    }
}

// An entry emptied since the sweep is passed over.
void SequenceService::Step(std::size_t place, float seconds) {
    // An error doesn't stop the other runners.
    if (const auto runner = _running[place].Runner) Guarded(runner->Name(), [&] { runner->Update(seconds); });
}

Task<> SequenceService::ShutdownAsync() {
    // Collected first, since a cancelled sequence may end at once and change _running during the
    // loop.
    std::vector<std::shared_ptr<SequenceRunner>> runners;
    for (const Running& running : _running) runners.push_back(running.Runner);
    for (const auto& runner : runners) CancelSequence(runner);
    return Task<>::Completed();
}

Ref<SequenceService> GetSequenceService() {
    static Ref<SequenceService> running;  // cached, because each use of a skill asks for it
    if (!running) running = BaseGameContext::Get<SequenceService>();
    return running;
}
void Run(const std::shared_ptr<SequenceRunner>& runner) { GetSequenceService()->StartNewSequence(runner); }
void Cancel(const std::shared_ptr<SequenceRunner>& runner) {
    if (const auto service = GetSequenceService()) service->CancelSequence(runner);
}

}  // namespace ombrik
