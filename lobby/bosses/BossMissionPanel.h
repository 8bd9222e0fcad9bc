#pragma once

#include <string>

#include "platform/scene/Component.h"

namespace ombrik {

class Text;
class UIProgressBar;
class UISocketFollower;

// The progress in a boss's tier as a plain bar, for bosses without a track of chests.
class BossMissionPanel : public Component {
    DESCRIBED_CLASS(BossMissionPanel, Component)

public:
    void RefreshPanel(bool isVisible, const std::string& text, int currentLevel, int levelCount,
                      bool isMaxed);

    void OnCreated() override;

private:
    void FollowSocket(float);

    Ref<UIProgressBar> _progressBar;
    Ref<UISocketFollower> _socketFollower;
    Ref<Text> _missionProgressText;
};

}  // namespace ombrik
