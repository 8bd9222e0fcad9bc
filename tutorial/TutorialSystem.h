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

// Plays the lessons: one at a time, by priority, once their handlers ask for it. It lives and dies with the main scene. How far
// the player has come stands in TutorialData: a killed game goes on at the last Checkpoint.
//
// Nobody gets stuck: a step that raises an error counts as ended, and a lesson that is broken off gives back whatever would keep
// the player from playing. One that runs to its end leaves what its steps left on purpose.
class TutorialSystem : public Component {
    DESCRIBED_CLASS(TutorialSystem, Component)

public:
    static Ref<TutorialSystem> Instance();  // null when there is none
    static std::string FunnelName();        // of the steps that analytics measure

    // Entering the lobby: makes a live copy of each lesson that still has something to do.
    void InitializeData(Ref<TutorialSystemSO> settings);
    // From now on those begin that have asked for it.
    void StartTutorials();
    void Initialize(Ref<TutorialSystemSO> settings);
    bool IsInitialized() const { return _isInitialized; }
    void SetInitialized(bool isInitialized) { _isInitialized = isInitialized; }

    void Register(Ref<Tutorial> tutorial);  // queues it
    void Cancel(Ref<Tutorial> tutorial);    // from its first step, the next time
    void Dispose(Ref<Tutorial> tutorial);   // it is looked at again when the main scene is loaded
    // For the running one.
    void SaveStep(int step);
    void Completed();

    // Before the main scene goes, while all is there that steps have to give back.
    void End();

    bool IsTutorialRunning() const { return bool(_currentTutorial); }
    Ref<Tutorial> CurrentTutorial() const { return _currentTutorial; }  // null while none runs
    bool IsTutorialCompleted(TutorialId id) const;
    std::vector<TutorialId> GetCurrentTutorialsIds() const;  // those that wait and the one that runs
    Announcement<TutorialId> TutorialCompleted;

    Ref<TutorialUISystem> UI() const { return _ui; }
    Ref<TutorialInputInterceptor> InputInterceptor() const { return _inputInterceptor; }

    // What steps hand to later steps: values, and references to objects as Ref. The wrong type, or none, is an error.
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
    bool HasMissedLobby();
    void ReleasePlayer();

    Ref<TutorialUISystem> _ui;
    Ref<TutorialInputInterceptor> _inputInterceptor;
    Ref<TutorialSystemSO> _settings;
    std::vector<Ref<Tutorial>> _tutorialsInstances;
    std::vector<Ref<Tutorial>> _playableTutorial;  // the queue
    std::vector<Ref<Tutorial>> _tutorialsToStart;  // launched before there was a queue
    Ref<Tutorial> _currentTutorial;
    RoutineHandle _run;  // of that one
    std::vector<std::any> _dataStack;
    bool _isInitialized = false;
    double _lastInLobby = 0;

    // Players of an older game get many lessons at once. Whoever has been led around for so long plays first; the others wait
    // until he is back.
    static constexpr double MostHeldSeconds = 25;
    double _heldSeconds = 0;
};

}  // namespace ombrik
