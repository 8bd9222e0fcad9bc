#include "playtest/players/Cards.h"

#include <fmt/format.h>

#include <algorithm>

#include "common/names/ItemNames.h"
#include "common/utility/MiscUtility.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/GearService.h"
#include "lobby/MainMenu.h"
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
    for (const std::string& word : words) {
        const std::size_t before = _cards.size();
        for (const auto& card : all) {
            if (card->IsCollected() && IsMeant(*card, word)) _cards.push_back(card);
        }
        if (_cards.size() == before)
            throw Error(
                "--cards knows all, rarities, classes and cards such as Legendary, Ranged and GearCannon, "
                "but not " +
                word + ".");
    }
    std::ranges::sort(_cards, {}, &ScriptableGear::Id);
    const auto repeated = std::ranges::unique(_cards);
    _cards.erase(repeated.begin(), repeated.end());
    if (_cards.size() < DeckSize)
        throw Error(fmt::format("--cards needs {} of them or more, not {}.", DeckSize, _cards.size()));
}

std::vector<std::string> Cards::TakeDeck(Random& random) const {
    GetRemoteConfiguration<BalancingProcessConfig>()->EvaluateProgressOnStart = false;
    auto& decks = GetGearService()->Deckbuilding();
    const auto before = decks.CurrentDeck()->GetDeck();
    int levels = 0;
    for (const auto& gear : before) {
        levels += gear->ELevel;
        decks.Unequip(gear);
    }
    auto rest = _cards;
    std::vector<std::string> names;
    while (names.size() < before.size()) {
        const auto card = MiscUtility::GetRandom(rest, random);
        std::erase(rest, card);
        GetItemService()->Reward().Claim(Ref<ItemSO>(card), 1, TransactionLocation::None);
        const auto owned = GetGearService()->Unequipped();
        const auto gear = std::ranges::find(owned, card->Id, [](const auto& each) { return each->Id(); });
        RaiseTo(levels / static_cast<int>(before.size()), **gear);
        decks.Equip(*gear);
        names.push_back(NameOf(card->Id));
    }
    return names;
}

}  // namespace ombrik
