/*
 * Wins the next level of the campaign or of a boss and compares what the lobby displayed
 * beforehand with the rewards that are then pending. Both sides are reduced to a map from item to
 * formatted amount, so a page and a payout can be compared directly, rounding included. Pages are
 * read before Win() runs, because a win moves on the progress they display. Another test walks
 * through a whole round of the campaign and holds the promise of a chapter chest against the count
 * of pending chests.
 */
#include <map>

#include "common/localization/Localization.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/widgets/UIProgressBar.h"
#include "items/ItemSO.h"
#include "items/ItemService.h"
#include "items/NumberExtension.h"
#include "items/rewards/RewardSystem.h"
#include "items/views/RewardView.h"
#include "lobby/MainMenu.h"
#include "lobby/bosses/BossBattleDisplayController.h"
#include "lobby/bosses/BossModeChapterSelectionScreen.h"
#include "lobby/chests/ChestView.h"
#include "lobby/notices/ResumeRunPopup.h"
#include "lobby/rewards/ChestRewardPopup.h"
#include "lobby/rewards/MenuRewardView.h"
#include "modes/boss/BossModeService.h"
#include "persistence/local/SaveGameService.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/ui/Text.h"
#include "run/bookkeeping/ChapterRewardsManager.h"
#include "run/generation/ChaptersProgressionSettings.h"
#include "run/generation/ProgressService.h"
#include "run/rules/GameplayService.h"
#include "tests/run/Variant.h"

namespace ombrik {
namespace {

using testing::IsSupersetOf;

// What pages show of the next victory's pay is held against what that then gives.
class PromisesTest : public VariantTest {
protected:
    using Rewards = std::map<ItemNames, std::string>;  // with amounts as players read them

    // Collects the text on screen rather than the amount behind it, so a wrong format fails as
    // well as a wrong number. The map holds one text per item: if two views below the page show
    // the same item, the later one replaces the earlier.
    static Rewards ShownBelow(const Ref<SceneObject>& page) {
        Rewards shown;
        for (const auto& view : page->GetComponentsInChildren<RewardView>(true)) {
            const auto item = view->ItemView()->ItemSO();  // none for a feature that opens
            if (item) shown[item->Id] = view->Owner()->FindBelow("Amount")->GetComponent<Text>()->GetText();
        }
        return shown;
    }
    // Opens the popup just long enough to read it. The texts are copied into the map, so the
    // result stays valid after Close().
    static Rewards ShownByQuestion() {
        const auto popup = Popup::New<ResumeRunPopup>()
                               .OnOpen([](ResumeRunPopup& opened) { opened.Initialize({}, {}, {}); })
                               .Build();
        const auto shown = ShownBelow(popup->Owner());
        popup->Close();
        return shown;
    }
    // Wins the next level of the present mode.
    static Rewards Win() {
        const auto mode = CurrentMode();
        mode->OnWinFight();
        // The module is used without a check, so the present mode has to have one.
        mode->TryGetModuleOfType<IRewardModeModule>()->GivePendingRewards(1);
        Rewards paid;
        // The whole pending list is read, so anything left pending before the win would be counted
        // as its pay. Amounts go through the same kind of formatting as the pages use, since the
        // comparison is between texts.
        for (const auto& reward : GetItemService()->Reward().GetPendingRewards())
            paid[reward.Id] = NumberExtension::Format(reward.Amount, 1);
        return paid;
    }
};

TEST_F(PromisesTest, LevelsAndChaptersPayWhatTheLobbyShows) {
    Start();
    GetData<GameVariables>()->FirstTutorial = true;
    LeaveRun();
    GetData<GameVariables>()->Level = 2;
    GetData<GameParams>()->SceneOn = 2;
    GetData<GameParams>()->AnalyticsTracking = 14;
    GetData<ChapterSave>()->ChapterRewardsClaimed = 2;
    const auto home = Scenes::FindFirst<MenuRewardView>();
    // The saves were changed directly, so the view is initialized again to show the level set
    // above.
    home->Initialize();
    const auto atHome = ShownBelow(home->Owner());
    const auto inQuestion = ShownByQuestion();
    const auto paid = Win();
    // An empty map is a subset of every other, so without this line the two checks below would
    // pass even if nothing were paid.
    EXPECT_FALSE(paid.empty());
    EXPECT_THAT(atHome, IsSupersetOf(paid));  // it also shows what the run's fights and chests give
    EXPECT_THAT(inQuestion, IsSupersetOf(paid));

    // The popup is read before the chest is counted and paid out. Here the maps must be equal: the
    // popup may neither leave out an item nor show an extra one.
    const auto chest = ShownBelow(Popup::New<ChestRewardPopup>().Build()->Owner());
    ChapterRewardsManager::Instance()->IncrementRewards();
    Rewards given;
    for (const auto& reward : ChapterRewardsManager::Instance()->PayOut())
        given[reward.Item->Id()] = NumberExtension::Format(reward.Amount, 1);
    EXPECT_EQ(chest, given);
}

TEST_F(PromisesTest, TheLastLevelOfEachChapterShowsItsChestAndLaterRoundsSaySo) {
    Start();
    GetData<GameVariables>()->FirstTutorial = true;
    LeaveRun();
    const auto home = Scenes::FindFirst<MenuRewardView>();
    const auto name = home->Owner()->FindBelow("ChapterNameText")->GetComponent<Text>();
    // A reference into the save, so it follows the wins in the loop below without being fetched
    // again.
    const int& chests = GetData<ChapterSave>()->ChapterRewardsPending;
    const int levels = CurrentChaptersProgression()->TotalLevels();
    // Runs one level past the end. With 30 levels, 0 to 29 would be the first round and 30 the
    // first level of the next, where the name must carry its extra small text.
    for (int level = 0; level <= levels; ++level) {
        SCOPED_TRACE(level);
        home->Initialize();
        // Raised between the refresh and the check, so the name has to be right after a change of
        // language too.
        Localization::LanguageChanged().Raise();
        EXPECT_EQ(name->GetText().ends_with("</size>"), level == levels) << name->GetText();
        const bool isPromised = home->Owner()->FindBelow("FinalChestContainer")->IsActive();
        const int before = chests;
        CurrentMode()->OnWinFight();
        // The bool counts as 0 or 1: a level that shows the chest must add exactly one pending
        // chest, and a level that does not must add none.
        EXPECT_EQ(chests, before + isPromised);
    }
    EXPECT_EQ(chests, CurrentChaptersProgression()->TotalChapters());
}

TEST_F(PromisesTest, BossesPayWhatTheirPagesShow) {
    Start();
    GetData<GameVariables>()->FirstTutorial = true;
    LeaveRun();
    const auto bosses = GetBossModeService();
    const auto boss = bosses->GetBossMissions().front();
    constexpr int level = 3;
    // Ten wins fill the first tier and three more lead into the second, so the next level has
    // index 3 and is shown as "Level 4 of 10".
    for (int won = 0; won < 10 + level; ++won)  // in its second tier
        bosses->ProgressionSubService().IncrementBossLevel(*boss);
    GetOpenMainMenu()->SimulateClickOnTab(TabId::Boss, true);
    const auto list = Scenes::FindFirst<BossModeChapterSelectionScreen>();
    const auto entry = list->Owner()->GetComponentInChildren<BossModeChapterSelectionButton>()->Owner();
    EXPECT_EQ(entry->FindBelow("MissionText")->GetComponent<Text>()->GetText(), "Level 4 of 10");
    const auto inList = ShownBelow(entry);
    list->OnBossChapterSelected(boss);
    Play(0.1);
    const auto page = Scenes::FindFirst<BossBattleDisplayController>()->Owner();
    const float filled = page->GetComponentInChildren<UIProgressBar>()->Progress();
    Play(0.5);
    EXPECT_EQ(page->GetComponentInChildren<UIProgressBar>()->Progress(), filled) << "no victory was just won";
    // The track is indexed from zero, so index 3 is the fourth chest, the one for the next
    // victory.
    const auto onTrack = ShownBelow(page->GetComponentsInChildren<ChestView>(true).at(level)->Owner());
    const auto withoutTrack = ShownBelow(page->FindBelow("RewardView"));
    // The question and Win() both work on the present mode, so the boss's mode has to be set up
    // before either of them.
    MainMenu::SetupBossModeForResume(boss->LevelID);
    const auto inQuestion = ShownByQuestion();
    const auto paid = Win();
    EXPECT_FALSE(paid.empty());
    // Unlike the campaign's home page, these pages must show the victory's pay and nothing else,
    // hence equality instead of a superset.
    EXPECT_EQ(inList, paid);
    EXPECT_EQ(onTrack, paid);
    EXPECT_EQ(withoutTrack, paid);
    EXPECT_EQ(inQuestion, paid);
}

}  // namespace
}  // namespace ombrik
