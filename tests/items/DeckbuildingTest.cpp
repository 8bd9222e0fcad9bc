/*
 * Checks that three records of one state agree: the cards lying in the decks, the slot indexes in
 * the save and the IsEquipped flag of the cards. The fixture is itself the inventory holder, and
 * CardDecks reaches back to it for cards, save and the number of open slots. Short cases check
 * exact slot lists; a long run of random calls then compares everything after each step and once
 * more after the decks are initialized again.
 */
#include "items/gears/Deckbuilding.h"

#include <gmock/gmock.h>

#include <random>

#include "platform/data/Describe.h"

namespace ombrik {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct Card : IEquipable {
    explicit Card(int number) : Number(number) {}
    bool operator==(const Card& other) const { return Number == other.Number; }
    ItemNames Id() const { return static_cast<ItemNames>(Number); }
    int Number;
};

class DeckbuildingTest : public testing::Test, public IInventoryHolder<Card> {
protected:
    class CardDecks : public Deckbuilding<Card> {
    public:
        explicit CardDecks(DeckbuildingTest& test)
            : Deckbuilding(5, [&test] { return test.unlocked; }), _test(test) {}

    protected:
        IInventoryHolder<Card>& InventoryHolder() const override { return _test; }
        GearData& SaveSystem() const override { return _test.save; }

    private:
        DeckbuildingTest& _test;
    };

    // Cards 0 to 11 go in first, so at the start a card's number is also its index.
    DeckbuildingTest() {
        for (int i = 0; i < 12; ++i) inventory.Add(std::make_shared<Card>(i));
        decks.Initialize();
    }
    // The full name is needed because this method hides the class template Inventory inside the
    // fixture.
    ombrik::Inventory<Card>& Inventory() override { return inventory; }
    const std::vector<int>& Saved(int deck = 0) { return save.Decks.at(deck)->Slots; }
    // ASSERT leaves only this method, so a caller that should stop as well has to wrap the call in
    // ASSERT_NO_FATAL_FAILURE.
    void ExpectSavedAsShown() {
        for (int deck = 0; deck < decks.DeckAmount(); ++deck) {
            for (int slot = 0; slot < decks.Decks()[deck].Count(); ++slot) {
                ASSERT_EQ(Saved(deck)[slot], inventory.IndexOf(decks.Decks()[deck][slot].Content()));
            }
        }
        for (const auto& card : inventory) ASSERT_EQ(card->IsEquipped, decks.FindEquipedIndex(card) >= 0);
    }

    GearData save;
    ombrik::Inventory<Card> inventory;
    int unlocked = 5;
    // Declared last, so it is built after the save and the inventory it refers to and destroyed
    // before them.
    CardDecks decks{*this};
};

TEST_F(DeckbuildingTest, WhatLeavesTheInventoryLeavesTheDecksAndTheOthersKeepTheirPlaces) {
    for (const int card : {5, 2, 0}) decks.Equip(inventory[card]);
    inventory.Remove(inventory[2]);
    // The slots held 5, 2, 0. With card 2 gone, the cards behind it move down by one: 5 becomes 4,
    // the freed slot reads -1 and 0 stays.
    EXPECT_THAT(Saved(), ElementsAre(4, -1, 0, -1, -1));
    EXPECT_EQ((*decks.CurrentDeck())[0].Content()->Number, 5);
}

TEST_F(DeckbuildingTest, ACardLiesInADeckOnce) {
    decks.Equip(inventory[3]);
    decks.Equip(inventory[3]);
    EXPECT_THAT(Saved(), ElementsAre(3, -1, -1, -1, -1));
    decks.Swap(inventory[3], 2);
    EXPECT_THAT(Saved(), ElementsAre(-1, -1, 3, -1, -1));
}

TEST_F(DeckbuildingTest, ClosedSlotsLoseTheirCards) {
    for (int card = 0; card < 5; ++card) decks.Equip(inventory[card]);
    unlocked = 3;
    decks.RefreshLockedSlots();
    EXPECT_THAT(Saved(), ElementsAre(0, 1, 2, -1, -1));
    decks.Equip(inventory[7]);
    EXPECT_EQ(decks.FindEquipedIndex(inventory[7]), -1);
}

TEST_F(DeckbuildingTest, StaysTrueToTheSaveWhateverIsDone) {
    std::mt19937 random(1);
    const auto below = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    for (int step = 0; step < 3000; ++step) {
        // below(0) would divide by zero, so an empty inventory gives a null card, which Remove,
        // Equip and Swap have to bear.
        const auto card = inventory.Count() ? inventory[below(inventory.Count())] : nullptr;
        switch (below(7)) {
            case 0:
                inventory.Add(std::make_shared<Card>(100 + step));
                break;
            case 1:
                inventory.Remove(card);
                break;
            case 2:
                decks.Equip(card);
                break;
            case 3:
                // Yields -1 to 4, so a value below the first slot is tried too.
                decks.Unequip(below(6) - 1);
                break;
            case 4:
                decks.Swap(card, below(6) - 1);
                break;
            case 5:
                // May equal DeckAmount, one past the last deck, as long as there are fewer than
                // four.
                decks.ChangeDeck(below(std::min(decks.DeckAmount() + 1, 4)));
                break;
            case 6:
                unlocked = below(6), decks.RefreshLockedSlots();
                break;
        }
        ASSERT_NO_FATAL_FAILURE(ExpectSavedAsShown()) << step;
    }
    const int current = decks.CurrentDeckIndex();
    decks.Initialize();
    decks.ChangeDeck(current);
    ExpectSavedAsShown();
}

}  // namespace
}  // namespace ombrik
