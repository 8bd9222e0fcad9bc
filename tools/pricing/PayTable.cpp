/*
 * Compares, level by level, what a minute earns for idle and for plain players. OfAMinute turns
 * the reports of one level into rates, Pay::Worth converts these to gems through GemValues, and
 * PrintPay prints and judges both. Values of coins depend on the level in the shared GameParams,
 * so PrintPay sets it before it asks for any worth, and leaves it at that of the last level.
 */
#include "tools/pricing/PayTable.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/rewards/LevelRewards.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "tools/pricing/GemValues.h"

namespace ombrik {

namespace {

// Holds sums while OfAMinute goes through the runs, and amounts per minute in its result.
struct Pay {
    double BlueCoins = 0, GreenCoins = 0, Tokens = 0, Gems = 0;

    double Worth() const {
        const auto value = [](ItemNames id, double amount) {
            return GemValues::Of(GetItemService()->Get(id), amount);
        };
        return value(ItemNames::BlueCoins, BlueCoins) + value(ItemNames::GreenCoins, GreenCoins) +
               value(ItemNames::MysterySummonToken, Tokens) + Gems;
    }
};

// A run that is given up counts as a defeat and takes seconds. So if any defeat brings a token, each can.
double TokensFor(const RunReport& run) {
    // Rewards are counted from 0, so level 1 asks for index 0. For a defeat the comparison becomes
    // 1 or 0 tokens, however small the rate is.
    const auto rewards = GetRemoteConfiguration<MysteryTokenLevelWinningRewards>();
    return run.IsWon ? rewards->GetRewardAmount(run.Level - 1) : rewards->PityRewardDropRate != 0;
}

Pay OfAMinute(const std::vector<RunReport>& runs, int level) {
    Pay pay;
    double minutes = 0;
    for (const RunReport& run : runs) {
        if (run.Level != level) continue;
        minutes += run.Minutes;
        pay.BlueCoins += run.BlueCoins;
        pay.GreenCoins += run.GreenCoins;
        pay.Tokens += TokensFor(run);
        pay.Gems += run.Gems;
    }
    // Dividing the sums gives long runs their due weight: 100 coins in one minute and 100 in four
    // are 40 a minute, not the 62.5 that the mean of both rates would be. The level needs at least
    // one run, or there are no minutes to divide by.
    return {pay.BlueCoins / minutes, pay.GreenCoins / minutes, pay.Tokens / minutes, pay.Gems / minutes};
}

}  // namespace

bool PrintPay(const std::map<PlayerSkill, std::vector<RunReport>>& runs) {
    std::set<int> levels;
    // The plain runs decide which levels are shown, in ascending order and once each. Both skills
    // must be in the map, since at() throws otherwise.
    for (const RunReport& run : runs.at(PlayerSkill::plain)) levels.insert(run.Level);
    fmt::print("\n{:<24}{:>12}{:>12}{:>8}{:>7}{:>15}\n", "a minute pays", "blue coins", "green coins",
               "tokens", "gems", "worth in gems");
    bool isSound = true;
    for (const int level : levels) {
        GetData<GameParams>()->AnalyticsTracking = level - 1;  // coins are worth less from level to level
        const Pay losing = OfAMinute(runs.at(PlayerSkill::idle), level);
        const Pay playing = OfAMinute(runs.at(PlayerSkill::plain), level);
        // Exactly a third is already too much: 2 gems for losing against 6 for playing is marked,
        // 1.9 isn't.
        const bool isOff = losing.Worth() * 3 >= playing.Worth();
        isSound &= !isOff;
        const auto print = [&](const char* what, const Pay& pay, const char* mark) {
            fmt::print("{:<24}{:>12.0f}{:>12.1f}{:>8.2f}{:>7.1f}{:>15.2f}{}\n",
                       fmt::format("level {}: {}", level, what), pay.BlueCoins, pay.GreenCoins, pay.Tokens,
                       pay.Gems, pay.Worth(), mark);
        };
        print("losing", losing, isOff ? "!" : "");
        print("playing", playing, "");
    }
    return isSound;
}

}  // namespace ombrik
