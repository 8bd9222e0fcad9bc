/*
 * Turns the table of chests into drops for a given level and wraps them in chests that can be
 * opened. ParseCSV groups the checked lines by chest, and ChestDrop::ToDrops then chooses the item
 * of each line, scales its amount and replaces what would be useless at that level. A Chest puts
 * such drops into a RewardSO of its own, which is claimed to open it.
 */
#include "items/rewards/Chest.h"

#include <charconv>

#include "common/names/ItemNamesHelper.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/config/Economy.h"
#include "items/gears/GearSystemSO.h"
#include "items/rewards/GiftRewards.h"
#include "items/rewards/UsefulReward.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/data/Split.h"

namespace ombrik {

DESCRIBE(ChestSO, _types, MiniIcon, OpenedState, _stackable, DropStrategy, DropShouldBeUnique)
DESCRIBE(Chest)

Chest::Chest(Ref<ombrik::ChestSO> settings, std::vector<std::shared_ptr<ItemDrop>> content)
    : _chestSettings(std::move(settings)), _content(Assets::Create<RewardSO>()) {
    // The identity and the drop rules are copied from the definition into a separate asset, so the
    // drops of one chest never end up in the shared ChestSO.
    _content->Id = _chestSettings->Id;
    _content->Icon = _chestSettings->Icon;
    _content->Rarity = _chestSettings->Rarity;
    _content->Drops = std::move(content);
    _content->DropStrategy = _chestSettings->DropStrategy;
    _content->DropShouldBeUnique = _chestSettings->DropShouldBeUnique;
}

Chest::~Chest() {
    // A chest made by the default constructor has no content. Otherwise the asset was created for
    // this chest alone and has to go with it.
    if (_content) Assets::Destroy(_content);
}

namespace {

void ChooseItem(AdvancedDrop& drop, const CSVItemDrop& reward) {
    const bool isCard =
        ItemNamesHelper::IsBetween(reward.ItemId, ItemNames::GxpCardCommon, ItemNames::GxpCardLegendary);
    if (isCard && !GetRemoteConfiguration<GearGxpUpgradeSystem>()->Activate) {
        // Relies on the cards standing in ItemNames in order of rarity: GxpCardCommon gives 0, the
        // next one 1.
        const int rarity = static_cast<int>(reward.ItemId) - static_cast<int>(ItemNames::GxpCardCommon);
        drop.Item = GearSystemSO::GetDummyDropByRarity(rarity);  // nobody could use the experience
    } else if (reward.ItemId == ItemNames::GearDummy && reward.Rarity >= 0) {
        drop.Item = GearSystemSO::GetDummyDropByRarity(reward.Rarity);
    } else {
        drop.Item = GetItemService()->Get(reward.ItemId);
        // For ordinary items the rarity is only an option of the drop, and -1 leaves it out. The
        // dummy gear above is instead picked by its rarity.
        if (reward.Rarity >= 0) drop.Options = RewardOptions::Rarity(reward.Rarity);
    }
}

void ReplaceIfUseless(AdvancedDrop& drop, int level) {
    // The lower bound decides whether the item is replaced, and the replacement is taken to be the
    // same for the upper bound.
    const PendingReward least = ToUseful({drop.Item->Id, drop.Amount.Min}, level);
    if (least.Id == drop.Item->Id) return;
    // Has to come before the item is changed, since the upper bound is still converted from the
    // old item.
    drop.Amount = {least.Amount, ToUseful({drop.Item->Id, drop.Amount.Max}, level).Amount};
    drop.Item = GetItemService()->Get(least.Id);
    drop.Options = {};
}

}  // namespace

std::vector<std::shared_ptr<ItemDrop>> ChestDrop::ToDrops(int level) const {
    std::vector<std::shared_ptr<ItemDrop>> drops;
    for (const CSVItemDrop& reward : Rewards) {
        // The slot is added before the level is tested, so a skipped line leaves a null there and
        // each drop keeps the index of its line in Rewards.
        auto& drop = drops.emplace_back();
        if (reward.StartLevelShowUp > level) continue;
        const auto made = std::make_shared<AdvancedDrop>();
        ChooseItem(*made, reward);
        made->Weight = reward.DropRate;
        // Scaling comes first, so that a replacement is worked out from the final amounts.
        made->Amount = ChestDropScaling::ScaleDrop({reward.MinAmount, reward.MaxAmount}, reward.ItemId,
                                                   reward.ScalingMethod, level);
        ReplaceIfUseless(*made, level);
        drop = made;
    }
    return drops;
}

namespace {

template <class Number>
Number ToNumber(const std::string& text) {
    Number number{};
    const auto end = text.data() + text.size();
    const auto read = std::from_chars(text.data(), end, number);
    // The whole text has to be a number: "12x" stops before the end, "12.5" does so when read as
    // an int, and an empty field fails at once.
    if (read.ec != std::errc() || read.ptr != end) {
        throw FormatError("Cannot convert " + text + " to " + (std::is_integral_v<Number> ? "int" : "float"));
    }
    return number;
}

template <class E>
E ToName(const std::string& text) {
    E value{};
    JsonReader reader;
    ValueTypeOf<E>().Read(&value, Json(text), reader);  // its errors name the most similar valid name
    return value;
}

// Checks that the line can be granted. Otherwise the mistake would only be found when a player opens a chest.
void Check(const CSVItemDrop& drop) {
    const auto items = GetItemService();
    if (!items->TryGet(drop.ItemId)) throw FormatError(NameOf(drop.ItemId) + " has no definition");
    // The signed size matters: a rarity of -1, meaning none, would turn into a huge number when
    // compared with an unsigned one.
    if (drop.Rarity >= std::ssize(items->Settings()->Rarities))
        throw FormatError("There is no rarity " + std::to_string(drop.Rarity));
}

}  // namespace

std::map<ItemNames, ChestDrop> CSVChestProvider::ParseCSV(std::string_view csv) {
    std::string text(csv);
    // Accepts text in which line breaks are written as a backslash and an n, as well as real ones.
    for (auto at = text.find("\\n"); at != std::string::npos; at = text.find("\\n", at))
        text.replace(at, 2, "\n");
    // Quotes are simply dropped and don't protect commas, so no field may contain one.
    std::erase(text, '"');
    std::map<ItemNames, ChestDrop> chests;
    const auto lines = Split(text, '\n');
    for (std::size_t line = 1; line < lines.size(); ++line) {
        auto fields = Split(lines[line], ',');
        // Blank and short lines are skipped without an error, and columns after the eighth are
        // ignored.
        if (fields.size() < 8) continue;
        for (std::string& field : fields) field = Trim(field);
        try {
            auto& rewards = chests[ToName<ItemNames>(fields[0])].Rewards;
            // The values follow the order of the members of CSVItemDrop, so a change there has to
            // be repeated here.
            rewards.push_back({ToName<ItemNames>(fields[1]), ToNumber<int>(fields[2]),
                               ToNumber<float>(fields[3]), ToNumber<float>(fields[4]),
                               ToNumber<float>(fields[5]), ToName<ScalingMethod>(fields[6]),
                               ToNumber<int>(fields[7])});
            Check(rewards.back());
        } catch (const Error& error) {
            throw FormatError(Format("line {0}: {1}", line + 1, error.what()));
        }
    }
    return chests;
}

std::map<ItemNames, ChestDrop> CSVChestProvider::Load() {
    const std::string file = "items/Chests.csv";
    try {
        return ParseCSV(Assets::ReadText(file));
    } catch (const FormatError& error) {
        throw FormatError("assets/" + file + ": " + error.what());
    }
}

DropRange ChestDropScaling::ScaleDrop(DropRange range, ItemNames item, ScalingMethod method, int level) {
    if (method != ScalingMethod::ByLevel) return range;
    int factor = 0;
    if (item == ItemNames::BlueCoins)
        factor = GetRemoteConfiguration<BlueCoinsDailyChestRewards>()->GetAmount(level);
    else if (item == ItemNames::GreenCoins)
        factor = GetRemoteConfiguration<GreenCoinsDailyChestRewards>()->GetAmount(level);
    // For coins scaled by level, the table's amounts are multipliers: 0.5 to 1.5 with a factor of
    // 200 gives 100 to 300. A factor of 0, which other items always have, leaves the range as it
    // is.
    return factor == 0 ? range : DropRange(Round(range.Min * factor), Round(range.Max * factor));
}

}  // namespace ombrik
