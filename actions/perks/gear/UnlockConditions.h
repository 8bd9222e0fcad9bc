#pragma once

#include "battlefield/actions/conditions/Condition.h"
#include "items/definitions/SpecificGearPerk.h"

namespace ombrik {

// Whether an ability of a gear can be used. It listens for changes until it is destroyed.
class IGearPerkUnlockCondition : public ICondition {
public:
    virtual int OpensAtRank() const { return 0; }  // of its gear; 0 if it isn't the rank that counts
};

class UnlockByDefault : public IGearPerkUnlockCondition {
public:
    bool Value() const override { return true; }
    bool CheckOnce() override { return true; }
    void Enable() override {}
    void Disable() override {}
};
class UnlockByDefaultData : public IGearPerkUnlockConditionData {
    DESCRIBED_CLASS(UnlockByDefaultData, IGearPerkUnlockConditionData)

public:
    std::shared_ptr<IGearPerkUnlockCondition> CreateCondition(
        const std::shared_ptr<GearPerk>& perk, const std::shared_ptr<Gear>& gear) const override {
        return std::make_shared<UnlockByDefault>();
    }
};

// For conditions that depend on the gear. CheckOnce neither begins nor ends the listening.
class AGearAbilityUnlockCondition : public IGearPerkUnlockCondition {
public:
    bool Value() const override { return _value; }
    bool CheckOnce() override { return Check(); }
    void Enable() override;
    void Disable() override;

protected:
    explicit AGearAbilityUnlockCondition(std::shared_ptr<Gear> gear) : _gear(std::move(gear)) {}
    virtual bool Check() const = 0;
    virtual ScopedConnection Hook() = 0;  // to what may change the answer
    void SetValue(bool value);

    const std::shared_ptr<Gear> _gear;

private:
    bool _value = false;
    ScopedConnection _hook;
};

class UnlockByRank : public AGearAbilityUnlockCondition {
public:
    UnlockByRank(int rank, std::shared_ptr<Gear> gear);
    int OpensAtRank() const override { return _rank; }

protected:
    bool Check() const override;
    ScopedConnection Hook() override;

private:
    const int _rank;
};
class UnlockByRankData : public IGearPerkUnlockConditionData {
    DESCRIBED_CLASS(UnlockByRankData, IGearPerkUnlockConditionData)

public:
    std::shared_ptr<IGearPerkUnlockCondition> CreateCondition(
        const std::shared_ptr<GearPerk>& perk, const std::shared_ptr<Gear>& gear) const override {
        return std::make_shared<UnlockByRank>(Rank, gear);
    }

    int Rank = 1;
};

}  // namespace ombrik
