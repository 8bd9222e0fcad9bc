/*
 * Creates units from their templates and works out their looks, costs and levels. A new unit is
 * instantiated, initialized with power scaled by its tier, and then given its stat modifiers.
 * Costs and base stats come from static tables indexed by level, whereas category and spawn
 * position come from balancing rows found through the gear that releases the unit. Progress such
 * as unlocking, upgrades and evolving is kept by the base class, and evolving here also changes
 * the gear's saved purchases.
 */
#include "items/definitions/ScriptableTroop.h"

#include <algorithm>

#include "battlefield/units/FallingTroopController.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopStatsModule.h"
#include "common/config/BoardVariants.h"
#include "common/localization/Localization.h"
#include "framework/RemoteConfigService.h"
#include "items/balancing/DataProvider.h"
#include "items/balancing/StaticTroopDataProvider.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(ScriptableTroop, _nameLocKey, DisplaySpriteAlly, DisplaySpriteEnemy, HeadSprite, DisplaySpriteGear,
         DisplaySpriteGearFtuxVariant, DisplaySpriteForUpgradeButton, AnchoredPositionOffsetForPackDisplay,
         ScriptableGear, ClassOverride, PortraitIconOverride, ShowFullScreenPopupWhenUnlocked,
         HideFromFirePit, overrideUnlockCost, unlockCostOverride, fallingTroop, troopController, IsMiniBoss,
         AIModule)

namespace {

template <class T>
T AtLevel(const std::vector<T>& values, int level) {
    // With 10 values, level -1 reads index 0 and level 12 reads index 9.
    return values.at(static_cast<std::size_t>(std::clamp(level, 0, static_cast<int>(values.size()) - 1)));
}

// Troop rows are keyed by the gear's Id, in the table for gears as well as in the one for enemies.
// Null means that there is no gear or no such row.
const TroopComponent* ComponentOf(const EntityDataProvider& balancing, const Ref<ScriptableGear>& gear) {
    return gear ? balancing.TryGet<TroopComponent>(gear->Id) : nullptr;
}

}  // namespace

Ref<ClassSO> ScriptableTroop::EffectiveClass() const {
    if (ClassOverride) return ClassOverride;
    return ScriptableGear ? ScriptableGear->Class : nullptr;
}

Ref<Sprite> ScriptableTroop::EnemyPortraitIcon() const {
    if (PortraitIconOverride) return PortraitIconOverride;
    // Tried in order: the override, the gear's portrait, the enemy sprite.
    return ScriptableGear && ScriptableGear->PortraitIcon ? ScriptableGear->PortraitIcon : DisplaySpriteEnemy;
}

std::string ScriptableTroop::GetLocalizedName() const { return Localization::GetTranslation(_nameLocKey); }

TroopCategory ScriptableTroop::GetEnemyCategory() const {
    if (const auto* troop = ComponentOf(GetDataProvider()->Enemies(), ScriptableGear))
        return troop->TroopCategory;
    // A unit without a row still gets a category, None, so callers must be ready for it.
    Log::Error("No troop component found!", this);
    return TroopCategory::None;
}

bool ScriptableTroop::ShouldSpawnNearCenter(bool isAlly) const {
    const auto data = GetDataProvider();
    // The same gear Id can have different rows for allies and enemies, so the side picks the
    // table. A missing row quietly means false.
    const auto* troop =
        isAlly ? ComponentOf(data->Gears(), ScriptableGear) : ComponentOf(data->Enemies(), ScriptableGear);
    return troop && troop->SpawnNearCenter;
}

Ref<TroopController> ScriptableTroop::InstantiateTroop() const {
    if (!troopController) Log::Error("No troop controller set on " + Asset::Name() + "!");
    const auto unit = Instantiate(troopController);
    // The qualified call takes the asset's own name, even where a derived class overrides Name().
    unit->Owner()->SetName(Asset::Name());
    return unit;
}

void ScriptableTroop::InitializeTroop(TroopController& unit, bool isAlly, double power,
                                      float healthMultiplier, float damageMultiplier, SuperHyperTier tier,
                                      std::optional<Vec3> position) {
    // The tier's multiplier must be in the power before Initialize receives it.
    power *= GetRemoteConfiguration<ABTestingMergeBeyondConfig>()->GetPowerMultiplier(tier);
    unit.Initialize(isAlly, this, power, tier);
    const auto multiply = [&](StatNames stat, float by) {
        // 1 stands for no change and has to be skipped: as these modifiers are added to 1, it
        // would double the stat.
        if (by != 1)
            unit.StatsModule->Stats().AddModifier(
                stat, std::make_shared<StatModifier>(by, StatModType::PercentMult));
    };
    multiply(StatNames::DAMAGE, damageMultiplier);
    multiply(StatNames::HEALTH, healthMultiplier);
    // The tier's scale is applied only when a position is given, so callers that leave it out get
    // no scaling from here.
    if (position) unit.ApplyTierScale(tier, *position);
}

Ref<TroopController> ScriptableTroop::InstantiateAndInitializeTroop(bool isAlly, double power,
                                                                    float healthMultiplier,
                                                                    float damageMultiplier,
                                                                    SuperHyperTier tier,
                                                                    std::optional<Vec3> position) {
    const auto unit = InstantiateTroop();
    InitializeTroop(*unit, isAlly, power, healthMultiplier, damageMultiplier, tier, position);
    return unit;
}

Ref<FallingTroopController> ScriptableTroop::InstantiateAndInitializeFallingTroop(bool isAlly, double power,
                                                                                  float healthMultiplier,
                                                                                  float damageMultiplier,
                                                                                  SuperHyperTier tier) {
    const auto unit = Instantiate(fallingTroop ? fallingTroop
                                               : Assets::Load<FallingTroopController>("battle/FallingTroop"));
    // Power is handed over without the tier's multiplier, which InitializeTroop applies.
    unit->Initialize(this, isAlly, power, healthMultiplier, damageMultiplier, tier);
    return unit;
}

double ScriptableTroop::GetStaticCostForLevel(int level) {
    return AtLevel(StaticTroopDataProvider::Instance()->costValues, level);
}
int ScriptableTroop::GetStaticDamageForLevel(int level) {
    return AtLevel(StaticTroopDataProvider::Instance()->damageValues, level);
}
int ScriptableTroop::GetStaticHealthForLevel(int level) {
    return AtLevel(StaticTroopDataProvider::Instance()->healthValues, level);
}

// Rounds to steps of 2 below 15 and to steps of 5 from there on: 11.2 becomes 12, 17 becomes 15
// and 18 becomes 20. 5 is kept as it is, since steps of 2 cannot give it.
double ScriptableTroop::BeautifyValue(double value) {
    if (value == 5) return 5;
    const double step = value < 15 ? 2 : 5;
    return Round(value / step) * step;
}

double ScriptableTroop::GetUnlockCost() const {
    if (UnlockedByDefault) return 0;
    // An override is used exactly as set; only the cost from the table is rounded.
    return overrideUnlockCost ? unlockCostOverride : BeautifyValue(GetStaticCostForLevel(GetStartingLevel()));
}

int ScriptableTroop::GetLevel(bool onlyIfUnlocked) const {
    // A locked unit reports 0 only on request; otherwise it reports the level that it would have.
    return onlyIfUnlocked && !IsUnlocked() ? 0 : GetAdjustedLevel();
}

double ScriptableTroop::GetInvestment(bool includeUnlockCost) const {
    if (!IsUnlocked()) return 0;
    double investment = includeUnlockCost ? GetUnlockCost() : 0;
    // Adds the cost of each level that was left behind. Starting at 3 with two upgrades, it sums
    // the costs of levels 3 and 4; level 5 is reached but not yet paid from. These costs are not
    // rounded, unlike the unlock cost.
    for (int level = GetStartingLevel(); level < GetAdjustedLevel(); ++level)
        investment += GetStaticCostForLevel(level);
    return investment;
}

bool ScriptableTroop::TryEvolveFree() {
    // The base class has already saved the evolution and raised OnEvolved when this returns true,
    // so the purchases are halved after that.
    if (!ScriptableUnlockableUpgradable::TryEvolveFree()) return false;
    if (!ScriptableGear) {
        Log::Error("MISSING GEAR PREFAB REFERENCE ON " + Name() + "!", this);
        // Still true, because the evolution itself is stored by now.
        return true;
    }
    const auto save = GetData<GearData>();
    const std::string purchased = ScriptableGear->ID + "_Purchased";
    // Halves the purchase count and rounds down: 7 becomes 3.
    save->SetGearInt(purchased, FloorToInt(save->GetGearInt(purchased) / 2.0));
    save->Save();
    return true;
}

}  // namespace ombrik
