#pragma once

#include "framework/screens/Screen.h"
#include "platform/core/Event.h"

namespace ombrik {

class DailyChestView;
class Image;
class MainMissionPanel;
class MenuRewardView;

// The home page of the lobby: the player's progress in the campaign,
// the next level's rewards, and the button that starts it.
class PreGameRootCanvasController : public Screen {
    DESCRIBED_CLASS(PreGameRootCanvasController, Screen)

public:
    Event<> OnPlayButtonPressed;

    void OnStartPressed();  // refused while the lobby still presents news
    void OnSettingsButtonClicked();
    void RefreshMenuRewardView();
    void UpdateMainMissionPanel();  // fills the bar up to the last won level
    void SetupFightButton();

    void OnCreated() override;
    void LateUpdate() override;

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
