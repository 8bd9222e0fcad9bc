#pragma once

#include "framework/screens/Screen.h"
#include "platform/core/Event.h"

namespace ombrik {

class DailyChestView;
class Image;
class MainMissionPanel;
class MenuRewardView;

// The home of the lobby: where the player stands in the campaign, what the next level gives, and the way into it.
class PreGameRootCanvasController : public Screen {
    DESCRIBED_CLASS(PreGameRootCanvasController, Screen)

public:
    Event<> OnPlayButtonPressed;

    void OnStartPressed();  // refused until the lobby has shown all that is new
    void OnSettingsButtonClicked();
    void RefreshMenuRewardView();
    void UpdateMainMissionPanel();  // a won level fills the bar
    void SetupFightButton();

    void OnCreated() override;

protected:
    void OnOpen() override;

private:
    void OpenDailyChests() const;

    Ref<MainMissionPanel> _mainMissionPanel;
    Ref<MenuRewardView> _menuRewardView;
    Ref<DailyChestView> _dailyChestView;
    Ref<SceneObject> _normalButtonFight, _eliteButtonFight;
    Ref<Image> _eliteFightIcon;           // the boss of an elite fight
    Ref<SceneObject> _playerProfileRoot;  // may be null
};

}  // namespace ombrik
