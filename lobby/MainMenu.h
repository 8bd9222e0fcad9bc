#pragma once

#include "common/IRemoteConfig.h"
#include "framework/modes/Mode.h"
#include "tutorial/ControlLockSequenceItem.h"

namespace ombrik {

class MainMenuScreen;
class PreGameRootCanvasController;
class SequenceRunner;
class TutorialSystemSO;

// Whether the strength of a run is settled anew when it begins, with all that the player has changed in the lobby.
class BalancingProcessConfig : public IRemoteConfig {
    DESCRIBED_CLASS(BalancingProcessConfig, IRemoteConfig)

public:
    bool EvaluateProgressOnStart = false;
};

// The lobby as a Mode. A new player goes straight into the first run. All others first see what is new: the
// rewards of the last run, a new chapter, features that open.
class MainMenu : public Mode {
    DESCRIBED_CLASS(MainMenu, Mode)

public:
    void PlayGame();
    // Makes that mission the next run. Does nothing if there is none with this id.
    static void SetupBossModeForResume(const std::string& levelId);

    void Update() override;
    void OnDestroyed() override;

protected:
    void OnEnterInternal() override;
    void OnExitInternal() override;

private:
    void InitTutorialData() const;
    static void InitTutorial();
    void InitGameState();        // begins a new player's first run, or
    void InitializeGameState();  // brings everybody else home
    static Task<> AskThenPresentNews(Ref<MainMenu> self);
    static Task<> AskThenPlay(Ref<MainMenu> self);
    void BeginRun();
    static void HandleGxpCohortMigration();
    static void UpdateSharedData();
    void OpenPopupsThenPayoutAndRefreshUISequence();
    void AddPayout(SequenceItems& items) const;
    static void AddFeatureLocks(SequenceItems& items);
    void UpdateUI();
    void EndNews();

    Ref<TutorialSystemSO> _defaultTutorial, _ftuxAbTutorial;
    std::shared_ptr<SequenceRunner> _news;
    Ref<PreGameRootCanvasController> _home;
    Ref<MainMenuScreen> _mainScreen;
};

}  // namespace ombrik
