#pragma once

#include <memory>
#include <vector>

#include "common/names/QuestGoalEntityType.h"
#include "common/names/StatNames.h"
#include "items/ItemSO.h"
#include "items/definitions/ClassSO.h"
#include "items/definitions/FactionSO.h"
#include "items/definitions/SpecificGearPerk.h"

namespace ombrik {

class Gear;
class GearController;
class Material;
class ScriptableTroop;
enum class GearType : int;

DESCRIBED_ENUM(SpawningTier, Starter = -1, Tier1, Tier2, Tier3, Tier4)
DESCRIBED_ENUM(SpawningType, None, Regular, Premium, Both)
DESCRIBED_ENUM(UnlockType, None, CustomGears, Special)
DESCRIBED_ENUM(DescriptionType, Passive, Active, Description)

// Where the portrait stands on a gear's large card, in pixels.
struct CardPopUpPortraitSettings {
    DESCRIBED_RECORD(CardPopUpPortraitSettings)
    Vec2 OffsetPx;
    Vec2 TargetSizePx;
    Vec2 ShadowOffsetPx;
};

struct SkillDescription {
    DESCRIBED_RECORD(SkillDescription)
    Ref<Sprite> Icon;
    ombrik::DescriptionType DescriptionType{};
    std::string NameKey;
    std::string DescriptionKey;
    std::string FtuxDescriptionKey;  // for new players, in a variant

    std::string Name() const;  // for players, as the next
    std::string Description() const;
};

// What a merge of two such gears gives: more units at once, or other units.
struct MergeTierData {
    DESCRIBED_RECORD(MergeTierData)
    int OutputMultiplier = 1;
    Ref<ScriptableTroop> OverrideTroop;
};

// Defines a gear: how it is shown, what it does on the board, and what it is worth.
class ScriptableGear : public ItemSO {
    DESCRIBED_CLASS(ScriptableGear, ItemSO)

public:
    Types Type() const override { return Types::GEAR; }
    Ref<Sprite> OfferIcon() const override { return PortraitIcon ? PortraitIcon : ItemSO::OfferIcon(); }
    double GetBalance() const override { return 0; }
    bool IsDummy() const;
    // Whether players can own it, upgrade it and put it into decks. False for gears that only the board or enemies have.
    bool IsCollected() const { return Faction && ThisSpawningType != SpawningType::None; }
    Ref<Sprite> DisplayedIcon() const;
    bool UsesProductionGearsVisualsAB() const;
    std::string Lore() const;  // its description, or its own text if it has one
    int InGameCost() const;
    Ref<ScriptableTroop> AssociatedCharacter() const;  // null when it releases none
    Ref<GearController> GearPrefab() const;            // null for one that never stands on the board
    bool HasGearController() const { return bool(GearPrefab()); }
    GearType ThisGearType() const;  // only of one that has a GearController
    Ref<Sprite> BoardIcon() const;  // in the middle of its wheel; null without one
    void TriggerHasBeenShown() const;
    void IncrementRVEngagement() const;  // notes that a video was watched for it
    // A gear of this kind that nobody owns.
    std::shared_ptr<Gear> AsGear(int level, int rank) const;
    Ref<GearController> InstantiateGear(std::shared_ptr<Gear> gear, Ref<SceneObject> parent) const;
    Ref<GearController> InstantiateGear(Ref<SceneObject> parent) const;
    bool DoesMatchGearPrefab(const Ref<SceneObject>& object) const;
    const SkillDescription* GetDescriptionSkill() const;  // or null
    QuestGoalEntityType GoalEntityType() const {
        return goalEntityType;
    }  // as what quests count the things that it releases

    Vec2 AnchorIconCardOffset;
    Vec3 IconCardScale{1, 1, 1};
    Ref<Sprite> SpecialIcon;
    Ref<Sprite> MiniIcon;
    Vec3 MiniIconScale{1, 1, 1};
    Ref<Sprite> InGearIcon;
    Ref<Sprite> InGearIconFtuxVariant;
    Ref<Sprite> IconProductionGearsVisualsAB;
    Ref<FactionSO> Faction;
    Ref<ClassSO> Class;
    CardPopUpPortraitSettings CardPortraitSettings;
    SpawningTier SpawningTierRegular{};
    SpawningTier SpawningTierPremium{};
    SpawningType ThisSpawningType{};
    Ref<Sprite> PortraitIcon;
    Ref<Sprite> GearIcon;
    Ref<Sprite> GearBackgroundIcon;
    Ref<Material> GearBackgroundMaterial;
    std::vector<SkillDescription> SkillDescriptions;
    std::vector<SkillDescription> NewSkillDescriptions;
    std::vector<StatNames> StatsToShow{StatNames::DAMAGE, StatNames::HEALTH, StatNames::SPAWN_RATE};
    int productionDisplayValue = 0;
    std::string ID;
    UnlockType ThisUnlockType{};
    bool ExcludeFromCheats = false;
    std::vector<MergeTierData> MergeTiers;
    std::vector<SpecificGearPerk> SpecificGearPerks;

private:
    mutable Ref<GearController> _boardTemplate;  // loaded at its first use
    std::string _loreLocalizationKey;
    QuestGoalEntityType goalEntityType = QuestGoalEntityType::Any;
};

}  // namespace ombrik
