#pragma once

#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Image;
class Text;
struct ChestProgressResult;

// Shows at the end of a run how much progress it has brought towards the next daily chest.
class ChestProgressBarView : public Component {
    DESCRIBED_CLASS(ChestProgressBarView, Component)

public:
    void Show(const ChestProgressResult& result);  // hides itself if there was no progress

private:
    void ShowPercent(float percent);

    Ref<Image> _fillImage;
    Ref<Text> _progressText;
    float _animationDuration = 0.8f;
    Ref<SceneObject> _chestUnlockedElement;
    Tween _change;
};

}  // namespace ombrik
