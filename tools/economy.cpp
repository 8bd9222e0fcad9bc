// Prints the gears that players collect, then the purse of somebody who plays the campaign with them:
//     tools/economy [--levels N] [--seed N]

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <map>
#include <numeric>
#include <span>

#include "common/RemoteConfigService.h"
#include "common/config/Difficulty.h"
#include "common/config/Tables.h"
#include "framework/OmbrikContext.h"
#include "items/ItemService.h"
#include "items/balancing/DataProvider.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "items/prices/CurrencyTransactions.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Log.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/system/Files.h"
#include "platform/system/MainThread.h"
#include "platform/system/Preferences.h"
#include "run/generation/ChaptersProgressionSettings.h"
#include "run/generation/ProgressService.h"
#include "tools/Options.h"

namespace ombrik {
namespace {

struct Options {
    int Levels = 678;
    int Seed = 1;
};

void StartGame() {
    Scenes::Load("Boot");
    for (int frame = 0; frame < 10'000 && !Scenes::Find("MainScene"); ++frame) {
        MainThread::WaitForPending(std::chrono::milliseconds(1));
        Engine::Step(1.0 / 60);
    }
    for (int frame = 0; frame < 60; ++frame) Engine::Step(1.0 / 60);  // the first gears come
}

std::vector<Ref<ScriptableGear>> CollectedGears() {
    auto gears = GetItemService()->GetAll<ScriptableGear>();
    std::erase_if(gears, [](const auto& gear) { return !gear->IsCollected(); });
    return gears;
}

std::string MissingParts(const ScriptableGear& gear) {
    std::string missing;
    if (!gear.Icon) missing += "picture ";
    if (gear.Lore() == "test") missing += "text ";
    if (!gear.BoardTemplate()) missing += "board gear";
    return missing;
}

void PrintCatalogue() {
    const GearUpgradeSystem& upgrades = GetGearService()->UpgradeSystem();
    fmt::print("{:<20}{:<12}{:<11}{:<9}{:>5}{:>9}{:>9}{:>11}{:>8}  {}\n", "gear", "faction", "rarity",
               "class", "cost", "power", "at last", "coins", "tokens", "missing");
    for (const auto& definition : CollectedGears()) {
        const auto gear = definition->AsGear(1, 1);
        double coins = 0, tokens = 0;
        while (true) {
            const int levels = upgrades.GetMaxLevel(*gear) - gear->Level();
            coins += upgrades.GetLevelupTransaction(*gear, levels)->Price()[1].Price;
            gear->Data->Level = static_cast<std::int16_t>(gear->Level() + levels);
            upgrades.UpdateGearStats(*gear);
            if (!upgrades.CanRankUp(*gear)) break;
            const auto rankUp = upgrades.GetRankupTransaction(*gear);
            coins += rankUp->Price()[0].Price;
            tokens += rankUp->Price()[1].Price;
            ++gear->Data->Rank;
            gear->Data->Level = 1;
            upgrades.UpdateGearStats(*gear);
        }
        fmt::print("{:<20}{:<12}{:<11}{:<9}{:>5}{:>9}{:>9}{:>11}{:>8}  {}\n", definition->Name(),
                   definition->Faction->Name(), definition->Rarity->LocalizedName(),
                   definition->Class->Name(), gear->Cost(), definition->AsGear(1, 1)->Power, gear->Power,
                   coins, tokens, MissingParts(*definition));
    }
}

// Wins each level once, six a day, takes the free summons, spends gems and tokens on more, and feeds the best eight
// gears with the others.
class Player {
public:
    explicit Player(int seed) { Random::Shared().Seed(seed); }

    void Win(int level) {
        const auto params = GetData<GameParams>();
        params->AnalyticsTracking = level + 1;
        const RewardProvider& rewards = GetDataProvider()->Rewards();
        rewards.GivePendingLevelReward(level, true, TransactionLocation::LevelWinningRewards);
        GetItemService()->Reward().ClaimPendingRewards(true);
        const auto progression = BaseGameContext::Get<ProgressService>()->ProgressionSettings();
        const int chapter = progression->RetrieveChapterValue(level);
        if (progression->RetrieveChapterValue(level + 1) != chapter)
            rewards.ClaimChapterRewards(chapter, TransactionLocation::ChapterReward);
        Summon(level);
        Improve();
    }

private:
    // By rarity, as the banners of summons have them.
    static constexpr double basic[] = {0.62, 0.29, 0.03, 0, 0};
    static constexpr double epic[] = {0, 0.565, 0.31, 0.1, 0.025};

    void Summon(int level) {
        if (level % 3 == 0) Draw(basic);  // every twelve hours
        while (GetWallet()->Consume(ItemNames::MysterySummonToken, 1, TransactionLocation::MysterySummon))
            Draw(epic);
        while (GetWallet()->Consume(ItemNames::SpecialSummonToken, 1, TransactionLocation::SpecialSummon))
            Draw(epic);
        while (GetWallet()->Consume(ItemNames::Diamonds, 2400, TransactionLocation::Summon)) {
            for (int i = 0; i < 10; ++i) Draw(epic);
        }
    }

    void Draw(std::span<const double> rates) {
        double rest = Random::Shared().Double() * std::accumulate(rates.begin(), rates.end(), 0.0);
        int rarity = 0;
        while (rest > rates[rarity]) rest -= rates[rarity++];
        auto gears = CollectedGears();
        std::erase_if(gears, [&](const auto& gear) { return gear->Rarity->Order != rarity; });
        GetItemService()->Reward().Claim(gears[Random::Shared().Below(static_cast<int>(gears.size()))], 1,
                                         TransactionLocation::Summon);
    }

    using GearPointer = std::shared_ptr<Gear>;

    void Improve() {
        TakeBetterGears();
        FeedTheRest();
        for (const GearPointer& gear : Deck().GetDeck()) {
            if (_upgrades.HasRankUpConditions(*gear) && Pay(*_upgrades.GetRankupTransaction(*gear)))
                _upgrades.RankUpGear(*gear);
        }
    }

    // The gear that leaves the deck is fed to the one that comes.
    void TakeBetterGears() {
        while (Deck().HasEmptySlot()) {
            const GearPointer gear = BestOutside();
            if (!gear) return;
            _gears.Deckbuilding().Equip(gear);
        }
        while (const GearPointer gear = BestOutside()) {
            const GearPointer weakest = Weakest();
            const double experience = _upgrades.GetSacrificeExp(*weakest, false);
            const auto grown = _upgrades.CreateGearSerializerWithExp(*gear, experience);
            if (_upgrades.GetPower(*grown, gear->Rarity()) <= weakest->Power ||
                !Pay(*_upgrades.GetLevelupTransaction(*gear, experience)))
                return;
            _gears.Deckbuilding().Swap(gear, _gears.Deckbuilding().FindEquipedIndex(weakest));
            _upgrades.FeedGear(gear, {weakest});
        }
    }

    void FeedTheRest() {
        const auto weakest = Weakest();
        for (const GearPointer& food : _gears.Unequipped()) {
            if (!food->IsDummy() && food->Rarity()->Order > weakest->Rarity()->Order && !IsInDeck(*food))
                continue;
            const GearPointer eater = BestToFeed();
            if (!eater) return;
            if (!Pay(*_upgrades.GetLevelupTransaction(*eater, _upgrades.GetSacrificeExp(*food, false))))
                return;
            _upgrades.FeedGear(eater, {food});
        }
    }

    Deck<Gear>& Deck() { return *_gears.Deckbuilding().CurrentDeck(); }
    bool IsInDeck(const Gear& gear) { return _gears.Deckbuilding().FindEquipedIndexById(gear.Id()) >= 0; }
    GearPointer Weakest() { return std::ranges::min(Deck().GetDeck(), {}, &Gear::Power); }

    // Of a kind that the deck doesn't have; null when there is none.
    GearPointer BestOutside() {
        GearPointer best;
        for (const GearPointer& gear : _gears.Unequipped()) {
            if (gear->IsDummy() || IsInDeck(*gear)) continue;
            if (!best || gear->Power > best->Power) best = gear;
        }
        return best;
    }

    // The one that gains most from a point of experience; null when all are at the last level of their rank.
    GearPointer BestToFeed() {
        GearPointer best;
        double bestGain = 0;
        for (const GearPointer& gear : Deck().GetDeck()) {
            if (!_upgrades.CanLevelUp(*gear)) continue;
            const double next = _upgrades.GetPower(gear->Rarity(), gear->ELevel + 1, gear->Rank());
            const double gain = (next - gear->Power) / _upgrades.GetExpToLevelUp(*gear);
            if (gain > bestGain) {
                best = gear;
                bestGain = gain;
            }
        }
        return best;
    }

    static bool Pay(ITransaction& price) {
        bool hasPaid = false;
        price.ExecuteTransaction([&](bool paid) { hasPaid = paid; }, TransactionLocation::UpgradesCards);
        return hasPaid;
    }

    GearService& _gears = *GetGearService();
    GearUpgradeSystem& _upgrades = _gears.UpgradeSystem();
};

// Whether the deck was always as strong as the levels ask for, and never much stronger.
bool PlayCampaign(const Options& options) {
    const auto& required = GetRemoteConfiguration<ABDifficultyByLevel>()->RequiredPlayerPower;
    const auto amount = [](ItemNames id) { return GetWallet()->GetAmount(id); };
    fmt::print("\n{:>5}{:>8}{:>8}{:>7}{:>12}{:>12}{:>7}{:>8}{:>7}\n", "level", "asked", "deck", "",
               "blue coins", "green coins", "gems", "tokens", "food");
    Player player(options.Seed);
    bool isSound = true;
    for (int level = 0; level < options.Levels; ++level) {
        const double deck = GetGearService()->GetTotalPower();
        const int asked = EntryAt(required, level);
        const double ratio = deck / asked;
        const bool isOff = level >= 2 && (ratio < 1 || ratio > 1.6);
        isSound &= !isOff;
        if (level % 10 == 0 || level < 5 || isOff) {
            fmt::print("{:>5}{:>8}{:>8}{:>6.2f}{}{:>12}{:>12}{:>7}{:>8}{:>7}\n", level + 1, asked, deck,
                       ratio, isOff ? "!" : " ", amount(ItemNames::BlueCoins), amount(ItemNames::GreenCoins),
                       amount(ItemNames::Diamonds), amount(ItemNames::RankToken),
                       GetGearService()->Unequipped().size());
        }
        player.Win(level);
    }
    return isSound;
}

}  // namespace
}  // namespace ombrik

int main(int count, char** values) {
    using namespace ombrik;
    try {
        Options options;
        ReadOptions("tools/economy", count, values,
                    {{"--levels", &options.Levels}, {"--seed", &options.Seed}});
        std::string folder = std::filesystem::temp_directory_path() / "ombrik-economy-XXXXXX";
        if (!mkdtemp(folder.data())) throw Error("There is no place for temporary files.");
        Files::SetDataFolder(folder);
        Log::SetPrintedLevel(LogLevel::Error);
        StartGame();
        PrintCatalogue();
        const bool isSound = PlayCampaign(options);
        Engine::End();
        Files::DeleteFolder("");
        return isSound ? 0 : 2;
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
