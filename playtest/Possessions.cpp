/*
 * Adds up what the player owns by asking the game's global services, and writes it as one line of
 * text. Now needs a running game, whose services it reads without changing them.
 */
#include "playtest/Possessions.h"

#include <fmt/format.h>

#include "collection/skilltree/SkillTreeManager.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "items/rewards/RewardSystem.h"
#include "persistence/PlayerLevel.h"

namespace ombrik {

Possessions Possessions::Now() {
    Possessions now;
    now.Level = PlayerLevel();
    for (const auto& currency : GetWallet()->Currencies)
        now.Amounts[currency->Id] += GetWallet()->GetAmount(currency->Id);
    // Added to the wallet's amounts under the same id: 100 owned and 20 pending make 120, just as
    // after the reward has been paid out.
    for (const PendingReward& reward : GetItemService()->Reward().GetPendingRewards())
        now.Amounts[reward.Id] += reward.Amount;
    now.Gears = GetGearService()->Inventory().Count();
    for (int column = 0; column < SkillTreeManager::NB_LINES; ++column)
        now.Skills += SkillTreeManager::NodesBought(column);
    return now;
}

std::string Possessions::Text() const {
    std::string text = fmt::format("Level={} Gears={} Skills={}", Level, Gears, Skills);
    // The map is sorted by id, so equal possessions give equal texts. Amounts of 0 are left out.
    for (const auto& [id, amount] : Amounts) {
        if (amount != 0) text += fmt::format(" {}={}", NameOf(id), amount);
    }
    return text;
}

}  // namespace ombrik
