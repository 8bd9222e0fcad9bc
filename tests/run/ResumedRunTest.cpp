/*
 * Plays the same run several times and compares everything the player finds, to show that neither
 * interruptions nor an earlier run change it. PlayRun starts from an emptied device, goes from
 * shop to shop and collects a text at each stop, and the only test compares these lists entry by
 * entry. The shared random generator is seeded again before each step that is compared, because
 * loading, waiting and resuming may draw different amounts of numbers. What may rightly differ is
 * blanked before the texts are made.
 */
#include <fmt/format.h>
#include <fmt/ranges.h>

#include "actions/blessings/BlessingsService.h"
#include "actions/perks/PerkView.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/rewards/RewardSystem.h"
#include "items/skills/CurrencyService.h"
#include "modes/boss/BossMissionSO.h"
#include "modes/boss/BossMode.h"
#include "platform/data/JsonWriter.h"
#include "platform/system/Preferences.h"
#include "progression/chests/DailyChestService.h"
#include "run/hud/MiniBossCanvasController.h"
#include "run/shop/RerollButton.h"
#include "run/shop/VideoGearOffers.h"
#include "tests/run/Interrupted.h"

namespace ombrik {
namespace {

// Plays a whole run, with the same luck each time.
class ResumedRunTest : public InterruptedRunTest, public testing::WithParamInterface<GameplayMode> {
protected:
    // None is the run that the others are measured by. Interruptions resumes the run at certain
    // shops and fights, and AnotherRun plays the beginning of a different run first.
    enum class History { None, Interruptions, AnotherRun };

    void Begin(History history) {
        Engine::Reset();  // on a new device
        Files::DeleteFolder("");
        Preferences::Reload();
        Start();
        GetData<GameVariables>()->FirstTutorial = true;
        GetBlessingsService()->ActivateAllBlessings();
        Enter();
        if (history != History::AnotherRun) return;
        // The first run gets as far as its first shop and changes what it can there. The second
        // Enter then begins the run that is compared.
        ReachShopOf(0);
        LeaveTraces();
        Enter();
    }
    void Enter() {
        // Set before the old run is left, and raised again only after LeaveRun, so the lobby in
        // between is loaded with zeros.
        GetData<GameParams>()->AnalyticsTracking = GetData<GameParams>()->SceneOn = 0;  // a quiet lobby
        if (GetParam() == GameplayMode::Tower) return EnterTower();
        LeaveRun();
        GetData<GameParams>()->AnalyticsTracking = 11;
        GetData<GameParams>()->SceneOn = 1;
        GetCurrencyService()->SkillIDDictionary[SkillID::FreeReroll]->Value = 7;
        // Seeded before the mode is set, so whatever is drawn from here on is the same in each
        // history.
        Random::Shared().Seed(1);
        const BossModeArgs args(Assets::Load<BossMissionSO>("campaign/bosses/Wolf"));
        BaseGameContext::Get<GameplayService>()->SetModeAsync(GetParam(), &args);
        constexpr int tickets = 1;
        // Must follow SetModeAsync, because the mission and the level are read from the current
        // mode.
        RunRecorder::Announce(GetParam(), CurrentMode()->GetMission(), CurrentMode()->GetProgressionLevel(),
                              GameProgressManager::Instance()->FightCount(), tickets);
        ModeManager::ChangeTo<Gameplay>();
    }
    // What runs keep in the memory of the game.
    static void LeaveTraces() {
        CurrentMode()->GetAllGearsRVConfig().UpdateLastClaimAll(9);
        CurrentMode()->GetAllGearsRVConfig().AddPity(99);
        CurrentMode()->GetBestGeasRVConfig().UpdateLastShownPremiumGear(9);
        GameProgressManager::Instance()->IncrementFailCount();
        GetDailyChestService()->SetOverrideGemDrops(7);
        PurchaseShopController::OpenShop()->ForceReroll(true);
    }
    static void ReachShopOf(int fight) {
        const bool isThere = StepUntil([&] {
            // Seeded at each check, not once, so the number of frames spent on the way has no
            // influence on the shop. Chests that open meanwhile are claimed, or they would stay in
            // the way.
            Random::Shared().Seed(static_cast<std::uint64_t>(fight));
            if (const auto chest = Popup::TryGetActive<MiniBossCanvasController>()) chest->OnClaimPressed();
            return IsInShop() && GameProgressManager::Instance()->FightIndex() == fight;
        });
        // Thrown because a failed ASSERT would only leave this helper, and the run would go on in
        // the wrong place.
        if (!isThere) throw Error("The next shop doesn't open.");
    }
    static std::string Workshop() {
        Play(0.5);
        // The save and the visible offers together make up the text. Fields that belong to one
        // playthrough, such as account, receipt and seed, get fixed values first, or equal runs
        // would look different.
        ResumeRunSave run = Kept();
        run.Account.clear();
        run.Receipt.clear();
        run.RepeatedFight = run.Seed = -1;
        run.Chests = 0;  // the lobby has paid them
        run.HasPaid = run.IsFighting = false;
        for (auto& gear : *run.GridGears) gear.Energy = 0;  // depends on where the spinners stood
        return fmt::format("{}\n{}", JsonWriter({.OmitDefaults = true}).Write(run).ToText({.Indent = 1}),
                           fmt::join(Offers(), "\n"));
    }
    // Takes the first gear that isn't sold for a video, with coins set so that earlier spending
    // doesn't matter. If no slot fits, nothing is bought.
    static void BuyOne() {
        Random::Shared().Seed(1);
        Stats().SetCoins(300);
        for (const auto& slot : PurchaseShopController::OpenShop()->Slots()) {
            const auto gear = slot->GearDisplay();
            if (!gear || gear->PurchaseModule().RewardedADButtonForPurchase) continue;
            gear->PurchaseModule().TryBuy(false);
            return gear->PurchaseModule().BringToBoard();
        }
    }
    static void BeginFight() {
        Random::Shared().Seed(1);
        Fight();
        Play(1);
        if (GetParam() == GameplayMode::Tower) {
            StepUntil([] { return bool(Scenes::FindFirst<PerkSelectionView>()); });
            Scenes::FindFirst<PerkSelectionView>()->Click();
        }
        Stats().TakeDamage(1);
    }
    static std::string Pay() {
        std::string text;
        for (const auto id : {ItemNames::BlueCoins, ItemNames::GreenCoins, ItemNames::Diamonds}) {
            // Wallet and pending rewards are added up, since one history may have been paid
            // earlier than another: 30 held and 20 pending count the same as 50 held.
            double amount = GetWallet()->GetAmount(id);
            for (const PendingReward& reward : GetItemService()->Reward().GetPendingRewards())
                if (reward.Id == id) amount += reward.Amount;
            text += fmt::format("{} {}\n", NameOf(id), amount);
        }
        return text;
    }
    // What the player finds in each shop, before and after a reroll, and at the end.
    std::vector<std::string> PlayRun(History history) {
        Begin(history);
        const bool isInterrupted = history == History::Interruptions;
        std::vector<std::string> found;
        const int fights = GameProgressManager::Instance()->FightCount();
        for (int fight = 0; fight < fights; ++fight) {
            ReachShopOf(fight);
            // Fights 1, 3, 5 are interrupted on arrival in the shop, 2, 6, 10 after the purchase
            // and 2, 5, 8 during the fight. Fight 2 is thus resumed twice.
            if (isInterrupted && fight % 2 == 1) GoOn();
            found.push_back(Workshop());
            Random::Shared().Seed(1);
            PurchaseShopController::OpenShop()->RerollButton()->TryReroll();
            found.push_back(Workshop());
            BuyOne();
            Play(0.5);
            if (isInterrupted && fight % 4 == 2) GoOn();
            found.push_back(Workshop());
            BeginFight();
            if (isInterrupted && fight % 3 == 2) {
                GoOn();
                // A resumed run is back before the fight, so the fight is begun anew, with the
                // same seed.
                BeginFight();
            }
            Run().CheatWinWave(1);
        }
        StepUntil([] { return GameStateManager::Instance()->CurrentGameState() == GameState::WinGame; });
        found.push_back(Pay());
        return found;
    }
};
INSTANTIATE_TEST_SUITE_P(, ResumedRunTest,
                         testing::Values(GameplayMode::Default, GameplayMode::Boss, GameplayMode::Tower));

TEST_P(ResumedRunTest, ARunIsTheSameWhateverHasHappenedBeforeOrBetween) {
    const auto usual = PlayRun(History::None);
    for (const History history : {History::Interruptions, History::AnotherRun}) {
        const auto found = PlayRun(history);
        ASSERT_EQ(found.size(), usual.size());
        // Each fight adds three texts and the pay comes last. Entry 7 is therefore fight 2 after
        // its reroll, as 7 = 2 * 3 + 1.
        for (std::size_t i = 0; i < usual.size(); ++i)
            EXPECT_EQ(found[i], usual[i]) << i << " with " << static_cast<int>(history);
    }
}

}  // namespace
}  // namespace ombrik
