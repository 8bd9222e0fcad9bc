/*
 * Translates chains from the live-ops package into the game's items, prices and steps, and decides
 * whether a chain is shown. GetStepRewards is the one source of a step's goods: the buttons, the
 * grand prize and the ChainStep that is given all use it, so they follow the same rules.
 * CanBePlayed tries the goods and the price of the steps before anything is shown, and one bad
 * step rules out the whole chain. Nothing is kept here; saves, wallet and remote values are read
 * at each call, so answers can change between calls.
 */
#include "commerce/chains/ChainedOfferUtility.h"

#include <algorithm>
#include <set>

#include "commerce/chains/TLDataBridge.h"
#include "common/config/EconomyVariants.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/NumberExtension.h"
#include "items/currencies/CurrencyService.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/GearSystemSO.h"
#include "items/prices/CurrencyTransactions.h"
#include "items/prices/IAPTransaction.h"
#include "items/prices/Transactions.h"
#include "items/rewards/UsefulReward.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Log.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/data/Split.h"
#include "platform/system/Preferences.h"
#include "sdk_bridge/age/MinorRestrictionService.h"

namespace ombrik {

namespace {

Ref<ItemSO> FindItem(const Tesker::Item& item) {
    if (const auto id = EnumFromName<ItemNames>(item.Name)) return GetItemService()->TryGet(*id);
    if (item.Name.find("Dummy") == std::string::npos) return nullptr;
    const auto rarity = ParseInt(ChainedOfferUtility::GetTagValueByPrefix(item.Tags, "r:"));
    return GearSystemSO::GetDummyDropByRarity(rarity.value_or(0));
}

// Why a step can't be offered: mostly a slip in the name of an item.
std::string FaultOf(const Tesker::IFeature& step, int number) {
    std::string fault = Format("The game doesn't know the price or the goods of step {0}", number);
    const auto reward = const_cast<Tesker::IFeature&>(step).GetReward();
    for (const auto& line : reward ? reward->Items : std::vector<Tesker::ItemToQuantity>()) {
        // Adds each unknown name to the message, so that one line in the log shows all the slips
        // of the step.
        if (line.Item && !FindItem(*line.Item)) fault += ": there is no item \"" + line.Item->Name + '"';
    }
    return fault + '.';
}

struct Place {
    int Chapter = 0, Level = 0;
};

// What the tag "AppearAt:chapter|level" says.
std::optional<Place> ReadPlace(const std::vector<std::string>& tags) {
    const auto place = Split(ChainedOfferUtility::GetTagValueByPrefix(tags, "AppearAt:"), '|');
    // "AppearAt:1|4" gives chapter 1 and level 4. A missing tag, a missing half or a word instead
    // of a number gives nothing, and CheckChapterAndLevel then takes the place as not reached.
    if (place.size() != 2) return std::nullopt;
    const auto chapter = ParseInt(place[0]), level = ParseInt(place[1]);
    return chapter && level ? std::optional(Place{*chapter, *level}) : std::nullopt;
}

// Whether a step costs something else than a video.
bool IsSold(const Tesker::IFeature& step) {
    // A price that the game doesn't know is null here, and counts as sold too.
    const auto price = ChainedOfferUtility::ToITransaction(step);
    return !std::dynamic_pointer_cast<FreeTransaction>(price) &&
           !std::dynamic_pointer_cast<AdTransaction>(price);
}

}  // namespace

bool ChainedOfferUtility::CanBePlayed(const Tesker::NPO& chain) {
    if (!chain.IsChained || chain.IsEndless || chain.BuyAllPrice || chain.Features.empty() ||
        SaveHandler::HasOtherSave<ChainedOfferSave>(LiveFeatureDefinition(chain)))
        return false;
    const auto ages = BaseGameContext::Get<MinorRestrictionService>();
    bool isAllowed = true;
    const bool isKnown = Guarded("The chain " + chain.Id, [&] {
        for (int index = 0; index < chain.TotalChainSteps(); ++index) {
            const auto rewards = ChainedOfferUtility::GetStepRewards(chain, index);
            // Unknown items have been dropped from the list by now, so they matter here only if
            // nothing is left.
            if (rewards.empty() || !ChainedOfferUtility::ToITransaction(*chain.Features[index]))
                throw NotFoundError(FaultOf(*chain.Features[index], index + 1));
            for (const auto& reward : rewards) {
                GetItemService()->Reward().CheckClaim(reward.Reward());
                // Clears the flag without leaving the loop, so mistakes in later steps still come
                // to light for a player who is too young.
                isAllowed &= !ages->IsItemRestricted(reward.Reward()->Id);
            }
        }
    });
    return isKnown && isAllowed;
}

namespace {

// Whether a step sells what the player can't use any more. If he has begun the chain, he sees it all the same.
bool SellsTheUseless(const Tesker::NPO& chain) {
    // One useless item in one sold step is enough. Steps that are free or for a video needn't be
    // looked at, because GetStepRewards has already put useful goods in place of useless ones
    // there.
    for (int index = 0; index < chain.TotalChainSteps(); ++index) {
        if (!IsSold(*chain.Features[index])) continue;
        for (const auto& reward : ChainedOfferUtility::GetStepRewards(chain, index))
            if (!GetWallet()->HasUse(reward.Reward()->Id)) return true;
    }
    return false;
}

}  // namespace

bool ChainedOfferUtility::ShouldShowButton(Tesker::IFeature& feature) {
    const auto* chain = dynamic_cast<const Tesker::NPO*>(&feature);
    if (!chain || !CanBePlayed(*chain)) return false;
    // This switch passes over the place, the time and the save, but not over CanBePlayed, since a
    // chain with unknown goods couldn't be drawn or given.
    if (Preferences::GetInt("enable_chained_offers") > 0) return true;
    const LiveFeatureDefinition definition(feature);
    if (!CheckChapterAndLevel(&feature) || definition.IsOver()) return false;
    const auto save = SaveHandler::TryGetSave<ChainedOfferSave>(definition);
    const bool hasBegun = save && save->CurrentStepIndex > 0;
    // A completed chain is gone for good. One with a bought step stays even if its goods have
    // become useless, because the player may have paid on the way to the prize.
    return !(save && save->IsCompleted) && (hasBegun || !SellsTheUseless(*chain)) &&
           feature.ShouldDisplayBadges();
}

bool ChainedOfferUtility::CheckChapterAndLevel(const Tesker::IFeature* feature) {
    if (!feature) {
        Log::Error("feature is null");
        return false;
    }
    const auto place = ReadPlace(feature->Tags);
    const int reached = GetData<GameParams>()->Chapter();
    // With "AppearAt:2|5", a player in chapter 3 sees it at any level, one in chapter 2 from level
    // 5 on, and one in chapter 1 not at all. The level counts only within the same chapter.
    return place && (place->Chapter < reached ||
                     (place->Chapter == reached && GetData<GameVariables>()->Level >= place->Level));
}

void ChainedOfferUtility::NameMistakes(const Tesker::IFeature& feature) {
    const auto* chain = dynamic_cast<const Tesker::NPO*>(&feature);
    // Other offers and endless chains are passed over, as CanBePlayed refuses them anyway.
    if (!chain || !chain->IsChained || chain->IsEndless) return;
    const auto warn = [&](const std::string& what) {
        Log::Warning(
            Format("The chain {0} (assets/liveops/Offers.json, or remote values): {1}", chain->Id, what));
    };
    if (!ReadPlace(chain->Tags)) {
        std::string what = "nobody sees it without a tag such as \"AppearAt:1|4\"";
        // Each tag is quoted, so that a misspelt one can be spotted in the log.
        for (const std::string& tag : chain->Tags) what += ", and \"" + tag + "\" is none";
        warn(what);
    }
    std::set<std::string> ids;
    // The insertion fails for an id that is already in the set, so an id used three times is
    // reported twice.
    for (const auto& step : chain->Features)
        if (step && !ids.insert(step->Id).second) warn("two steps have the id \"" + step->Id + '"');
}

bool ChainedOfferUtility::HasTag(const Tesker::IFeature& feature, std::string_view tag) {
    return std::ranges::find(feature.Tags, tag) != feature.Tags.end();
}

std::string ChainedOfferUtility::GetTagValueByPrefix(const std::vector<std::string>& tags,
                                                     std::string_view prefix) {
    // The first tag with the prefix wins. The result is empty both when there is none and when
    // nothing follows the prefix, so callers can't tell these apart.
    const auto found = std::ranges::find_if(tags, [&](const auto& tag) { return tag.starts_with(prefix); });
    return found == tags.end() ? "" : found->substr(prefix.size());
}

// Null means that the kind of price or its currency is unknown, and CanBePlayed turns this into a
// fault. A new kind of price needs its own branch here.
std::shared_ptr<ITransaction> ChainedOfferUtility::ToITransaction(const Tesker::IFeature& offer) {
    const auto price = const_cast<Tesker::IFeature&>(offer).GetPrice();
    if (std::dynamic_pointer_cast<Tesker::FreePrice>(price)) return std::make_shared<FreeTransaction>();
    if (const auto store = std::dynamic_pointer_cast<Tesker::RealCurrencyPrice>(price))
        return std::make_shared<IAPTransaction>(store->ProductId, OfferType::ChainedOffer, false);
    if (std::dynamic_pointer_cast<Tesker::RewardedVideoPrice>(price))
        return std::make_shared<AdTransaction>("chained_offer");
    if (const auto virtualPrice = std::dynamic_pointer_cast<Tesker::VirtualCurrencyPrice>(price)) {
        const std::string& name = virtualPrice->CurrencyType;
        const auto id = EnumFromName<ItemNames>(name);
        // The name is tried as one of ItemNames first, and only a name that isn't there is looked
        // up in the wallet as text.
        if (const auto currency = id ? GetWallet()->Get(*id) : GetWallet()->Get(name))
            return std::make_shared<CurrencyTransaction>(currency, virtualPrice->Amount);
    }
    return nullptr;
}

std::vector<LiveOpsReward> ChainedOfferUtility::ToLiveOpsRewards(
    const std::shared_ptr<Tesker::Reward>& reward) {
    std::vector<LiveOpsReward> lines;
    if (!reward) return lines;
    for (const auto& line : reward->Items) {
        const auto item = line.Item ? FindItem(*line.Item) : nullptr;
        // An unknown item is left out without a word, so the result can be shorter than the
        // package's list. The tags go along, because GetOfferSprite reads them.
        if (item) lines.push_back({{item, static_cast<double>(line.Quantity), {}}, line.Item->Tags});
    }
    return lines;
}

// Adds up lines of the same item. The first one keeps its place and its tags: 5 gems, 1 key and 10
// gems become 15 gems and 1 key.
std::vector<LiveOpsReward> ChainedOfferUtility::SquashRewards(const std::vector<LiveOpsReward>& rewards) {
    std::vector<LiveOpsReward> squashed;
    for (const auto& reward : rewards) {
        const auto same = std::ranges::find(squashed, reward.Reward(), &LiveOpsReward::Reward);
        if (same == squashed.end())
            squashed.push_back(reward);
        else
            same->Pair.Amount += reward.Amount();
    }
    return squashed;
}

std::vector<LiveOpsReward> ChainedOfferUtility::GetStepRewards(const Tesker::NPO& chain, int index) {
    auto rewards = ToLiveOpsRewards(chain.Features.at(index)->GetReward());
    if (index + 1 == chain.TotalChainSteps()) {
        // The last step gives one thing, the grand prize, so only its first line counts. It is
        // also spared the removal of green coins below.
        if (rewards.size() > 1) rewards.resize(1);
    } else if (GetRemoteConfiguration<ABTestingSkillTreeImprovement>()->EnableLimitedRewards) {
        // If a step held nothing else, it is empty after this, and CanBePlayed then refuses the
        // chain.
        std::erase_if(rewards,
                      [](const auto& reward) { return reward.Reward()->Id == ItemNames::GreenCoins; });
    }
    if (IsSold(*chain.Features.at(index))) return rewards;  // the player gets what he sees and pays for
    for (LiveOpsReward& reward : rewards) {
        const PendingReward useful = ToUseful({reward.Reward()->Id, reward.Amount()});
        // Only a different item is taken over, with its own amount. The old tags are dropped with
        // the old item, since they could name its picture.
        if (useful.Id != reward.Reward()->Id)
            reward = {{GetItemService()->Get(useful.Id), useful.Amount, {}}, {}};
    }
    return rewards;
}

ChainStep ChainedOfferUtility::ToStep(const Tesker::NPO& chain, int index) {
    ChainStep step{index, index + 1 == chain.TotalChainSteps(), {}, {}};
    const auto price =
        std::dynamic_pointer_cast<Tesker::RealCurrencyPrice>(chain.Features.at(index)->GetPrice());
    // Stays empty for any other kind of price, and that is how the button tells a store step from
    // the rest.
    if (price) step.ProductId = price->ProductId;
    for (const auto& reward : GetStepRewards(chain, index)) {
        step.Rewards.push_back(
            {reward.Reward()->Id, reward.Amount(), static_cast<int>(TransactionLocation::ChainedOffer)});
    }
    return step;
}

std::optional<LiveOpsReward> ChainedOfferUtility::GetGrandPrize(
    const std::shared_ptr<Tesker::IFeature>& feature) {
    const auto chain = std::dynamic_pointer_cast<Tesker::NPO>(feature);
    if (!chain || chain->Features.empty()) return std::nullopt;
    const auto rewards = GetStepRewards(*chain, chain->TotalChainSteps() - 1);
    // GetStepRewards has cut the last step down to one line, so the front is all of it.
    return rewards.empty() ? std::nullopt : std::optional(rewards.front());
}

Ref<Sprite> ChainedOfferUtility::GetOfferSprite(const LiveOpsReward& reward, const UIConfig& config) {
    // A tag such as "os:chest" settles the picture by itself. Without one, a sprite named after
    // the item goes before the item's own icon, and a gear has its displayed icon instead.
    const auto key = GetTagValueByPrefix(reward.Tags, "os:");
    if (!key.empty()) return config.GetSprite(key);
    if (const auto sprite = config.GetSprite(NameOf(reward.Reward()->Id))) return sprite;
    const auto gear = reward.Reward().As<ScriptableGear>();
    return gear ? gear->DisplayedIcon() : reward.Reward()->Icon;
}

std::string ChainedOfferUtility::ToRoundedDisplay(double number) {
    if (number < 1000) return Format("{0}", number);
    // Rounds down, so that the plus sign stays true: 1250 becomes "1200+", and 12345 becomes
    // 12300, which NumberExtension then shortens. Numbers below 1000 are shown as they are,
    // without a plus.
    const double rounded = std::floor(number / 100) * 100;
    return Format("{0}+", rounded <= 10000 ? Format("{0}", rounded) : NumberExtension::Format(rounded));
}

}  // namespace ombrik
