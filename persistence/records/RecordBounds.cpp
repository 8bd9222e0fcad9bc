/*
 * Replaces the numbers of a loaded record that lie outside their limits. KeepWithinBounds starts a
 * Keeper at the root of the JSON, which walks down through arrays and objects and changes values
 * in place. On the way, each member takes the limits of its own rule or inherits those of what
 * encloses it. The Keeper also remembers the first change and counts the others, for the log text
 * that is returned.
 */
#include "persistence/records/RecordBounds.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>
#include <vector>

#include "platform/data/Json.h"
#include "platform/data/Type.h"

namespace ombrik {

namespace {

struct Bounds {
    // Both ends are valid values themselves.
    double Least, Most;
    bool IsWhole = true;  // if false, "NaN" and "Infinity" are possible
};

constexpr double Endless = std::numeric_limits<double>::infinity();
constexpr Bounds Counts{-1, 1e9};  // -1 often means none, and the sum of two counts must not overflow

// Ties limits to member names, in one record or in all of them.
struct Rule {
    Bounds Allowed;
    std::vector<std::string_view> Members;  // also for all that is inside of these and has no rule of its own
    std::string_view Record = {};           // empty: of all records
};

// The first matching rule is used. Numbers without a rule are counts.
const std::vector<Rule>& Rules() {
    // A rule for one record must stand before a general rule with the same member: "Amount" is a
    // count up to 1e9 in LocalGameSave, but may reach 1e15 elsewhere.
    static const std::vector<Rule> rules{
        {Counts, {"Amount"}, "LocalGameSave"},
        {{-1'000, 1e9}, {"Wear"}, "LocalGameSave"},              // see GearTapSpawnerController::Wear
        {{0, 1'000}, {"Chests", "ChestGems"}, "LocalGameSave"},  // each one is granted
        {{0, 100'000},
         {"SceneOn", "OverScene", "AnalyticsTracking", "Level", "SubLevel", "StartingLevel", "UnlockLevel",
          "LastCheckLevelGearUnlock", "ChapterRewardsClaimed", "ChapterRewardsChestsClaimed", "UpgradeBought",
          "BossProgress", "BossHardModeLevel", "BestFloorReached", "Chapter", "ChipDropLevelIndex", "Start",
          "Index", "CurrentStepIndex"}},
        {{0, 100'000}, {"ClaimedAmount"}},
        {{-1, 100'000}, {"LastClaimedChestLevel", "ChestLevel", "CurrentFloor"}},
        {{0, std::numeric_limits<std::int16_t>::max()}, {"Lv", "Rk"}},
        {{0, 1'000}, {"ChapterRewardsPending"}},  // each one is granted
        {{0, std::numeric_limits<int>::max()}, {"Loses"}},
        {{std::numeric_limits<int>::min(), std::numeric_limits<int>::max()}, {"Ints"}},  // some are times
        // In steps of 100 nanoseconds, until the year 9800.
        {{-1, 3.1e18},
         {"Duration", "LastTimeBossWon", "LastTimeTicketClaimed", "LastConnectionTicks",
          "LastMultiplyRewardTimeDateTime"}},
        {{-Endless, Endless}, {"EndTime", "NextReset", "Params"}},
        {{0, 1e15, false},
         {"BlueCoins", "GreenCoins", "TrailingBonusBlueCoins", "Value", "Amount", "A", "MaxDeckPower",
          "DifficultySnapshot"}},
        {{-1e15, 1e15, false}, {"CurrencyValues", "Floats"}},
        {{0, 1e9, false}, {"Exp", "Playtime", "ChestProgressPercent"}},
        {{-1e9, 1e9, false}, {"RunningLevelClock"}},
    };
    return rules;
}

class Keeper {
public:
    explicit Keeper(std::string_view record) : _record(record) {}

    // Elements of an array keep its name and limits, at any depth. In "Ints", 3000000000 therefore
    // becomes 2147483647, although the element has no name of its own.
    void Keep(Json& json, std::string_view name, const Bounds& bounds) {
        if (json.IsArray()) {
            for (Json& element : json.AsArray()) Keep(element, name, bounds);
        } else if (json.IsObject()) {
            // An object whose "$type" is unknown here is left untouched with all that is inside
            // it, since these rules may not fit its members.
            if (IsOfLaterVersion(json)) return;
            for (auto& [member, value] : json.AsObject()) Keep(value, member, BoundsOf(member, bounds));
        } else if (const auto kept = Nearest(json, bounds)) {
            // Must come before the replacement, because the text shows the old value. Later
            // changes are just counted, which keeps the log short for a badly damaged record.
            if (_changes++ == 0)
                _first = fmt::format("{} is {}, and counts as {}", name, json.ToText(), *kept);
            json = Json(*kept);
        }
    }

    std::string Changes() const {
        // Without a change the text is still empty. After three changes it tells the first and "2
        // more".
        if (_changes < 2) return _first;
        return fmt::format("{}; {} more can't be right either", _first, _changes - 1);
    }

private:
    const Bounds& BoundsOf(std::string_view member, const Bounds& outer) const {
        for (const Rule& rule : Rules()) {
            if (!rule.Record.empty() && rule.Record != _record) continue;
            if (std::ranges::find(rule.Members, member) != rule.Members.end()) return rule.Allowed;
        }
        // A member without a rule gets the limits from outside: inside "Params" it is unlimited,
        // directly in the record it is a count.
        return outer;
    }

    static bool IsOfLaterVersion(const Json& json) {
        const Json* type = json.Find("$type");
        return type && type->IsString() && !Type::Find(type->AsString());
    }

    // The number to use instead; empty if the number is valid.
    static std::optional<double> Nearest(const Json& json, const Bounds& bounds) {
        // Other kinds of values, such as flags and texts, keep this 0. Since the limits of each
        // rule include 0, they pass unchanged; a new rule that excludes 0 would turn them into
        // numbers.
        double value = 0;
        // JSON has no literals for these values, so they come as texts, and are read as numbers
        // just where fractions are allowed.
        if (json.IsNumber() || (!bounds.IsWhole && IsNoFiniteNumber(json))) value = json.AsDouble();
        if (value >= bounds.Least && value <= bounds.Most) return std::nullopt;
        // NaN fails both comparisons above and gets here, where clamp would return it unchanged.
        // It becomes 0, while "Infinity" as an "Amount" of 1e15 at most becomes 1e15, and a level
        // of -5 becomes 0.
        return std::isnan(value) ? 0 : std::clamp(value, bounds.Least, bounds.Most);
    }
    static bool IsNoFiniteNumber(const Json& json) {
        if (!json.IsString()) return false;
        const std::string& text = json.AsString();
        return text == "NaN" || text == "Infinity" || text == "-Infinity";
    }

    // A view of the caller's text, which must outlive the Keeper.
    const std::string_view _record;
    std::string _first;
    int _changes = 0;
};

}  // namespace

std::string KeepWithinBounds(std::string_view record, Json& json) {
    Keeper keeper(record);
    // The root starts with the limits of counts, which thus hold for numbers that no rule covers.
    keeper.Keep(json, record, Counts);
    return keeper.Changes();
}

}  // namespace ombrik
