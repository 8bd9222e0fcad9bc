#pragma once

#include <string>
#include <vector>

#include "battlefield/actions/blackboard/ParametersContainer.h"
#include "items/ItemSO.h"

namespace ombrik {

class CurrencySO;
class ScriptableGear;

// One level of a perk. Texts and rarity that it leaves empty are those of the perk.
struct PerkLevel {
    DESCRIBED_RECORD(PerkLevel)
    ActionDataList Actions;
    std::string TitleOverrideLocKey;
    std::vector<std::string> TitleOverrideParameters;
    Ref<RaritySO> RarityOverride;
    std::string DescriptionOverrideLocKey;
    std::vector<std::string> DescriptionOverrideParameters;
};

// Defines a perk: what it does on each of its levels, and how it is told to players. Its texts show balancing values of its
// row in the perk table: "{0}" stands for the first one named.
class APerkSO : public ItemSO {
    DESCRIBED_CLASS(APerkSO, ItemSO)

public:
    std::string GetTitle(int level) const;
    std::string GetDescription(int level) const;
    Ref<RaritySO> GetRarity(int level) const;
    const ActionDataList& GetActions(int level) const { return GetPerkLevelData(level).Actions; }
    // Raises an OutOfRangeError for a level that there isn't.
    const PerkLevel& GetPerkLevelData(int level) const;
    // A blackboard with the balancing values. Without a row it is empty, and actions use their own.
    std::shared_ptr<ParametersContainer> CreateParameters() const;

    std::string TitleLocKey;
    std::vector<std::string> TitleParameters;
    std::string DescriptionLocKey;
    std::vector<std::string> DescriptionParameters;
    ombrik::ConfigParameters ConfigParameters;  // balancing values that the actions need
    std::vector<PerkLevel> Levels;

private:
    std::string GetFormattedString(const std::string& name, const std::string& nameOverride,
                                   const std::vector<std::string>& parameters,
                                   const std::vector<std::string>& parametersOverride) const;
};

// A perk that the player takes between two fights, for the rest of the run. Nobody ever gets its level 0.
class PerkSO : public APerkSO {
    DESCRIBED_CLASS(PerkSO, APerkSO)

public:
    Types Type() const override { return Types::PERK; }
};

// An ability, which the player puts into a slot of a gear.
class GearPerkSO : public APerkSO {
    DESCRIBED_CLASS(GearPerkSO, APerkSO)

public:
    Types Type() const override { return Types::GEARPERK; }

    bool IsFor(const ScriptableGear& gear) const;  // otherwise it would do nothing there

    Ref<CurrencySO> UpgradeShard;  // what the player gets for one that he has already
    bool IsForTroops = false;      // it does nothing for a gear without any, such as a spell
    bool IsForDamage = false;      // nor for one that heals: its card shows no damage
    // The gears with troops that shoot, if it does nothing for others; empty for an ability of all.
    std::vector<ItemNames> OnlyFor;
};

class PerksSet : public Asset {
    DESCRIBED_CLASS(PerksSet, Asset)

public:
    void OnLoaded() override;  // refuses a perk without an id: it would be an empty card

    std::vector<Ref<PerkSO>> Perks;
};

DESCRIBED_ENUM(PerkSetId, PremiumPerk)

}  // namespace ombrik
