/*
 * Plays the steps of a lesson in order and tells from saved progress whether it still has to be
 * played. Launch finds the step to start with, PlayFrom runs the steps and has the TutorialSystem
 * save at checkpoints, and at the end it reports completion there. Initialize has to come first,
 * since it stores the system that the steps receive. CleanUp sets _currentStep to -1, which
 * PlayFrom takes as the sign to stop.
 */
#include "tutorial/Tutorial.h"

#include <algorithm>
#include <charconv>
#include <optional>

#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"
#include "tutorial/TutorialSystem.h"

namespace ombrik {

DESCRIBE(ATutorialStep, IsSkippable)
DESCRIBE(Checkpoint)
DESCRIBE(ATutorialHandler)
DESCRIBE(Tutorial, Id, Replayable, Version, Priority, _handler, _needs, _steps)
namespace FTUE {
DESCRIBE(AStepCondition)
}

namespace {

// Reads a version of two to four numbers. A missing number is less than any other.
std::optional<std::vector<int>> ReadVersion(const std::string& text) {
    std::vector<int> numbers;
    const char* place = text.data();
    const char* const end = place + text.size();
    while (true) {
        int number = 0;
        const auto [next, error] = std::from_chars(place, end, number);
        // An empty text or a missing number, as in "1." or "1..2", makes the whole version
        // unreadable.
        if (error != std::errc() || number < 0) return std::nullopt;
        numbers.push_back(number);
        if (next == end) break;
        if (*next != '.') return std::nullopt;
        place = next + 1;
    }
    if (numbers.size() < 2 || numbers.size() > 4) return std::nullopt;
    return numbers;
}

}  // namespace

std::string Tutorial::PlaceOf(int step) const {
    return Format("Tutorial {0}, step {1} ({2})", NameOf(Id), step,
                  _steps.at(static_cast<std::size_t>(step))->GetType().Name());
}

Routine Checkpoint::Execute(Ref<TutorialSystem>) { co_await wait::NextFrame(); }

void Tutorial::Initialize(Ref<TutorialSystem> system, TutorialStatus status,
                          ITutorialHandler::Callback launch, ITutorialHandler::Callback cancel,
                          ITutorialHandler::Callback dispose) {
    _system = system;
    Status = status;
    if (_handler) _handler->Initialize(std::move(launch), std::move(cancel), std::move(dispose));
}

bool Tutorial::CanBegin() const {
    return std::ranges::all_of(_needs, [](const auto& need) { return need->IsValid(); });
}

bool Tutorial::IsCheckpoint(int step) const {
    // PlayFrom also asks about the step behind the last one, so the range is tested first.
    return step < StepsLength() &&
           dynamic_cast<const Checkpoint*>(_steps[static_cast<std::size_t>(step)].get());
}

Routine Tutorial::Launch(int startStep) {
    int index = startStep;
    // From step 0 everything is played. A later start passes over skippable steps and checkpoints:
    // if 4 is a checkpoint, 5 skippable and 6 neither, starting at 4 leads to 6.
    if (index != 0) {
        while (index < StepsLength()) {
            if (!_steps[static_cast<std::size_t>(index)]->IsSkippable && !IsCheckpoint(index)) break;
            ++index;
        }
    }
    // CleanUp stops here, since earlier steps were not executed in this run.
    _firstStep = index;
    co_await PlayFrom(index);
}

Routine Tutorial::GoOnBehindFailure() {
    const int failed = _currentStep;
    Log::Error(PlaceOf(failed) + ": what it waited for could not be told");
    Guarded(PlaceOf(failed), [&] { _steps[static_cast<std::size_t>(failed)]->CleanUp(*_system); });
    return PlayFrom(failed + 1);
}

Routine Tutorial::PlayFrom(int index) {
    for (; index < StepsLength(); ++index) {
        _currentStep = index;
        ATutorialStep& step = *_steps[static_cast<std::size_t>(index)];
        // Saved before the step runs, so that a lesson interrupted during it can resume behind it
        // instead of repeating it.
        if (step.ActsAtOnce() && IsCheckpoint(index + 1)) _system->SaveStep(index + 1);
        try {
            co_await step.Execute(_system);
        } catch (...) {
            Log::Exception(std::current_exception(), PlaceOf(index));
            // If the lesson was aborted meanwhile, its CleanUp has already dealt with this step.
            if (_currentStep == index) Guarded(PlaceOf(index), [&] { step.CleanUp(*_system); });
        }
        // The lesson was aborted during the step, by what the step did.
        if (_currentStep != index) co_return;
        if (IsCheckpoint(index)) _system->SaveStep(index);
    }
    // SaveStep needs the current lesson, which Completed clears, so it has to come first.
    _system->SaveStep(StepsLength());
    _system->Completed();
}

void Tutorial::Dispose() {
    if (_handler) _handler->Dispose();
}

void Tutorial::CleanUp(TutorialSystem& system) {
    for (int index = std::min(_currentStep, StepsLength() - 1); index >= _firstStep && index >= 0; --index)
        Guarded(PlaceOf(index), [&] { _steps[static_cast<std::size_t>(index)]->CleanUp(system); });
    _currentStep = -1;
}

TutorialStatus Tutorial::GetStatus(int savedStep, const std::string& completedVersion) const {
    if (completedVersion.empty()) return TutorialStatus::Unstarted;
    // With version "1.4", a record of "1.4" is completed, "1.2" depends on the saved step, and
    // "0.9" or an unreadable one starts afresh.
    switch (CompareVersions(completedVersion, Version)) {
        case 2:
            return TutorialStatus::Completed;
        case 1:
            return savedStep < StepsLength() ? TutorialStatus::Started : TutorialStatus::Completed;
        default:
            return TutorialStatus::Unstarted;
    }
}

int Tutorial::CompareVersions(const std::string& completedVersion, const std::string& currentVersion) {
    const auto completed = ReadVersion(completedVersion), current = ReadVersion(currentVersion);
    if (!completed || !current) return 0;
    if (*completed == *current) return 2;
    // Numbers are compared from the left: "1.9" is less than "1.10", and "1.2" less than "1.2.0",
    // so both give 1.
    return *completed < *current && completed->front() == current->front() ? 1 : 0;
}

}  // namespace ombrik
