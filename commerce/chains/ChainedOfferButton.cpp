/*
 * Builds one step of a chain and carries its payment through. Initialize fixes what stays the
 * same, that is the price, goods and callbacks, while SetState is called again whenever the
 * player's position may have moved and settles whether the step can be bought. Steps that the
 * store sells are handed to the LiveOpsManager by the note in their transaction, and the other
 * steps by the callback of the purchase button once they are paid. The button doesn't move the
 * chain forward itself.
 */
#include "commerce/chains/ChainedOfferButton.h"

#include <algorithm>

#include "collection/summon/BannerSO.h"
#include "collection/summon/SummonManager.h"
#include "commerce/ads/FullScreenInterstitialService.h"
#include "commerce/chains/LiveOpsManager.h"
#include "commerce/chains/OfferTracking.h"
#include "commerce/prices/NotedTransaction.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/localization/Localization.h"
#include "framework/BaseGameContext.h"
#include "items/prices/CurrencyTransactions.h"
#include "items/prices/Transactions.h"
#include "items/views/RewardView.h"
#include "platform/data/Describe.h"
#include "platform/draw/Material.h"
#include "platform/motion/Tween.h"
#include "platform/sound/AudioSource.h"
#include "platform/ui/Image.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(ChainedOfferButton, _background, _freePurchaseBackground, _paidPurchaseBackground, _purchaseButton,
         _outline, _ownedBadge, _scaleRoot, _lockIcon, _boughtButton, _rewardViewsParent, _arrow,
         _dropRatesButton, _grayMaterial, _imagesToGrayOut, _onSuccessAudioSource, _noAdsTag)

namespace {

// Goes through the goods in their order, so the first good that is some banner's token decides.
// Null without a SummonManager or a match, and then the button for the drop rates stays hidden.
Ref<BannerSO> FindBanner(const std::vector<LiveOpsReward>& rewards) {
    const auto summons = SummonManager::Instance();
    if (!summons) return nullptr;
    for (const auto& reward : rewards) {
        const auto banner = std::ranges::find_if(summons->GetAllBanners(), [&](const auto& each) {
            return each->HasSpecificCurrency() && each->Token()->Id == reward.Reward()->Id;
        });
        if (banner != summons->GetAllBanners().end()) return *banner;
    }
    return nullptr;
}

}  // namespace

void ChainedOfferButton::Initialize(const std::shared_ptr<Tesker::NPO>& chain, int index,
                                    const LiveFeatureDefinition& feature,
                                    const std::shared_ptr<ChainedOfferTracking>& tracking) {
    // The callbacks below keep copies of this step, so the goods that are given are the ones
    // worked out when the button was set up.
    const ChainStep step = ChainedOfferUtility::ToStep(*chain, index);
    auto transaction = ChainedOfferUtility::ToITransaction(*chain->Features.at(index));
    const bool isFree = std::dynamic_pointer_cast<FreeTransaction>(transaction) != nullptr;
    const bool isForCurrency = std::dynamic_pointer_cast<CurrencyTransaction>(transaction) != nullptr;
    const bool isForStore = !step.ProductId.empty();
    if (isForStore)
        transaction = std::make_shared<NotedTransaction>(step.ProductId, OfferType::ChainedOffer, false, [=] {
            return GetLiveOpsManager()->NoteStoreStep(feature, step);
        });

    const auto rewards = ChainedOfferUtility::GetStepRewards(*chain, index);
    const float size = rewards.size() > 2 ? 130 : 175;
    for (const auto& reward : rewards)
        _rewardViews.Add(IReward(reward.Pair), _rewardViewsParent, {size, size});
    _background->SetSprite(isFree ? _freePurchaseBackground : _paidPurchaseBackground);

    // Must be set before RefreshNoAdsTag, which reads it. ProductId is empty for a step that the
    // store doesn't sell.
    _endsAdverts = step.ProductId == FullScreenInterstitialService::OFFER_WITHOUT_ADS;
    if (const auto adverts = BaseGameContext::TryGet<FullScreenInterstitialService>();
        adverts && _endsAdverts)
        adverts->OnNoAdsPurchased.Add(this, &ChainedOfferButton::RefreshNoAdsTag);
    RefreshNoAdsTag();

    const auto banner = FindBanner(rewards);
    // Without a banner it has to be hidden, because the popup that listens dereferences the banner
    // it receives.
    _dropRatesButton->Owner()->SetActive(bool(banner));
    _dropRatesButton->Clicked.Add(
        [this, banner] { OnDropRatesButtonClicked.Raise(_dropRatesButton->Owner(), banner); });
    // The callback is read at the time of the press, since the popup sets and clears it after
    // this.
    PurchaseButtonComponent()->Clicked.Add([this] {
        if (_onClickAdditionalCallback) _onClickAdditionalCallback();
    });
    if (std::dynamic_pointer_cast<AdTransaction>(transaction))
        _purchaseButton->SetFormatting(Localization::GetTranslation("l_watch"));
    // Doesn't use this button, which may be destroyed before a video ends.
    _purchaseButton->Initialize(
        transaction,
        [=, self = Ref(this)](bool paid) {
            // Runs after a failed payment as well. A store step isn't given here, because it goes
            // through NoteStoreStep. OnNotPaid is raised for currency alone, so a video or a store
            // purchase that comes to nothing leaves the popup as it is.
            tracking->AddTanClickedFeatureParams(index);
            if (isFree) tracking->TrackNonCashTransactionEvent(index, paid);
            if (paid && !isForStore) GetLiveOpsManager()->GiveStep(feature, step);
            if (!paid && isForCurrency && self) self->OnNotPaid.Raise();
        },
        TransactionLocation::ChainedOffer);
}

void ChainedOfferButton::SetState(State state) {
    const bool isBought = state == State::Bought;
    _outline->SetActive(state == State::Current);
    _ownedBadge->SetActive(isBought);
    _boughtButton->SetActive(isBought);
    _lockIcon->SetActive(state == State::NotCurrent);
    for (const auto& image : _imagesToGrayOut) image->SetMaterial(isBought ? _grayMaterial : nullptr);
    const float scale = isBought ? BoughtScale : 1;
    _scaleRoot->SetLocalScale({scale, scale, 1});
    // Both a bought step and one still ahead are blocked, so one step of the chain at most can be
    // paid for.
    _purchaseButton->ForceBlockPurchase(state != State::Current);
    if (isBought) _noAdsTag->SetActive(false);
}

void ChainedOfferButton::FollowUpon(const ChainedOfferButton& bought) {
    // A free step is bought by a mere press, and a second quick press could land on this one and
    // spend something. Steps for a video count as free here.
    if (bought._purchaseButton->IsFree()) _purchaseButton->AskBeforeNextPurchase();
}

void ChainedOfferButton::RefreshNoAdsTag() {
    const auto adverts = BaseGameContext::TryGet<FullScreenInterstitialService>();
    _noAdsTag->SetActive(_endsAdverts && adverts && adverts->ShouldActivateNoAdsSign());
}

// The arrow's art points right. Right is 0, Down is 1 and turns it by -90 degrees, Left is 2 and
// turns it by -180. None is -1 and would give 90, but then the arrow is hidden.
void ChainedOfferButton::PointTo(Direction direction) {
    _arrow->SetActive(direction != Direction::None);
    _arrow->SetLocalRotation(Quaternion::FromEuler({0, 0, static_cast<int>(direction) * -90.0f}));
}

Ref<Button> ChainedOfferButton::PurchaseButtonComponent() const { return _purchaseButton->Button(); }
bool ChainedOfferButton::IsPurchasable() const { return _purchaseButton->IsPurchasable(); }
bool ChainedOfferButton::IsFree() const { return _purchaseButton->IsFree(); }
// Hands out the purchase button's own event, so listeners added here hear it directly.
Event<>& ChainedOfferButton::OnPurchaseStarted() const { return _purchaseButton->OnPurchaseStarted; }
void ChainedOfferButton::PlaySuccess() const { _onSuccessAudioSource->Play(); }

}  // namespace ombrik
