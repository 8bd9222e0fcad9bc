/*
 * Plays whole lessons in the lobby as a player would and checks that they end, and what they leave
 * behind. Learn starts a lesson and then follows its dialogs and fingers through FollowFinger,
 * tapping by itself when there is nothing to follow. Other tests first change the player's gears,
 * timers or experiments, to see that a lesson adapts to them or has nothing left to say.
 */
#include "actions/blessings/BlessingsService.h"
#include "collection/reveal/SummonAnimationPopup.h"
#include "collection/skilltree/SkillTreeManager.h"
#include "commerce/CurrencyFreebieController.h"
#include "common/config/FirstTimeExperience.h"
#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/config/Economy.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "items/rewards/RewardSystem.h"
#include "persistence/records/BlessingData.h"
#include "persistence/timers/Timer.h"
#include "platform/content/Assets.h"
#include "platform/draw/Display.h"
#include "platform/input/Input.h"
#include "progression/locks/FeatureUnlockedPopup.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "tests/tutorial/Follower.h"
#include "tests/tutorial/LobbySteps.h"
#include "tutorial/pointing/TutorialInputInterceptor.h"

namespace ombrik {
namespace {

class LearnerTest : public LobbyStepsTest {
protected:
    // Plays a lesson by following it. If there is nothing to follow, taps somewhere.
    void Learn(const char* lesson) {
        Begin(Instantiate(Assets::Load<Tutorial>(lesson)));
        constexpr int patience = 90;  // frames
        int taps = 0;
        // Gives up after 7200 frames, which is 120 seconds of game time, so a lesson that is stuck
        // fails instead of hanging.
        for (int frame = 0, idle = 0; !IsOver() && frame < 60 * 120; ++frame) {
            Engine::Step(1.0 / 60);
            // Acts only on every 20th frame, three times a second, so that the game can react
            // between two taps.
            if (frame % 20 != 0) continue;
            idle = FollowFinger() ? 0 : idle + 20;
            // The idle time grows in steps of 20, so 80 is still too little and the fifth check in
            // a row without anything to follow, at 100, leads to a tap.
            if (idle < patience) continue;
            idle = 0;
            // If the lesson allows a button without pointing at it, that button is tapped rather
            // than some place on the screen.
            const auto armed = system->InputInterceptor()->GetCurrentTarget();
            // By turns the area where popups have their buttons, at different heights, and a place beside popups.
            const Vec2 somewhere =
                ++taps % 2 ? Vec2{0.5f, 0.12f + 0.04f * static_cast<float>(taps / 2 % 6)} : Vec2{0.02f, 0.5f};
            // The places are fractions of the display. Tap 1 is at height 0.12, tap 3 at 0.16 and
            // so on up to 0.32 at tap 11, and tap 13 starts again at 0.12. Even taps go to the
            // left edge.
            Input::Tap(armed ? PlaceOnScreen(*armed->Owner())
                             : Vec2{somewhere.X * Display::Size().X, somewhere.Y * Display::Size().Y});
        }
        // Names the step in which the lesson is stuck.
        EXPECT_TRUE(IsOver()) << CurrentStep();
        EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
    }
};

class LobbyLessonsTest : public LearnerTest, public testing::WithParamInterface<const char*> {};

TEST_P(LobbyLessonsTest, RunsToItsEndForWhoeverFollowsIt) { Learn(GetParam()); }

INSTANTIATE_TEST_SUITE_P(Lessons, LobbyLessonsTest,
                         testing::Values("tutorial/lessons/Deck", "tutorial/lessons/Summon",
                                         "tutorial/lessons/LevelUp", "tutorial/lessons/SkillTree",
                                         "tutorial/lessons/SpecialSummon", "gallery/SpareSteps"),
                         [](const auto& info) {
                             // Test names can't contain slashes, so only the part after the last
                             // one is used: "tutorial/lessons/Deck" becomes "Deck".
                             const std::string path = info.param;
                             return path.substr(path.rfind('/') + 1);
                         });

TEST_F(LearnerTest, WhoTapsAllTheTimeIsNotToldOfACardThatHasGone) {
    Begin(Instantiate(Assets::Load<Tutorial>("tutorial/lessons/Summon")));
    const std::string welcome = Localization::GetTranslation("l_lesson_summoned");
    // The condition also plays: while the reveal is open it taps low on the screen without pause,
    // otherwise it follows the lesson. Before that it checks that the welcome is shown only while
    // the reveal is still there.
    const auto isOver = StepUntil([&] {
        const auto reveal = Popup::TryGetActive<SummonAnimationPopup>();
        const auto dialog = system->UI()->Dialog();
        if (dialog->Owner()->IsActive() && dialog->GetText() == welcome) EXPECT_TRUE(reveal);
        if (reveal)
            Input::Tap({Display::Size().X * 0.5f, Display::Size().Y * 0.1f});
        else
            FollowFinger();
        return IsOver();
    });
    EXPECT_TRUE(isOver) << CurrentStep();
}

// The gear of the first summon comes just before that lesson, and many bring it at once.
TEST_F(LearnerTest, TheMealIsForTheDeckWhoeverIsInIt) {
    GetItemService()->Reward().Claim(ItemNames::GearViking, 1, TransactionLocation::Freebies);
    auto& gears = *GetGearService();
    // The Viking just claimed is the last gear outside the deck. It takes the Caveman's place, so
    // the lesson meets a deck it can't know beforehand.
    const auto viking = gears.Unequipped().back();
    gears.Deckbuilding().Swap(viking, gears.Deckbuilding().FindEquipedIndexById(ItemNames::GearCaveman));
    Learn("tutorial/lessons/LevelUp");
    // The deck's new member was levelled up, so the lesson isn't bound to the Caveman.
    EXPECT_GT(viking->Level(), 1);
}

TEST_F(LearnerTest, WithExperienceCardsNobodyIsToldOfAMeal) {
    GetRemoteConfiguration<GearGxpUpgradeSystem>()->Activate = true;
    Learn("tutorial/lessons/LevelUp");
    const auto& gears = GetGearService()->Inventory();
    // The lesson still has to teach levelling up with the cards, but without handing out a dummy
    // as food.
    EXPECT_TRUE(std::ranges::any_of(gears, [](const auto& gear) { return gear->Level() > 1; }));
    EXPECT_TRUE(std::ranges::none_of(gears, [](const auto& gear) { return gear->IsDummy(); }));

    // Even a player who gets a dummy some other way must not end up with the text about feeding
    // it.
    GetItemService()->Reward().Claim(ItemNames::GearDummy, 1, TransactionLocation::Packs);
    Learn("tutorial/lessons/Dummy");
    EXPECT_NE(system->UI()->Dialog()->GetText(), Localization::GetTranslation("l_lesson_dummy"));
}

// Nor is anything said that isn't true any more when the game was closed in the middle of a lesson.
TEST_F(LearnerTest, WhoeverHasDoneItByHimselfHasHadTheLesson) {
    auto& gears = *GetGearService();
    // These lines do beforehand what the lessons teach: a level, a new gear, a skill and a running
    // timer for the free currency.
    gears.UpgradeSystem().LevelUpGear(*gears.Inventory()[0], 1);
    GetItemService()->Reward().Claim(ItemNames::GearViking, 1, TransactionLocation::Freebies);
    SkillTreeManager::Instance()->PurchaseLastSkillInColumn(0, RowType::Normal);
    Timer::New(3600, CurrencyFreebieController::TypeTimerKeys.begin()->second);
    ASSERT_FALSE(gears.Deckbuilding().IsDeckNotCompleted());
    // Taken after the preparations, so that only what the lessons give or take would show.
    const double coins = GetWallet()->GetAmount(ItemNames::BlueCoins);
    for (const char* lesson : {"Dummy", "LevelUp", "Summon", "SkillTree", "Shop"}) {
        Begin(Instantiate(Assets::Load<Tutorial>(std::string("tutorial/lessons/") + lesson)));
        EXPECT_TRUE(StepUntil([this] { return IsOver(); })) << lesson << " waits in " << CurrentStep();
        // The dialog's text is still empty after each lesson, so none of them has said anything.
        EXPECT_EQ(system->UI()->Dialog()->GetText(), "") << lesson;
    }
    EXPECT_EQ(GetWallet()->GetAmount(ItemNames::BlueCoins), coins) << "they pay for what he is shown";
}

TEST_F(LearnerTest, BlessingsAreGivenThatAreNotAtWorkYet) {
    GetFeatureUnlockerService()->Unlock("BlessingsUnlockDisplay");
    const auto test = GetRemoteConfiguration<ABTestingFTUE>();
    test->BlessingsActive = true;
    test->FreeBlessings = {BlessingType::Speed, BlessingType::Health};
    const auto blessings = GetBlessingsService();
    // Speed is at work before the lesson starts, which leaves Health as the only free blessing
    // still to be given.
    blessings->ActivateBlessing(blessings->GetBlessingData(BlessingType::Speed));
    Learn("tutorial/lessons/Blessings");
    EXPECT_TRUE(blessings->GetBlessingData(BlessingType::Health).IsActive());
    // Currency isn't among the free blessings, so the lesson must leave it alone.
    EXPECT_FALSE(blessings->GetBlessingData(BlessingType::Currency).IsActive());
}

}  // namespace
}  // namespace ombrik
