/*
 * Plays the chest lessons in the lobby and checks what they leave behind in the chest service, the
 * fights of the run and the interface. The fixture sets the player's data first and then brings
 * the chests and their view up to date. A lesson is given as JSON: Play is used where it should
 * end by itself, while Begin leaves it running, so that Press can click the button at which the
 * input interceptor points. Later checks in a test build on the state that its earlier lessons
 * made.
 */
#include "items/currencies/CurrencySO.h"
#include "items/definitions/ScriptableTroop.h"
#include "items/gears/GearService.h"
#include "lobby/PreGameRootCanvasController.h"
#include "persistence/local/SaveGameService.h"
#include "platform/ui/ElementFrame.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Image.h"
#include "platform/ui/controls/Button.h"
#include "progression/chests/DailyChestPopup.h"
#include "progression/chests/DailyChestSlotView.h"
#include "progression/chests/DailyChestView.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/generation/FightDetail.h"
#include "run/rules/GameplayService.h"
#include "tests/tutorial/LobbySteps.h"
#include "tutorial/pointing/TutorialInputInterceptor.h"
#include "tutorial/pointing/TutorialTargetRegistry.h"

namespace ombrik {
namespace {

using testing::ElementsAre;
using enum ChestUpgradeStatus;

// The lobby at the moment when the chests are unlocked.
class ChestStepsTest : public LobbyStepsTest {
protected:
    ChestStepsTest() {
        GetData<GameParams>()->SceneOn = 1;
        GetData<GameVariables>()->Level = 1;
        chests->Refresh();
        TutorialTargetRegistry::Instance()->GetTarget<DailyChestView>("UIDailyChest")->Initialize();
    }
    // Presses the button at which the lesson points.
    void Press() {
        // The target is remembered before the click, and the wait afterwards ends when the
        // interceptor points elsewhere or at nothing. Without that wait, a second call could press
        // the same button again.
        const auto interceptor = system->InputInterceptor();
        ASSERT_TRUE(StepUntil([&] { return interceptor->HasTarget(); }));
        const auto button = interceptor->GetCurrentTarget();
        EventSystem::Click(button->Owner());
        StepUntil([&] { return interceptor->GetCurrentTarget() != button; });
    }

    Ref<DailyChestService> chests = GetDailyChestService();
};

TEST_F(ChestStepsTest, TheRunBeforeTheFirstChestIsPrepared) {
    const auto& fights = GameProgressManager::Instance()->AllFights();
    // Copied as a number, because the lesson changes the power inside the same fights to which the
    // reference leads.
    const double before = fights[0]->Enemies.at(0).Power;
    Play(R"([{"DailyChestUnlockLevelStep": {"bossToForce": "battle/troops/WolfBoss", "gemOverride": 3}}])");
    EXPECT_FALSE(TutorialTargetRegistry::Instance()->GetTarget("UIDailyChest"));
    EXPECT_EQ(GameProgressManager::Instance()->HasEliteFight(), fights.back()->Structure);
    EXPECT_EQ(chests->GetUpgradeChestCurrencyReward().Amount, 3);
    const auto home = GetMainMenuSubScreen<PreGameRootCanvasController>()->Owner();
    EXPECT_EQ(home->FindBelow("EliteFightIcon")->GetComponent<Image>()->Sprite(),
              fights.back()->Structure->HeadSprite);
    EXPECT_FLOAT_EQ(fights[0]->Enemies.at(0).Power, before * 0.75);
    // The reduction must survive a recalculation without being applied twice: a power of 100 has
    // to stay at 75 and not drop to 56.25.
    GameProgressManager::Instance()->RecalculateFightPower(*CurrentMode());  // as "Play" does
    EXPECT_FLOAT_EQ(fights[0]->Enemies.at(0).Power, before * 0.75);
}

TEST_F(ChestStepsTest, EachUpgradeGoesAsTheLessonWants) {
    const auto slots = TutorialTargetRegistry::Instance()->GetTarget<DailyChestView>("UIDailyChest")->Owner();
    // Casts a ray through the middle of the first slot and accepts a hit on anything below the
    // chest view, so it tells whether the slots can be touched and not merely whether they exist.
    const auto areInReach = [&] {
        const auto slot = slots->GetComponentInChildren<DailyChestSlotView>()->Owner();
        return std::ranges::any_of(EventSystem::RaycastAll(ElementFrame::MiddleOnScreen(*slot)),
                                   [&](const auto& hit) { return hit->IsBelow(*slots); });
    };
    EXPECT_FALSE(areInReach()) << "nobody sees them yet";
    Play(R"(["DailyChestUnlockStep"])");
    EXPECT_TRUE(chests->IsUnlocked());
    EXPECT_TRUE(areInReach());
    // The first slot was used today, so the chest stands in the second one.
    chests->OpenChest(0, TransactionLocation::DailyChestOpen);
    StepUntil([] { return PopupSystem::Current()->IsEmpty(); });
    chests->EnsureHasChest();
    ASSERT_EQ(chests->GetFirstChest(), 1);
    chests->Settings().UpgradeCurrency->Add(5);

    // A rate of 1 makes the first upgrade certain to succeed and a rate of 0 makes the second
    // certain to fail. That gives Succeed, Fail in the statuses below, with the other two still
    // None.
    Begin(R"([{"DailyChestUpgradeStep": {"upgradeRateOverrides": [1, 0]}}, "DailyChestOpenStep"])");
    for (int press = 0; press < 3; ++press) Press();  // opens the chest, and upgrades it twice
    ASSERT_TRUE(StepUntil([&] { return system->InputInterceptor()->HasTarget(); }));
    // An answer of -1 means that no override was left in force when the lesson had finished its
    // upgrades.
    EXPECT_EQ(chests->SetOverrideUpgradeRate(-1), -1);
    EXPECT_THAT(chests->Slots()[1].UpgradeStatuses, ElementsAre(Succeed, Fail, None, None));
    EXPECT_EQ(chests->Settings().UpgradeCurrency->Amount(), 3)
        << "the player keeps what the lesson didn't need";
    Press();
    EXPECT_TRUE(StepUntil([&] { return IsOver(); }));
    EXPECT_EQ(chests->Slots()[1].Status, SlotStatus::Consumed);
    EXPECT_TRUE(
        slots->GetComponentsInChildren<DailyChestSlotView>().at(1)->Owner()->Find("Consumed")->IsActive());
    Play(R"(["DailyChestUpgradeStep"])");  // without a chest the step ends at once
}

TEST_F(ChestStepsTest, ALessonThatIsBrokenOffLeavesNoCertainUpgrades) {
    Play(R"(["DailyChestUnlockStep"])");
    Begin(R"(["DailyChestUpgradeStep"])");
    Press();
    // Waiting for the next target makes sure that the step is in the midst of its work when it is
    // broken off.
    ASSERT_TRUE(StepUntil([&] { return system->InputInterceptor()->HasTarget(); }));
    BreakOff();
    EXPECT_EQ(chests->SetOverrideUpgradeRate(-1), -1);
}

}  // namespace
}  // namespace ombrik
