// Steps that put the player's gears and deck into the state that a lesson needs.
#include <algorithm>
#include <memory>
#include <vector>

#include "collection/deck/DeckScreen.h"
#include "collection/summon/RewardDropService.h"
#include "common/names/ItemNames.h"
#include "items/ItemService.h"
#include "items/gears/GearService.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "tutorial/ATutorialStep.h"
#include "tutorial/selectors/DataGetters.h"
#include "tutorial/selectors/DeckCurators.h"
#include "tutorial/selectors/GearViewSelectors.h"
#include "tutorial/steps/InstantStep.h"

namespace ombrik::FTUE {

// Changes the player's inventory and deck through the gear service and the item service's rewards,
// so that a lesson finds what it expects. Steps that top something up count what is there, compare
// it with a target from content and grant or create the difference. FirstSpare and CountOwned look
// at the inventory anew on each call, so a later entry can take account of what an earlier one
// changed. Some steps finish in a single call, while those that equip gears visibly pause between
// one gear and the next.
struct GearAndQuantity {
    DESCRIBED_RECORD(GearAndQuantity)
    Ref<ScriptableGear> Gear;
    int Quantity = 0;
};
DESCRIBE(GearAndQuantity, Gear, Quantity)

namespace {

// Spare means not equipped. Callers equip the result before they ask again, which is how repeated
// calls for one kind move on to the next copy.
std::shared_ptr<Gear> FirstSpare(ItemNames kind) {
    for (const auto& gear : GetGearService()->Inventory()) {
        if (!gear->IsEquipped && gear->Id() == kind) return gear;
    }
    return nullptr;
}

// `test` is called with each gear of the inventory, equipped ones and dummies included, so callers
// have to exclude those themselves.
int CountOwned(auto test) {
    return static_cast<int>(std::ranges::count_if(GetGearService()->Inventory(), test));
}

void Claim(ItemNames kind, double amount, TransactionLocation location) {
    GetItemService()->Reward().Claim(kind, amount, location);
}

}  // namespace

// Adds gears that aren't in the deck. With `_skipIfAlreadyExists`, only as many as are missing beside the deck.
class AddGearsToInventory : public AnInstantStep {
    DESCRIBED_CLASS(AddGearsToInventory, ATutorialStep)

public:
    void Do(TutorialSystem&) override {
        for (const auto& [gear, quantity] : _gearsToAdd) {
            int missing = quantity;
            if (_skipIfAlreadyExists) {
                // Equipped copies don't count. For a quantity of 3 and two owned copies, one of
                // them in the deck, 3 - 1 = 2 are added.
                missing -= CountOwned([kind = gear->Id](const auto& owned) {
                    return !owned->IsEquipped && owned->Id() == kind;
                });
            }
            // Zero or a negative number means that there are enough, and nothing is claimed.
            if (missing > 0) Claim(gear->Id, missing, TransactionLocation::CustomGears);
        }
    }

private:
    std::vector<GearAndQuantity> _gearsToAdd;
    // If this is off, each run adds the full quantity again.
    bool _skipIfAlreadyExists = true;
};
DESCRIBE(AddGearsToInventory, _gearsToAdd, _skipIfAlreadyExists)

// Equips gears, and creates those that the player doesn't have.
class AddAndEquipGears : public ATutorialStep {
    DESCRIBED_CLASS(AddAndEquipGears, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem>) override {
        const auto gears = GetGearService();
        GearDeckbuilding& decks = gears->Deckbuilding();
        const auto summons = GetData<SummonSave>();
        for (const auto& [kind, quantity] : _gearsToEquip) {
            // The quantity is a total for the deck, so copies already in it are subtracted: a
            // quantity of 2 with one equipped leaves one to equip.
            const auto inDeck =
                std::ranges::count_if(decks.CurrentDeck()->GetDeck(),
                                      [id = kind->Id](const auto& gear) { return gear->Id() == id; });
            for (int missing = quantity - static_cast<int>(inDeck); missing > 0; --missing) {
                // A spare copy is used before a new one is made.
                auto gear = FirstSpare(kind->Id);
                if (!gear) {
                    gear = kind->AsGear(1, 1);
                    gears->Add(gear);
                    // A gear made here doesn't come from a reward claim, so it is entered in the
                    // summon save by hand.
                    summons->ClaimItem(static_cast<int>(kind->Id));
                }
                // With a full deck the gear just stays in the inventory, where the next pass finds
                // it as a spare instead of creating another.
                if (decks.HasFreeSlot()) decks.Equip(gear);
            }
        }
        // Saved once after the loops, not for each gear.
        summons->Save();
        // Nothing here waits, but a function needs a coroutine keyword to be a Routine.
        co_return;
    }

private:
    std::vector<GearAndQuantity> _gearsToEquip;
};
DESCRIBE(AddAndEquipGears, _gearsToEquip)

class ClearAllInventory : public AnInstantStep {
    DESCRIBED_CLASS(ClearAllInventory, ATutorialStep)

public:
    void Do(TutorialSystem&) override {
        const auto gears = GetGearService();
        // The deck is emptied first, so that it doesn't refer to gears that the inventory has
        // lost.
        for (const auto& gear : gears->Deckbuilding().CurrentDeck()->GetDeck())
            gears->Deckbuilding().Unequip(gear);
        // A copy, since Remove changes the inventory that would otherwise be iterated. The
        // parentheses matter: braces would make a vector of two iterators.
        const std::vector all(gears->Inventory().begin(), gears->Inventory().end());
        for (const auto& gear : all) gears->Remove(gear);
    }
};
DESCRIBE(ClearAllInventory)

// Empties the deck, but not the saved one.
class UnequipAllGears : public AnInstantStep {
    DESCRIBED_CLASS(UnequipAllGears, ATutorialStep)

public:
    void Do(TutorialSystem&) override {
        // Covers the slots 0 to 7, whether they are filled or not; a slot with a higher index
        // would keep its gear.
        constexpr int slots = 8;
        for (int slot = 0; slot < slots; ++slot)
            GetGearService()->Deckbuilding().CurrentDeck()->Unequip(slot);
    }
};
DESCRIBE(UnequipAllGears)

// Fills free slots of the deck, one after the other.
class EquipNGears : public ATutorialStep {
    DESCRIBED_CLASS(EquipNGears, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem>) override {
        GearDeckbuilding& decks = GetGearService()->Deckbuilding();
        // Limits the request to what fits: with 4 gears wanted and 2 slots empty, the curator is
        // asked for 2, and for 0 if the deck is full.
        const int count = std::min(decks.GetEmptySlotAmount(), _numberOfGearsToEquip);
        for (const auto& gear : _curator->GetGears(count)) {
            decks.Equip(gear);
            co_await wait::Seconds(0.15);
        }
    }

private:
    int _numberOfGearsToEquip = 1;
    // Decides which gears are equipped. There is no default, so content has to name one.
    std::unique_ptr<IDeckCurator> _curator;
};
DESCRIBE(EquipNGears, _numberOfGearsToEquip, _curator)

// Equips spare gears of these kinds, one after the other before the player's eyes, until the deck is full.
class EquipGears : public ATutorialStep {
    DESCRIBED_CLASS(EquipGears, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem>) override {
        const auto deck = FindDeckScreen();
        for (const auto& kind : _gearsToEquip) {
            // An empty entry or a kind without a spare copy is passed over without a pause. A kind
            // that is listed twice can equip two copies.
            const auto gear = kind ? FirstSpare(kind->Id) : nullptr;
            if (!gear) continue;
            if (!GetGearService()->Deckbuilding().HasFreeSlot()) break;
            GetGearService()->Deckbuilding().Equip(gear);
            // The screen is tested on every poll, so the wait ends at once when there is none to
            // animate.
            if (_waitForAnimationToComplete)
                co_await wait::Until([deck] { return !deck || !deck->IsAnimating(); });
            co_await wait::Seconds(_delayBetweenEquips);
        }
    }

private:
    std::vector<Ref<ScriptableGear>> _gearsToEquip;
    // In seconds, and added to the wait for the animation, also after the last gear.
    float _delayBetweenEquips = 0.15f;
    bool _waitForAnimationToComplete = true;
};
DESCRIBE(EquipGears, _gearsToEquip, _delayBetweenEquips, _waitForAnimationToComplete)

// Gives one gear of each kind that the player doesn't have.
class EnsureSpecificGearsInInventory : public AnInstantStep {
    DESCRIBED_CLASS(EnsureSpecificGearsInInventory, ATutorialStep)

public:
    void Do(TutorialSystem&) override {
        for (const ItemNames kind : _targetGearNames) {
            // Equipped copies count here, unlike in AddGearsToInventory, so a gear that is only in
            // the deck is enough.
            if (CountOwned([kind](const auto& gear) { return gear->Id() == kind; }) == 0)
                Claim(kind, 1, TransactionLocation::MigrationCompensation);
        }
    }

private:
    std::vector<ItemNames> _targetGearNames;
};
DESCRIBE(EnsureSpecificGearsInInventory, _targetGearNames)

// Duplicates the player's gears until there are enough.
class EnsureNGearsInInventory : public AnInstantStep {
    DESCRIBED_CLASS(EnsureNGearsInInventory, ATutorialStep)

public:
    void Do(TutorialSystem&) override {
        const auto& inventory = GetGearService()->Inventory();
        const int missing = _minimumGearCount - CountOwned([](const auto& gear) { return !gear->IsDummy(); });
        // Goes round the inventory so that the copies are spread. With gears A, B, C and a minimum
        // of 8, five are missing, and the claims are A, B, C, A, B. The check of the count also
        // prevents a division by zero: an empty inventory has nothing to duplicate and stays
        // empty.
        for (int i = 0; i < missing && inventory.Count() > 0; ++i)
            Claim(inventory[i % inventory.Count()]->Id(), 1, TransactionLocation::MigrationCompensation);
    }

private:
    int _minimumGearCount = 8;
};
DESCRIBE(EnsureNGearsInInventory, _minimumGearCount)

// Adds random gears of the first level, as many of each rarity as the values say.
class EnsureNGearsOfRarity : public AnInstantStep {
    DESCRIBED_CLASS(EnsureNGearsOfRarity, ATutorialStep)

public:
    void Do(TutorialSystem& system) override {
        // Fails before anything is granted, since there would be no amounts to aim for.
        if (!_migrationDataGetter)
            throw InvalidOperationError("EnsureNGearsOfRarity needs a migrationDataGetter");
        const MigrationValues values = _migrationDataGetter->Get(system);
        const auto drops = GetRewardDropService();
        // The order of the rows has to match the indices 0 to 4 that GetRarity gets below; a moved
        // row would count one rarity and draw another.
        const std::pair<int, Ref<RewardSO>> rarities[] = {{values.CommonAmount, drops->CommonDrop},
                                                          {values.UncommonAmount, drops->UncommonDrop},
                                                          {values.RareAmount, drops->RareDrop},
                                                          {values.EpicAmount, drops->EpicDrop},
                                                          {values.LegendaryAmount, drops->LegendaryDrop}};
        int order = 0;
        for (const auto& [amount, drop] : rarities) {
            const auto rarity = GetItemService()->GetRarity(order++);
            const int owned =
                CountOwned([&](const auto& gear) { return !gear->IsDummy() && gear->Rarity() == rarity; });
            // With an amount of 3 and one gear owned, two are drawn; a surplus gives a negative
            // number and no draws.
            for (int missing = amount - owned; missing > 0; --missing) Draw(drop);
        }
    }

private:
    static void Draw(const Ref<RewardSO>& drop) {
        const auto granted =
            GetItemService()->Reward().Claim(drop, 1, TransactionLocation::MigrationCompensation);
        // A drop decides the gear itself, so rank and level are set afterwards. Anything that
        // isn't a gear gives a null pointer and is left as granted.
        if (const auto gear = std::dynamic_pointer_cast<Gear>(granted.at(0).Item))
            GetGearService()->UpgradeSystem().SetGearRankAndLevel(*gear, 1, 1);
    }

    std::unique_ptr<MigrationValuesGetter> _migrationDataGetter;
};
DESCRIBE(EnsureNGearsOfRarity, _migrationDataGetter)

}  // namespace ombrik::FTUE
