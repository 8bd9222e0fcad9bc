#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "commerce/chains/ChainedOfferUtility.h"
#include "items/views/ShownRewards.h"
#include "platform/scene/Component.h"

namespace ombrik {

class AudioSource;
class BannerSO;
class Button;
class ChainedOfferTracking;
class Image;
class Material;
class PurchaseButton;

// A step of a chain: what it gives, and its price.
class ChainedOfferButton : public Component {
    DESCRIBED_CLASS(ChainedOfferButton, Component)

public:
    enum class State { Bought, Current, NotCurrent };
    enum class Direction { None = -1, Right, Down, Left };  // the way to the next step

    void Initialize(const std::shared_ptr<Tesker::NPO>& chain, int index,
                    const LiveFeatureDefinition& feature,
                    const std::shared_ptr<ChainedOfferTracking>& tracking);
    void SetState(State state);
    void PointTo(Direction direction);
    // Its turn has come, perhaps under the player's finger.
    void FollowUpon(const ChainedOfferButton& bought);
    void SetAdditionalOnClickCallback(std::function<void()> callback) {
        _onClickAdditionalCallback = std::move(callback);
    }
    Ref<Button> PurchaseButtonComponent() const;
    bool IsPurchasable() const;  // the step's turn has come, and the player can pay
    bool IsFree() const;         // or for a video
    Event<>& OnPurchaseStarted() const;
    void PlaySuccess() const;
    void RefreshNoAdsTag();  // says that buying this step also ends the adverts

    // The player wants to see the chances of the banner whose token this step gives.
    Event<Ref<SceneObject>, Ref<BannerSO>> OnDropRatesButtonClicked;

    Event<> OnNotPaid;  // the player lacks the currency, or it isn't this step's turn

    void OnDestroyed() override { _rewardViews.Release(); }

private:
    static constexpr float BoughtScale = 0.85f;

    Ref<Image> _background;
    Ref<Sprite> _freePurchaseBackground, _paidPurchaseBackground;
    Ref<PurchaseButton> _purchaseButton;
    Ref<SceneObject> _outline, _ownedBadge, _scaleRoot, _lockIcon, _boughtButton, _rewardViewsParent, _arrow,
        _noAdsTag;
    Ref<Button> _dropRatesButton;
    Ref<Material> _grayMaterial;
    std::vector<Ref<Image>> _imagesToGrayOut;
    Ref<AudioSource> _onSuccessAudioSource;

    ShownRewards _rewardViews;
    bool _endsAdverts = false;
    std::function<void()> _onClickAdditionalCallback;
};

}  // namespace ombrik
