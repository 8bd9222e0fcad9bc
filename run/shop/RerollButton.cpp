/*
 * Sells rerolls: the shop's events show or hide the button and set its price, and a press pays and
 * makes the shop draw new offers. ShowCost stores the price in _currentRerollCost, and that stored
 * number is what CoinsChanged compares and TryReroll charges, so it has to be current before
 * either runs. A press goes through PressReroll, which may leave the player to answer a question,
 * and on to TryReroll, which rerolls or refuses.
 */
#include "run/shop/RerollButton.h"

#include "board/pieces/PassingHint.h"
#include "board/pieces/PieceText.h"
#include "common/localization/Localization.h"
#include "framework/RemoteConfigService.h"
#include "framework/widgets/UIWhiteFlashEffect.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"
#include "platform/sound/AudioSource.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "run/analytics/GameplayAnalyticsService.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/rules/GameplayService.h"
#include "run/shop/PurchaseShopController.h"
#include "run/shop/RerollVariants.h"

namespace ombrik {

DESCRIBE(RerollButton, _button, _rerollCostText, _purchaseOnRoot, _purchaseOffRoot, _highlight,
         _punchHighlightTweener, _rolled, _refused, _punchStrength, _punchDuration, _punchVibrato,
         _punchElasticity, PressReroll)

void RerollButton::Initialize(PurchaseShopController& shop) {
    // Set before the subscriptions, because ShowCost asks the shop for its price.
    _purchaseShopController = &shop;
    shop.OnGearChangedEvent.Add(this, [this] { SetVisible(true); });
    shop.OnClaimAllFinishedEvent.Add(this, [this] { SetVisible(true); });
    shop.OnGearsGeneratedEvent.Add(
        this, [this](bool isClaimAll) {  // that offer takes the place of this button
            // With the overhaul variant on, both offers stay on screen together.
            SetVisible(!isClaimAll || GetRemoteConfiguration<ABTestingClaimAllOverhaul>()->Enable);
        });
    shop.OnFreeRerollComputedEvent.Add(this, &RerollButton::ShowCost);
    shop.OnCoinChangedEvent.Add(this, &RerollButton::CoinsChanged);
}

bool RerollButton::IsInteractable() const { return !_locked && _button->IsInteractable(); }
void RerollButton::SetInteractable(bool isInteractable) { _button->SetInteractable(isInteractable); }

// Unlocking doesn't show the button again; it stays hidden until the next SetVisible(true).
void RerollButton::SetLocked(bool isLocked) {
    _locked = isLocked;
    if (isLocked) Owner()->SetActive(false);
}

void RerollButton::SetVisible(bool isVisible) {
    if (!_locked) Owner()->SetActive(isVisible);
}

// With 2 free rerolls and a price of 10 the cost is 0, but in a premium shop it is 10 unless the
// mode's module forces free rerolls there.
void RerollButton::ShowCost(bool isPremiumShop, int freeRerolls, bool) {
    if (isPremiumShop) {
        const auto& mode = CurrentMode();
        const auto module = mode ? mode->TryGetModuleOfType<IFreeRerollModeModule>() : nullptr;
        if (!module || !module->ForceFreeRerollInPremiumShop()) freeRerolls = 0;
    }
    _currentRerollCost = freeRerolls > 0 ? 0 : _purchaseShopController->RerollPrice();
    const std::string cost = _currentRerollCost == 0 ? Localization::GetTranslation("l_free")
                                                     : Format("{0} <sprite=1>", _currentRerollCost);
    if (GetRemoteConfiguration<ABTestingRerollVisualsConfig>()->RerollButtonABEnabled)
        _rerollCostText->SetText(cost);
    else
        _rerollCostText->SetText(Localization::GetTranslation("l_reroll") + " " + cost);
}

void RerollButton::CoinsChanged(bool, float coins) {
    // Having exactly the price is enough: 10 coins pay for a cost of 10.
    const bool isAffordable = coins >= static_cast<float>(_currentRerollCost);
    _purchaseOnRoot->SetActive(isAffordable);
    _purchaseOffRoot->SetActive(!isAffordable);
}

void RerollButton::PressReroll() {
    constexpr double untilOffersAreSeen = 0.3;
    const double now = Clock::UnscaledTime();
    // A dropped press doesn't move _pressedAt: after a press at 10.0 s, one at 10.2 is ignored and
    // one at 10.35 counts.
    if (now - _pressedAt < untilOffersAreSeen) return;
    _pressedAt = now;
    // A reroll that can't be paid discards nothing, so the player isn't asked about his offers.
    if (GameWorldStatsManager::Instance()->Coins() < _currentRerollCost) return TryReroll();  // refuses
    _purchaseShopController->AskBeforeDiscarding("l_reroll", [this] { TryReroll(); });
}

void RerollButton::TryReroll() {
    const auto purse = GameWorldStatsManager::Instance();
    const int cost = _currentRerollCost;
    // The purse decides again here, since the answer to the question may come much later than the
    // press.
    if (purse->TrySpendCoins(cost)) {
        const auto analytics = GetGameplayAnalyticsService();
        analytics->GoldCoinTransaction(cost, TransactionType::Out,
                                       GameplayAnalyticsService::GOLD_COIN_PLACEMENT_REROLL);
        analytics->RegisterShopReroll();
        _rolled->Play();
        _purchaseShopController->ForceReroll(false);
    } else {
        _refused->Play();
        PassingHint::Say(PieceText::MissingCoins(cost - purse->Coins()));
    }
    // Runs after a refusal as well, so the shop and the listeners of OnClickEvent hear of both
    // outcomes.
    _purchaseShopController->CoinsChanged(static_cast<float>(purse->Coins()));
    OnClickEvent.Raise();
}

void RerollButton::PlayPunch() {
    // Ends a punch that is still running, so that two tweens don't scale the button at once.
    StopPunch();
    _punchTween = Tween::Scale(Owner(), _punchStrength, _punchDuration);
    _punchTween.AsPunch(_punchVibrato, _punchElasticity).SetRealTime();
    _punchHighlightTweener->TriggerWhiteFlash();
}

void RerollButton::SetHighlighted(bool isHighlighted) { _highlight->SetActive(isHighlighted); }

}  // namespace ombrik
