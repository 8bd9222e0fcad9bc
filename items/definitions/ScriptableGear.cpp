/*
 * Works out what a gear shows, costs and releases from three sources: its own described fields,
 * the balancing rows and its board template. Two identifiers are in use: Id finds balancing rows,
 * while ID builds asset paths and save keys. The board template is loaded on demand by GearPrefab,
 * and the questions about type, released unit and prefab all go through it. Gears that nobody owns
 * are made by AsGear and can then be put on the board by InstantiateGear.
 */
#include "items/definitions/ScriptableGear.h"

#include "board/gear/BoardGear.h"
#include "board/production/GearTroopSpawnerController.h"
#include "common/config/BoardVariants.h"
#include "common/config/FirstTimeExperience.h"
#include "common/localization/Localization.h"
#include "common/names/ItemNamesHelper.h"
#include "framework/RemoteConfigService.h"
#include "items/balancing/DataProvider.h"
#include "items/definitions/ScriptableTroop.h"
#include "items/gears/GearService.h"
#include "persistence/local/SaveGameService.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/draw/Material.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(CardPopUpPortraitSettings, OffsetPx, TargetSizePx, ShadowOffsetPx)
DESCRIBE(SkillDescription, Icon, DescriptionType, NameKey, DescriptionKey, FtuxDescriptionKey)
DESCRIBE(MergeTierData, OutputMultiplier, OverrideTroop)
DESCRIBE(ScriptableGear, AnchorIconCardOffset, IconCardScale, SpecialIcon, MiniIcon, MiniIconScale,
         InGearIcon, InGearIconFtuxVariant, IconProductionGearsVisualsAB, Faction, Class,
         CardPortraitSettings, SpawningTierRegular, SpawningTierPremium, ThisSpawningType, PortraitIcon,
         GearIcon, GearBackgroundIcon, GearBackgroundMaterial, _loreLocalizationKey, SkillDescriptions,
         NewSkillDescriptions, StatsToShow, productionDisplayValue, (ID, "textId"), ThisUnlockType,
         goalEntityType, ExcludeFromCheats, MergeTiers, SpecificGearPerks)
DESCRIBE(IGearPerkUnlockConditionData)
DESCRIBE(SpecificGearPerk, Perk, DefaultSlot, UnlockCondition)

std::string SkillDescription::Name() const { return Localization::GetTranslation(NameKey); }

std::string SkillDescription::Description() const {
    // The key is tested first, so the experiment's configuration is only asked for when there is a
    // text for new players. Without one, DescriptionKey is used even inside the experiment.
    const bool isForNewPlayers =
        !FtuxDescriptionKey.empty() && GetRemoteConfiguration<ABFirstTimeUserExperience>()->IsEnabled;
    return Localization::GetTranslation(isForNewPlayers ? FtuxDescriptionKey : DescriptionKey);
}

bool ScriptableGear::IsDummy() const { return ItemNamesHelper::IsDummy(Id); }

bool ScriptableGear::UsesProductionGearsVisualsAB() const {
    // The experiment only counts for a gear that has an icon for it, so DisplayedIcon never swaps
    // a regular icon for a null one.
    return IconProductionGearsVisualsAB &&
           GetRemoteConfiguration<ABTestingProductionGearsVisualsConfig>()->IsEnabled();
}

Ref<Sprite> ScriptableGear::DisplayedIcon() const {
    return UsesProductionGearsVisualsAB() ? IconProductionGearsVisualsAB : Icon;
}

namespace {

// The text of a gear that only works on the board says in numbers what it does.
std::string FillIn(const std::string& text, const ScriptableGear& gear) {
    // The first kind of row found decides which numbers go into the text, so the order of these
    // checks matters for a gear with several of them. A gear with none gets
    // productionDisplayValue.
    const auto& rows = GetDataProvider()->Gears();
    // Rounds because floats fall just short of the decimal: 1.15f - 1 times 100 is about
    // 14.999998, which would be cut to 14 but is shown as 15.
    const auto asPercent = [](float part) { return RoundToInt(100 * part); };
    // Here and for the burst the multiplier includes the normal output, so 1.5 is shown as 50. The
    // brain's multiplier is shown whole: 0.3 gives 30.
    if (const auto* gearbox = rows.TryGet<MultiplierComponent>(gear.Id))
        return Format(text, asPercent(gearbox->MultiplierValue - 1));
    if (const auto* burst = rows.TryGet<SpeedBurstComponent>(gear.Id))
        return Format(text, asPercent(burst->Multiplier - 1));
    if (const auto* brain = rows.TryGet<BrainComponent>(gear.Id))
        return Format(text, asPercent(brain->ProductionMultiplier));
    if (const auto* coins = rows.TryGet<CoinComponent>(gear.Id)) {
        const auto* spawner = rows.TryGet<SpawnerComponent>(gear.Id);  // what pays in the shop has none
        // The most a gear can pay in one fight: a payout of 5 with a LimitLock of 10 gives 50.
        // Without a spawner the third number is 0.
        const int perFight = spawner ? coins->CoinPayout * spawner->LimitLock : 0;
        return Format(text, coins->CoinPayout, RoundToInt(rows.Get<GearComponent>(gear.Id).Cooldown),
                      perFight);
    }
    return Format(text, gear.productionDisplayValue);
}

}  // namespace

std::string ScriptableGear::Lore() const {
    // Both texts pass through FillIn, so either may hold placeholders for the numbers.
    const std::string text = _loreLocalizationKey.empty()
                                 ? LocalizedDescription()
                                 : Localization::GetTranslation(_loreLocalizationKey);
    return FillIn(text, *this);
}

int ScriptableGear::InGameCost() const { return GetDataProvider()->Gears().Get<GearComponent>(Id).Cost; }

Ref<ScriptableTroop> ScriptableGear::AssociatedCharacter() const {
    // The unit is read from the board template, so the first call may load that asset.
    const auto spawner = GearPrefab().As<GearTroopSpawnerController>();
    return spawner ? spawner->troop : nullptr;
}

Ref<GearController> ScriptableGear::GearPrefab() const {
    const std::string path = "board/Gears/" + ID;
    // Only a successful load is kept. A gear without a board asset stays null and repeats the
    // Exists check at each call.
    if (!_boardTemplate && Assets::Exists(path, "BoardGear"))
        _boardTemplate = Assets::Load<BoardGear>(path)->gearController;
    return _boardTemplate;
}

GearType ScriptableGear::ThisGearType() const { return GearPrefab()->GearType(); }

Ref<Sprite> ScriptableGear::BoardIcon() const {
    // An icon set on the gear wins over the emblem found by its ID.
    if (InGearIcon) return InGearIcon;
    const std::string emblem = "gears/emblems/" + ID;
    return Assets::Exists(emblem, "Sprite") ? Assets::Load<Sprite>(emblem) : nullptr;
}

void ScriptableGear::TriggerHasBeenShown() const {
    const auto save = GetData<GearData>();
    save->SetGearBool(ID + "_Shown", true);
    save->Save();
}

void ScriptableGear::IncrementRVEngagement() const {
    const auto save = GetSaveGameService();
    save->RVValues.IncrementRVEngagement(ID + "_RV");
    save->SaveLocalData();
}

// The record carries level and rank as 16-bit numbers, so larger values do not fit. ELevel becomes
// 1 for a level above 0 and -1 otherwise, so AsGear(0, 1) gives -1. Power comes last because
// GetPower works on the gear as filled in so far.
std::shared_ptr<Gear> ScriptableGear::AsGear(int level, int rank) const {
    const auto record = std::make_shared<GearSerializer>();
    record->Level = static_cast<std::int16_t>(level);
    record->Rank = static_cast<std::int16_t>(rank);
    auto gear = std::make_shared<Gear>(const_cast<ScriptableGear*>(this), nullptr, record,
                                       GetDataProvider()->Gears());
    gear->ELevel = level > 0 ? 1 : -1;
    gear->Power = GetGearService()->UpgradeSystem().GetPower(*gear);
    return gear;
}

Ref<GearController> ScriptableGear::InstantiateGear(std::shared_ptr<Gear> gear,
                                                    Ref<SceneObject> parent) const {
    const auto controller = Instantiate(GearPrefab(), parent);
    controller->Initialize(std::move(gear));
    return controller;
}

Ref<GearController> ScriptableGear::InstantiateGear(Ref<SceneObject> parent) const {
    return InstantiateGear(AsGear(1, 1), parent);
}

bool ScriptableGear::DoesMatchGearPrefab(const Ref<SceneObject>& object) const {
    return GearPrefab() && GearPrefab()->Owner() == object;
}

// Gives the first match in SkillDescriptions and does not look into NewSkillDescriptions. The
// pointer leads into that vector, so it must not be kept while the vector changes.
const SkillDescription* ScriptableGear::GetDescriptionSkill() const {
    for (const SkillDescription& skill : SkillDescriptions) {
        if (skill.DescriptionType == DescriptionType::Description) return &skill;
    }
    return nullptr;
}

}  // namespace ombrik
