/*
 * Chooses the lessons a player still needs, plays them one at a time and records their progress in
 * TutorialData. InitializeData makes a copy of each such lesson, and its handler asks through
 * callbacks for it to be launched, cancelled or disposed of. Launched lessons enter a queue sorted
 * by priority, from which Update starts the next one that can begin. StartTutorials has to follow
 * InitializeData, because launches during the first setup are only collected. Completed ends a
 * lesson normally, while BreakOff aborts it and frees the player.
 */
#include "tutorial/TutorialSystem.h"

#include <algorithm>

#include "battlefield/stage/GameStateManager.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "tutorial/Tutorial.h"
#include "tutorial/TutorialSystemSO.h"
#include "tutorial/pointing/TutorialInputInterceptor.h"
#include "tutorial/pointing/TutorialUISystem.h"

namespace ombrik {

DESCRIBE(TutorialSystem, (_ui, Optional), (_inputInterceptor, Optional))

namespace {

Ref<TutorialSystem> instance;

}  // namespace

Ref<TutorialSystem> TutorialSystem::Instance() { return instance; }

std::string TutorialSystem::FunnelName() {
    return instance && instance->_settings ? instance->_settings->FunnelName : std::string();
}

void TutorialSystem::OnCreated() {
    if (instance && instance != this) return Destroy(Owner());
    instance = this;
}

void TutorialSystem::OnDestroyed() { End(); }

void TutorialSystem::End() {
    // Goes through a copy of the list, because Dispose erases from the original.
    for (const auto& lesson : std::vector(_tutorialsInstances)) Dispose(lesson);
}

// Choosing lessons

void TutorialSystem::InitializeData(Ref<TutorialSystemSO> settings) {
    End();  // the lobby can be entered twice in the same scene
    _settings = settings;
    _tutorialsToStart.clear();
    for (const auto& lesson : settings->Tutorials()) AddLesson(lesson);
    // Set only after the loop: while it is still false, launches go to _tutorialsToStart. When the
    // lobby is entered again it is already true, and they are registered at once.
    _isInitialized = true;
}

void TutorialSystem::AddLesson(const Ref<Tutorial>& lesson) {
    const auto save = GetData<TutorialData>();
    // Adds a record only where there is none; -1 means that no step has been saved.
    save->Tutorials.try_emplace(lesson->Id, -1);
    save->CompletedVersions.try_emplace(lesson->Id);
    const int step = save->Tutorials.at(lesson->Id);
    const auto status = lesson->GetStatus(step, CompletedVersion(*lesson, step));
    if (status == TutorialStatus::Completed && !lesson->Replayable) return;

    const auto copy = Instantiate(lesson, Owner());
    // Listed before its handler is initialised, because the handler may dispose of it at once and
    // Dispose ignores lessons that are not listed.
    _tutorialsInstances.push_back(copy);
    const auto launch = [this, copy] {
        // The handler may call this later, when the copy has already been destroyed.
        if (!copy) return;
        if (_isInitialized)
            Register(copy);
        else if (std::ranges::find(_tutorialsToStart, copy) == _tutorialsToStart.end())
            _tutorialsToStart.push_back(copy);
    };
    const bool isReady = Guarded("the handler of " + NameOf(lesson->Id), [&] {
        copy->Initialize(
            this, status, launch, [this, copy] { Cancel(copy); }, [this, copy] { Dispose(copy); });
    });
    if (!isReady) Dispose(copy);
}

// Records of progress without a version come from an older game: such a lesson counts as completed from the next time on.
std::string TutorialSystem::CompletedVersion(const Tutorial& lesson, int step) const {
    const auto save = GetData<TutorialData>();
    std::string& version = save->CompletedVersions[lesson.Id];
    if (!version.empty()) return version;
    version = Tutorial::DEFAULT_VERSION;
    // For a lesson of version "1.0" with 5 steps, a saved step 3 becomes "1.0" and 5, yet this
    // call still returns "0.0". With step 0 or -1 only the default version is stored.
    if (step > 0) {
        version = lesson.Version;
        save->Tutorials[lesson.Id] = lesson.StepsLength();
    }
    save->Save();
    return Tutorial::DEFAULT_VERSION;
}

void TutorialSystem::StartTutorials() {
    for (const auto& lesson : std::exchange(_tutorialsToStart, {})) {
        if (lesson) Register(lesson);
    }
}

void TutorialSystem::Initialize(Ref<TutorialSystemSO> settings) {
    InitializeData(settings);
    StartTutorials();
}

void TutorialSystem::Register(Ref<Tutorial> tutorial) {
    if (tutorial == _currentTutorial ||
        std::ranges::find(_playableTutorial, tutorial) != _playableTutorial.end())
        return;
    // Inserted before the first lesson with a higher number, so equals keep their order: a new 2
    // in a queue of 1, 2, 3 goes between 2 and 3.
    const auto later = std::ranges::find_if(
        _playableTutorial, [&](const auto& queued) { return queued->Priority > tutorial->Priority; });
    _playableTutorial.insert(later, tutorial);
}

// Playing a lesson

void TutorialSystem::Update() {
    if (NakamaManager::ReloadingGame()) return End();  // the records of another account are being loaded
    if (HasMissedLobby()) BreakOff();
    // A lesson that ends normally clears _currentTutorial in Completed, so one that is still
    // current without a running routine was stopped by an error.
    if (_currentTutorial && !_run.IsRunning())
        _run = StartRoutine(_currentTutorial->GoOnBehindFailure());
    else if (!_currentTutorial && !_playableTutorial.empty())
        StartNext();
}

bool TutorialSystem::IsRunOn() {
    const auto game = GameStateManager::Instance();
    return game && game->CurrentGameState() != GameState::Pregame &&
           game->CurrentGameState() != GameState::PregameLoading;
}

// Whether the player has started a run just before a lesson blocked the lobby. That lesson is cancelled, to
// come again when he is back. A lesson that itself leads into the run gets a moment to end.
bool TutorialSystem::HasMissedLobby() {
    constexpr double moment = 0.6;  // shorter than the time after which a hidden button counts as gone
    // Renewed in every frame unless a run is on while the lobby is still blocked. If it was last
    // renewed at 10.0, the lobby counts as missed after 10.6.
    if (!IsRunOn() || !_ui || !_ui->IsLobbyBlocked()) _lastInLobby = Clock::UnscaledTime();
    return Clock::UnscaledTime() - _lastInLobby > moment;
}

void TutorialSystem::StartNext() {
    // A lesson whose needs aren't met keeps its place and doesn't hold up those behind it.
    const auto next =
        std::ranges::find_if(_playableTutorial, [](const auto& lesson) { return lesson->CanBegin(); });
    if (next == _playableTutorial.end()) return;
    _currentTutorial = *next;
    _playableTutorial.erase(next);
    int& savedStep = GetData<TutorialData>()->Tutorials[_currentTutorial->Id];
    int step = 0;
    // Only a started lesson goes on from its saved step, and a saved -1 then becomes 0.
    if (_currentTutorial->Replayable || _currentTutorial->Status == TutorialStatus::Unstarted)
        savedStep = -1;
    else
        step = std::max(savedStep, 0);
    _run = StartRoutine(_currentTutorial->Launch(step));
}

void TutorialSystem::SaveStep(int step) {
    const auto save = GetData<TutorialData>();
    if (!_currentTutorial || !save) return;
    save->Tutorials[_currentTutorial->Id] = step;
    save->Save();
}

void TutorialSystem::Completed() {
    if (!_currentTutorial) return;
    const TutorialId id = _currentTutorial->Id;
    if (const auto save = GetData<TutorialData>()) {
        save->CompletedVersions[id] = _currentTutorial->Version;
        save->Save();
    }
    // Cleared before Dispose, which would otherwise break the lesson off and stop the very routine
    // that is calling here.
    const auto lesson = std::exchange(_currentTutorial, nullptr);  // the lesson has ended normally
    if (_ui && _ui->IsLobbyBlocked()) _ui->ToggleInteractionBlocker(false);
    Dispose(lesson);
    // Raised last, so listeners find the progress saved and the lesson gone from the lists.
    TutorialCompleted.Raise(id);
}

void TutorialSystem::Cancel(Ref<Tutorial> tutorial) {
    if (!tutorial) return;
    if (const auto save = GetData<TutorialData>()) {
        // The next launch begins at the first step; BreakOff alone leaves the saved checkpoint as
        // it is.
        save->Tutorials[tutorial->Id] = 0;
        save->Save();
    }
    if (tutorial == _currentTutorial) BreakOff();
}

void TutorialSystem::Dispose(Ref<Tutorial> tutorial) {
    // A lesson no longer listed has been disposed of before, so a repeated call does nothing.
    if (!tutorial || std::ranges::find(_tutorialsInstances, tutorial) == _tutorialsInstances.end()) return;
    // The steps have to be cleaned up while the copy still exists.
    if (tutorial == _currentTutorial) BreakOff();
    std::erase(_tutorialsInstances, tutorial);
    std::erase(_playableTutorial, tutorial);
    std::erase(_tutorialsToStart, tutorial);
    tutorial->Dispose();
    Destroy(tutorial->Owner());
}

void TutorialSystem::BreakOff() {
    // Cleared first, so that SaveStep, Completed or another BreakOff called during the cleaning
    // finds no current lesson. The copy stays listed but not queued, and plays again once its
    // handler launches it.
    const auto lesson = std::exchange(_currentTutorial, nullptr);
    if (!lesson) return;
    // Stopped before the cleaning, so that no waiting step goes on afterwards.
    StopAllRoutines();
    lesson->CleanUp(*this);
    ReleasePlayer();
}

// Removes whatever a lesson may have left that blocks the player.
void TutorialSystem::ReleasePlayer() {
    if (_inputInterceptor) {
        _inputInterceptor->ClearTarget();
        _inputInterceptor->ClearInterceptAction();
    }
    if (_ui) _ui->Release();
}

// Getters

bool TutorialSystem::IsTutorialCompleted(TutorialId id) const {
    const auto save = GetData<TutorialData>();
    // Looks at the template in the settings, since the copy of a completed lesson may be gone.
    const auto lesson = _settings ? _settings->GetTutorial(id) : nullptr;
    if (!lesson || !save || !save->Tutorials.contains(id) || !save->CompletedVersions.contains(id))
        return false;
    return lesson->GetStatus(save->Tutorials.at(id), save->CompletedVersions.at(id)) ==
           TutorialStatus::Completed;
}

std::vector<TutorialId> TutorialSystem::GetCurrentTutorialsIds() const {
    std::vector<TutorialId> ids;
    for (const auto& lesson : _tutorialsInstances) ids.push_back(lesson->Id);
    return ids;
}

}  // namespace ombrik
