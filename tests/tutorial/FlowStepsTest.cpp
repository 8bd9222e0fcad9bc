/*
 * Checks lobby steps that guide or reward the player, and above all those that report progress to
 * a funnel. The fixture allows tracking, enables the quests and switches the remote configuration
 * on before a test plays its lessons. What was sent is read from the records of the local backend
 * through Funnel, which hands out each record once, so a test can check one action after another.
 * Some events are raised directly on the services instead of going through the whole interface.
 */
#include "collection/deck/DeckScreen.h"
#include "collection/gears/GearSlotView.h"
#include "collection/gears/GearView.h"
#include "collection/reveal/GachaScreen.h"
#include "collection/reveal/SummonScreen.h"
#include "common/config/FirstTimeExperience.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/gears/GearService.h"
#include "platform/content/Assets.h"
#include "platform/system/Preferences.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/controls/Button.h"
#include "progression/quests/ActivityService.h"
#include "progression/quests/QuestSO.h"
#include "progression/quests/views/QuestPopup.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/LocalGrindleBackend.h"
#include "tests/tutorial/LobbySteps.h"
#include "tutorial/MigrationValues.h"
#include "tutorial/TutorialText.h"
#include "tutorial/pointing/TutorialInputInterceptor.h"
#include "tutorial/selectors/GearViewSelectors.h"

namespace ombrik {
namespace {

using testing::ElementsAre;

class FlowStepsTest : public LobbyStepsTest {
protected:
    FlowStepsTest() {
        Preferences::SetInt("Cheat_AllowFunnelTracking", 1);
        GetActivityService()->EnableQuests();
        GetRemoteConfiguration<ABTestingFTUE>()->Activate = true;
    }
    // The funnel steps that were sent since the last call.
    std::vector<std::string> Funnel() {
        std::vector<std::string> steps;
        const auto& records = static_cast<LocalGrindleBackend&>(Grindle::Backend()).Records();
        // The position is a member and outlives the call: a second call without new records
        // returns an empty list. Records of other kinds are passed over but still counted as seen.
        for (; _seen < records.size(); ++_seen) {
            if (records[_seen].Kind == "funnel") steps.push_back(records[_seen].Properties.ToText());
        }
        return steps;
    }

private:
    std::size_t _seen = 0;
};

TEST_F(FlowStepsTest, TheFirstRewardThatWaitsIsClaimedOnItsPage) {
    // No reward is waiting yet, so the condition has to skip the inner step; otherwise the lesson
    // would wait for a click that nobody makes.
    Play(
        R"([{"ConditionalStep": {"condition": "PendingQuestStepCondition", "steps": ["ForceToClaimQuest"]}}])");
    for (const auto group : {QuestGroupType::Weekly, QuestGroupType::Daily}) {
        const auto quests = GetActivityService()->GetActiveQuestGroupNoRefresh(group)->Quests;
        // Adding the whole goal completes the quest but doesn't claim it, which is the state that
        // the lesson looks for.
        quests[1]->AddProgression(quests[1]->GoalAmount);
        // Drops what earlier rounds sent. The list of completed steps is cleared next, so that the
        // second group can report the same two steps again.
        Funnel();
        GetData<GameVariables>()->CompletedTutorialFunnelSteps.clear();
        Begin(R"(["ForceToClaimQuest"])");
        Popup::New<QuestPopup>();
        ASSERT_TRUE(StepUntil([&] { return system->InputInterceptor()->HasTarget(); }));
        // The click goes to whichever button the lesson chose, so the check of quests[1] also
        // proves that it pointed at the right reward.
        EventSystem::Click(system->InputInterceptor()->GetCurrentTarget()->Owner());
        EXPECT_TRUE(StepUntil([&] { return IsOver(); }));
        EXPECT_TRUE(quests[1]->HasBeenClaimed()) << NameOf(group);
        const std::string id = quests[1]->ID;
        EXPECT_THAT(Funnel(),
                    ElementsAre(R"({"quest_id":")" + id + R"(","step":"quest_complete"})",
                                R"({"quest_id":")" + id + R"(","step":"click_quest_claim_button"})"));
        Popup::TryGetActive<QuestPopup>()->Close();
        StepUntil([] { return PopupSystem::Current()->IsEmpty(); });
    }
}

TEST_F(FlowStepsTest, PlayersOfAnOlderGameGetTheirStrengthFromThere) {
    Play(R"([{"SetMigrationTutorial": true}, "SetMigrationValueInStack"])");
    const auto values = system->PeekData<MigrationValues>();
    // The smaller of the two is at least 1 only if both are, so one check covers them.
    EXPECT_GE(std::min(values.EpicLevel, values.LegendaryRank), 1);  // the table contains 0
    MigrationValues strong;
    strong.CommonRank = 3;
    strong.CommonLevel = 2;
    // Put on the stack by hand, because the next lesson takes the values from there and not from
    // the table.
    system->PushData(strong);
    Play(R"([{"EnsureSpecificGearsInInventory": ["GearCaveman"]}, "SetDeckGearRankAndLevelFromStack"])");
    for (const auto& gear : GetGearService()->Inventory()) {
        // Rank and level are packed into one number: rank 3 and level 2 give 3 * 10 + 2 = 32. The
        // lesson above makes sure that the gear is in the inventory, or the loop would check
        // nothing.
        if (gear->Id() == ItemNames::GearCaveman) EXPECT_EQ(gear->Rank() * 10 + gear->Level(), 32);
    }
}

TEST_F(FlowStepsTest, StepsOfFunnelsAreSentWithWhatHappened) {
    Play(
        R"([{"SendTrackAnalytic": {"funnelName": "f", "stepName": "number", "parameterName": "n", "parameterType": "Int"}},
             {"SendTrackAnalytic": {"funnelName": "f", "stepName": "plain"}},
             {"SendTrackAnalytic": {"funnelName": "g", "stepName": "plain"}}, "SendDeckInventoryStatus",
             "UnequipAllGears", {"SendDeckEquippedStatus": {"funnelName": "f", "eventName": "deck"}},
             {"SendTrackIfDummyUsage": {"funnelName": "f", "stepName": "dummy"}}])");
    // Seven steps leave three records. The number is 0 as none was supplied, "plain" appears once
    // although two funnels send it, and the gear name is empty because the deck was cleared
    // before. The dummy step waits for a feeding.
    EXPECT_THAT(Funnel(), ElementsAre(R"({"n":0,"step":"number"})", R"({"step":"plain"})",
                                      R"({"gear_name":"","step":"deck"})"));

    // This step listens even after the lesson: the first dummy that is fed is reported.
    Play(R"([{"EnsureSpecificGearsInInventory": ["GearDummy", "GearRock", "GearFire"]}])");
    std::map<ItemNames, std::shared_ptr<Gear>> gears;
    for (const auto& gear : GetGearService()->Inventory()) gears[gear->Id()] = gear;
    const auto& fed = GetGearService()->UpgradeSystem().onFeedGear;
    // A meal without a dummy must not be reported, nor use up the one report that the step has to
    // give.
    fed.Raise(gears.at(ItemNames::GearRock), {gears.at(ItemNames::GearFire)});
    EXPECT_THAT(Funnel(), testing::IsEmpty());
    for (int meal = 0; meal < 2; ++meal)
        fed.Raise(gears.at(ItemNames::GearRock), {gears.at(ItemNames::GearDummy)});
    // Two meals give one record, and it names the gear that was fed, not the dummy that it ate.
    EXPECT_THAT(Funnel(), ElementsAre(R"({"gear_name":"GearRock","step":"dummy"})"));
}

TEST_F(FlowStepsTest, TheFirstSummonAndTheGearThatIsToGrowAreSent) {
    Play(R"([{"SimulateClickOnTab": "Gacha"},
             {"InitializeGachaRewardsAnalytics": {"funnelName": "f", "stepName": "summon"}}])");
    const auto gears = GetGearService()->ClaimWithoutAdd(Assets::Load<ItemSO>("items/Gears/Rock"), 2);
    for (int summon = 0; summon < 2; ++summon)
        GetMainMenuSubScreen<GachaScreen>()->CurrentScreen()->OnSummoned.Raise(gears);
    // Both gears of the first summon stand in one record, separated by a comma. The second summon
    // adds nothing.
    EXPECT_THAT(Funnel(), ElementsAre(R"({"gear_name":"GearRock,GearRock","step":"summon"})"));

    // No gear is open for an upgrade yet, so the last step gives up after its 0.1 seconds. Its
    // name must not turn up in the funnel below.
    Play(R"([{"AddAndEquipGears": {"gearsToEquip": [{"gear": "items/Gears/Caveman", "quantity": 1}]}},
             {"SimulateClickOnTab": "Deck"}, {"SendGearUpgradeLevel": {"stepName": "never", "timeout": 0.1}}])");
    const auto deck = FTUE::FindDeckScreen();
    // The first slot holds the gear that was just equipped. It is selected before the popup opens,
    // so that both steps find a gear whose level they can send.
    deck->Slots()[0]->View->Select();
    deck->OpenUpgradePopupByModule(false);
    Play(R"([{"SendGearUpgradeLevel": {"funnelName": "f", "stepName": "feeds"}},
             {"SendGearUpgradeLevelV2": {"funnelName": "f", "stepName": "panel"}}])");
    EXPECT_THAT(Funnel(),
                ElementsAre(R"({"gear_lvl":1,"step":"feeds"})", R"({"gear_lvl":1,"step":"panel"})"));
}

TEST_F(FlowStepsTest, TextsAreWrittenOutOrTranslated) {
    // The same key goes in twice, and the type alone decides whether it is kept as written or
    // looked up.
    EXPECT_EQ(TutorialText::Resolve(TextType::Plain, "l_shop"), "l_shop");
    EXPECT_EQ(TutorialText::Resolve(TextType::Localized, "l_shop"), "Shop");
}

}  // namespace
}  // namespace ombrik
