/*
 * Works out what a perk shows and needs on a given level, from two sources: the asset, with its
 * levels and their overrides, and the perk's row in the balancing table, found by its Id. Title,
 * description and rarity first fetch the level, which throws if there is none, and then prefer the
 * level's own entry to the perk's. Both texts are then built in one shared method that fills in
 * numbers from the row. The blackboard for the actions depends on the row but not on the level.
 * Trouble with the row is logged or gives an empty text instead of being thrown.
 */
#include "actions/perks/APerkSO.h"

#include <algorithm>

#include "battlefield/actions/blackboard/ParameterForms.h"
#include "battlefield/actions/runtime/Action.h"
#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "items/RaritySO.h"
#include "items/balancing/DataProvider.h"
#include "items/currencies/CurrencySO.h"
#include "items/definitions/ScriptableGear.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"

namespace ombrik {

DESCRIBE(PerkLevel, Actions, TitleOverrideLocKey, TitleOverrideParameters, RarityOverride,
         DescriptionOverrideLocKey, DescriptionOverrideParameters)
DESCRIBE(APerkSO, TitleLocKey, TitleParameters, DescriptionLocKey, DescriptionParameters, ConfigParameters,
         Levels)
DESCRIBE(PerkSO)
DESCRIBE(GearPerkSO, UpgradeShard, IsForTroops, IsForDamage, OnlyFor)
DESCRIBE(PerksSet, Perks)

const PerkLevel& APerkSO::GetPerkLevelData(int level) const {
    // Levels count from 0: with three of them, 0 to 2 are valid.
    if (level < 0 || level >= std::ssize(Levels))
        throw OutOfRangeError(Format("{0} has no level {1}.", NameOf(Id), level));
    return Levels[level];
}

std::string APerkSO::GetTitle(int level) const {
    const PerkLevel& data = GetPerkLevelData(level);
    return GetFormattedString(TitleLocKey, data.TitleOverrideLocKey, TitleParameters,
                              data.TitleOverrideParameters);
}

std::string APerkSO::GetDescription(int level) const {
    const PerkLevel& data = GetPerkLevelData(level);
    return GetFormattedString(DescriptionLocKey, data.DescriptionOverrideLocKey, DescriptionParameters,
                              data.DescriptionOverrideParameters);
}

Ref<RaritySO> APerkSO::GetRarity(int level) const {
    const auto& own = GetPerkLevelData(level).RarityOverride;
    // A null override means that the level has the perk's own rarity.
    return own ? own : Rarity;
}

// Without its numbers a perk does nothing, but the gear or the mode that has it goes on.
std::shared_ptr<ParametersContainer> APerkSO::CreateParameters() const {
    const auto parameters = std::make_shared<ParametersContainer>();
    // A perk that asks for no values needs no row, so a missing one isn't reported for it.
    if (ConfigParameters.empty()) return parameters;
    try {
        const auto* values = GetDataProvider()->Perks().TryGet(Id);
        // Thrown to reach the handler below, so that a missing row and unusable values are logged
        // in the same way.
        if (!values) throw NotFoundError("it has no row");
        parameters->SetParameters(ConfigParameters, *values);
    } catch (const Error& error) {
        Log::Error(
            Format("assets/balancing/Perks.json or PerkDataConfig: {0}: {1}", NameOf(Id), error.what()));
    }
    return parameters;
}

std::string APerkSO::GetFormattedString(const std::string& name, const std::string& nameOverride,
                                        const std::vector<std::string>& parameters,
                                        const std::vector<std::string>& parametersOverride) const {
    const auto* values = GetDataProvider()->Perks().TryGet(Id);
    // Without a row even a text that shows no numbers stays empty.
    if (!values) return {};
    // The key and the parameters are overridden separately: a level that names just its own
    // parameters keeps the perk's text and shows other numbers in it.
    const std::string& key = nameOverride.empty() ? name : nameOverride;
    if (key.empty()) {
        Log::Error("Empty localization key");
        return {};
    }
    std::vector<std::string> shown;
    for (const std::string& parameter : parametersOverride.empty() ? parameters : parametersOverride) {
        const auto value = values->Values.find(parameter);
        if (value == values->Values.end()) {
            Log::Error(
                Format("{0} shows \"{1}\", which its row in balancing/Perks.json lacks", Path(), parameter));
            // The empty entry keeps the numbering: if the first of two values is missing, "{1}"
            // still shows the second.
            shown.emplace_back();
        } else {
            shown.push_back(value->second.IsString() ? value->second.AsString() : value->second.ToText());
        }
    }
    const std::string text = Localization::GetTranslation(key);
    // A text without parameters isn't formatted, so braces in it stay as they are.
    return shown.empty() ? text : FormatWith(text, std::vector<FormatArgument>(shown.begin(), shown.end()));
}

bool GearPerkSO::IsFor(const ScriptableGear& gear) const {
    // A list of gears decides alone; the two flags below aren't looked at then.
    if (!OnlyFor.empty()) return std::ranges::find(OnlyFor, gear.Id) != OnlyFor.end();
    if (IsForDamage && std::ranges::find(gear.StatsToShow, StatNames::DAMAGE) == gear.StatsToShow.end())
        return false;
    return !IsForTroops || gear.AssociatedCharacter();
}

void PerksSet::OnLoaded() {
    for (const auto& perk : Perks) {
        // Empty references are passed over. The first perk without an id stops the loading.
        if (perk && perk->Id == ItemNames::UNDEFINED)
            throw FormatError(
                Format("perks: {0} has no id; common/names/ItemNames.h lists them", perk->Path()));
    }
}

}  // namespace ombrik
