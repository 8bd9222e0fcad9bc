/*
 * Writes down what the player owns, is owed or has already taken, as a text of `name=amount `
 * words. The helpers read the saves and services of the running game and append to one Words
 * object; the public functions decide which helpers take part. What holds for a time carries a
 * clock's name and a span, and ClocksNow gives the times of the same clocks, so both must spell
 * these names alike. Names of goods must agree as well: what AddGoods writes for a product has to
 * match what the other helpers write once it is delivered.
 */
#include "trials/Possessions.h"

#include <fmt/format.h>

#include "actions/blessings/BlessingsService.h"
#include "collection/summon/BannerSO.h"
#include "collection/summon/SummonManager.h"
#include "commerce/ads/FullScreenInterstitialService.h"
#include "commerce/offers/IOfferService.h"
#include "common/names/ItemNames.h"
#include "common/names/ItemNamesHelper.h"
#include "framework/BaseGameContext.h"
#include "framework/Realtime.h"
#include "items/ItemService.h"
#include "items/balancing/DataProvider.h"
#include "items/currencies/CurrencyService.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/GearService.h"
#include "items/prices/TransactionSO.h"
#include "items/rewards/RewardProvider.h"
#include "items/skills/CurrencyService.h"
#include "liveops/FeatureInstancesManager.h"
#include "liveops/offers/FeatureClient.h"
#include "liveops/offers/Spin.h"
#include "liveops/package/TeskerLive.h"
#include "liveops/payments/InventorySystem.h"
#include "modes/boss/BossModeService.h"
#include "modes/boss/BossSave.h"
#include "modes/tower/TowerModeSave.h"
#include "persistence/PlayerLevel.h"
#include "persistence/local/SaveGameService.h"
#include "persistence/records/AdSaves.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/OfferSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/Timer.h"
#include "platform/core/Clock.h"
#include "platform/data/Random.h"
#include "platform/data/Split.h"
#include "platform/system/Preferences.h"
#include "progression/battlepass/BattlePassSave.h"
#include "progression/battlepass/BattlePassService.h"
#include "progression/chests/DailyChestService.h"
#include "progression/quests/ActivityService.h"
#include "progression/quests/QuestSO.h"
#include "run/speed/DoubleSpeedService.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/GrindleHelper.h"
#include "sdk_bridge/IGrindleBackend.h"
#include "server_client/local/LocalGameServer.h"
#include "trials/Ledger.h"
#include "trials/PackageStore.h"
#include "tutorial/Tutorial.h"

namespace ombrik {

namespace {

// A time span, with the clock by which it is measured: the device's, the game's own (see Realtime), the local
// calendar, or the game server's.
struct Span {
    // One of the names that ClocksNow writes: "device", "game", "calendar" or "server".
    const char* Clock;
    // Without a beginning of its own, a span starts at the epoch, so it is written as 0 and in
    // effect only has an end.
    DateTime From = DateTime::UnixEpoch(), Until;
};

// Collects the words. All amounts go through the first Add. Nothing is summed here: a name that is
// added twice stands in the text twice.
class Words {
public:
    void Add(const std::string& name, double amount) {
        // Zero leaves no word, so callers can pass flags and counts without checking them.
        // Negative amounts are kept, which PossessionsOfAccount needs for its tickets.
        if (amount != 0) Text += fmt::format("{}={} ", name, amount);
    }
    // The span becomes part of the name: a quest `q` that ends at second 1000 of the game's clock
    // is called `q[game:0-1000]`. If either end of the span moves, it is a different name.
    void Add(const std::string& name, const Span& span, double amount = 1) {
        Add(fmt::format("{}[{}:{}-{}]", name, span.Clock, span.From.ToUnixSeconds(),
                        span.Until.ToUnixSeconds()),
            amount);
    }
    // Marks something as used up rather than owned, by the prefix in front of the name.
    void AddTaken(const std::string& name, const Span& span, double amount = 1) {
        Add(Holdings::Taken + name, span, amount);
    }
    // A gear only gets its name when it is created. Until then it counts as a surprise.
    void AddGood(const Ref<ItemSO>& item, double amount) {
        // Whatever isn't a currency is counted as a surprise, since its final name can't be known
        // yet.
        Add(item.As<CurrencySO>() ? NameOf(item->Id) : Holdings::Surprises, amount);
    }
    // Pending rewards only carry an id, so the item has to be looked up to tell gears from the
    // rest. Ids of random gears are tested first, as they are gears whatever the lookup finds. A
    // vector of RewardAmountPair takes the overload below instead.
    template <class Rewards>
    void AddRewards(const Rewards& rewards) {
        for (const PendingReward& reward : rewards) {
            const bool isGear = ItemNamesHelper::IsRandomGear(reward.Id) ||
                                GetItemService()->TryGet(reward.Id).As<ScriptableGear>() != nullptr;
            Add(isGear ? Holdings::Surprises : NameOf(reward.Id), reward.Amount);
        }
    }
    void AddRewards(const std::vector<RewardAmountPair>& rewards) {
        for (const RewardAmountPair& reward : rewards) AddGood(reward.Reward, reward.Amount);
    }

    std::string Text;
};

void AddVictories(Words& words) {
    words.Add("Level", PlayerLevel());
    words.Add("Bosses", GetData<BossSave>()->GetNumberBossKilled(GetBossModeService()->Config()));
    // A lesson can be listed with the default version; such an entry doesn't count as completed.
    words.Add("Lessons", static_cast<double>(std::ranges::count_if(
                             GetData<TutorialData>()->CompletedVersions,
                             [](const auto& lesson) { return lesson.second != Tutorial::DEFAULT_VERSION; })));
}

// Chests that enemies have left behind are paid even if the game ends before they are opened.
void AddFallenChests(Words& words) {
    const Random draws = Random::Shared();  // a look must not change the game
    const ResumeRunSave& run = GetSaveGameService()->ResumeRunSave;
    for (int chest = run.Chests; chest > 0; --chest) {
        // Each chest has its own draw, so the loop has to run once for each of them, although the
        // number of the chest isn't used.
        for (const auto& reward : GetDataProvider()->Rewards().GetEliteRewards(run.ChestGems))
            words.Add(NameOf(reward.Reward->Id), reward.Amount);
    }
    // Puts the generator back to where it was, so the game's next draws are the same as without
    // this look. A return between the copy and this line would break that.
    Random::Shared() = draws;
}

// Adds what lies in the wallet and the inventory together with rewards that are earned but not yet
// paid, so that a payment only moves goods from one of these sources to another.
void AddCollection(Words& words) {
    AddFallenChests(words);
    for (const auto& currency : GetWallet()->Currencies)
        words.Add(NameOf(currency->Id), GetWallet()->GetAmount(currency->Id));
    words.AddRewards(GetItemService()->Reward().GetPendingRewards());  // they are paid in the lobby
    const auto chapters = GetData<ChapterSave>();                      // their rewards, too
    for (int i = 0; i < chapters->ChapterRewardsPending; ++i) {
        // The pending chapters follow directly after the claimed ones: with 4 claimed and 2
        // pending, these are the numbers 4 and 5.
        const int chapter = chapters->ChapterRewardsClaimed + i;
        // Counts the least that a drop can give. AddGoods takes the upper end of the range for a
        // product instead.
        for (const auto& drop : GetDataProvider()->Rewards().GetChapterDropInfos(chapter))
            words.AddGood(drop->Item, drop->GetDropRange().Min);
    }
    const auto gears = GetGearService();
    for (int i = 0; i < gears->Inventory().Count(); ++i) {
        const auto gear = gears->Inventory()[i];
        // The whole state of the gear is in its name, so an upgrade or a change of equipment
        // replaces one word by another. Rarity 2, rank 1, level 5, 30 experience and index 0 give
        // a name that ends in `:2/1/5/30@0`. Two equal gears give the same word twice.
        words.Add(fmt::format("{}:{}/{}/{}/{:g}@{}", NameOf(gear->Id()), gear->Rarity()->Order, gear->Rank(),
                              gear->Level(), gear->Exp(), gears->Deckbuilding().FindEquipedIndex(gear)),
                  1);
    }
    for (const auto& skill : GetCurrencyService()->AllSkills)
        words.Add(NameOf(skill->ThisSkillID), skill->Value);
    const auto tree = GetData<SkillTreeSave>();
    // One word for each column, with its number in the name, so that progress in one column can't
    // hide a loss in another.
    for (std::size_t column = 0; column < tree->UpgradeBought.size(); ++column)
        words.Add(fmt::format("skills{}", column), tree->UpgradeBought[column]);
    words.Add("skillBundles", static_cast<double>(tree->BundlesClaimed.size()));
    for (const auto& banner : SummonManager::Instance()->GetCurrentBanners()) {
        // The features of a banner share one name, so a banner with several features gives several
        // words under it.
        for (const auto& feature : banner->Features())
            words.Add("summons:" + banner->ID, feature->GetSummonsAmount());
    }
}

// A wait is never longer than its duration, even if the clock was wrong when it began.
DateTime EndOf(const Timer& timer) {
    // With a duration of one day and an end that lies four days ahead, the result is one day from
    // now. Such a capped end moves on with each look, until the timer's own end is the earlier
    // one.
    return std::min(timer.EndTime(), Realtime::UtcNow() + timer.Duration());
}

// Adds everything that was taken and can be taken again later.
void AddWaits(Words& words) {
    for (const char* tag :
         {"basic_free:anchored", "BlueCoinFreebie", "GreenCoinFreebie", "DiamondFreebie", "RandomFreebie"}) {
        // Without a timer there is nothing to wait for, so the gift isn't written as taken.
        if (const auto timer = Timer::TryGet(tag))
            words.AddTaken(tag, {.Clock = "game", .Until = EndOf(*timer)});
    }
    const auto deals = GetData<DailyDealsSaveData>();
    // A date that can't be parsed adds no deals. Otherwise a deal counts as taken for that whole
    // local day: one bought on the third lasts from the start of the third to the start of the
    // fourth.
    if (const auto day = DateTime::TryParse(deals->Date.value_or(""), "yyyy-MM-dd")) {
        for (const auto& [pack, isBought] : deals->PurchasedPacks)
            words.AddTaken("deal:" + pack, {"calendar", *day, *day + TimeSpan::FromDays(1)});
    }
}

void AddVideos(Words& words) {
    for (const auto& banner : SummonManager::Instance()->GetCurrentBanners()) {
        // Has to come before IsAvailable below, which would otherwise answer from a status that
        // may be out of date.
        banner->TimeLimitedRV().RefreshStatus();  // the page does this all the time
        const auto window = Timer::TryGet(banner->ID + ":Visible");
        // A video counts as taken only while its banner has a window and the video isn't
        // available. The word ends with the window, not with a wait of the video.
        if (window && !banner->TimeLimitedRV().IsAvailable())
            words.AddTaken("video:" + banner->ID, {.Clock = "game", .Until = EndOf(*window)});
    }
}

void AddQuests(Words& words) {
    for (const auto& track : GetActivityService()->GetTracks()) {
        // A start in the future is replaced by the present. With a period of 7 days and a start 3
        // days ahead, the period ends in 7 days, not in 10.
        const Span period{.Clock = "game",
                          .Until = std::min(track->StartDate(), Realtime::UtcNow()) + track->Period()};
        const std::string name = track->TrackId();
        words.Add(name + ".xp", period, track->CurrentXP());
        for (int milestone = 0; milestone < std::ssize(track->Milestones()); ++milestone) {
            const std::string gift = fmt::format("{}.milestone{}", name, milestone);
            // Claimed is asked first, so a milestone is either taken or still owed, but not both.
            // One that isn't unlocked yet leaves no word.
            if (track->IsMilestoneClaimed(milestone))
                words.AddTaken(gift, period);
            else if (track->IsMilestoneUnlocked(milestone))
                words.Add(gift, period);
        }
        for (const auto& quest : track->GetCurrentPoolGroup()->Quests) {
            // The progress of these changes by itself: they count starts of the game, and coins that the store delivers.
            const bool movesByItself = quest->ID == "weekly_days" || quest->ID == "daily_spoils";
            if (!movesByItself) words.Add(quest->ID, period, quest->GetProgression());
            // The claim is also recorded for the quests whose progress is left out above.
            if (quest->HasBeenClaimed()) words.AddTaken(quest->ID, period);
        }
    }
}

void AddChests(Words& words) {
    const auto chests = GetData<DailyChestSave>();
    // A full chest is moved to a slot as soon as the lobby finds a free one.
    if (chests->ChestProgressPercent < 100) words.Add("chestProgress", chests->ChestProgressPercent);
    for (std::size_t slot = 0; slot < chests->Slots.size(); ++slot) {
        const SlotSave& save = chests->Slots[slot];
        // A slot that holds the default item is empty.
        if (save.ChestItemId == ItemNames{}) continue;
        std::string attempts;
        // The results of the upgrades are strung together in their order, so 1, 0 and 2 become
        // `102`. This way the name changes with each attempt, even if the chest stays the same.
        for (const auto status : save.UpgradeStatuses) attempts += std::to_string(static_cast<int>(status));
        // The chest belongs to the span that ends with the next reset. As in EndOf, a reset that
        // lies too far ahead is capped, here at one day from now.
        words.Add(
            fmt::format("slot{}:{}/{}/{}", slot, NameOf(save.ChestItemId), NameOf(save.Status), attempts),
            {.Clock = "game",
             .Until =
                 std::min(Timer::FromBinary(chests->NextReset), Realtime::UtcNow() + TimeSpan::FromDays(1))});
    }
}

// When a run of a live feature takes place; empty if it is over. Before the server has told of any features,
// progress counts at any time.
std::optional<Span> SpanOf(const std::string& key) {
    // Some keys contain the run itself, and for them the server's list isn't needed. A tower's
    // pass spans the 14 days before its end: if it ends on day 20, it begins on day 6. Other runs
    // of this kind get no beginning.
    if (const auto run = LiveFeatureDefinition::FromKey(key)) {
        const bool isTower = run->ID.ends_with("_battlepass");
        return Span{"server", isTower ? run->EndDate - TimeSpan::FromDays(14) : DateTime::UnixEpoch(),
                    run->EndDate};
    }
    const auto features = NakamaManager::Instance()->FeatureInstancesManager()->GetLiveFeaturesDefinitions();
    // The minute ahead keeps the end of the span behind the moment of the look.
    if (features.empty()) return Span{.Clock = "device", .Until = Clock::UtcNow() + TimeSpan::FromMinutes(1)};
    const auto feature = std::ranges::find(features, key, &LiveFeatureDefinition::DictionaryID);
    return feature == features.end() ? std::nullopt
                                     : std::optional(Span{"server", *feature->StartDate, feature->EndDate});
}

// The key of a tower's pass contains the end of the event, which depends on the clock. So the name is only
// the part before it.
std::string NameOfPass(const std::string& key) { return key.substr(0, key.find('|')); }

// The name of the purchase must be the same as in AddGoods, or a pass that was paid for wouldn't
// be recognised after its delivery.
void AddPass(Words& words, const std::string& key, const BattlePassSave& pass, const Span& span) {
    words.Add(NameOfPass(key) + ".bought!", span, static_cast<double>(pass.PurchasedTracks.size()));
    // The start of a track's range serves as the amount that was taken, so a track that still
    // starts at 0 leaves no word.
    for (std::size_t track = 0; track < pass.TrackRanges.size(); ++track)
        words.AddTaken(fmt::format("{}.track{}", NameOfPass(key), track), span,
                       pass.TrackRanges[track].Start);
}

void AddLiveFeatures(Words& words) {
    for (const auto& [key, each] : GetData<LiveOpsSave>()->LiveFeatureSaves) {
        if (!each.Known) continue;
        // Comes before the span is looked up: rewards that are pending stay owed after the feature
        // has ended, while its progress no longer counts.
        words.AddRewards(each.Known->GetPendingRewards());
        const auto span = SpanOf(key);
        if (!span) continue;
        if (const auto chain = std::dynamic_pointer_cast<ChainedOfferSave>(each.Known)) {
            // Buying a step moves the index on by one, and GoodsOf for a chain's step adds 1 under
            // this same key.
            words.Add(key, *span, chain->CurrentStepIndex);
        } else if (const auto season = std::dynamic_pointer_cast<MainBattlePassSave>(each.Known)) {
            words.Add(key + ".xp", *span, season->AccumulatedXP);
            AddPass(words, key, season->Inner, *span);
        } else if (const auto fund = std::dynamic_pointer_cast<TowerBattlePassSave>(each.Known)) {
            AddPass(words, key, fund->Inner, *span);
        } else if (const auto tower = std::dynamic_pointer_cast<TowerModeSave>(each.Known)) {
            // The floor is counted from 1, because an amount of 0 would leave no word: floor 0 is
            // written as 1.
            words.Add(key + ".floor", *span, tower->CurrentFloor + 1);
            words.Add(key + ".ticketsToday", *span, tower->TicketsBoughtToday());
        }
    }
}

// Ads may also have ended because of other purchases, so the flag alone isn't enough.
bool HasNoAds() {
    // The store's record and the saved flag must both be there. PossessionsOfAccount asks for the
    // flag alone.
    return GrindleHelper::HasPurchasedProduct(FullScreenInterstitialService::NO_ADS_PRODUCT) &&
           GetData<FullScreenInterstitialSaveData>()->NoAdsPurchased;
}

void AddBought(Words& words) {
    for (const OfferType type : BaseGameContext::Get<OfferPackConfigService>()->GetConfiguredOfferTypes()) {
        if (type == OfferType::CUSTOMIZABLE_OFFER || !IOfferService::TryGetPurchaseDate(type)) continue;
        const auto days = IOfferService::GetRewards(type);
        // Days that were claimed are already in the wallet or the inventory, so only the rest is
        // owed. With 3 days and 1 claimed, the days with the indices 1 and 2 are added.
        for (int day = IOfferService::GetClaimedAmount(type); day < std::ssize(days); ++day)
            words.AddRewards(days[day]);
    }
    words.Add("doubleSpeed!", GetData<IapOfferSave>()->Offers.contains(OfferType::SPEED_X2));
    words.Add("unlimitedBlessings!", GetData<BlessingsData>()->UnlimitedBlessings);
}

// Tries the kinds of products one after another and stops at the first that fits, so nothing is
// counted twice. A product that fits none of them adds nothing.
void AddGoods(Words& words, const std::string& productId) {
    if (productId == FullScreenInterstitialService::NO_ADS_PRODUCT) return words.Add("noAds!", 1);
    if (productId == DoubleSpeedService::PRODUCT) return words.Add("doubleSpeed!", 1);
    if (productId == BlessingsService::UnlimitedProduct) return words.Add("unlimitedBlessings!", 1);
    for (const auto& [key, each] : GetData<LiveOpsSave>()->LiveFeatureSaves) {
        const auto chain = std::dynamic_pointer_cast<ChainedOfferSave>(each.Known);
        // Only the step that the chain currently offers in the store is compared, so the answer
        // depends on how far the player has come.
        if (chain && chain->StoreStep && chain->StoreStep->ProductId == productId) {
            words.Text += GoodsOf(key, *chain->StoreStep);
            return;
        }
    }
    const auto passes = GetBattlePassService();
    for (const char* id : {BattlePassService::MAIN_BP_ID, BattlePassService::TOWER_BP_ID}) {
        const auto pass = passes->Get(id);
        if (!pass || pass->PremiumIapProductId() != productId) continue;
        for (const auto& [key, each] : GetData<LiveOpsSave>()->LiveFeatureSaves) {
            const auto season = std::dynamic_pointer_cast<MainBattlePassSave>(each.Known);
            const auto tower = std::dynamic_pointer_cast<TowerBattlePassSave>(each.Known);
            // The pass doesn't tell its key here. It is found by identity: the save inside the
            // feature must be the very object that the pass works on, as an equal copy wouldn't
            // do.
            const bool isIt =
                (season && &season->Inner == &pass->Save()) || (tower && &tower->Inner == &pass->Save());
            if (const auto span = isIt ? SpanOf(key) : std::nullopt)
                words.Add(NameOfPass(key) + ".bought!", *span);
        }
        // The product belongs to this pass even if its run is over and no word was added, so the
        // packs aren't searched any more.
        return;
    }
    const auto packs = BaseGameContext::Get<OfferPackConfigService>();
    for (const OfferType type : packs->GetConfiguredOfferTypes()) {
        if (packs->GetOfferConfig(type).ProductKey != productId) continue;
        // What is in a customizable offer comes from the offer service, and for the other packs
        // from their configuration. All days are counted, as none has been claimed before the
        // delivery.
        const auto days = type == OfferType::CUSTOMIZABLE_OFFER ? IOfferService::GetRewards(type)
                                                                : packs->GetOfferConfig(type).Rewards;
        for (const auto& day : days) words.AddRewards(day);
        return;
    }
    const auto offer = TransactionSO::OfProduct(productId);
    if (!offer) return;
    for (const auto& drop : offer->Result->GetDrops()) words.AddGood(drop->Item, drop->GetDropRange().Max);
}

// The part that both views of the player share. What is added here appears in PossessionsNow and
// in PossessionsOfAccount.
void AddAccount(Words& words) {
    AddVictories(words);
    AddCollection(words);
    AddWaits(words);
    AddChests(words);
    words.Add("bossTicketsToday", GetData<BossSave>()->TicketsBoughtToday);
    AddLiveFeatures(words);
    AddBought(words);
}

}  // namespace

std::string PossessionsNow() {
    Words words;
    AddAccount(words);
    AddVideos(words);
    AddQuests(words);
    words.Add("noAds!", HasNoAds());
    for (const auto& purchase : Grindle::Backend().UnfinishedPurchases()) {
        // A purchase can be in the wallet's records while the store still calls it unfinished. Its
        // goods are then counted above already, and adding them again would double them.
        if (!GetData<CurrencySave>()->HasPurchase(purchase.TransactionID))
            AddGoods(words, purchase.ProductId);
    }
    return words.Text;
}

std::string PossessionsOfAccount() {
    Words words;
    AddAccount(words);
    const auto& tickets = GetBossModeService()->TicketSubService();  // so many come back by themselves
    // Takes back the tickets up to the maximum, beside the wallet's own word for them. With a
    // maximum of 5, a player with 8 gets -5, which leaves 3, and one with 3 gets -3, which leaves
    // none.
    words.Add(NameOf(ItemNames::BossModeTicket),
              -std::min<double>(tickets.TicketCurrency()->Amount(), tickets.GetMaxTicketsAmount()));
    words.Add("noAds!", GetData<FullScreenInterstitialSaveData>()->NoAdsPurchased);
    const std::string purchase = Holdings::Purchase;
    const auto wallet = GetData<CurrencySave>();
    for (const auto& [event, note] : wallet->CurrencyRewardsEvents)  // some may be owed
        if (event.starts_with(purchase) && wallet->HasPurchase(event.substr(purchase.size())))
            words.Add(event, 1);
    return words.Text;
}

// Reads the chains, passes and picks as they are now, so the same product can give different words
// at another time.
std::string GoodsOf(const std::string& productId) {
    Words words;
    AddGoods(words, productId);
    return words.Text;
}

std::string GoodsOf(const std::vector<RewardAmountPair>& picks) {
    Words words;
    words.AddRewards(picks);
    return words.Text;
}

std::string GoodsOf(const std::string& chainKey, const ChainStep& step) {
    Words words;
    // The chain must still have a span, since value() throws if SpanOf finds none.
    words.Add(chainKey, SpanOf(chainKey).value(), 1);
    words.AddRewards(step.Rewards);
    return words.Text;
}

// Moves all clocks by the same amount, so that they keep their distance from each other.
std::string ClocksNow(TimeSpan ahead) {
    std::string text;
    const auto add = [&](const char* clock, DateTime time) {
        text += fmt::format("{}={} ", clock, (time + ahead).ToUnixSeconds());
    };
    add("device", Clock::UtcNow());
    add("game", Realtime::UtcNow());
    // Local time is written as if it were UTC, like the days in AddWaits that are parsed without a
    // zone. At 22:00 UTC and an offset of two hours, this clock shows midnight of the next day.
    add("calendar", Realtime::UtcNow() + Clock::LocalOffset(Realtime::UtcNow()));
    if (LocalGameServer::GameTime) {
        add("server", LocalGameServer::GameTime());
    } else {  // it goes by the device's, but the game remembers what it said last
        // Two words for one clock: the server's time may be either of them.
        add("server", Clock::UtcNow());
        add("server", Realtime::UtcNow());
    }
    return text;
}

std::string PossessionsInPackage() {
    Words words;
    for (const auto& name : Split(Preferences::GetText("InventoryKeys"), ','))
        words.Add(std::string(name), Tesker::InventorySystem::GetItemAmount(std::string(name)));
    for (const auto& purchase : Grindle::Backend().UnfinishedPurchases()) {
        // The bunny is owed only while the package has none. Once it is in the inventory, the loop
        // above has counted it, even if the store hasn't finished the purchase.
        const bool isOwed = purchase.ProductId == PackageStore::Product &&
                            Tesker::InventorySystem::GetItemAmount("GearSnowBunny") == 0;
        if (isOwed) words.Add("GearSnowBunny", 1);
    }
    const auto wheel = Tesker::TeskerLive::FeatureClient()->GetFeatureById("demoWheel");
    words.Add("rerolls", std::dynamic_pointer_cast<Tesker::Spin>(wheel)->RerollCount());
    return words.Text;
}

}  // namespace ombrik
