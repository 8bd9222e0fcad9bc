#pragma once

#include <memory>
#include <vector>

#include "liveops/offers/FeatureSet.h"
#include "platform/scene/Component.h"

namespace ombrik {

class ChainedOfferSave;
class Image;
class Slider;
class Text;
class UIConfig;

// How far the player has come in a chain, with the next reward on the way and the grand prize at the end.
class ProgressBar : public Component {
    DESCRIBED_CLASS(ProgressBar, Component)

public:
    void Initialize(const std::shared_ptr<Tesker::NPO>& chain, const Ref<UIConfig>& config,
                    const std::shared_ptr<ChainedOfferSave>& save);
    void Initialize(const std::shared_ptr<Tesker::NPO>& chain);
    void Refresh();

private:
    void ShowNextReward();

    Ref<Image> _portrait;
    Ref<Text> _portraitText;
    Ref<Slider> _progressBar;
    Ref<SceneObject> _progressBarContainer, _progressBarLineSeparatorPrefab;
    Ref<Text> _progressBarText;
    Ref<SceneObject> _importantReward;
    Ref<Image> _importantRewardIcon;

    std::vector<Ref<SceneObject>> _separators;
    std::shared_ptr<Tesker::NPO> _npo;
    Ref<UIConfig> _config;
    std::shared_ptr<ChainedOfferSave> _save;
};

}  // namespace ombrik
