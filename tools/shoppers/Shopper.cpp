/*
 * Plays one life of a random player and reports it line by line, in the words that Ledger reads.
 * Live opens the features, waits for the season, reports what was loaded, and then alternates
 * between Act and a report of what is owned. Act mostly draws an errand, which calls Begin and
 * then Press, Order or Watch to buy something. These wait by stepping the engine frame by frame,
 * so the game only goes on while the shopper waits or lets a night pass. The overloads that take a
 * price or an offer share one button, which is initialized anew for each use.
 */
#include "tools/shoppers/Shopper.h"

#include "collection/summon/BannerSO.h"
#include "collection/summon/SummonManager.h"
#include "commerce/prices/PurchaseButton.h"
#include "items/prices/IAPTransaction.h"
#include "liveops/FeatureInstancesManager.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"
#include "progression/battlepass/BattlePassService.h"
#include "progression/chests/DailyChestService.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "progression/quests/ActivityService.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/GrindleHelper.h"
#include "sdk_bridge/LocalGrindleBackend.h"

namespace ombrik {

namespace {

constexpr int Pity = 4;  // a certain number of summons gives an additional one
constexpr int ErrandsOfALife = 60;

}  // namespace

// Stores the unlocks before it calls the daily chests and the quests, so that both already find
// their locks open. The level is only raised, so a higher one stays as it is.
void Shopper::OpenEverything() {
    int& level = GetData<GameParams>()->AnalyticsTracking;
    level = std::max(level, 6);  // some banners only offer videos from this level on
    for (const auto& banner : SummonManager::Instance()->GetCurrentBanners()) {
        for (const auto& feature : banner->Features()) feature->SetTargetAmount(Pity);
    }
    for (const char* lock : {ActivityService::MissionsUnlockId, DailyChestService::FEATURE_LOCK_ID,
                             "IAPShopDisplay", "BossesUnlock", BattlePassService::MAIN_BP_UNLOCK_LOCK_ID})
        GetFeatureUnlockerService()->StoreUnlock(lock);
    GetDailyChestService()->Refresh();
    GetActivityService()->TryToActivateQuestsSystem();
}

Shopper::Shopper(Random random, LifeReport report, LifeClock& clock)
    : _random(random),
      _report(std::move(report)),
      _clock(clock),
      _button(Instantiate(Assets::Load<PurchaseButton>("ui/PurchaseButton"))) {}

void Shopper::Live() {
    OpenEverything();
    const auto features = NakamaManager::Instance()->FeatureInstancesManager();
    const auto knowsSeason = [&] { return !features->GetLiveFeaturesDefinitions().empty(); };
    // WaitFor runs up to 31 times, with tries from 30 down to 0, and each run takes up to 600
    // frames. That makes 18,600 frames before the error.
    for (int tries = 30; !WaitFor(knowsSeason);
         --tries) {  // frames are fast, and the server may be slow on a busy machine
        if (tries == 0) throw Error("The game server tells of no season.");
    }
    Tell("loaded");
    // The package has a purse of its own, and so a Ledger of its own in PlayALongTime.
    _report.OfPurse("package").Write("loaded", PossessionsInPackage());
    CheckAbilities();
    for (int i = 0; i < ErrandsOfALife; ++i) {
        Act();
        Tell("owns");
    }
}

// Of 14 equal cases one waits, one saves, one passes time, and the other 11 do an errand.
void Shopper::Act() {
    // Joined at the first call rather than at the start of the program, because the lists come
    // from other source files, whose order of initialization isn't fixed.
    static const std::vector<Errand> errands = [] {
        std::vector<Errand> all;
        for (const auto* some : {&GearErrands, &ProgressErrands, &ShopErrands, &StoreErrands, &ChainErrands,
                                 &PackageErrands, &TimeErrands})
            all.insert(all.end(), some->begin(), some->end());
        return all;
    }();
    switch (Below(14)) {
        case 0:
            return Wait(Below(150));
        case 1:
            // Only reported if the save succeeded: at this word the Ledger drops all states but
            // the last, and would blame the game if an older one were loaded later.
            if (NakamaManager::Instance()->SavePendingDataNow()) _report.Write("saved");
            return;
        case 2:
            return PassTime();
        default:
            return DoAny(errands);
    }
}

void Shopper::DoAny(const std::vector<Errand>& errands) { Any(errands)(*this); }

// Changes the device's clock, which should hardly affect the game, or lets a night pass.
void Shopper::PassTime() {
    Begin("a change of the clock");
    // Three of the six cases leave the clock alone.
    switch (Below(6)) {
        case 0:
            return _clock.Jump(TimeSpan::FromDays(1));
        case 1:
            return _clock.Jump(TimeSpan::FromHours(-1));
        case 2:
            Begin("a night");
            // Reports the time at the end of the night before the night passes, so the Ledger
            // already forgets what ends during these eight hours.
            TellTime(TimeSpan::FromHours(8));
            return Engine::Step(8 * 3600);
        default:
            return;
    }
}

// Reports the time. The game has a clock of its own, which doesn't change with the device's.
void Shopper::TellTime(TimeSpan ahead) const { _report.Write("time", ClocksNow(ahead)); }

// The time goes first, so that the Ledger has dropped expired entries before it compares them with
// what is owned now.
void Shopper::Tell(const char* word) const {
    TellTime();
    _report.Write(word, Possessions());
}

// Does nothing if the button can't be used. It listens before it calls Purchase, because the
// answer may come within that call. If there is no answer within 600 frames, it goes on without
// one.
void Shopper::Press(PurchaseButton& button) {
    if (!button.IsPurchasable()) return;
    bool isDone = false;
    const ScopedConnection answer = button.RegisterOnComplete([&](bool) { isDone = true; });
    button.Purchase();
    WaitFor([&] { return isDone; });  // takes no time, unless it is a video
}

// `give` is copied into the button's callback, as the button outlives this call. It runs only if
// the price was paid.
void Shopper::Press(std::shared_ptr<ITransaction> price, std::function<void()> give) {
    _button->Initialize(std::move(price), [give](bool paid) {
        if (paid) give();
    });
    Press(*_button);
}

void Shopper::Press(const Ref<TransactionSO>& offer) {
    _button->Initialize(offer);
    Press(*_button);
}

// Tells from the store's list of unfinished purchases whether the order was taken: if there were
// two before and three after, the last one is reported as charged. "pays" must be written before
// `press`, so that a game killed in between leaves a line that makes the Ledger allow for both
// outcomes.
void Shopper::Order(const LifeReport& purse, const std::string& goods, const std::function<void()>& press) {
    auto& store = Assets::Load<LocalSdkSettings>("sdk/LocalSdk")->Store;
    store.Next = {Any<std::string>({"", "", "Late", "Deferred", "Twice", "Never", "PaymentDeclined"})};
    const auto before = Grindle::Backend().UnfinishedPurchases().size();
    purse.Write("pays", goods);
    press();
    const auto purchases = Grindle::Backend().UnfinishedPurchases();
    if (purchases.size() > before)
        purse.Write("charged", purchases.back().TransactionID);
    else
        purse.Write("refused");
    // The store's settings are a shared asset, so the drawn answer is cleared lest it stay for a
    // purchase that doesn't go through here.
    store.Next.clear();
}

// Reports what he owns right after the store's answer, and then gives a late one up to 29 frames
// to arrive.
void Shopper::Order(const std::string& goods, const std::function<void()>& press) {
    Order(_report, goods, press);
    Tell("owns");
    Wait(Below(30));
}

// Asks the button first, so that no "pays" is written for an order that can't be placed.
void Shopper::Order(const std::string& product, std::shared_ptr<ITransaction> price) {
    _button->Initialize(std::move(price), nullptr);
    if (_button->IsPurchasable()) Order(GoodsOf(product), [&] { _button->Purchase(); });
}

void Shopper::Order(const Ref<TransactionSO>& offer) {
    _button->Initialize(offer);
    // The offer must cost real money: with another kind of transaction the cast gives null, and
    // there is no product to name.
    const auto product = std::dynamic_pointer_cast<IAPTransaction>(offer->Transaction)->ProductId();
    if (_button->IsPurchasable()) Order(GoodsOf(product), [&] { _button->Purchase(); });
}

// Listens before `press`, in case the video ends within that call. Like Press, it gives up after
// 600 frames.
void Shopper::Watch(const std::function<void()>& press) {
    bool isOver = false;
    const ScopedConnection end = GrindleHelper::OnRewardedVideoCompleted().Add([&] { isOver = true; });
    press();
    WaitFor([&] { return isOver; });
}

// A frame is a sixtieth of a second of game time, however fast the machine is.
void Shopper::Wait(int frames) {
    for (; frames > 0; --frames) {
        BeforeFrame();
        Engine::Step(1.0 / 60);
    }
}

// Tests before each frame and once more after the last, so a condition that already holds costs no
// frame, and one that comes true in frame 600 still counts.
bool Shopper::WaitFor(const std::function<bool()>& isSo) {
    for (int frames = 0; frames < 600; ++frames) {
        if (isSo()) return true;
        Wait(1);
    }
    return isSo();
}

Ref<SceneObject> Shopper::ButtonOwner() const { return _button->Owner(); }

}  // namespace ombrik
