// Prints what players collect, earn and can buy. See tools/economy --help.

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>

#include "common/config/Difficulty.h"
#include "common/config/Tables.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/Realtime.h"
#include "framework/RemoteConfigService.h"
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
#include "platform/system/CommandLine.h"
#include "platform/system/Files.h"
#include "platform/system/MainThread.h"
#include "platform/system/Preferences.h"
#include "playtest/levels/LevelRuns.h"
#include "playtest/players/Accounts.h"
#include "progression/battlepass/BattlePassService.h"
#include "progression/chests/DailyChestService.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "progression/quests/ActivityService.h"
#include "run/generation/ChaptersProgressionSettings.h"
#include "run/generation/ProgressService.h"
#include "sdk_bridge/CheatSettings.h"
#include "tools/pricing/PayTable.h"
#include "tools/pricing/SeasonTable.h"
#include "tools/pricing/ShopTable.h"
#include "trials/TemporaryFolder.h"

namespace ombrik {
namespace {

// Plays sample runs, then starts the game in a temporary data folder and asks its own services for
// prices, quests and rewards. StartGame must come before all tables, since it waits until these
// services can answer. The wallet, the gears and the level in GameParams are shared by all steps,
// so PlayCampaign, which wins levels and spends their rewards, comes last. The verdicts of the
// tables travel up to main as bools and become the exit code.
constexpr const char* Usage =
    R"(Usage: tools/economy [options]

Prints what each gear costs, what a day, a week and a season bring, what a minute pays whoever loses on purpose and whoever
plays, and how far the rewards of the campaign carry. Ends with 1 if losing pays a third of playing or more, or if the deck of a
player who spends the rewards is too weak or too strong for a level.

  --levels N     of the campaign, round after round (678)
  --runs N       of some levels for each skill, to see what players do in a day and earn in a minute (4); 0 leaves that out
  --seed N       other summons, other runs (1)
  --shop         prints what the goods of the shop are worth instead, and ends with 1 if one isn't worth its price)";

struct Options {
    int Levels = 678;
    // Goes to the sample runs as well as to the shared random numbers of the campaign.
    int Seed = 1;
    int Runs = 4;  // for each level and skill, to estimate what players do in a day
};

void StartGame() {
    // This and the time servers are set before the boot scene loads, so that the game starts with
    // them.
    CheatSettings::PlayWithoutLessons();
    Preferences::SetText("TimeServers", " ");  // asks no servers for the time
    Scenes::Load("Boot");
    // The scene is asked for first, and && stops there while it is missing, so the services are
    // only asked once it exists.
    const auto isThere = [] {
        return Scenes::Find("MainScene") && GetBattlePassService()->Get(BattlePassService::MAIN_BP_ID) &&
               Realtime::Source().IsInitialized();  // no day begins before that
    };
    // The limit keeps a failed start from hanging forever: 10,000 steps are about 167 seconds of
    // game time.
    for (int frame = 0; frame < 10'000 && !isThere(); ++frame) {
        MainThread::WaitForPending(std::chrono::milliseconds(1));
        Engine::Step(1.0 / 60);
    }
    // The loop also ends at its limit, so the condition has to be asked once more.
    if (!isThere()) throw Error("The game doesn't start.");
    for (int frame = 0; frame < 60; ++frame) Engine::Step(1.0 / 60);  // until the first gears are there
    // Quests pay gems in place of what is for chests and bosses until these are open.
    for (const char* lock : {DailyChestService::FEATURE_LOCK_ID, "BossesUnlock"})
        GetFeatureUnlockerService()->StoreUnlock(lock);
    // Has to follow the unlocks, or the active quests would still be those chosen while chests and
    // bosses were locked.
    for (const auto& track : GetActivityService()->GetTracks()) track->RefreshActiveQuests(false);
}

std::vector<Ref<ScriptableGear>> CollectedGears() {
    // A copy, so erasing from it leaves the service's own gears alone.
    auto gears = GetItemService()->GetAll<ScriptableGear>();
    std::erase_if(gears, [](const auto& gear) { return !gear->IsCollected(); });
    return gears;
}

std::string MissingParts(const ScriptableGear& gear) {
    // Stays empty for a complete gear. The first two words bring their own space, so that several
    // can stand in a row.
    std::string missing;
    if (!gear.Icon) missing += "picture ";
    if (gear.Lore() == "test") missing += "text ";
    if (!gear.HasGearController()) missing += "board gear";
    return missing;
}

void PrintCatalogue() {
    const GearUpgradeSystem& upgrades = GetGearService()->UpgradeSystem();
    fmt::print("{:<20}{:<12}{:<11}{:<9}{:>5}{:>9}{:>9}{:>11}{:>8}  {}\n", "gear", "faction", "rarity",
               "class", "cost", "power", "at last", "coins", "tokens", "missing");
    for (const auto& definition : CollectedGears()) {
        const auto gear = definition->AsGear(1, 1);
        double coins = 0, tokens = 0;
        // Each turn deals with one rank: up to its highest level, then on to the next rank, where
        // the level begins at 1 again. The last rank allows no rank-up, so the loop ends with the
        // gear at its highest level.
        while (true) {
            // From level 1 with a limit of 10 these are 9 levels, priced as one transaction.
            const int levels = upgrades.GetMaxLevel(*gear) - gear->Level();
            // The coins are the second entry in the price of a level-up, but the first in that of
            // a rank-up, where the tokens come second.
            coins += upgrades.GetLevelupTransaction(*gear, levels)->Price()[1].Price;
            // The transactions are only asked for their prices. Level and rank are written
            // directly, so the stats must be updated by hand before the next question to the
            // upgrade system.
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
        // By now the gear has its last rank and level, so the power at the beginning comes from a
        // fresh one.
        fmt::print("{:<20}{:<12}{:<11}{:<9}{:>5}{:>9}{:>9}{:>11}{:>8}  {}\n", definition->Name(),
                   definition->Faction->Name(), definition->Rarity->LocalizedName(),
                   definition->Class->Name(), gear->Cost(), definition->AsGear(1, 1)->Power, gear->Power,
                   coins, tokens, MissingParts(*definition));
    }
}

// Wins a level once, and spends what it and the home give.
void Win(int level) {
    // SpendPayOf isn't told the level, so it has to be set here first.
    GetData<GameParams>()->AnalyticsTracking = level;
    SpendPayOf(1, false);
    GetData<GameParams>()->AnalyticsTracking = level + 1;
    const auto progression = BaseGameContext::Get<ProgressService>()->ProgressionSettings();
    const int chapter = progression->RetrieveChapterValue(level);
    // Only the last level of a chapter brings its reward: if level 9 belongs to one chapter and
    // level 10 to the next, Win(9) claims it and Win(8) doesn't.
    if (progression->RetrieveChapterValue(level + 1) != chapter)
        GetDataProvider()->Rewards().ClaimChapterRewards(chapter, TransactionLocation::ChapterReward);
}

// Prints the rewards for players who complete all quests of a period.
void PrintQuests() {
    fmt::print("\n");
    for (const auto& track : GetActivityService()->GetTracks()) {
        // Adds up each currency over all milestones of the track: 50 and 100 of the same one are
        // printed as 150. Rewards that aren't currencies are left out.
        OrderedMap<std::string, int> sums;
        for (const auto& milestone : track->Milestones()) {
            for (const auto& reward : milestone.Rewards)
                if (reward.IsCurrencyReward()) sums[reward.Currency->Name()] += reward.Amount;
        }
        std::string line;
        for (const auto& [currency, amount] : sums) line += fmt::format("  {} {}", currency, amount);
        fmt::print("{:<8}{}\n", track->TrackId(), line);
    }
}

// Returns whether the deck always had about the power of usual decks, with which levels are fair. Chests and the season give
// players a fifth more than is spent here.
bool PlayCampaign(const Options& options) {
    const auto difficulty = GetRemoteConfiguration<ABDifficultyByLevel>();
    const auto& required = difficulty->RequiredPlayerPower;
    const auto amount = [](ItemNames id) { return GetWallet()->GetAmount(id); };
    fmt::print("\n{:>5}{:>8}{:>8}{:>7}{:>12}{:>12}{:>7}{:>8}{:>7}\n", "level", "usual", "deck", "",
               "blue coins", "green coins", "gems", "tokens", "food");
    // Seeded before the first win, so that the same --seed gives the same campaign.
    Random::Shared().Seed(static_cast<std::uint64_t>(options.Seed));
    bool isSound = true;
    for (int level = 0; level < options.Levels; ++level) {
        // Taken before Win, so it is the power with which the player enters this level.
        const double deck = GetGearService()->GetTotalPower();
        constexpr int aboveUsual = 650;
        // The table lies 650 above the usual power. An entry of 1650 means a usual power of 1000,
        // and then decks from 800 to 1100 are in order.
        const double usual = EntryAt(required, level) - aboveUsual;
        const double ratio = deck / usual;
        const bool isInTable = level >= 2 && level < std::ssize(required);  // later levels ask for no more
        const bool isOff = isInTable && (ratio < 0.8 || ratio > 1.1);
        // One level that is off decides the verdict, but the campaign goes on, so that the table
        // shows all of them.
        isSound &= !isOff;
        // Levels count from 0 here and from 1 in the table, which therefore shows 1 to 5, then 11,
        // 21 and so on, and besides these each level that is off.
        if (level % 10 == 0 || level < 5 || isOff) {
            fmt::print("{:>5}{:>8}{:>8}{:>6.2f}{}{:>12}{:>12}{:>7}{:>8}{:>7}\n", level + 1, usual, deck,
                       ratio, isOff ? "!" : " ", amount(ItemNames::BlueCoins), amount(ItemNames::GreenCoins),
                       amount(ItemNames::Diamonds), amount(ItemNames::RankToken),
                       GetGearService()->Unequipped().size());
        }
        Win(level);
    }
    return isSound;
}

using Runs = std::map<PlayerSkill, std::vector<RunReport>>;

Runs Play(const Options& options, std::vector<int> levels, std::vector<PlayerSkill> skills) {
    // PrintEconomy takes an empty map as a sign to leave out the table that needs these runs.
    if (options.Runs == 0) return {};
    PlaytestOptions playtest;
    playtest.Levels = std::move(levels);
    playtest.Skills = std::move(skills);
    playtest.Runs = options.Runs;
    playtest.Seed = options.Seed;
    return PlayRuns(playtest);
}

bool PrintEconomy(const Options& options, const Runs& usual, const Runs& paid) {
    PrintCatalogue();
    PrintQuests();
    // The tables of the season and of the pay are made with this level. Win sets its own for each
    // level of the campaign.
    GetData<GameParams>()->AnalyticsTracking = 10;
    if (!usual.empty()) PrintSeason(usual);
    // Without runs there is nothing to judge, which counts as passed.
    const bool isPlayingPaid = paid.empty() || PrintPay(paid);
    // PlayCampaign has to stand on the left: behind a false isPlayingPaid, && would skip it and
    // its table.
    return PlayCampaign(options) && isPlayingPaid;
}

}  // namespace
}  // namespace ombrik

int main(int count, char** values) {
    using namespace ombrik;
    try {
        Options options;
        bool isShop = false;
        CommandLine line(Usage, count, values);
        if (!line.Read({{"--levels", [&] { options.Levels = line.Number(); }},
                        {"--seed", [&] { options.Seed = line.Number(); }},
                        {"--runs", [&] { options.Runs = line.Number(0); }},
                        {"--shop", [&] { isShop = true; }}}))
            return 0;
        // The count includes the name of the program, so --shop alone makes 2.
        if (isShop && count > 2) throw Error("--shop needs no other option.");
        // Must outlive the runs and the game, whose data lies in it. It is declared before them
        // and goes after Engine::End.
        const TemporaryFolder home;
        Files::SetDataFolder(home / "player");
        Log::SetPrintedLevel(LogLevel::Error);
        // Makes both calls of Play return at once, since PrintShop uses no runs.
        if (isShop) options.Runs = 0;
        const Runs usual =
            Play(options, {10, 11, 12, 13}, {PlayerSkill::careless, PlayerSkill::plain, PlayerSkill::good});
        // Both skills play the same levels, so that what losing pays can be compared with what
        // playing pays.
        const Runs paid = Play(options, {5, 10, 20, 25}, {PlayerSkill::idle, PlayerSkill::plain});
        StartGame();
        const bool isSound = isShop ? PrintShop() : PrintEconomy(options, usual, paid);
        Engine::End();
        return isSound ? 0 : 1;
    } catch (const std::exception& error) {
        // std::_Exit needn't write out buffered text, so the tables printed so far are flushed
        // first.
        std::fflush(stdout);
        fmt::print(stderr, "{}\n", error.what());
        std::_Exit(2);  // ends the program without closing the running game
    }
}
