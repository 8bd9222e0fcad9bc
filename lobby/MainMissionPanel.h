#pragma once

#include <memory>

#include "platform/scene/Component.h"

namespace ombrik {

class Button;
class IMode;
class Text;
class UIProgressBar;
class UISocketFollower;

// Shows the player's progress in the chapter, and the chest at its end.
class MainMissionPanel : public Component {
    DESCRIBED_CLASS(MainMissionPanel, Component)

public:
    void Initialize(std::shared_ptr<IMode> mode);
    void SetProgressBar();  // fills it up to the last won level
    void OnChestButtonClicked();

private:
    void ShowTexts();
    std::string RoundText() const;  // what is different once the campaign has begun anew, or empty
    void SetProgressBarInternal();
    float PartOfChapter(int level) const;
    void UpdateRewardSocketFollower(float);

    Ref<Text> _chapterNameText;
    Ref<UIProgressBar> _progressBar;
    Ref<Text> _missionProgressText;
    Ref<Button> _chestButton;
    Ref<UISocketFollower> _rewardPanelSockerFollower;
    std::shared_ptr<IMode> _mode;
};

}  // namespace ombrik
