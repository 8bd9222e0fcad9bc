/*
 * Loads, checks, copies and rolls tables of rewards. After loading, a table refuses lines without
 * an amount and ways that lead back to itself, because the methods that go down into nested tables
 * would never end on such a loop. Roll only picks lines of its own table; RewardSystem draws the
 * amounts and rolls the tables inside. The display percentages are computed apart from the rolls.
 */
#include "items/rewards/RewardSO.h"

#include <algorithm>
#include <cmath>

#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"

namespace ombrik {

// A specialization has to be declared before its first use, so keep it above the DESCRIBE lines
// with a DropRange.
template <>
struct JsonForm<DropRange> {
    static DropRange Read(const Json& json) {
        if (!json.IsArray()) return json.AsDouble();
        if (json.AsArray().size() != 2)
            throw JsonError("expected a number, or the least and the most: [10, 20]");
        return {json.AsArray()[0].AsDouble(), json.AsArray()[1].AsDouble()};
    }
    // Written as a pair even for a fixed amount: 5 becomes [5, 5], which Read turns back into the
    // same range.
    static Json Write(const DropRange& range) { return Json::Array{range.Min, range.Max}; }
};

DESCRIBE(ItemDrop, Item, Weight, Options)
DESCRIBE(SimpleDrop, Amount)
DESCRIBE(AdvancedDrop, Amount)
DESCRIBE(RewardSO, ToggleRandom, DropStrategy, DropShouldBeUnique, Drops)

namespace {

using DropList = std::vector<std::shared_ptr<ItemDrop>>;

// The tables on the way from `table` back to `target`; empty if there is no way.
std::vector<const RewardSO*> WayBack(const RewardSO& table, const RewardSO& target,
                                     std::vector<const RewardSO*>& seen) {
    for (const auto& drop : table.Drops) {
        const auto next = drop ? drop->Item.As<RewardSO>() : nullptr;
        if (!next) continue;
        // Tested before `seen`, which never needs to hold the target. If A contains B and B
        // contains A, the inner call returns {B}, the outer one puts A in front, and OnLoaded
        // reports A -> B -> A.
        if (next == &target) return {&table};
        // Searches each table once. This also ends the search in a loop that doesn't pass through
        // the target.
        if (std::ranges::find(seen, next.Get()) != seen.end()) continue;
        seen.push_back(next.Get());
        if (auto way = WayBack(*next, target, seen); !way.empty()) {
            way.insert(way.begin(), &table);
            return way;
        }
    }
    return {};
}

}  // namespace

int DropRange::Randomize() const {
    const int min = ToInt(Min), max = ToInt(Max);
    // Max is excluded, so equal limits would leave nothing to draw from.
    return min == max ? min : Random::Shared().Int(min, max);
}

int RollCount(double amount) {
    constexpr int most = 1000;
    const double count = std::ceil(amount);
    // Written as a negation so that NaN gives 0 as well. The limits are tested before the cast,
    // because casting a double that doesn't fit into an int is undefined. An amount of 2.1 makes 3
    // rolls.
    if (!(count > 0)) return 0;
    if (count <= most) return static_cast<int>(count);
    Log::Error("A reward asks for " + std::to_string(amount) + " at once; " + std::to_string(most) +
               " are given.");
    return most;
}

void RewardSO::OnLoaded() {
    for (std::size_t i = 0; i < Drops.size(); ++i) {
        // Also catches NaN. Empty lines are allowed, and the other methods skip them.
        if (Drops[i] && !(Drops[i]->GetDropRange().Max > 0))
            throw FormatError(Format("drops[{0}]: amount has to be above 0", i));
    }
    RefreshPercentage();
    std::vector<const RewardSO*> seen;
    const auto way = WayBack(*this, *this, seen);
    if (way.empty()) return;
    std::string path;
    for (const RewardSO* table : way) path += table->Path() + " -> ";
    throw FormatError("The table leads back to itself: " + path + Path());
}

Ref<RewardSO> RewardSO::Clone() const {
    const auto copy = Assets::Clone(Ref<RewardSO>(const_cast<RewardSO*>(this)));
    for (auto& drop : copy->Drops) {
        if (!drop) continue;
        // The cloned table still shares its lines with the original. Each is copied before its
        // item is replaced, or the original would point to the cloned tables.
        drop = drop->Copy();
        if (const auto table = drop->Item.As<RewardSO>()) drop->Item = table->Clone();
    }
    return copy;
}

bool RewardSO::TryAdd(DropList& picked, const std::shared_ptr<ItemDrop>& drop) const {
    // Compares the items, not the lines, so two lines with the same item count as one.
    const auto isSame = [&](const auto& other) { return other->Item == drop->Item; };
    if (DropShouldBeUnique && std::ranges::any_of(picked, isSame)) return false;
    picked.push_back(drop);
    return true;
}

DropList RewardSO::Roll(double rolls) const {
    // One list for all rolls, so TryAdd sees what earlier rolls have picked.
    DropList picked;
    for (int roll = RollCount(rolls); roll > 0; --roll) {
        if (DropStrategy == ombrik::DropStrategy::Weighted) RollWeighted(picked);
        if (DropStrategy == ombrik::DropStrategy::Percentage) RollPercentage(picked);
    }
    return picked;
}

void RewardSO::RollWeighted(DropList& picked) const {
    float total = 0;
    for (const auto& drop : Drops) {
        if (drop && drop->Weight > 0) total += drop->Weight;
    }
    // A point on the line of all positive weights. With weights 1 and 3 and a draw of 2.5, the
    // first line doesn't reach it and leaves 1.5, which lies within the 3 of the second.
    float rest = Random::Shared().Float(0, total);
    bool hasPicked = false;
    for (const auto& drop : Drops) {
        if (!drop) continue;
        // Comes before the test of `hasPicked`, so these lines drop in each roll besides the
        // weighted one.
        if (drop->Weight < 0) TryAdd(picked, drop);
        if (!(drop->Weight > 0) || hasPicked) continue;
        // If the drop is refused, the next one is picked.
        if (rest <= drop->Weight) hasPicked = TryAdd(picked, drop);
        // After a refusal this brings `rest` to 0 or below, so the next line with a weight
        // matches.
        rest -= drop->Weight;
    }
}

void RewardSO::RollPercentage(DropList& picked) const {
    for (const auto& drop : Drops) {
        if (!drop) continue;
        // Each line has its own draw, so a roll can give several drops or none. The test for above
        // 0 keeps a weight of 0 from dropping when the draw is 0.
        if (drop->Weight < 0 || (drop->Weight > 0 && drop->Weight >= Random::Shared().Float(0, 1)))
            TryAdd(picked, drop);
    }
}

void RewardSO::RefreshPercentage() {
    double total = 0;
    for (const auto& drop : Drops) {
        if (drop && drop->Weight >= 0) total += drop->Weight;
    }
    for (const auto& drop : Drops) {
        if (!drop) continue;
        if (!ToggleRandom || drop->Weight < 0)
            drop->Percentage = 100;
        else
            drop->Percentage =
                total > 0 ? static_cast<float>(Round(drop->Weight / total * 100 * 1e4) / 1e4) : 0;
    }
}

// Lists nested tables in place, depth first. The lines are copies, so the caller can change them
// without touching the table, and an item that is reached in two ways is listed twice.
DropList RewardSO::GetPossibleRewards(DropRange amount, float percentage) const {
    DropList all;
    for (const auto& drop : Drops) {
        if (!drop) continue;
        if (const auto table = drop->Item.As<RewardSO>()) {
            const auto below =
                table->GetPossibleRewards(amount * drop->GetDropRange(), percentage * drop->Percentage / 100);
            all.insert(all.end(), below.begin(), below.end());
        } else {
            all.push_back(drop->Copy());
        }
    }
    return all;
}

}  // namespace ombrik
