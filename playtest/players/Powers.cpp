/*
 * Turns names into advantages for a player. Give tries each name in a fixed order: blessings, then
 * abilities, then gears, and what is left must be a perk. Blessings, abilities and gears are
 * handed over at once, while perks are collected and start with BeginRun, so Give has to come
 * before it.
 */
#include "playtest/players/Powers.h"

#include <algorithm>

#include "actions/blessings/BlessingsService.h"
#include "actions/perks/Perk.h"
#include "actions/perks/PlayerReference.h"
#include "actions/perks/gear/GearPerkService.h"
#include "items/ItemService.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/GearService.h"
#include "platform/core/Error.h"
#include "platform/data/Numbers.h"
#include "trials/AbilityUses.h"

namespace ombrik {

namespace {

// Whether the ability makes a difference for that gear: spells have no stats of units, and only some units shoot.
bool Helps(const GearPerkSO& ability, const ScriptableGear& gear) {
    using enum ItemNames;
    if (IsForShops(ability.Id)) return false;
    if (ability.Id == AbilityTwinShot || ability.Id == AbilityRicochet || ability.Id == AbilityExtendedReach)
        return gear.Class->TargetCategory == TargetCategory::RANGED;
    // True if exactly one side holds: an ability for boards fits a gear without a character, and
    // another one fits a gear that has a character. A board ability on a gear of troops gives true
    // != true, so false.
    return IsForBoards(ability.Id) != (gear.AssociatedCharacter() != nullptr);
}

bool IsLockedOn(const Gear& gear, ItemNames ability) {
    const auto service = GetGearPerkService();
    return std::ranges::any_of(service->GetAllPerks(), [&](const auto& own) {
        return own->Id() == ability && service->IsFor(*own, gear) && !service->IsPerkUnlocked(own);
    });
}

// Gives each gear of the deck the rarest abilities that help it.
void FillSlots() {
    const auto service = GetGearPerkService();
    auto abilities = GetItemService()->GetAll<GearPerkSO>();
    std::ranges::stable_sort(abilities, std::greater(), [](const auto& each) { return each->Rarity->Order; });
    const auto deck = GetGearService()->Deckbuilding().CurrentDeck()->GetDeck();
    for (const auto& gear : deck) {
        // The empty slot is asked for anew after each ability, and a negative number ends the
        // loop. A gear that nothing helps leaves by the break and keeps its empty slots.
        for (int slot = service->GetEmptySlot(*gear); slot >= 0; slot = service->GetEmptySlot(*gear)) {
            const auto ability = std::ranges::find_if(abilities, [&](const auto& each) {
                return Helps(*each, *gear->GearSettings) && !IsLockedOn(*gear, each->Id);
            });
            if (ability == abilities.end()) break;
            GetItemService()->Reward().Claim(*ability, 1, TransactionLocation::None);
            service->EquipPerkOnGear(gear, slot, (*ability)->Id);
            // An ability is handed out once, so gears at the front of the deck get the first
            // choice.
            abilities.erase(ability);
        }
    }
}

// Puts that gear into the deck, in place of the weakest troop or the weakest spell.
void TakeAlong(const Ref<ScriptableGear>& definition) {
    const auto idOf = [](const auto& gear) { return gear->GearSettings->Id; };
    const auto releasesTroops = [](const ScriptableGear& gear) {
        return gear.AssociatedCharacter() != nullptr;
    };
    auto& decks = GetGearService()->Deckbuilding();
    auto deck = decks.CurrentDeck()->GetDeck();
    std::erase_if(deck, [&](const auto& gear) {
        return releasesTroops(*gear->GearSettings) != releasesTroops(*definition);
    });
    // After the filter the list holds gears of the same kind, so a troop replaces a troop and a
    // spell a spell. Nothing happens if there are none or the gear is already in the deck.
    if (deck.empty() || std::ranges::find(deck, definition->Id, idOf) != deck.end()) return;
    GetItemService()->Reward().Claim(Ref<ItemSO>(definition), 1, TransactionLocation::None);
    const auto owned = GetGearService()->Unequipped();
    const auto gear = std::ranges::find(owned, definition->Id, idOf);
    if (gear != owned.end())
        decks.Swap(*gear, decks.FindEquipedIndex(std::ranges::min(deck, {}, &Gear::Power)));
}

Ref<ScriptableGear> FindGear(const std::string& name) {
    const auto id = EnumFromName<ItemNames>(name);
    return id ? GetItemService()->TryGet(*id).As<ScriptableGear>() : nullptr;
}

std::shared_ptr<Perk> ReadPerk(const std::string& text) {
    static PlayerReference player;
    const auto colon = text.find(':');
    const auto id = EnumFromName<ItemNames>(text.substr(0, colon));
    const auto perk = id ? GetItemService()->TryGet(*id).As<PerkSO>() : nullptr;
    // "Perk_AttackAll:2" gives level 2, and without a colon the level is 1. Text that isn't a
    // number becomes 0 and is refused below, like a level beyond the list: with four entries in
    // Levels, 1 to 3 are accepted.
    const int level = colon == std::string::npos ? 1 : ParseInt(text.substr(colon + 1)).value_or(0);
    if (!perk || level < 1 || level >= std::ssize(perk->Levels))
        throw Error(
            "--with knows blessings, Speed, Health, Currency, abilities, gears and perks such as GearCannon "
            "and Perk_AttackAll:2, but not " +
            text + ".");
    return std::make_shared<Perk>(perk, level, player.References());
}

}  // namespace

void Powers::Give(const std::vector<std::string>& names) {
    for (const std::string& name : names) {
        if (name == "blessings")
            GetBlessingsService()->OnBlessingsIAPBought();
        else if (const auto blessing = EnumFromName<BlessingType>(name))
            GetBlessingsService()->ActivateBlessing(GetBlessingsService()->GetBlessingData(*blessing));
        else if (name == "abilities")
            FillSlots();
        else if (const auto gear = FindGear(name))
            TakeAlong(gear);
        else
            _perks.push_back(ReadPerk(name));
    }
}

void Powers::BeginRun() const {
    for (const auto& perk : _perks) perk->Activate();
}

}  // namespace ombrik
