#pragma once

#include <optional>
#include <vector>

#include "commerce/offers/IOfferService.h"
#include "framework/popups/Popup.h"

namespace ombrik {

class Button;
class PurchaseButton;
class RewardView;
class Text;
class Translator;
class UnitFigure;

// What one day of an offer gives.
class IapOfferDailyView : public Component {
    DESCRIBED_CLASS(IapOfferDailyView, Component)

public:
    void Initialize(int day, const std::vector<RewardAmountPair>& rewards, bool isClaimable, bool isClaimed);

private:
    Ref<Text> _dayText;
    Ref<SceneObject> _rewardContainer, _highlight;
    float _rewardSize = 0;
    std::vector<Ref<RewardView>> _views;
};

// An offer: its days, and the button that buys it or claims the next one.
class IapOfferView : public Component {
    DESCRIBED_CLASS(IapOfferView, Component)

public:
    void Refresh(OfferType offerType);
    void Claim();

    void Update() override;

private:
    void ShowHero(const std::vector<std::vector<RewardAmountPair>>& days) const;

    Ref<IapOfferDailyView> _dailyViewPrefab;
    Ref<SceneObject> _days;
    Ref<PurchaseButton> _purchaseButton;
    Ref<Button> _claimButton;
    Ref<Translator> _claimButtonTranslator;
    Ref<Text> _timerText;
    Ref<UnitFigure> _hero;  // the unit of the offer's gear
    OfferType _offerType = OfferType::None;
    std::optional<DateTime> _claimCooldownEndTime;
};

// Leads to one of the offers in a popup.
class OfferPackTab : public Component {
    DESCRIBED_CLASS(OfferPackTab, Component)

public:
    ombrik::OfferType OfferType{};
    Ref<Button> SelectButton;
    Ref<SceneObject> SelectedElement;
    Ref<SceneObject> NotificationElement;  // shown when something can be claimed or bought there
};

// The offers of a family, with a tab for each that is available.
class OfferPackTabPopup : public Popup {
    DESCRIBED_CLASS(OfferPackTabPopup, Popup)

public:
    template <class T>
    static Ref<T> Show(OfferType offerType, const std::function<void()>& onClose) {
        const auto popup = Popup::New<T>().SetBackdrop(BackdropUsage::TriggerEvent).OnEnd(onClose).Build();
        if (popup) popup->OpenTab(offerType);
        return popup;
    }
    void OpenTab(OfferType offerType);

    void OnDisabled() override;
    void Update() override;

protected:
    void OnOpen() override;

private:
    std::vector<Ref<OfferPackTab>> _tabs;
    Ref<IapOfferView> _view;
    std::vector<Ref<SceneObject>> _noAdsTags;  // on tabs whose offers also end the adverts
    Ref<Text> _countdownText;
    OfferType _offerType{};
    std::optional<DateTime> _endTime;  // the end of the sale
};

class RevampStarterPackPopup : public OfferPackTabPopup {
    DESCRIBED_CLASS(RevampStarterPackPopup, OfferPackTabPopup)
};
class RankPyramidPopup : public OfferPackTabPopup {
    DESCRIBED_CLASS(RankPyramidPopup, OfferPackTabPopup)
};
class SummonPyramidPopup : public OfferPackTabPopup {
    DESCRIBED_CLASS(SummonPyramidPopup, OfferPackTabPopup)
};

}  // namespace ombrik
