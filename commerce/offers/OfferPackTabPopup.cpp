/*
 * Shows offer packs as tabs over one shared view, which has a row of days and a button to purchase
 * or to claim. Opening a tab hands its offer to the view, whose Refresh reads the state anew from
 * IOfferService. A store answer, a claim, the end of a waiting time and the end of the offer all
 * lead back to that Refresh. The popup and the view both watch the clock in Update.
 */
#include "commerce/offers/OfferPackTabPopup.h"

#include "battlefield/units/UnitFigure.h"
#include "commerce/ads/FullScreenInterstitialService.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/localization/Localization.h"
#include "common/utility/UsefulExtensions.h"
#include "framework/BaseGameContext.h"
#include "framework/Realtime.h"
#include "framework/localization/Translator.h"
#include "framework/screens/UIManager.h"
#include "items/ItemService.h"
#include "items/definitions/ScriptableTroop.h"
#include "items/flight/FlyingCurrencyService.h"
#include "items/prices/IAPTransaction.h"
#include "items/views/RewardView.h"
#include "items/views/RewardViewProvider.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SetShown.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "sdk_bridge/age/MinorRestrictionService.h"

namespace ombrik {

DESCRIBE(IapOfferDailyView, _dayText, _rewardContainer, _highlight, _rewardSize)
DESCRIBE(IapOfferView, _dailyViewPrefab, _days, _purchaseButton, _claimButton, _claimButtonTranslator,
         _timerText, (_hero, Optional), Claim)
DESCRIBE(OfferPackTab, OfferType, SelectButton, SelectedElement, NotificationElement)
DESCRIBE(OfferPackTabPopup, _view, _noAdsTags, _countdownText)
DESCRIBE(RevampStarterPackPopup)
DESCRIBE(RankPyramidPopup)
DESCRIBE(SummonPyramidPopup)

namespace {

// Without an end the text stays as it was, so callers hide the label in that case. A time that has
// passed shows as zero.
void ShowTimeUntil(const std::optional<DateTime>& end, Text& text) {
    if (end) text.SetText(UsefulExtensions::ToTimerString(std::max(*end - Realtime::UtcNow(), TimeSpan())));
}

// What this player may see. A day on which nothing is left stays in the list, so that the others keep their places.
OfferPackConfig::Days AllowedRewards(OfferType offerType) {
    auto days = IOfferService::GetRewards(offerType);
    const auto ages = BaseGameContext::Get<MinorRestrictionService>();
    for (auto& day : days)
        std::erase_if(day, [&](const auto& reward) { return ages->IsItemRestricted(reward.Reward->Id); });
    return days;
}

}  // namespace

// `day` counts from 0 and is shown from 1.
void IapOfferDailyView::Initialize(int day, const std::vector<RewardAmountPair>& rewards, bool isClaimable,
                                   bool isClaimed) {
    _dayText->SetText(Format(Localization::GetTranslation("l_offer_day"), day + 1));
    _highlight->SetActive(isClaimable);
    // A refresh calls this again on the same view, so the earlier reward views have to go first or
    // they would pile up in the container.
    for (const auto& view : std::exchange(_views, {})) view->Despawn();
    for (const IReward reward : rewards) {
        const auto view = GetItemService()->RewardViewProvider().GetView(reward, _rewardContainer);
        view->SetSize(_rewardSize, _rewardSize);
        view->SetClaimed(isClaimed);
        _views.push_back(view);
    }
}

void IapOfferView::Refresh(OfferType offerType) {
    _offerType = offerType;
    const OfferState state = IOfferService::GetOfferState(offerType);
    const bool isPurchasable = state == OfferState::Purchasable;
    // An inactive offer is over only for a player who never bought it. Who did buy it sees
    // "l_claimed" instead of the text for an ended season.
    const bool isOver = state == OfferState::Inactive && !IOfferService::TryGetPurchaseDate(offerType);
    _purchaseButton->Owner()->SetActive(isPurchasable);
    _claimButton->Owner()->SetActive(!isPurchasable);
    _claimButton->SetInteractable(state == OfferState::Claimable);
    _claimButtonTranslator->Key = isOver                           ? "l_battle_pass_season_ended"
                                  : state == OfferState::Claimable ? "l_claim"
                                                                   : "l_claimed";
    _claimButtonTranslator->Translate();
    // Only a locked offer has a waiting time to show. In other states this clears the end, which
    // hides the timer and stops Update from refreshing because of it.
    _claimCooldownEndTime =
        state == OfferState::Locked ? IOfferService::GetCooldownEndTime(offerType) : std::nullopt;
    _timerText->Owner()->SetActive(_claimCooldownEndTime.has_value());
    if (isPurchasable) {
        _purchaseButton->Initialize(
            std::make_shared<IAPTransaction>(
                BaseGameContext::Get<OfferPackConfigService>()->GetOfferConfig(offerType).ProductKey,
                offerType, IOfferService::TryGetPurchaseDate(offerType).has_value()),
            [self = Ref(this), offerType](bool) {
                if (self && self->_offerType == offerType)
                    self->Refresh(offerType);  // or another tab is open
            },
            IOfferService::GetTransactionLocation(offerType));
    }
    const auto days = AllowedRewards(offerType);
    // If the age rules leave no reward on any day, the whole view is hidden.
    Owner()->SetActive(std::ranges::any_of(days, [](const auto& day) { return !day.empty(); }));
    const int claimed = IOfferService::GetClaimedAmount(offerType);
    const auto views = _days->GetComponentsInChildren<IapOfferDailyView>(true);
    // Runs over the longer of the two lists, so that views are reused: with 5 views and 3 days the
    // last two are hidden, with 5 views and 7 days two more are created.
    for (int day = 0; day < std::max(std::ssize(days), std::ssize(views)); ++day) {
        const auto view = day < std::ssize(views) ? views[day] : Instantiate(_dailyViewPrefab, _days);
        const bool isThere = day < std::ssize(days) && !days[day].empty();
        // With 2 days claimed, days 0 and 1 show as claimed and day 2 is highlighted, even while
        // it is still locked. Before the purchase no day is marked either way.
        view->Owner()->SetActive(isThere);
        if (isThere)
            view->Initialize(day, days[day], !isPurchasable && !isOver && day == claimed,
                             !isPurchasable && day < claimed);
    }
    if (_hero) ShowHero(days);
}

void IapOfferView::ShowHero(const std::vector<std::vector<RewardAmountPair>>& days) const {
    // The first gear in the order of days decides whose figure is shown. Without gear the
    // reference stays empty and is passed on like that.
    Ref<ScriptableTroop> hero;
    for (const auto& day : days) {
        for (const RewardAmountPair& reward : day) {
            const auto gear = reward.Reward.As<ScriptableGear>();
            if (gear && !hero) hero = gear->AssociatedCharacter();
        }
    }
    _hero->Show(hero);
}

void IapOfferView::Claim() {
    // The button shows the state of the last refresh, which may be out of date by now, and Claim
    // needs an offer that can be claimed.
    if (IOfferService::GetOfferState(_offerType) != OfferState::Claimable) return;
    const Vec2 middle = Vec2::Of(UIManager::ScreenCenter);
    FlyingCurrencyService::Instance()->BurstRewards(IOfferService::Claim(_offerType), middle);
    // Moves the highlight on to the next day and starts its timer if that day is locked.
    Refresh(_offerType);
}

void IapOfferView::Update() {
    ShowTimeUntil(_claimCooldownEndTime, *_timerText);
    const bool isClaimable = _claimCooldownEndTime && Realtime::HasPassed(*_claimCooldownEndTime);
    // The store may answer to a press in an earlier window. Nobody shall pay twice then.
    const bool isBought = _purchaseButton->Owner()->IsActive() && !IOfferService::CanPurchase(_offerType);
    if (isClaimable || isBought) Refresh(_offerType);
}

void OfferPackTabPopup::OnOpen() {
    FlyingCurrencyService::Instance()->ForceSideInventory = true;  // this popup covers the counters
    const auto offers = BaseGameContext::Get<OfferPackConfigService>();
    // OpenTab goes through this list, so the popup has to be opened before a tab is chosen.
    _tabs = Owner()->GetComponentsInChildren<OfferPackTab>(true);
    for (const auto& tab : _tabs) {
        const OfferType type = tab->OfferType;
        // Tabs for offers that aren't configured or active are hidden, and OpenTab passes over
        // them.
        tab->Owner()->SetActive(offers->HasOffer(type) && IOfferService::IsActive(type));
        tab->SelectButton->Clicked.Add([this, type] { OpenTab(type); });
    }
    SetShown(_noAdsTags, GetFullScreenInterstitialService()->ShouldActivateNoAdsSign());
}

void OfferPackTabPopup::OnDisabled() {
    // Takes back what OnOpen has set, or rewards would still fly to the side inventory after the
    // popup is gone.
    if (const auto flight = FlyingCurrencyService::Instance()) flight->ForceSideInventory = false;
}

void OfferPackTabPopup::OpenTab(OfferType offerType) {
    for (const auto& tab : _tabs) {
        if (!tab->Owner()->IsActive()) continue;
        const OfferState state = IOfferService::GetOfferState(tab->OfferType);
        const bool isSelected = tab->OfferType == offerType;
        tab->SelectedElement->SetActive(isSelected);
        // The open tab needs no notification, since its offer is in view. Another one has it while
        // there is something to claim or to buy.
        tab->NotificationElement->SetActive(
            !isSelected && (state == OfferState::Claimable || state == OfferState::Purchasable));
        // Opening one tab marks the offers of all visible tabs as shown, not just its own.
        IOfferService::MarkAsShown(tab->OfferType);
    }
    _offerType = offerType;
    _endTime = IOfferService::TryGetTimedOfferEnd(offerType);
    // Called at once, so that the countdown doesn't show the previous tab's time until the next
    // frame.
    Update();
    _view->Refresh(offerType);
}

void OfferPackTabPopup::Update() {
    if (_endTime && *_endTime <= Realtime::UtcNow()) {
        // Cleared before the refresh, so that the end of the offer causes one refresh and not one
        // in each frame.
        _endTime.reset();
        _view->Refresh(_offerType);  // without its price
    }
    // A pack that can't be bought now shows no countdown, even if its time is still running.
    _countdownText->Owner()->SetActive(_endTime && IOfferService::CanPurchase(_offerType));
    ShowTimeUntil(_endTime, *_countdownText);
}

}  // namespace ombrik
