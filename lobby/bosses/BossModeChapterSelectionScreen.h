#pragma once

#include <vector>

#include "framework/screens/Screen.h"

namespace ombrik {

class BossChestMenuRewardView;
class BossHardModeSkullContainer;
class BossMissionSO;
class Button;
class Image;
class Material;
class Text;

// One boss in the list: the player's progress, the rewards and the required power.
class BossModeChapterSelectionButton : public Component {
    DESCRIBED_CLASS(BossModeChapterSelectionButton, Component)

public:
    void Initialize(const Ref<BossMissionSO>& mission);
    void ReleaseSkulls() const;
    const Ref<BossMissionSO>& Mission() const { return _bossMission; }
    Event<Ref<BossMissionSO>> ChapterButtonClicked;

    void OnCreated() override;

private:
    void RefreshMissionText() const;
    void RefreshPower() const;
    void RefreshTicketPrice() const;
    void RefreshWarning() const;
    void FollowTimer();
    void TicketsChanged(double) const;

    Ref<Button> _button;
    Ref<Text> _chapterName, _missionText;
    Ref<Image> _bossImage, _background;
    Ref<SceneObject> _lockedRoot, _lastPlayedVignette, _warning;
    Ref<BossChestMenuRewardView> _rewardView;
    Ref<Text> _powerText, _ticketPrice, _timerText;
    Color _normalColor, _weakColor;
    bool _disableTicketInUI = false;
    Ref<Material> _lockedMaterial;  // for the boss's pictures while he is locked
    Ref<BossHardModeSkullContainer> _bossSkullContainer;

    Ref<BossMissionSO> _bossMission;
    ScopedConnection _tickets, _lockUpdate, _lockEnd;
};

// The page of the lobby on which the player chooses a boss.
class BossModeChapterSelectionScreen : public Screen {
    DESCRIBED_CLASS(BossModeChapterSelectionScreen, Screen)

public:
    void OnBossChapterSelected(Ref<BossMissionSO> mission);

protected:
    void OnOpen() override;
    void OnClose() override;

private:
    Ref<SceneObject> _chapterPanelContainer, _topCurrencySection;
    std::vector<Ref<BossModeChapterSelectionButton>> _bossModeChapterSelectionButtons;
};

}  // namespace ombrik
