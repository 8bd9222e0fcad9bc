#include "playtest/players/Powers.h"

#include <algorithm>

#include "actions/blessings/BlessingsService.h"
#include "actions/perks/Perk.h"
#include "actions/perks/PlayerReference.h"
#include "actions/perks/gear/GearPerkService.h"
#include "items/ItemService.h"
#include "items/gears/GearService.h"
#include "platform/core/Error.h"
#include "platform/data/Numbers.h"

namespace ombrik {

namespace {

void FillSlots() {
    const auto service = GetGearPerkService();
    auto abilities = GetItemService()->GetAll<GearPerkSO>();
    const auto deck = GetGearService()->Deckbuilding().CurrentDeck();
    for (int i = 0; i < deck->Count(); ++i) {
        const auto gear = (*deck)[i].Content();
        if (!gear) continue;
        for (int slot = service->GetEmptySlot(*gear); slot >= 0 && !abilities.empty();
             slot = service->GetEmptySlot(*gear)) {
            GetItemService()->Reward().Claim(abilities.back(), 1, TransactionLocation::None);
            service->EquipPerkOnGear(gear, slot, abilities.back()->Id);
            abilities.pop_back();
        }
    }
}

std::shared_ptr<Perk> ReadPerk(const std::string& text) {
    static PlayerReference player;
    const auto colon = text.find(':');
    const auto id = EnumFromName<ItemNames>(text.substr(0, colon));
    const auto perk = id ? GetItemService()->TryGet(*id).As<PerkSO>() : nullptr;
    const int level = colon == std::string::npos ? 1 : ParseInt(text.substr(colon + 1)).value_or(0);
    if (!perk || level < 1 || level >= std::ssize(perk->Levels))
        throw Error("--with knows blessings, abilities and perks such as Perk_AttackAll:2, but not " + text +
                    ".");
    return std::make_shared<Perk>(perk, level, player.References());
}

}  // namespace

void Powers::Give(const std::vector<std::string>& names) {
    for (const std::string& name : names) {
        if (name == "blessings")
            GetBlessingsService()->OnBlessingsIAPBought();
        else if (name == "abilities")
            FillSlots();
        else
            _perks.push_back(ReadPerk(name));
    }
}

void Powers::BeginRun() const {
    for (const auto& perk : _perks) perk->Activate();
}

}  // namespace ombrik
