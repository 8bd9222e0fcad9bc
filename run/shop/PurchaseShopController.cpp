/*
 * Runs one shop from opening to the start of the next fight: it rolls gears, puts them into slots,
 * handles rerolls and the offers of all gears, and asks before the player loses something. Gears
 * take two steps: GetGears only rolls them in the planner's generator, and ApplyPlan turns a plan
 * into gears in slots. A visit lasts while _startFightCallback is set, and _visitId lets delayed
 * work notice that its visit is over. _isChangingOffers silences GearChanged while the shop itself
 * fills or empties slots. Once everything is sold, GearChanged or OnClaimAllFinished may start a
 * reroll by itself.
 */
#include "run/shop/PurchaseShopController.h"

#include <algorithm>
#include <utility>

#include "battlefield/stage/GameStateManager.h"
#include "board/gear/GearController.h"
#include "board/grid/GearGridController.h"
#include "board/modules/GearPurchaseModule.h"
#include "commerce/CurrencyTransactionButton.h"
#include "commerce/ads/FullScreenInterstitialService.h"
#include "commerce/ads/RewardedADButtonController.h"
#include "common/config/InGameShopConfig.h"
#include "common/localization/Localization.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "framework/popups/WarningPopup.h"
#include "items/config/RunSettings.h"
#include "items/definitions/ScriptableGear.h"
#include "persistence/PlayerLevel.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/LocalSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"
#include "platform/motion/Animator.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/SetShown.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/controls/Button.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/generation/FightDetail.h"
#include "run/generation/LevelVariants.h"
#include "run/hud/CoinDisplayController.h"
#include "run/rules/GameplayService.h"
#include "run/shop/GearStoreSlot.h"
#include "run/shop/RerollButton.h"
#include "run/shop/RerollVariants.h"
#include "run/shop/VideoGearOffers.h"
#include "run/shop/offers/ShopTypeResolver.h"

namespace ombrik {

DESCRIBE(PurchaseShopController, _isPremiumShop, _allSlots, _fourSlotCoinSlots,
         (_originalSlotContainer, Optional), (_fourSlotContainer, Optional), (_paidSlotView, Optional),
         (_canvasGroup, Optional), _uninteractableDuration, (_claimAllRewardedADButton, Optional),
         (_claimAllDiamondsButton, Optional), (_rerollButton, Optional), (_rerollButtonAB, Optional),
         (_freeRerollToast, Optional), (_rerollTooltip, Optional), (_fight, Optional), (_fightHard, Optional),
         (_sellCan, Optional), (_entranceAnimator, Optional), (_premiumIncomeGear, Optional), PressFight)

namespace {

const IMode* ModeOfRun() { return CurrentMode().get(); }

Ref<InGameShopConfig> ShopConfig() { return GetRemoteConfiguration<InGameShopConfig>(); }

// Catches everything, because an advertisement that fails must not stop the shop. One caller
// doesn't even wait for the result.
Task<> ShowInterstitial(const char* trigger) {
    try {
        co_await BaseGameContext::Get<FullScreenInterstitialService>()->ShowInterstitialAsync(trigger,
                                                                                              nullptr, true);
    } catch (...) {
        Log::Exception(std::current_exception(), "the advertisement around a shop");
    }
}

}  // namespace

// The normal and the premium shop share _openShop, so this answers for whichever is open.
bool PurchaseShopController::IsStoreFullyOpen() {
    return GameStateManager::Instance()->CurrentGameState() == GameState::Store && _openShop &&
           _openShop->_isFullyOpen;
}

void PurchaseShopController::OnCreated() {
    _slotPresenter = ShopSlotPresenter(_allSlots);
    _fourSlotCoinPresenter = ShopSlotPresenter(_fourSlotCoinSlots);
    _claimAllButtons = ClaimAllButtonView(_claimAllRewardedADButton, _claimAllDiamondsButton);
    // A video may end when another account has replaced the run.
    _claimAllButtons.Initialize([self = Ref(this)](bool isPaid) {
        if (self) self->OnClaimAllFinished(isPaid);
    });
    _fightButton = ShopFightButton(_fight, _fightHard);
    // Initialize sets only the slot and the type of shop, so whatever Recall stored in _paidSlot
    // earlier survives. _reroll is replaced as a whole below, which is why Initialize restores its
    // free rerolls from _keptRerolls.
    _paidSlot.Initialize(_paidSlotView, _isPremiumShop);
    _reroll = ShopRerollController(_rerollButton, _rerollButtonAB);
    _smartReroll = SmartRerollController(_freeRerollToast, _rerollTooltip);
    // Takes its count from the presenter made above, which must therefore come first.
    _planner = std::make_unique<ShopOfferPlanner>(_slotPresenter.Count());
    if (_entranceAnimator) _entranceAnimator->SetKeepsStateWhileInactive(true);
    for (const auto* slots : {&_allSlots, &_fourSlotCoinSlots}) {
        for (const auto& slot : *slots) slot->OnGearChanged.Add(this, &PurchaseShopController::GearChanged);
    }
    GameWorldStatsManager::Instance()->OnCoinsChanged.Add(this, &PurchaseShopController::CoinsChanged);
    if (const auto states = GameStateManager::Instance()) {
        // Offers or the fight button may be hidden when the level ends. They are shown again here,
        // so that the hidden state isn't carried further.
        states->OnStateChanged.Add(this, [this](GameState state) {
            if (!GameStateManager::IsLevelEnd(state)) return;
            SetOffersVisible(true);
            SetFightButtonVisible(true);
        });
    }
}

void PurchaseShopController::OnDisabled() {
    _startFightCallback = nullptr;  // the scene may end in the middle of a visit
    _isFullyOpen = false;
    // Another shop may have opened in the meantime, and its entry must stay.
    if (_openShop == this) _openShop = nullptr;
}

// Runs once for each run.
void PurchaseShopController::Initialize() {
    // Called from RunOpening and again from GetGears; the flag makes the later calls do nothing.
    // Without it, the initial free rerolls would be granted repeatedly.
    if (std::exchange(_hasInitialized, true)) return;
    _reroll.SetupButtons(*this);
    _reroll.GrantInitialFreeRerolls(_isPremiumShop, ModeOfRun());
    // Only the number of free rerolls is put back here; the price stays as it is. RunOpening
    // restores the kept price if the visit goes on.
    if (_keptRerolls) _reroll.Restore(_keptRerolls->Free, _reroll.Price());
    _reroll.AddModeFreeRerolls(ModeOfRun());
}

// Opening and closing

void PurchaseShopController::Open(std::function<void()> startFightCallback) {
    Begin(std::move(startFightCallback), std::nullopt);
}

void PurchaseShopController::OpenWithSavedOfferings(std::function<void()> startFightCallback,
                                                    const std::vector<SerializedShopSlot>& savedOfferings) {
    Begin(std::move(startFightCallback), savedOfferings);
}

void PurchaseShopController::Recall(const ShopMemory& memory) {
    // Each type of shop has its own number of free rerolls, but the price is stored once.
    _keptRerolls = {_isPremiumShop ? memory.PremiumFreeRerolls : memory.FreeRerolls, memory.RerollPrice};
    // The next interruption may come before this shop opens.
    _reroll.Restore(_keptRerolls->Free, _keptRerolls->Price);
    _keptOffersAll = memory.OffersAll;
    _paidSlot.Recall(memory.PaidSlot);
}

void PurchaseShopController::Begin(std::function<void()> startFightCallback,
                                   std::optional<std::vector<SerializedShopSlot>> saved) {
    Owner()->SetActive(true);
    _openShop = this;
    _isFullyOpen = false;
    // Raised before any delayed work of this visit starts. Whatever still waits from an earlier
    // visit then fails IsSameVisit and gives up.
    ++_visitId;
    if (const auto coins = CoinDisplayController::Active()) {
        coins->SetShopVariant(_isPremiumShop);
        coins->PlayEntranceAnimation(true);
    }
    _startFightCallback = std::move(startFightCallback);
    SetInteractable(false);
    _planner->BeginVisit();
    _smartReroll.BeginVisit();
    _reroll.RefreshInitialCost();
    if (_entranceAnimator) {
        // Advancing by 0 lets the animator take up the trigger without time passing. Otherwise the
        // wait for the entrance could read the progress of an earlier state and end too soon.
        _entranceAnimator->SetTrigger("TriggerIn");
        _entranceAnimator->Advance(0);
    }
    std::optional<ShopOfferPlan> restored;
    // _keptOffersAll describes the saved offers only, so it is used up together with them.
    if (saved)
        restored = _planner->RestoreVisit(BuildRollContext(), *saved, std::exchange(_keptOffersAll, false));
    RunOpening(std::move(restored)).Forget();
}

// The shop can be closed, reopened or destroyed during each wait. After a wait, the code therefore
// checks self before it touches a member, and then the visit.
Task<> PurchaseShopController::RunOpening(std::optional<ShopOfferPlan> restored) {
    const Ref self(this);
    const int visit = _visitId;
    // Started before the entrance animation so that both waits overlap. With a delay of 1 second
    // and an animation of 0.6, touches work after 1 second and not after 1.6.
    const Task<> interactable = tasks::DelayRealtime(_uninteractableDuration);
    Initialize();
    _reroll.AddModeFreeRerolls(ModeOfRun());
    // Comes after the mode has added its free rerolls, so that a continued visit ends up with the
    // stored number and not with more.
    if (restored && _keptRerolls) _reroll.Restore(_keptRerolls->Free, _keptRerolls->Price);
    // Has to run before ApplyPlan, which fills the paid slot from the counts and the price set
    // here.
    if (ShopConfig()->EnableShopTypeSystem) _paidSlot.BeginVisit(*ShopConfig(), bool(restored));
    // A restored visit already has its gears and only announces its rerolls. A new one rolls now
    // but fills the slots after the animation, which leaves time for SetForcedOffers to roll
    // again.
    if (restored)
        TellRerolls(true);
    else
        GetGears();
    _fightButton.UpdateFightButtonVariant();
    co_await WaitForEntranceAnimationAsync();
    if (!self || !IsSameVisit(visit)) co_return;

    GetNotificationService()->Notify(NotificationGameplay::ShopOpened);
    if (restored) {
        ApplyPlan(*restored);
    } else {
        ApplyPlan(_planner->BuildFullPlan(BuildRollContext(), true));
        // Only for new visits: a restored one would count the cooldown down a second time for the
        // same fight.
        CheckForSpecialCoinGear();
    }
    // Set once the slots are filled. RefreshRerollPrompts does nothing before this, so the call
    // below is the first that counts.
    _isFullyOpen = true;
    _smartReroll.StartHighlightDelay();
    RefreshRerollPrompts();
    co_await interactable;
    if (!self || !IsSameVisit(visit)) co_return;
    SetInteractable(true);
    co_await ShowInterstitial("triggerPreStore");
}

Task<> PurchaseShopController::WaitForEntranceAnimationAsync() const {
    // The condition captures copies instead of the shop, which may be destroyed during the wait. A
    // missing or hidden animator ends it at once, and the timeout uses unscaled time, so a paused
    // game can't hold the shop back.
    const auto animator = _entranceAnimator;
    const double end = Clock::UnscaledTime() + ENTRANCE_ANIMATION_TIMEOUT_SECONDS;
    co_await tasks::Until([animator, end] {
        return !animator || !animator->Owner()->IsActiveInHierarchy() || animator->NormalizedTime() >= 1 ||
               Clock::UnscaledTime() >= end;
    });
}

// Blocks touches instead of disabling the buttons, which would flash grey at each opening.
void PurchaseShopController::SetInteractable(bool isInteractable) const {
    if (_canvasGroup) _canvasGroup->SetBlocksRaycasts(isInteractable);
}

void PurchaseShopController::Update() {
    if (!_isFullyOpen) return;
    if (_smartReroll.TryCompleteHighlightDelay()) RefreshRerollPrompts();
    _smartReroll.Tick(RerollButton());
}

void PurchaseShopController::Close(bool skipWarning) {
    // Without a callback there is no visit to close, for instance after a second press.
    if (!_startFightCallback) return;
    if (skipWarning) return StartFight();
    const char* goOn = "l_continuebr_a";
    const auto fight = [this, goOn] { AskBeforeDiscarding(goOn, [this] { StartFight(); }); };
    const auto board = GearGridController::Instance();
    // A board that produces nothing gets its own warning first. If the player goes on, the
    // question about gears that would be lost follows, and only then the fight.
    if (!board || board->HasProduction())
        fight();
    else
        Warn("l_no_production", "l_you_are_not_", goOn, fight);
}

void PurchaseShopController::AskBeforeDiscarding(const char* goOn, std::function<void()> action) {
    auto gears = GetCurrentGearsInSlots();
    // The paid slot isn't among the gears fetched above. It may add an empty reference, which the
    // check below skips.
    if (_paidSlotView) gears.push_back(_paidSlotView->GearDisplay());
    // A cost of 0 marks a gear that is already paid for but still lies in its slot, as after
    // SetFree. Unsold gears with a price are discarded without a question.
    const bool isAnyPaid = std::ranges::any_of(
        gears, [](const auto& gear) { return gear && gear->PurchaseModule().CurrentCost() == 0; });
    if (isAnyPaid)
        Warn("l_gears_wait", "l_gears_wait_text", goOn, std::move(action));
    else
        action();
}

void PurchaseShopController::Warn(const char* title, const char* description, const char* goOn,
                                  std::function<void()> action) {
    // One warning at a time: a second request is dropped together with its action.
    if (Popup::TryGetActive<WarningPopup>()) return;
    Popup::New<WarningPopup>()
        .OnOpen([=, self = Ref(this), visit = _visitId](WarningPopup& popup) {
            const auto text = [](const char* key) { return Localization::GetTranslation(key); };
            popup.Initialize(
                text(title), text(description), text(goOn), text("l_back"), [=](ContinuationOption option) {
                    // The popup can outlast the shop or the visit. The actions use the shop
                    // without checking it, so this condition has to protect them.
                    if (option == ContinuationOption::Continue && self && self->IsSameVisit(visit)) action();
                });
        })
        .Build();
}

// Closes the visit in a fixed order: the callback is taken out, the offers go, the shop is hidden,
// and the fight starts last.
void PurchaseShopController::StartFight() {
    if (!_startFightCallback) return;
    if (const auto warning = Popup::TryGetActive<WarningPopup>()) warning->Close();
    FightBegins.Raise();
    // Not awaited, so the fight doesn't depend on the advertisement.
    ShowInterstitial("triggerPostStore").Forget();
    // Moved into a local variable because hiding the shop runs OnDisabled, which clears the
    // member. While the member is empty, GearChanged and late claims also do nothing, so emptying
    // the slots can't set off a reroll.
    const auto startFight = std::exchange(_startFightCallback, nullptr);
    _openShop = nullptr;
    _isFullyOpen = false;
    _smartReroll.EndVisit(RerollButton());
    _claimAllButtons.HideBoth();
    DiscardOffers(false);
    _paidSlot.Clear();
    GetNotificationService()->Notify(NotificationGameplay::ShopClosed);
    Owner()->SetActive(false);
    startFight();
}

// Offers

ShopRollContext PurchaseShopController::BuildRollContext() const {
    const auto progress = GameProgressManager::Instance();
    const auto purse = GameWorldStatsManager::Instance();
    const auto board = GearGridController::Instance();
    ShopRollContext context;
    context.Wave = progress->FightIndex();
    // Level runs ahead of Wave by the offset that CollectNextLevelGears raises. In fight 5 with an
    // offset of 1, gears are rolled for level 6 while Wave stays 5.
    context.Level = context.Wave + _levelOffset;
    context.AnalyticsLevel = PlayerLevel();
    context.IsPremiumShop = _isPremiumShop;
    // Whole division: levels 6, 7 and 8 all give tier 2. A premium shop counts the structures
    // before the current fight instead, so structures at fights 3, 8 and 12 give tier 2 in fight
    // 9.
    context.Tier = context.Level / 3;
    if (_isPremiumShop) {
        const auto structures = progress->AllStructureIndices();
        context.Tier = static_cast<int>(
            std::ranges::count_if(structures, [&](int fight) { return fight < context.Wave; }));
    }
    context.Coins = purse->Coins();
    const auto health = ModeOfRun() ? ModeOfRun()->TryGetModuleOfType<IPlayerHealthModeModule>() : nullptr;
    // A mode with its own health rules supplies both this and the ratio. Otherwise the damage of
    // the last turn stands in for lives lost.
    context.LivesLost =
        health ? health->GetLivesLostLastFight() : static_cast<float>(purse->DamageLastTurn());
    // With 30 of 120 health left, the ratio is 0.25. The maximum counts as at least 1, so the
    // division can't be by zero.
    context.HealthRatio = health ? health->GetRemainingHealthRatio()
                                 : static_cast<float>(purse->CurrentHealth()) /
                                       static_cast<float>(std::max(1, purse->MaxHealth()));
    context.FreeGridSpace = board ? board->GetFreeSpaceCount() : 0;
    context.MaxGearPower = progress->MaximumGearPower();
    return context;
}

// Sends the coins along with the rerolls, which also refreshes the prompts. The last argument is
// false only when AddFreeRerolls has granted some.
void PurchaseShopController::TellRerolls(bool byItself) {
    OnFreeRerollComputedEvent.Raise(_isPremiumShop, FreeRerolls(), byItself);
    CoinsChanged(static_cast<float>(GameWorldStatsManager::Instance()->Coins()));
}

void PurchaseShopController::GetGears() {
    Initialize();
    TellRerolls(true);
    // Changes the generator's roll only. The gears in the slots stay until a plan is built from it
    // and applied.
    _planner->Generator.Roll(BuildRollContext(), *ModeOfRun()->GetLevelOn());
}

void PurchaseShopController::SetForcedOffers(std::vector<Ref<ScriptableGear>> gears) {
    _planner->Generator.SetForcedOffers(std::move(gears));
    // Between Begin and the end of the entrance the first roll hasn't reached the slots yet, so it
    // can simply be repeated. Once the shop is fully open, forced gears wait for the next roll.
    if (_startFightCallback && !_isFullyOpen) GetGears();
}

void PurchaseShopController::CollectNextLevelGears() {
    ++_levelOffset;
    GetGears();
}

void PurchaseShopController::ApplyPlan(const ShopOfferPlan& plan) {
    // Each gear that arrives or leaves raises OnGearChanged. Without the flag, a half-filled shop
    // could look sold out and reroll itself in the middle of this method.
    _isChangingOffers = true;
    ShowSlots();
    if (plan.ManagesClaimAllButtons) _claimAllButtons.HideBoth();
    const ShopSlotPresenter& presenter = ActivePresenter();
    // Gears must be in their slots before tiers are applied to them. The premium tier comes first,
    // then the tiers of the plan.
    presenter.Spawn(plan);
    if (_isPremiumShop && GetRemoteConfiguration<ABTestingInGameShopRevamp>()->EnablePremiumPreMerge)
        presenter.ApplyPremiumPreMerge(PreMergeOfferResolver::PREMIUM_MERGE_TIER);
    presenter.ApplyPreMergeTiers(plan);
    if (plan.ClaimAll) _claimAllButtons.Show(*plan.ClaimAll, !IsSoldOut());
    const ShopType type = _planner->CurrentShopType();
    // Populate leaves a gear that is already there alone, which lets a paid one survive an
    // automatic reroll. Any other type of shop clears the slot.
    if (IsFourSlot())
        _paidSlot.Populate(*ShopConfig(), type == ShopType::FOUR_SLOT_SHOWCASE,
                           type == ShopType::FOUR_SLOT_NO_RV);
    else
        _paidSlot.Clear();
    _isChangingOffers = false;
    // Raised after the flag is down, so that listeners who change a slot are noticed again.
    if (plan.RaisesGearsGeneratedEvent) OnGearsGeneratedEvent.Raise(plan.HasRewardedVideoClaimAll());
    if (!_offersVisible) ApplyOffersVisibility();  // the plan has shown its buttons
    RefreshRerollPrompts();
}

void PurchaseShopController::DiscardOffers(bool noteUnsold) {
    // A plain flag, not a counter: the end of this method clears it. Don't call it from within
    // another section that relies on the flag.
    _isChangingOffers = true;
    ActivePresenter().DiscardAll([&](const Ref<ScriptableGear>& gear) {
        if (noteUnsold) _planner->Generator.NoteUnsold(gear);
    });
    _isChangingOffers = false;
}

// Offers a gear that earns coins, for diamonds, to players who can't pay much.
void PurchaseShopController::CheckForSpecialCoinGear() {
    const auto config = GetRemoteConfiguration<ABTestingGemGears>();
    // Without a board, the gear or the required level, the saved cooldown isn't touched at all.
    const auto board = GearGridController::Instance();
    if (!config->useGemGears || !board || !_premiumIncomeGear || PlayerLevel() < config->gemGearStartingLevel)
        return;
    const auto save = GetData<GearData>();
    // A reference into the save, so the changes below go straight into the saved data. With a
    // cooldown of 2, two new visits count down and the third may offer the gear.
    int& cooldown = save->FightCooldownForPremiumIncomeGear;
    save->Save();  // saved together with what follows
    if (cooldown > 0) {
        --cooldown;
        return;
    }
    if (board->NumberOfCustomGearsSpawned() > 0) return;
    const int coins = GameWorldStatsManager::Instance()->Coins();
    // Each of the three conditions turns the offer down: too many coins, a roll above the chance
    // (0.5 against 0.3, say), or too many gears within the player's means. The cooldown starts
    // again only when none applies.
    if (coins > config->thresholdForPremiumIncomeGear ||
        Random::Shared().Float(0, 1) > config->chanceOfPremiumGear ||
        _planner->Generator.Pool().CountAffordable(static_cast<float>(coins)) >
            config->numberOfGearsThatWeCanAffordThreshold)
        return;
    cooldown = config->fightsBetweenShowingPremiumIncomeGear;
    board->TrySpawnCustomGear(*_premiumIncomeGear);
}

// Covers the slots of the variant in use. The paid slot isn't asked here and is remembered through
// PaidSlot.
std::vector<SerializedShopSlot> PurchaseShopController::GetSerializedOfferings() const {
    return ActivePresenter().Serialize();
}

PaidSlotMemory PurchaseShopController::PaidSlot() const { return _paidSlot.Remember(); }

// Other offers

void PurchaseShopController::ForceReroll(bool autoReroll) {
    if (!autoReroll) _smartReroll.NoteManualReroll(RerollButton());
    GetNotificationService()->Notify(NotificationGameplay::ShopReRolled);
    // Begun before the discarding, so that the unsold gears are noted as part of this reroll.
    _planner->Generator.BeginReroll();
    DiscardOffers(true);
    // Its gear may be the player's already, and wait for room. Whoever rerolls himself was asked about that.
    const bool isPaid = _paidSlotView && _paidSlotView->Payment() == PaymentMode::Free;
    // Only an automatic reroll with a paid gear keeps the fourth slot. If the player rerolls, the
    // slot is cleared in either case.
    if (!autoReroll || !isPaid) _paidSlot.Clear();
    // Automatic rerolls take nothing from the player's rerolls here; a free one has been used up
    // in TryAutoReroll already.
    if (!autoReroll) _reroll.ConsumeReroll();
    // Holds for a single reroll: the level goes up by one, and the plan comes from the pool alone.
    if (std::exchange(MergeIncrement, false)) {
        CollectNextLevelGears();
        return ApplyPlan(_planner->BuildPoolOnlyPlan());
    }
    GetGears();
    const bool isOverhauled = GetRemoteConfiguration<ABTestingClaimAllOverhaul>()->Enable;
    // Any one of the three settings is enough for the full plan. The second argument below follows
    // the overhaul alone, whereas the plan at the opening gets true.
    const bool isFull = isOverhauled ||
                        GetRemoteConfiguration<ABTestingGetBestGearRVConfig>()->EnableNewSystem ||
                        ShopConfig()->EnableShopTypeSystem;
    ApplyPlan(isFull ? _planner->BuildFullPlan(BuildRollContext(), isOverhauled)
                     : _planner->BuildPoolOnlyPlan());
}

void PurchaseShopController::AddFreeRerolls(int count) {
    _reroll.AddFreeRerolls(count);
    TellRerolls(false);
}

void PurchaseShopController::CoinsChanged(float coins) {
    OnCoinChangedEvent.Raise(_isPremiumShop, coins);
    RefreshRerollPrompts();
}

void PurchaseShopController::RefreshRerollPrompts() {
    if (!_isFullyOpen) return;
    _smartReroll.Refresh(RerollButton(), ModeOfRun(), GameWorldStatsManager::Instance()->Coins(),
                         _planner->Generator.Pool().GetCheapestCost());
}

void PurchaseShopController::GearChanged(GearStoreSlot&) {
    // Reacts only when something outside the shop's own changes, such as a purchase, takes the
    // last gear during a visit.
    if (_isChangingOffers || !_startFightCallback || !IsSoldOut()) return;
    const bool useDiamonds = GetRemoteConfiguration<ABTesting_DiamondSinksAlternative>()->Enable;
    if (_claimAllButtons.IsShowing(useDiamonds)) {
        // Under the system of shop types a spent button turns grey whatever the policy says;
        // otherwise the policy decides.
        const bool graysOut = ShopConfig()->EnableShopTypeSystem ||
                              ClaimAllPolicy::From(*GetRemoteConfiguration<ABTestingClaimAllOverhaul>())
                                  .GraysOutInsteadOfHiding;
        _claimAllButtons.MarkSpent(useDiamonds, graysOut);
        // Left out when a free automatic reroll is about to follow, since the shop won't stay
        // empty.
        if (!_smartReroll.CanFreeAutoReroll(ModeOfRun())) OnGearChangedEvent.Raise();
    }
    TryAutoReroll();
}

void PurchaseShopController::OnClaimAllFinished(bool isPaid) {
    // The video or payment may end after the fight has begun, when there are no offers left to
    // give.
    if (!isPaid || !_startFightCallback) return;
    _planner->NoteClaimed();
    _claimAllButtons.HideBoth();
    // The gears leave their slots one by one. The flag puts off the check for a sold-out shop
    // until all of them have been handled, and TryAutoReroll then makes it once.
    _isChangingOffers = true;
    ActivePresenter().PlaceOrFreeAll();
    _isChangingOffers = false;
    OnClaimAllFinishedEvent.Raise();
    TryAutoReroll();
    RefreshRerollPrompts();
}

void PurchaseShopController::TryAutoReroll() {
    if (!IsSoldOut()) return;
    // A reroll granted by the mode comes first and happens at once. The free one is consumed as
    // the last condition, so it isn't lost while the shop is still opening or another is pending.
    if (ShopRerollController::ShouldAutoReroll(ModeOfRun()))
        ForceReroll(true);
    else if (_isFullyOpen && !_isFreeAutoRerollPending && _smartReroll.TryConsumeFreeAutoReroll(ModeOfRun()))
        RunFreeAutoReroll().Forget();
}

Task<> PurchaseShopController::RunFreeAutoReroll() {
    const Ref self(this);
    const int visit = _visitId;
    const auto config = GetRemoteConfiguration<ABTestingSmartReroll>();
    // Runs a step of the show after some seconds, unless the visit has changed by then. The call
    // is bound to the shop, which is why self is used without a check.
    const auto later = [&](float seconds, auto action) {
        Tween::DelayedCall(seconds, [self, visit, action] {
            if (self->IsSameVisit(visit)) action(*self);
        }).BindTo(self);
    };
    _isFreeAutoRerollPending = true;
    // Blocked during the delay, so that the player can't spend a reroll just before the free one
    // arrives.
    if (RerollButton()) RerollButton()->SetInteractable(false);
    later(config->AutoRerollToastDelay, [](PurchaseShopController& shop) { shop._smartReroll.ShowToast(); });
    later(config->AutoRerollAnimationDelay, [](PurchaseShopController& shop) {
        if (shop._entranceAnimator) shop._entranceAnimator->SetTrigger("Reroll");
    });
    co_await tasks::Delay(config->AutoRerollDelay);
    if (!self) co_return;
    // Flag and button are put back before the visit is checked. If it were the other way round,
    // closing the shop during the delay would leave both blocked for the next visit.
    _isFreeAutoRerollPending = false;
    if (RerollButton()) RerollButton()->SetInteractable(true);
    // A gear may have come back into a slot during the delay, and the reroll would destroy it.
    if (!IsSameVisit(visit) || !IsSoldOut()) co_return;
    if (RerollButton())
        RerollButton()->SetVisible(_offersVisible);  // a spent offer of all gears stood in its place
    ForceReroll(true);
}

// Visibility

bool PurchaseShopController::IsFourSlot() const {
    // The planner is missing until OnCreated has run, and visibility may be asked for earlier. A
    // shop without a paid slot keeps its usual layout whatever type was rolled.
    return _planner && _paidSlotView && ShopConfig()->EnableShopTypeSystem &&
           ShopTypeResolver::IsFourSlot(_planner->CurrentShopType());
}

void PurchaseShopController::ShowSlots() {
    // At most one of the two containers is shown, since both depend on the same answer from
    // IsFourSlot.
    SetShown(_originalSlotContainer, _offersVisible && !IsFourSlot());
    SetShown(_fourSlotContainer, _offersVisible && IsFourSlot());
    SetShown(_sellCan, _offersVisible);  // both variants of the shop use the same one
}

void PurchaseShopController::ApplyOffersVisibility() {
    ShowSlots();
    if (RerollButton()) RerollButton()->SetVisible(_offersVisible);
    if (!_offersVisible) _claimAllButtons.HideBoth();
}

void PurchaseShopController::SetOffersVisible(bool isVisible) {
    // Kept for later plans: a reroll while the offers are hidden still fills the slots, and
    // ApplyPlan then hides its buttons again.
    _offersVisible = isVisible;
    ApplyOffersVisibility();
    RefreshRerollPrompts();
}

// Switches the root object on its own and leaves _offersVisible alone, so the two ways of hiding
// don't overwrite each other.
void PurchaseShopController::SetButtonRootStatus(bool isVisible) {
    if (_canvasGroup) _canvasGroup->Owner()->SetActive(isVisible);
}

}  // namespace ombrik
