/*
 * Tests the steps that shape summons during a lesson: free prices, forced rewards, gears kept out
 * of the draw, and steps under conditions. The fixture opens the summon page, where the price is
 * read from the transaction on the button and not from a text. Steps run through Play or Begin,
 * and their effect is then checked in the shared state they change: the button, the inventory, the
 * save data or the log.
 */
#include "collection/reveal/GachaScreen.h"
#include "collection/reveal/SummonAnimationPopup.h"
#include "collection/reveal/SummonScreen.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/names/ItemNames.h"
#include "items/gears/GearService.h"
#include "items/prices/CurrencyTransactions.h"
#include "items/prices/Transactions.h"
#include "persistence/local/SaveGameService.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/controls/Button.h"
#include "tests/tutorial/LobbySteps.h"
#include "tutorial/pointing/TutorialTargetRegistry.h"

namespace ombrik {
namespace {

using testing::ElementsAre;

class SummonStepsTest : public LobbyStepsTest {
protected:
    SummonStepsTest() { GetMainMenuScreen()->SimulateClickOnTab(TabId::Gacha, true); }

    // The price on the button.
    static std::shared_ptr<ITransaction> Price() {
        // The button is looked up at each call, and the transaction it holds at that moment is
        // returned, so a test sees every exchange of the price.
        return TutorialTargetRegistry::Instance()
            ->GetTarget<PurchaseButton>("UISummon_X1Button")
            ->Transaction();
    }
    static bool IsFree() { return std::dynamic_pointer_cast<FreeTransaction>(Price()) != nullptr; }
};

constexpr const char* SetFree = R"([{"SetPurchaseButtonFree": {"targetID": "UISummon_X1Button"}}])";

TEST_F(SummonStepsTest, ASummonIsFreeUntilItGetsItsPriceBack) {
    const auto price = Price();
    Play(SetFree);
    EXPECT_TRUE(IsFree());
    // Played a second time on purpose: the step must not take the free price for the original one,
    // or the real price would be lost.
    Play(SetFree);
    Play(R"([{"SetPurchaseButtonFree": {"targetID": "UISummon_X1Button", "setFree": false}}])");
    // Compares the pointers: the very same transaction has to be back, not one that looks like it.
    EXPECT_EQ(Price(), price);

    // An aborted lesson restores the price.
    Begin(SetFree);
    ASSERT_TRUE(StepUntil([&] { return IsFree(); }));
    BreakOff();
    EXPECT_EQ(Price(), price);
}

TEST_F(SummonStepsTest, AForcedSummonGivesWhatTheLessonNeeds) {
    const auto& gears = GetGearService()->Inventory();
    const int before = gears.Count();
    Play(R"([{"OverrideSummonRewards": {"rewards": [{"reward": "items/Gears/Viking", "amount": 1}]}}])");
    Play(SetFree);
    // Naming the rewards gives nothing yet. The gear arrives only with the press on the button.
    EXPECT_EQ(gears.Count(), before);
    EventSystem::Click(TutorialTargetRegistry::Instance()->GetTarget("UISummon_X1Button"));
    EXPECT_EQ(gears.Count(), before + 1);
    // New gears are added at the end, so the old count is the index of the new one.
    EXPECT_EQ(gears[before]->Id(), ItemNames::GearViking);
    StepUntil([] { return bool(Popup::TryGetActive<SummonAnimationPopup>()); });
    Play(R"([{"HighlightSummonedCards": {"itemNamesToHighlight": ["GearViking"]}}])");
    EXPECT_THAT(log.Messages(LogLevel::Warning),
                testing::Not(testing::Contains(testing::HasSubstr("summoned cards"))));
}

TEST_F(SummonStepsTest, GearsAreKeptFromSummonsUntilTheyAreTakenOffTheList) {
    const auto& blacklist = GetSaveGameService()->LocalTransientSave.SummonBlacklistedGears;
    Play(R"([{"AddGearsToSummonBlacklist": {"gearsToBlacklist": ["GearRock", "GearFire", "GearRock"]}}])");
    // GearRock is named twice in the step but stands on the list once, and the order of the step
    // is kept.
    EXPECT_THAT(blacklist, ElementsAre(ItemNames::GearRock, ItemNames::GearFire));
    // GearFrost was never on the list. Taking it off has to do nothing and leave the others alone.
    Play(
        R"([{"RemoveGearsFromSummonBlacklist": {"gearsToRemoveFromBlacklist": ["GearRock", "GearFrost"]}}])");
    EXPECT_THAT(blacklist, ElementsAre(ItemNames::GearFire));
}

TEST_F(SummonStepsTest, StepsOfTheirOwnRunOnlyUnderTheirCondition) {
    // Shows whether the inner step was played by a trace it leaves: its target doesn't exist, so
    // it logs a warning. The log is cleared first, so that a warning of an earlier call doesn't
    // count.
    const auto runs = [&](const std::string& condition) {
        log.Clear();
        Play(R"([{"ConditionalStep": {"condition": )" + condition +
             R"(, "steps": [{"SetPurchaseButtonFree": {"targetID": "nowhere"}}]}}])");
        return log.Contains(LogLevel::Warning, "'nowhere' not found");
    };
    const char* never = R"("IsSpeedUpFreeStepCondition")";
    // An empty AND holds and an empty OR doesn't. The nested cases below use the empty AND as a
    // condition that is true: with `never` beside it, AND fails and OR holds.
    EXPECT_TRUE(runs(R"("ANDStepCondition")"));
    EXPECT_FALSE(runs(R"("ORStepCondition")"));
    EXPECT_FALSE(
        runs(std::string(R"({"ANDStepCondition": {"conditions": ["ANDStepCondition", )") + never + "]}}"));
    EXPECT_TRUE(
        runs(std::string(R"({"ORStepCondition": {"conditions": [)") + never + R"(, "ANDStepCondition"]}})"));
    EXPECT_TRUE(runs(R"({"BlessingsFTUEStepCondition": {"blessingsShouldBeClaimable": true}})"));
    EXPECT_FALSE(runs(R"({"BlessingsFTUEStepCondition": {}})"));
}

}  // namespace
}  // namespace ombrik
