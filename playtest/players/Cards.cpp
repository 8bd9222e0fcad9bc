/*
 * Draws test decks from groups of cards. The constructor turns each word into a sorted group and
 * refuses words without cards and selections that are too small. TakeDeck then replaces the
 * current deck, taking a card from each group in turn and raising it to the mean level of the old
 * deck.
 */
#include "playtest/players/Cards.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "common/names/ItemNames.h"
#include "common/utility/MiscUtility.h"
#include "items/ItemService.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/GearService.h"
#include "platform/content/Assets.h"
#include "platform/core/Error.h"
#include "platform/data/Random.h"

namespace ombrik {

namespace {

bool IsMeant(const ScriptableGear& card, const std::string& word) {
    return word == "all" || word == NameOf(card.Id) || card.Rarity->Path() == "items/Rarities/" + word ||
           card.Class->Path() == "items/Classes/" + word;
}

// `level` counts through all ranks.
void RaiseTo(int level, Gear& gear) {
    // If the ranks had 10 and 20 levels, level 25 would use up the first 10 and end at rank 2,
    // level 15. What exceeds the last possible rank is cut off.
    auto& upgrades = GetGearService()->UpgradeSystem();
    upgrades.SetGearRank(gear, 1);
    while (level > upgrades.GetMaxLevel(gear) && upgrades.CanRankUp(gear)) {
        level -= upgrades.GetMaxLevel(gear);
        upgrades.RankUpGear(gear);
    }
    upgrades.SetGearRankAndLevel(gear, gear.Rank(), std::min(level, upgrades.GetMaxLevel(gear)));
}

}  // namespace

Cards::Cards(const std::vector<std::string>& words) {
    const auto all = Assets::LoadAll<ScriptableGear>("items/Gears");
    // A card may match several words but counts once towards the size of a deck.
    std::set<ItemNames> different;
    for (const std::string& word : words) {
        auto& cards = _cards.emplace_back();
        for (const auto& card : all) {
            if (!card->IsCollected() || !IsMeant(*card, word)) continue;
            cards.push_back(card);
            different.insert(card->Id);
        }
        // A fixed order makes the draw depend on the random numbers and not on the order of
        // loading.
        std::ranges::sort(cards, {}, &ScriptableGear::Id);
        if (cards.empty())
            throw Error(
                "--cards knows all, rarities, classes and cards such as Legendary, Ranged and GearCannon, "
                "but not " +
                word + ".");
    }
    if (different.size() < DeckSize)
        throw Error(fmt::format("--cards needs {} of them or more, not {}.", DeckSize, different.size()));
}

std::vector<std::string> Cards::TakeDeck(Random& random) const {
    auto& decks = GetGearService()->Deckbuilding();
    // The old deck sets the number of cards and their level. It is emptied first, so a card drawn
    // again is found among the unequipped ones below.
    const auto before = decks.CurrentDeck()->GetDeck();
    int levels = 0;
    for (const auto& gear : before) {
        levels += gear->ELevel;
        decks.Unequip(gear);
    }
    std::vector<std::string> names;
    for (std::size_t turn = 0; names.size() < before.size(); ++turn) {
        // Groups take turns: three words fill 8 places as 3, 3 and 2. A group whose cards are all
        // drawn is skipped, and the next one fills the place.
        auto rest = _cards[turn % _cards.size()];
        std::erase_if(rest,
                      [&](const auto& card) { return std::ranges::count(names, NameOf(card->Id)) > 0; });
        if (rest.empty()) continue;
        const auto card = MiscUtility::GetRandom(rest, random);
        GetItemService()->Reward().Claim(Ref<ItemSO>(card), 1, TransactionLocation::None);
        const auto owned = GetGearService()->Unequipped();
        const auto gear = std::ranges::find(owned, card->Id, [](const auto& each) { return each->Id(); });
        // The mean is cut to a whole number: 50 levels on 8 cards give 6.
        RaiseTo(levels / static_cast<int>(before.size()), **gear);
        decks.Equip(*gear);
        names.push_back(NameOf(card->Id));
    }
    return names;
}

}  // namespace ombrik
