#pragma once

#include <any>
#include <string>
#include <vector>

#include "common/names/TutorialId.h"
#include "platform/core/Announcement.h"
#include "platform/core/Error.h"
#include "platform/core/TypeName.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Tutorial;
class TutorialInputInterceptor;
class TutorialSystemSO;
class TutorialUISystem;

// The scheduler of lessons. It plays one at a time, by priority, once their handlers launch them and the player can do
// what they show. It belongs to the main scene. After a crash a lesson goes on at its last Checkpoint, see TutorialData.
//
// The player can't get stuck: a step that raises an error counts as ended, and an aborted lesson releases
// whatever would keep him from playing on. A lesson that runs to its end leaves what its steps left on purpose.
class TutorialSystem : public Component {
    DESCRIBED_CLASS(TutorialSystem, Component)

public:
    static Ref<TutorialSystem> Instance();  // null when there is none
    static std::string FunnelName();        // for the lessons' steps in analytics

    // Call this when the lobby is entered. It creates a copy of each lesson that isn't completed.
    void InitializeData(Ref<TutorialSystemSO> settings);
    // Starts lessons that have been launched, now and from now on.
    void StartTutorials();
    void Initialize(Ref<TutorialSystemSO> settings);
    bool IsInitialized() const { return _isInitialized; }
    void SetInitialized(bool isInitialized) { _isInitialized = isInitialized; }

    void Register(Ref<Tutorial> tutorial);  // adds it to the queue
    void Cancel(Ref<Tutorial> tutorial);    // it will begin again with its first step
    void Dispose(Ref<Tutorial> tutorial);   // until the main scene is loaded again
    // For the running lesson.
    void SaveStep(int step);
    void Completed();

    // Call this before the main scene is unloaded, while steps can still be cleaned up.
    void End();

    bool IsTutorialRunning() const { return bool(_currentTutorial); }
    Ref<Tutorial> CurrentTutorial() const { return _currentTutorial; }  // null while none runs
    bool IsTutorialCompleted(TutorialId id) const;
    std::vector<TutorialId> GetCurrentTutorialsIds() const;  // the waiting ones and the running one
    Announcement<TutorialId> TutorialCompleted;

    Ref<TutorialUISystem> UI() const { return _ui; }
    Ref<TutorialInputInterceptor> InputInterceptor() const { return _inputInterceptor; }

    // A stack of values that steps leave for later steps; objects as Ref. A missing or wrong value raises an error.
    void PushData(std::any value) { _dataStack.push_back(std::move(value)); }
    template <class T>
    T PeekData() const {
        const T* value = _dataStack.empty() ? nullptr : std::any_cast<T>(&_dataStack.back());
        if (!value)
            throw InvalidOperationError("A lesson has no " + std::string(ShortName<T>()) + " at hand");
        return *value;
    }
    template <class T>
    T PopData() {
        T value = PeekData<T>();
        _dataStack.pop_back();
        return value;
    }

    void OnCreated() override;
    void Update() override;
    void OnDestroyed() override;

private:
    void AddLesson(const Ref<Tutorial>& lesson);
    std::string CompletedVersion(const Tutorial& lesson, int step) const;
    void StartNext();
    void BreakOff();
    static bool IsRunOn();
    bool HasMissedLobby();
    void ReleasePlayer();

    Ref<TutorialUISystem> _ui;
    Ref<TutorialInputInterceptor> _inputInterceptor;
    Ref<TutorialSystemSO> _settings;
    std::vector<Ref<Tutorial>> _tutorialsInstances;
    std::vector<Ref<Tutorial>> _playableTutorial;  // the queue
    std::vector<Ref<Tutorial>> _tutorialsToStart;  // launched before StartTutorials
    Ref<Tutorial> _currentTutorial;
    RoutineHandle _run;  // of the running lesson
    std::vector<std::any> _dataStack;
    bool _isInitialized = false;
    double _lastInLobby = 0;
};

}  // namespace ombrik
