#pragma once

#include <memory>
#include <string>
#include <vector>

#include "items/views/ShownRewards.h"
#include "liveops/offers/IFeature.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Button;
class Image;
class ProgressBar;
class Text;
namespace Tesker {
class Countdown;
}

// A button that opens a live offer. It is bound while its object is inactive, and then shown.
class EventButton : public Component {
    DESCRIBED_CLASS(EventButton, Component)

public:
    // `sourceType` tells analytics where the button stands.
    virtual void Initialize(const std::shared_ptr<Tesker::IFeature>& feature, std::string sourceType,
                            std::string sourceValue);
    const std::shared_ptr<Tesker::IFeature>& Feature() const { return _feature; }

    void OnEnabled() override;

protected:
    virtual void OnButtonClicked();
    virtual void OnFeatureStatusChanged(std::string status, std::shared_ptr<Tesker::IFeature> feature);

    std::shared_ptr<Tesker::IFeature> _feature;

private:
    Json::Members ContextParams() const;
    void ShowWhetherFree();

    Ref<Image> _icon;             // may be null
    Ref<SceneObject> _freeBadge;  // while the next step of a chain costs nothing; may be null
    Ref<Text> _title;
    Ref<Tesker::Countdown> _timer;
    Ref<Button> _button;
    std::string _sourceType, _sourceValue;
};

// The chain's banner in the shop, with its rewards and how far the player has come.
class ChainedOfferShopEventButton : public EventButton {
    DESCRIBED_CLASS(ChainedOfferShopEventButton, EventButton)

public:
    void Initialize(const std::shared_ptr<Tesker::IFeature>& feature, std::string sourceType,
                    std::string sourceValue) override;
    void OnDestroyed() override { _rewardViews.Release(); }

protected:
    void OnFeatureStatusChanged(std::string status, std::shared_ptr<Tesker::IFeature> feature) override;

private:
    Ref<ProgressBar> _progressBar;
    Ref<SceneObject> _rewardViewsParent;
    float _rewardViewsSize = 1;
    ShownRewards _rewardViews;
};

// Makes a button on the home page for each offer, and a banner in the shop. The latest banner stands on top.
class LiveOpsUIManager : public Component {
    DESCRIBED_CLASS(LiveOpsUIManager, Component)

public:
    void OnFirstFrame() override;

private:
    void DisplayEventsButtons();

    Ref<SceneObject> _buttonsContainer;
    bool _isInShop = false;
    std::vector<Ref<EventButton>> _buttons;
};

}  // namespace ombrik
