/*
 * Runs gear steps of lessons, written as JSON, and checks what the player then owns, has equipped
 * or had to press. Steps whose result can be read right away go through Play. Lessons that wait
 * for the player are started with Begin, after the deck tab is opened, and then advanced frame by
 * frame by PressAll or StepUntil. Both work on the gear service that the fixture holds, so each
 * Play builds on what earlier ones left in the inventory.
 */
#include "collection/deck/DeckBuildingScreen.h"
#include "collection/deck/DeckScreen.h"
#include "collection/gears/GearActionView.h"
#include "collection/gears/GearSlotView.h"
#include "collection/gears/GearView.h"
#include "collection/upgrade/ILevelupScreen.h"
#include "common/names/ItemNames.h"
#include "framework/widgets/AccessControlButton.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "persistence/records/ItemSaves.h"
#include "platform/draw/Display.h"
#include "platform/input/Input.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/controls/Button.h"
#include "tests/tutorial/LobbySteps.h"
#include "tutorial/pointing/TutorialInputInterceptor.h"
#include "tutorial/pointing/TutorialUISystem.h"
#include "tutorial/selectors/GearViewSelectors.h"

namespace ombrik {
namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAre;

class GearStepsTest : public LobbyStepsTest {
protected:
    // The tests compare whole lists of gears, so whatever the player starts with has to go first.
    GearStepsTest() { Play(R"(["ClearAllInventory"])"); }

    // Keeps the order of the inventory and repeats a kind for each copy, so ElementsAre also
    // checks order and number.
    std::vector<ItemNames> Owned(bool isEquipped) const {
        std::vector<ItemNames> kinds;
        for (const auto& gear : gears->Inventory()) {
            if (gear->IsEquipped == isEquipped) kinds.push_back(gear->Id());
        }
        return kinds;
    }
    // Presses every button that the lesson allows, until it is over.
    std::vector<std::string> PressAll(FingerType finger = FingerType::Show) {
        // Names what was pressed, in order: the gear for a button on a gear card, else the
        // button's own name, such as "Add". A lesson that never ends and never allows a button
        // gets no further than StepUntil lets it.
        std::vector<std::string> pressed;
        while (!IsOver()) {
            // Waits for either outcome, because after the last press the lesson may end without
            // allowing another button.
            StepUntil([&] { return IsOver() || system->InputInterceptor()->HasTarget(); });
            if (IsOver()) break;
            EXPECT_TRUE(system->UI()->GetFinger(finger)->IsActive());
            const auto button = system->InputInterceptor()->GetCurrentTarget();
            const auto card = button->Owner()->GetComponentInParent<GearView>();
            // The name is read before the click, as the click may change what the card shows.
            pressed.push_back(card && card->AssociatedGear() ? NameOf(card->GearName()) : button->Name());
            EventSystem::Click(button->Owner());
            // Gives the lesson a frame to react before the loop looks for the next target.
            Engine::Step(1.0 / 60);
        }
        return pressed;
    }

    Ref<GearService> gears = GetGearService();
};

TEST_F(GearStepsTest, GiftsCountWhatIsThere) {
    const std::string equip =
        R"([{"AddAndEquipGears": {"gearsToEquip": [{"gear": "items/Gears/Caveman", "quantity": 1},
                                                                         {"gear": "items/Gears/Rock", "quantity": 1}]}}])";
    // Played twice, the step still leaves one gear of each kind in the deck: the second time it
    // finds them there.
    Play(equip);
    Play(equip);
    EXPECT_THAT(Owned(true), ElementsAre(ItemNames::GearCaveman, ItemNames::GearRock));
    EXPECT_FALSE(GetData<SummonSave>()->IsFirstClaim(static_cast<int>(ItemNames::GearRock)));

    // Gears in the deck don't count.
    const std::string add =
        R"([{"AddGearsToInventory": {"gearsToAdd": [{"gear": "items/Gears/Rock", "quantity": 2}]}}])";
    // One Rock is in the deck and none outside, so the first time adds two. The second time finds
    // those two and adds none.
    Play(add);
    Play(add);
    // But the player owns them: a lesson that gives what he lacks leaves them out.
    Play(
        R"([{"ConditionalStep": {"condition": {"NOTStepCondition": {"condition": {"OwnedGearStepCondition": "items/Gears/Caveman"}}},
              "steps": [{"AddGearsToInventory": {"gearsToAdd": [{"gear": "items/Gears/Caveman", "quantity": 1}]}}]}}])");
    EXPECT_THAT(Owned(false), ElementsAre(ItemNames::GearRock, ItemNames::GearRock));

    // A Rock is already outside the deck, so only the Fire is added.
    Play(R"([{"EnsureSpecificGearsInInventory": {"targetGearNames": ["GearRock", "GearFire"]}}])");
    EXPECT_THAT(Owned(false), ElementsAre(ItemNames::GearRock, ItemNames::GearRock, ItemNames::GearFire));
    // Two gears are in the deck and three outside it, so a minimum of 7 takes two more. They are
    // copies of gears the player has and land at the end, at indexes 5 and 6.
    Play(R"([{"EnsureNGearsInInventory": {"minimumGearCount": 7}}])");
    EXPECT_EQ(gears->Inventory().Count(), 7);
    EXPECT_EQ(gears->Inventory()[5]->Id(), ItemNames::GearCaveman);
    EXPECT_EQ(gears->Inventory()[6]->Id(), ItemNames::GearRock);

    // The player has no gear that could be copied.
    Play(R"(["ClearAllInventory", {"EnsureNGearsInInventory": {}}])");
    EXPECT_EQ(gears->Inventory().Count(), 0);
}

// A gear that a lesson gives must not be treated as new when the player gets it again later.
TEST_F(GearStepsTest, AGiftCountsAsOwnedFromThenOn) {
    Play(R"([{"AddAndEquipGears": {"gearsToEquip": [{"gear": "items/Gears/Tribe", "quantity": 1}]}}])");
    EXPECT_FALSE(GetData<SummonSave>()->IsFirstClaim(static_cast<int>(ItemNames::GearTribe)));
}

TEST_F(GearStepsTest, ThePlayerFillsFreeSlotsWithOneGearOfEachKind) {
    // Leaves one gear in the deck and, outside it, Rock, Fire and Frost along with what must be
    // passed over: another Rock, a second Caveman and a dummy.
    Play(R"([{"AddAndEquipGears": {"gearsToEquip": [{"gear": "items/Gears/Caveman", "quantity": 1}]}},
             {"EnsureSpecificGearsInInventory": {"targetGearNames": ["GearRock", "GearFire", "GearFrost"]}},
             {"AddGearsToInventory": {"gearsToAdd": [{"gear": "items/Gears/Rock", "quantity": 2},
                 {"gear": "items/Gears/Caveman", "quantity": 1}, {"gear": "items/Dummies/EvilCorp", "quantity": 1}]}}])");
    GetMainMenuScreen()->SimulateClickOnTab(TabId::Deck, true);
    // The first loop takes two cards, beginning with the Frost it is told to equip. The second has
    // no count and goes on with what is left.
    Begin(R"([{"LoopThroughDeckCards": {"loopCount": 2, "specificGearsToEquip": ["items/Gears/Frost"]}},
              {"LoopThroughDeckCards": {}}])");
    // Each card takes two presses, the card itself and then "Add", so six presses equip three
    // gears. Whether Rock or Fire comes first is left open.
    EXPECT_THAT(PressAll(), ElementsAre("GearFrost", "Add", testing::_, "Add", testing::_, "Add"));
    EXPECT_THAT(Owned(true), UnorderedElementsAre(ItemNames::GearCaveman, ItemNames::GearFrost,
                                                  ItemNames::GearRock, ItemNames::GearFire));
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

TEST_F(GearStepsTest, WhoFillsHisDeckIsShownHowOnlyWhileHeRests) {
    Play(R"([{"AddAndEquipGears": {"gearsToEquip": [{"gear": "items/Gears/Caveman", "quantity": 1}]}},
             {"AddGearsToInventory": {"gearsToAdd": [{"gear": "items/Dummies/EvilCorp", "quantity": 1},
                 {"gear": "items/Gears/Caveman", "quantity": 1}, {"gear": "items/Gears/Rock", "quantity": 1}]}}])");
    GetMainMenuScreen()->SimulateClickOnTab(TabId::Deck, true);
    const auto finger = system->UI()->GetFinger(FingerType::Click);
    Begin(R"([{"LetPlayerFillDeck": {"fingerType": "Click"}}])");
    // For 240 frames, or four seconds, a tap at the left edge comes once a second. The finger must
    // stay away all that time, since each tap shows that the player is busy.
    for (int frame = 0; frame < 240; ++frame) {
        if (frame % 60 == 0) Input::Tap({1, Display::Size().Y / 2});
        Engine::Step(1.0 / 60);
        ASSERT_FALSE(finger->IsActive()) << "he is busy";
    }
    const auto deck = FTUE::FindDeckScreen();
    // The Rock was added last, so it is the last one that isn't equipped.
    const auto rock = deck->CardOf(gears->Unequipped().back());  // neither the dummy nor a second caveman
    deck->Slots()[0]->View->Select();                            // its panel has no "Add"
    // The finger has to lead to the card first and to "Add" only afterwards. With an equipped card
    // selected, going straight to "Add" would be wrong.
    for (const auto& next : {rock->Button(), deck->ActionView()->Add->Button()}) {
        ASSERT_TRUE(StepUntil([&] { return finger->IsActive(); }));
        // The place is kept because the finger is gone soon after the tap.
        const Vec2 place = Vec2::Of(finger->Position());
        EXPECT_TRUE(RectTransform::Of(*next->Owner())->WorldRect().Contains(place)) << next->Name();
        Input::Tap(place);
        // Six frames, a tenth of a second, are enough for the finger to disappear after a tap.
        for (int frame = 0; frame < 6; ++frame) Engine::Step(1.0 / 60);
        EXPECT_FALSE(finger->IsActive());
    }
    // One gear ends the lesson, though the dummy and the second Caveman are still outside the
    // deck.
    EXPECT_TRUE(StepUntil([this] { return IsOver(); }));
}

TEST_F(GearStepsTest, ThePlayerFeedsTheStrongestGearWithTheWeakest) {
    Play(R"([{"AddAndEquipGears": {"gearsToEquip": [{"gear": "items/Gears/Caveman", "quantity": 1}]}},
             {"AddGearsToInventory": {"gearsToAdd": [{"gear": "items/Gears/Rock", "quantity": 3}]}}])");
    GetMainMenuScreen()->SimulateClickOnTab(TabId::Deck, true);
    // The player has no Fire, so the first step only logs a warning and passes. The second must
    // still get its press.
    Begin(R"([{"FocusAndWaitSelectGear": {"selectionMode": "SpecificGear", "targetGear": "items/Gears/Fire"}},
              {"FocusAndWaitSelectGear": {"selectionMode": "SpecificGear", "targetGear": "items/Gears/Caveman"}}])");
    EXPECT_THAT(PressAll(FingerType::Click), ElementsAre("GearCaveman"));
    EXPECT_TRUE(log.Contains(LogLevel::Warning, "not found in equipped deck"));
    // Opens the upgrade popup for the Caveman that was just selected.
    FTUE::FindDeckScreen()->OpenUpgradePopupByModule(false);
    Begin(R"([{"LoopThroughSacrificeGears": {"maxGearCount": 2}}])");
    // Three Rocks could be fed, but the maximum of two ends the loop after two presses.
    EXPECT_THAT(PressAll(FingerType::Click), ElementsAre("GearRock", "GearRock"));
}

TEST_F(GearStepsTest, WhoeverWaitsForAScrollIsCalled) {
    Play(R"([{"AddAndEquipGears": {"gearsToEquip": [{"gear": "items/Gears/Caveman", "quantity": 1}]}},
             {"AddGearsToInventory": {"gearsToAdd": [{"gear": "items/Gears/Rock", "quantity": 40}]}}])");
    GetMainMenuScreen()->SimulateClickOnTab(TabId::Deck, true);
    const auto deck = FTUE::FindDeckScreen();
    int calls = 0;
    const auto count = [&] { ++calls; };
    // Without a gear to scroll to, the callback comes at once. A step waiting for it would
    // otherwise wait forever.
    deck->ScrollToGear(Ref<GearView>(), count, true);
    EXPECT_EQ(calls, 1);

    deck->Slots()[0]->View->Select();
    deck->OpenUpgradePopupByModule(false);
    Engine::Step(1.0 / 60);
    const auto food = GetMainMenuSubScreen<DeckBuildingScreen>()->GetLevelupScreen();
    food->ScrollToGear(nullptr, count, 1);
    EXPECT_EQ(calls, 2);
    // No frame passes after this call, so the scrolling has only begun and its callback is still
    // due.
    food->ScrollToGear(food->GetViews().back(), count, 1);
    EXPECT_EQ(calls, 2);
    // The callback of the replaced scrolling is called right here, as the third call. The new one
    // adds the fourth when it arrives.
    food->ScrollToGear(food->GetViews().front(), count, 0.1f);  // replaces the scrolling before
    EXPECT_EQ(calls, 3);
    EXPECT_TRUE(StepUntil([&] { return calls == 4; }));
}

TEST_F(GearStepsTest, AGearsLevelCanBePaidOnce) {
    const auto coins = GetWallet()->Get(ItemNames::BlueCoins);
    // With an empty wallet, the amount after the step is exactly what it gave.
    coins->Consume(coins->Amount());
    const std::string give =
        R"([{"GiveEnoughCurrencyForGearUpgrade": {"gear": "items/Gears/Caveman", "id": "x", "level": 1}}])";
    Play(give);
    const double given = coins->Amount();
    EXPECT_GT(given, 0);
    EXPECT_EQ(GetWallet()->GetAmount(ItemNames::Gxp), 0);  // this player's gears aren't upgraded with it
    coins->Consume(given);
    // The id "x" has been paid already, so nothing comes, although the coins are spent.
    Play(give);
    EXPECT_EQ(coins->Amount(), 0);
    coins->Add(1);
    // A new id pays again, but the one coin in the wallet is counted: the step adds one less than
    // before and the total is the same.
    Play(R"([{"GiveEnoughCurrencyForGearUpgrade": {"gear": "items/Gears/Caveman", "id": "y", "level": 1}}])");
    EXPECT_EQ(coins->Amount(), given) << "only what is missing";
}

}  // namespace
}  // namespace ombrik
