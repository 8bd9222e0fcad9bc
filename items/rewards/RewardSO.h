#pragma once

#include "items/rewards/Rewards.h"

namespace ombrik {

// How much of something drops: a whole number from Min up to, but not including, Max; Min when both are the same.
// In content one number, or [min, max].
struct DropRange {
    constexpr DropRange(double amount = 0) : Min(amount), Max(amount) {}
    constexpr DropRange(double min, double max) : Min(min), Max(max) {}
    int Randomize() const;
    friend DropRange operator*(DropRange range, double factor) {
        return {range.Min * factor, range.Max * factor};
    }
    friend DropRange operator*(DropRange a, DropRange b) { return {a.Min * b.Min, a.Max * b.Max}; }
    bool operator==(const DropRange&) const = default;

    double Min = 0;
    double Max = 0;
};

// A line of a table of rewards: an item, or another table.
class ItemDrop : public Described {
    DESCRIBED_CLASS(ItemDrop, Described)

public:
    virtual DropRange GetDropRange() const = 0;
    virtual std::shared_ptr<ItemDrop> Copy() const = 0;

    Ref<ItemSO> Item;
    float Weight = 1;        // below 0: it always drops
    float Percentage = 100;  // for display, see RefreshPercentage
    RewardOptionList Options;
};

class SimpleDrop : public ItemDrop {
    DESCRIBED_CLASS(SimpleDrop, ItemDrop)

public:
    DropRange GetDropRange() const override { return Amount; }
    std::shared_ptr<ItemDrop> Copy() const override { return std::make_shared<SimpleDrop>(*this); }

    double Amount = 0;
};

class AdvancedDrop : public ItemDrop {
    DESCRIBED_CLASS(AdvancedDrop, ItemDrop)

public:
    DropRange GetDropRange() const override { return Amount; }
    std::shared_ptr<ItemDrop> Copy() const override { return std::make_shared<AdvancedDrop>(*this); }

    DropRange Amount;
};

// Weighted: each roll takes one drop, by weight. Percentage: each roll takes every drop with its weight as the chance,
// from 0 to 1.
DESCRIBED_ENUM(DropStrategy, Weighted, Percentage)

// A table of rewards.
class RewardSO : public ItemSO {
    DESCRIBED_CLASS(RewardSO, ItemSO)

public:
    Types Type() const override { return Types::REWARDS; }
    // Also copies all drops and the tables that they contain.
    virtual Ref<RewardSO> Clone() const;

    // The result of that many rolls. One call makes them all, because a table may refuse what it has picked already.
    std::vector<std::shared_ptr<ItemDrop>> Roll(double rolls) const;
    void RefreshPercentage();
    // Every item that this table, or a table in it, can give.
    std::vector<std::shared_ptr<ItemDrop>> GetPossibleRewards(DropRange amount, float percentage) const;
    std::vector<std::shared_ptr<ItemDrop>> GetPossibleRewards(int amount = 1, float percentage = 100) const {
        return GetPossibleRewards(DropRange(1) * amount, percentage);
    }

    bool ToggleRandom = false;  // the percentages are computed from the weights
    ombrik::DropStrategy DropStrategy{};
    bool DropShouldBeUnique = false;
    std::vector<std::shared_ptr<ItemDrop>> Drops;  // may have empty lines

protected:
    void OnLoaded() override;  // refuses a table that contains itself

private:
    void RollWeighted(std::vector<std::shared_ptr<ItemDrop>>& picked) const;
    void RollPercentage(std::vector<std::shared_ptr<ItemDrop>>& picked) const;
    bool TryAdd(std::vector<std::shared_ptr<ItemDrop>>& picked, const std::shared_ptr<ItemDrop>& drop) const;
};

// The number of rolls for an amount: rounded up, and at most a thousand, with an error in the log if that is
// too little.
int RollCount(double amount);

}  // namespace ombrik
