// The small tools of developers.

#include "board/modules/GearMergeModule.h"
#include "board/modules/GearPurchaseModule.h"
#include "debug/tools/EditorMenuChapterSelectionController.h"
#include "debug/tools/GearShopCheat.h"
#include "debug/tools/QuestCheats.h"
#include "framework/screens/UIManager.h"
#include "items/gears/GearService.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "progression/quests/QuestSO.h"
#include "progression/quests/views/QuestItem.h"
#include "run/generation/ChaptersProgressionSettings.h"
#include "run/generation/ProgressService.h"
#include "sdk_bridge/AccessProcess.h"
#include "tests/Board.h"
#include "tests/Content.h"

namespace ombrik {
namespace {

using ShelfTest = BoardTest;

TEST_F(ShelfTest, HasAlwaysAnotherGearAndIsFilledAnewWithEachGrant) {
    AccessProcess::Trust();
    const auto canvas = MakeObject(R"({"Canvas": {}})");
    const auto shelf = Instantiate(Assets::Load<GearShopCheat>("debug/GearShelf"), canvas);
    const auto count = [] {
        // Waits first, so that slots made or destroyed by the step before are settled when
        // counted.
        Wait(0.1);
        return Scenes::FindAll<GearSlotCheat>(true).size();
    };
    const auto kinds = count();
    EXPECT_GT(kinds, 40u);
    // Picks a row whose gear has more than one tier, since expanding another would show no
    // difference.
    const auto row = *std::ranges::find_if(shelf->Rows(), [](const auto& each) {
        return each && each->Tiles().front()->Gear->MergeModule().GetAvailableTiers().size() > 1;
    });
    const auto slot = row->Tiles().front();
    const auto gear = slot->Gear;
    // Taking the gear to a peg empties its slot. The gear must cost nothing there, and the slot
    // must hold a new one of the same kind, so the shelf can be used again.
    gear->SetCurrentGearHolder(Board().AllPegs[{1, 1}]);
    Wait(0.1);
    EXPECT_EQ(GearAt(1, 1), gear);
    EXPECT_EQ(gear->PurchaseModule().CurrentCost(), 0);
    EXPECT_NE(slot->Gear, gear);
    EXPECT_EQ(slot->Gear->ScriptableGear, gear->ScriptableGear);

    // Expanded, the row has one tile per available tier, the last tile holding the last tier;
    // folding returns to the former number of slots.
    shelf->OnExpandToggleChanged(true);
    const auto tiers = gear->MergeModule().GetAvailableTiers();
    ASSERT_EQ(row->Tiles().size(), tiers.size());
    EXPECT_EQ(row->Tiles().back()->Gear->MergeModule().MergeTier(), tiers.back());
    shelf->OnExpandToggleChanged(false);
    EXPECT_EQ(count(), kinds);

    const auto gears = Scenes::FindAll<GearController>(true).size();
    // Losing and regaining access fills the shelf anew. Equal counts show that no gears of the old
    // filling are left over.
    AccessProcess::SetAccess(false);
    AccessProcess::SetAccess(true);
    EXPECT_EQ(count(), kinds);
    EXPECT_EQ(Scenes::FindAll<GearController>(true).size(), gears);
    DestroyNow(shelf->Owner());
    Wait(0.1);
    // Each slot holds one gear, which goes with the shelf, while the gear on the peg stays. With
    // 41 slots and that one gear, 42 become 1.
    EXPECT_EQ(Scenes::FindAll<GearController>(true).size(), gears - kinds);
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

class SmallToolsTest : public GameTest {
protected:
    SmallToolsTest() { AccessProcess::Trust(); }
};

TEST_F(SmallToolsTest, AQuestMovesOnByAQuarter) {
    const auto row = Instantiate(Assets::Load<QuestItem>("quests/views/Row"), UIManager::Instance()->Owner());
    row->Owner()->SetActive(true);
    const auto buttons = row->Owner()->GetComponentInChildren<QuestsCheat>();
    ASSERT_TRUE(buttons);
    // A quarter of 20 is 5. A quarter of 3 is 0.75 and must count as 1, so that a small quest
    // moves at all.
    for (const auto& [goal, quarter] : {std::pair(3, 1), {20, 5}}) {
        const auto quest = Assets::Create<QuestSO>();
        quest->ID = "Trial" + std::to_string(goal);
        quest->GoalAmount = goal;
        row->Fill(quest);
        buttons->Add25PercentXp();
        EXPECT_EQ(quest->GetProgression(), quarter);
        buttons->ResetQuest();
        EXPECT_EQ(quest->GetProgression(), 0);
    }
}

TEST_F(SmallToolsTest, TheChosenChapterHasItsOwnNumberInEveryRound) {
    const auto chooser =
        Instantiate(Assets::Load<EditorMenuChapterSelectionController>("debug/ChapterChooser"),
                    UIManager::Instance()->Owner());
    Engine::Step(0.1);
    // Searched anew at each call, because choosing a chapter replaces the buttons by those of its
    // levels.
    const auto buttons = [&] { return chooser->Owner()->GetComponentsInChildren<ButtonListener>(); };
    const auto campaign = CurrentChaptersProgression();
    EXPECT_EQ(static_cast<int>(buttons().size()), campaign->TotalChapters());
    // Puts the save into the second round. The choice must go back to the first: OverScene falls
    // to 0, and the tracking number is the index of chapter 1, level 2 without TotalLevels added.
    GetData<GameParams>()->OverScene = campaign->TotalChapters();
    buttons()[1]->OnPointerClick({});
    Engine::Step(0.1);
    EXPECT_EQ(static_cast<int>(buttons().size()), campaign->Chapters[1]->LevelCount());
    buttons()[2]->OnPointerClick({});
    EXPECT_EQ(GetData<GameParams>()->SceneOn, 1);
    EXPECT_EQ(GetData<GameParams>()->OverScene, 0);
    EXPECT_EQ(GetData<GameVariables>()->Level, 2);
    EXPECT_EQ(GetData<GameParams>()->AnalyticsTracking, campaign->GetIndexForChapter(1, 2));
    EXPECT_TRUE(NakamaManager::ReloadingGame());
}

}  // namespace
}  // namespace ombrik
