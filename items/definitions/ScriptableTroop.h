#pragma once

#include <optional>

#include "common/names/SuperHyperTier.h"
#include "items/balancing/Components.h"
#include "items/definitions/ScriptableGear.h"
#include "items/definitions/ScriptableUnlockableUpgradable.h"
#include "items/definitions/TroopAIModuleData.h"

namespace ombrik {

class FallingTroopController;
class TroopController;

// Defines a unit of the battlefield: its looks, its templates, its skills.
class ScriptableTroop : public ScriptableUnlockableUpgradable {
    DESCRIBED_CLASS(ScriptableTroop, ScriptableUnlockableUpgradable)

public:
    Ref<ClassSO> EffectiveClass() const;
    Ref<Sprite> EnemyPortraitIcon() const;
    std::string GetLocalizedName() const;
    TroopCategory GetEnemyCategory() const;
    bool ShouldSpawnNearCenter(bool isAlly) const;

    // Creates a unit, ready for battle. Multipliers other than 1 are added to 1: 0.5 makes it half as strong again.
    Ref<TroopController> InstantiateAndInitializeTroop(bool isAlly, double power, float healthMultiplier,
                                                       float damageMultiplier, SuperHyperTier tier,
                                                       std::optional<Vec3> position = std::nullopt);
    Ref<TroopController> InstantiateTroop() const;
    void InitializeTroop(TroopController& unit, bool isAlly, double power, float healthMultiplier,
                         float damageMultiplier, SuperHyperTier tier,
                         std::optional<Vec3> position = std::nullopt);
    // Creates a unit that is thrown onto the field.
    Ref<FallingTroopController> InstantiateAndInitializeFallingTroop(bool isAlly, double power,
                                                                     float healthMultiplier,
                                                                     float damageMultiplier,
                                                                     SuperHyperTier tier);

    // A level outside of the table counts as its first or last one.
    static double GetStaticCostForLevel(int level);
    static int GetStaticDamageForLevel(int level);
    static int GetStaticHealthForLevel(int level);
    static double GetCostForLevel(int level) { return GetStaticCostForLevel(level); }
    static double BeautifyValue(double value);  // rounds it to a number that is easy to read
    double GetUnlockCost() const;
    int GetLevel(bool onlyIfUnlocked) const;
    int GetAdjustedLevel() const { return GetNumberOfUpgrades() + GetStartingLevel(); }
    double GetInvestment(bool includeUnlockCost) const;
    bool TryEvolveFree() override;

    Ref<Sprite> DisplaySpriteAlly;
    Ref<Sprite> DisplaySpriteEnemy;
    Ref<Sprite> HeadSprite;
    Ref<Sprite> DisplaySpriteGear;
    Ref<Sprite> DisplaySpriteGearFtuxVariant;
    Ref<Sprite> DisplaySpriteForUpgradeButton;
    Vec2 AnchoredPositionOffsetForPackDisplay;
    Ref<ombrik::ScriptableGear> ScriptableGear;  // the gear that releases it
    Ref<ClassSO> ClassOverride;
    Ref<Sprite> PortraitIconOverride;
    bool ShowFullScreenPopupWhenUnlocked = false;
    bool HideFromFirePit = false;
    bool overrideUnlockCost = false;
    int unlockCostOverride = 15;
    Ref<FallingTroopController> fallingTroop;  // null for the usual one
    Ref<TroopController> troopController;
    bool IsMiniBoss = false;
    TroopAIModuleData AIModule;

private:
    std::string _nameLocKey;
};

}  // namespace ombrik
