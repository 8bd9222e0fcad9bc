/*
 * Takes the payment for a gear, by video, gems or coins, and pays coins out when it is sold.
 * TryBuy lets Pay choose the way, and success brings _currentCost to 0. Gems and coins are settled
 * within the call, but a video is settled later in RewardedADCompleted. Whatever should follow a
 * purchase therefore goes through WhenPaid, which runs it at once or keeps it until the video has
 * ended.
 */
#include "board/modules/GearPurchaseModule.h"

#include <utility>

#include "battlefield/stage/GameStateManager.h"
#include "battlefield/stage/IRun.h"
#include "board/BoardReports.h"
#include "board/gear/GearController.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearRotationModule.h"
#include "board/input/GearPlacementModule.h"
#include "board/input/GearSellingController.h"
#include "board/modules/GearLockModule.h"
#include "board/modules/GearMergeModule.h"
#include "board/modules/GearStatModule.h"
#include "board/modules/GearVisualModule.h"
#include "board/pieces/PassingHint.h"
#include "board/pieces/PieceText.h"
#include "board/production/GearSpawnerController.h"
#include "commerce/BuyGemsCanvasController.h"
#include "commerce/ads/RewardedADButtonController.h"
#include "common/config/InGameShopConfig.h"
#include "common/haptics/HapticService.h"
#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/config/RunSettings.h"
#include "items/currencies/CurrencySO.h"
#include "items/definitions/ScriptableGear.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/draw/Camera.h"
#include "platform/physics/Collider.h"
#include "platform/scene/SceneObject.h"
#include "run/shop/GearStoreSlot.h"

namespace ombrik {

namespace {

Ref<CurrencySO> Diamonds() { return GetItemService()->Get<CurrencySO>(ItemNames::Diamonds); }

}  // namespace

void GearPurchaseModule::OnInitialize() {
    // The handler disconnects itself, so the report and the shown mark happen at the first
    // purchase only. A purchase by video raises OnRewardedVideoPurchased instead and doesn't come
    // through here.
    _firstPurchase = OnPurchased.Add(this, [this](GearController& gear) {
        _firstPurchase.Disconnect();
        BoardReports::GearBought.Raise();
        gear.ScriptableGear->TriggerHasBeenShown();
    });
}

void GearPurchaseModule::OnModuleDestroy() {
    // The gear may go while its video is still running, and the button would then call a module
    // that no longer exists.
    if (RewardedADButtonForPurchase)
        RewardedADButtonForPurchase->OnRewardedADCompleted->Remove(this,
                                                                   &GearPurchaseModule::RewardedADCompleted);
}

int GearPurchaseModule::Cost() const { return ToInt(Gear.StatsModule().GetStatValue(StatNames::GEAR_COST)); }

int GearPurchaseModule::SellValue() const {
    const float factor = GetRemoteConfiguration<InGameShopConfig>()->SellingFactor;
    // Each tier doubles the value, as it takes two gears of the tier below. A cost of 10 with a
    // factor of 0.5 gives 5 at tier 1 and 5 << 2 = 20 at tier 3. Rounding comes before the
    // doubling.
    return RoundToInt(factor * static_cast<float>(Gear.GearData.Cost))
           << (Gear.MergeModule().MergeTier() - 1);
}

// Buying

bool GearPurchaseModule::TryBuy(bool placeAfterPurchase) {
    // A cost of 0 needs no payment. For a video, true means only that it has started, so callers
    // can't take the gear as paid yet.
    if (_currentCost != 0 && !Pay()) return false;
    if (placeAfterPurchase) WhenPaid([this] { BringToBoard(); });
    return true;
}

bool GearPurchaseModule::Pay() {
    // The order is the priority: a video button wins over a gem price, and coins are the last
    // resort.
    if (RewardedADButtonForPurchase) return StartVideo();
    if (GemCost > 0) return PayGems();
    if (IsRVGear && GetRemoteConfiguration<ABTesting_DiamondSinksAlternative>()->Enable)
        return PayForVideoWithGems();
    return PayCoins();
}

bool GearPurchaseModule::StartVideo() {
    // Refuses a second start, which would register the callback twice.
    if (_isVideoRunning) return false;
    const auto button = RewardedADButtonForPurchase;
    // Remembered because the gear may have left its slot by the time the video ends, and a failed
    // one sends it back there.
    _preADGearHolder = Gear.CurrentGearHolder().As<GearStoreSlot>();
    _isVideoRunning = true;
    // Registered before the video is shown, so that even an immediate result is heard.
    button->OnRewardedADCompleted->Add(this, &GearPurchaseModule::RewardedADCompleted);
    Gear.ScriptableGear->IncrementRVEngagement();
    button->TryShowRewardedVideo(Gear.ScriptableGear->ID);
    return true;
}

void GearPurchaseModule::RewardedADCompleted(bool status) {
    if (RewardedADButtonForPurchase)
        RewardedADButtonForPurchase->OnRewardedADCompleted->Remove(this,
                                                                   &GearPurchaseModule::RewardedADCompleted);
    RewardedADButtonForPurchase = nullptr;
    _isVideoRunning = false;
    // Both members are cleared before any handler runs, so one that starts another purchase
    // doesn't meet leftovers of this one.
    const auto slot = std::exchange(_preADGearHolder, nullptr);
    const auto whenPaid = std::exchange(_whenPaid, nullptr);
    if (status) {
        // The slot is emptied only if it still displays this gear; it may hold another by now.
        if (slot && slot->GearDisplay() == &Gear) slot->SetStatusToNull();
        _currentCost = 0;
        OnRewardedVideoPurchased.Raise(Gear);
        if (whenPaid) whenPaid();
    } else if (slot && GameStateManager::Instance()->CurrentGameState() == GameState::Store) {
        // Without the reward the gear goes back to its slot and the video offer is restored, but
        // only while the store is open.
        Gear.SetCurrentGearHolder(slot);
        Gear.PlacementModule().JumpToPosition();
        slot->RestoreRewardedVideoPayment();
        if (const auto updater = Gear.As<IGearProductionUpdater>()) updater->TriggerPendingValueUpdate();
    } else {
        // There is no slot to return to, or the store has closed, and an unpaid gear must not stay
        // in play.
        Destroy(Gear.Owner());
    }
}

void GearPurchaseModule::WhenPaid(std::function<void()> action) {
    // There is room for one waiting action: a later one replaces it, and a failed video drops it.
    if (_isVideoRunning)
        _whenPaid = std::move(action);
    else
        action();
}

bool GearPurchaseModule::PayForVideoWithGems() {
    const int price = GetRemoteConfiguration<ABTesting_DiamondSinksAlternative>()->PurchaseShopPrice;
    if (!Diamonds()->Consume(price, TransactionLocation::ABPurchaseShop)) {
        // Unlike PayGems, a shortage here also opens the gem shop.
        BuyGemsCanvasController::Open(TransactionLocation::ABPurchaseShop, BackdropUsage::TriggerEvent);
        FailedPurchase();
        return false;
    }
    MarkPaid();
    IsRVGear = false;
    return true;
}

bool GearPurchaseModule::PayGems() {
    if (!Diamonds()->Consume(GemCost, GemPurchaseLocation, GemPurchaseAnalyticsProperties)) {
        FailedPurchase();
        return false;
    }
    MarkPaid();
    // Reset only after MarkPaid, so handlers of OnPurchased still see the gem price and the video
    // mark.
    GemCost = 0;
    IsRVGear = false;
    return true;
}

bool GearPurchaseModule::PayCoins() {
    const int cost = _currentCost;
    const auto run = IRun::Current();
    if (!run->TrySpendCoins(cost)) {
        // Names the shortfall: a cost of 10 with 7 coins in hand says 3.
        PassingHint::Say(PieceText::MissingCoins(cost - run->Coins()));
        FailedPurchase();
        return false;
    }
    // The count is the number of first-tier gears that the tier stands for, so tier 3 is reported
    // as 4x.
    BoardReports::CoinsPaid.Raise(
        cost, Format("{0}x{1}", 1 << (Gear.MergeModule().MergeTier() - 1), NameOf(Gear.gearName)),
        GetGearSubPlacement());
    MarkPaid();
    return true;
}

void GearPurchaseModule::MarkPaid() {
    // Cleared before the event, so that its handlers find a gear that is already paid for.
    _currentCost = 0;
    if (Gear.audioContainer) Gear.audioContainer->TryPlay(GearAudio::Purchase);
    OnPurchased.Raise(Gear);
}

void GearPurchaseModule::FailedPurchase() {
    if (Gear.audioContainer) Gear.audioContainer->TryPlay(GearAudio::FailPurchase);
    if (const auto holder = Gear.CurrentGearHolder()) Gear.RotationModule().AlignTargetToHolder(*holder);
    OnFailedPurchased.Raise(Gear);
}

bool GearPurchaseModule::OffersVideoAt(Vec2 place) const {
    const auto button = RewardedADButtonForPurchase
                            ? RewardedADButtonForPurchase->Owner()->GetComponent<Collider>()
                            : nullptr;
    // A button without a collider, or with one that is switched off, offers nothing at any place.
    return button && button->IsActiveAndEnabled() && button->Contains(place);
}

void GearPurchaseModule::BringToBoard() {
    const auto board = GearGridController::Instance();
    // The payment has gone through by now, and a full board doesn't undo it.
    if (!board || !board->TryPlaceGearRandomly(&Gear, true)) {
        if (const auto slot = Gear.CurrentGearHolder().As<GearStoreSlot>()) slot->SetFree();
        if (board) PassingHint::Say(Localization::GetTranslation("l_hint_full"));
        return;
    }
    Gear.VisualModule().SetRaised(true);
    // Bound to the gear, so the delayed call doesn't reach for one that was sold or merged in the
    // meantime.
    Tween::DelayedCall(0.25f, [this] { Gear.VisualModule().SetRaised(false); }).SetRealTime().BindTo(&Gear);
}

std::string GearPurchaseModule::GetGearSubPlacement() const {
    // These words go into the reports of purchases and sales, so changing one splits its figures
    // there.
    switch (Gear.GearType()) {
        case GearType::Troop:
            return "unit";
        case GearType::Producer:
            return "prod";
        case GearType::Spell:
            return "spell";
        default:
            return "boost";
    }
}

// Selling

void GearPurchaseModule::Sell(GearSellingController& sellingController) {
    HapticService::Play(HapticIntensity::Success);
    SellThis();
    sellingController.OnSell();
}

void GearPurchaseModule::SellThis() {
    // A static gear can't be sold: it stays where it is and brings no coins.
    if (Gear.LockModule().Static()) return;
    const int value = SellValue();
    Gear.SetCurrentGearHolder(nullptr);
    const auto camera = Camera::Main();
    // The coins start from where the gear is seen on the screen, so its place is read before it is
    // destroyed. Without a camera they start from a default position.
    const Vec3 place = camera ? camera->WorldToScreen(Gear.Position()) : Vec3();
    IRun::Current()->CollectCoins(Vec2::Of(place), value, CoinSource::GENERIC);
    BoardReports::GearSold.Raise(value, GetGearSubPlacement());
    if (Gear.audioContainer) Gear.audioContainer->TryPlay(GearAudio::Sell);
    Destroy(Gear.Owner());
}

}  // namespace ombrik
