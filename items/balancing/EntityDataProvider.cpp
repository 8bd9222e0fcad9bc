/*
 * Turns JSON rows into components and works out damage, health and healing from them. ReadRows
 * merges each row with its roles while both are still JSON, reads the result into an EntityData
 * and collects mistakes as text. BalancingTable raises the first of these, while ReadJsonAsset
 * logs them and returns the rows that could be read. LoadData then files the components by item
 * and class, where the formulas find them through Get and TryGet.
 */
#include "items/balancing/EntityDataProvider.h"

#include <algorithm>
#include <set>
#include <unordered_map>

#include "common/names/ItemNames.h"
#include "items/skills/CurrencyService.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/data/Suggestion.h"

namespace ombrik {

DESCRIBE(EntityData, Id, Components)
DESCRIBE(BalancingTable, _roles, _datas)

namespace {

// Adds components. If both sides have a component, its members are replaced one by one.
void Overlay(Json::Array& components, const Json& more) {
    for (const Json& each : more.AsArray()) {
        const Json* type = each.Find("$type");
        const auto same = std::ranges::find_if(components, [&](const Json& other) {
            const Json* otherType = other.Find("$type");
            return type && otherType && *type == *otherType;
        });
        // A component without a $type matches nothing, so it is added as it stands and left for
        // the reader to judge.
        if (same == components.end()) {
            components.push_back(each);
        } else {
            for (const auto& [name, value] : each.AsObject()) same->Set(name, value);
        }
    }
}

// The row with the components of its roles, in which its own values replace those of the roles.
Json WithRoles(const Json& row, const Json* roles) {
    const Json* role = row.Find("Role");
    if (!role) return row;
    Json::Array components;
    // Role may be one name or an array of names. Roles are laid over one another in the order
    // written, so the later one wins where two give the same member.
    for (const Json& each : role->IsArray() ? role->AsArray() : Json::Array{*role}) {
        const Json* found = roles ? roles->Find(each.AsString()) : nullptr;
        if (!found) {
            std::vector<std::string> names;
            if (roles) {
                for (const auto& [name, itsComponents] : roles->AsObject()) names.emplace_back(name);
            }
            throw JsonError("Role: there is no " + each.ToText() + DidYouMean(each.AsString(), names));
        }
        Overlay(components, *found);
    }
    // Comes after the roles, since whatever is laid on last wins.
    if (const Json* own = row.Find("Components")) Overlay(components, *own);
    Json whole;
    for (const auto& [name, value] : row.AsObject()) {
        if (name != "Role" && name != "Components") whole.Set(name, value);
    }
    whole.Set("Components", components);
    return whole;
}

// Below 0 these would be used as they are.
void RefuseNegative(const Json& values) {
    // Arrays and nested objects are searched too, because the numbers sit inside the components of
    // a row.
    if (values.IsArray()) {
        for (const Json& value : values.AsArray()) RefuseNegative(value);
    }
    if (!values.IsObject()) return;
    for (const auto& [name, value] : values.AsObject()) {
        RefuseNegative(value);
        if (!value.IsNumber() || value.AsDouble() >= 0) continue;
        for (const char* kind :
             {"Cooldown", "Speed", "Delay", "Duration", "Tick", "Requirement", "Cost", "Share", "Range"}) {
            // The word may stand anywhere in the name: a DelayBetweenShots of -1 is refused, a
            // Knockback of -1 passes.
            if (name.find(kind) != name.npos) throw JsonError(Format("{0} can't be below 0", name));
        }
    }
}

}  // namespace

std::vector<EntityData> EntityDataProvider::ReadRows(const Json& datas, const Json* roles,
                                                     std::vector<std::string>& problems) {
    std::vector<EntityData> rows;
    int index = 0;
    for (const Json& row : datas.AsArray()) {
        // A row without a text as its Id is named by its position, counted from 0, so the third
        // row is Datas[2].
        const Json* id = row.IsObject() ? row.Find("Id") : nullptr;
        const std::string place = id && id->IsString() ? id->AsString() : Format("Datas[{0}]", index);
        ++index;
        try {
            EntityData data;
            const Json whole = WithRoles(row, roles);
            JsonReader({.IgnoreCase = true, .RefuseUnknown = true, .Problems = &problems}, place)
                .Read(data, whole);
            // LoadData uses the id as an index, so a value that isn't listed in ItemNames must not
            // get through.
            if (!EnumerationOf(data.Id).Find(static_cast<std::int64_t>(data.Id)))
                throw JsonError("Id: there is no item " + NameOf(data.Id));
            RefuseNegative(whole);
            rows.push_back(std::move(data));
        } catch (const JsonError& error) {
            // Some messages already begin with the place, which is then not put in front a second
            // time.
            const std::string_view message = error.what();
            problems.push_back(message.starts_with(place) ? std::string(message)
                                                          : place + "." + error.what());
        }
    }
    return rows;
}

std::vector<EntityData> EntityDataProvider::ReadJsonAsset(std::string_view text, std::string_view source) {
    const std::string where = source.empty() ? "" : std::string(source) + ": ";
    try {
        const Json json = Json::Parse(text, {.AllowComments = true});
        std::vector<std::string> problems;
        // At insists on Datas, while a text without Roles is fine as long as no row names one.
        auto rows = ReadRows(json.At("Datas"), json.Find("Roles"), problems);
        for (const std::string& problem : problems) {
            Log::Warning("Failed to deserialize JSON entry: " + where + problem);
        }
        return rows;
    } catch (const Error& error) {
        Log::Error("Failed to deserialize JSON asset: " + where + error.what());
        return {};
    }
}

void BalancingTable::OnLoaded() {
    std::vector<std::string> problems;
    Rows = EntityDataProvider::ReadRows(_datas, &_roles, problems);
    if (!problems.empty()) throw JsonError(problems.front());
    std::set<ItemNames> seen;
    for (const EntityData& row : Rows) {
        // LoadData would keep the first of two rows and pass over the second in silence, so a
        // packaged table with both is refused.
        if (!seen.insert(row.Id).second) throw JsonError(NameOf(row.Id) + " has two rows");
    }
}

int EntityDataProvider::IndexOf(const Type& component) {
    static std::unordered_map<const Type*, int> indexes;
    // The size is taken before the insertion: the first class gets 0, the next one 1, and a known
    // class keeps its number. The numbers are shared by all providers.
    return indexes.try_emplace(&component, static_cast<int>(indexes.size())).first->second;
}

void EntityDataProvider::FailToFind(const Type& component, ItemNames id) {
    throw NotFoundError(NameOf(id) + " has no " + component.Name() + " in the balancing tables.");
}

void EntityDataProvider::LoadData(const std::vector<EntityData>& datas) {
    std::set<ItemNames> seen;
    for (const EntityData& data : datas) {
        // Within one call the first row of an item wins. The set is new in each call, so a later
        // load can still replace it.
        if (!seen.insert(data.Id).second) continue;
        // One is added so that an id of -1 lands in slot 0.
        const auto entity = static_cast<std::size_t>(static_cast<int>(data.Id) + 1);
        if (entity >= _entities.size()) _entities.resize(entity + 1);
        for (const auto& component : data.Components) {
            if (!component) continue;
            const auto kind = static_cast<std::size_t>(IndexOf(component->GetType()));
            if (kind >= _entities[entity].size()) _entities[entity].resize(kind + 1);
            // Only the slot of this class changes; the item's other components from earlier loads
            // stay. The object is shared with the rows and not copied.
            _entities[entity][kind] = component;
        }
    }
}

double EntityDataProvider::GetDamage(ItemNames id, double power) const {
    const auto& combat = Get<CombatComponent>(id);
    // Each step is rounded, and that shows in the result. Power 24 with BudgetScore 10,
    // DamageShare 0.32 and CombatScore 0.5 goes 24, 7.68 to 8, then 16; rounded only at the end it
    // would be 15.36 and so 15.
    return Round(Round(Round(power / combat.BudgetScore * 10) * combat.DamageShare) / combat.CombatScore);
}

double EntityDataProvider::GetHealth(ItemNames id, double power) const {
    // Needs both a CombatComponent and a TroopComponent. Unlike damage, health isn't divided by
    // CombatScore.
    return Round(Round(power / Get<CombatComponent>(id).BudgetScore * 10) *
                 Get<TroopComponent>(id).HealthShare);
}

double EntityDataProvider::GetHealing(ItemNames id, double power) const {
    // Asked first, so that an item that doesn't heal gets 0 even if it has no CombatComponent.
    const auto* healing = TryGet<HealingComponent>(id);
    if (!healing) return 0;
    const auto& combat = Get<CombatComponent>(id);
    return Round(Round(Round(power / combat.BudgetScore * 10) * healing->HealingShare) / combat.CombatScore);
}

TargetCategory EntityDataProvider::GetIdealTargets(ItemNames id) const {
    const auto* combat = TryGet<CombatComponent>(id);
    return combat ? combat->IdealTargets : TargetCategory::NONE;
}

double GearDataProvider::GetTotalDamage(ItemNames id, double power, bool attacksStructure) const {
    // The skill's bonus is added before the reduction for structures and shrinks with it: 100 + 20
    // at a ratio of 0.25 comes to 90.
    const double damage = GetDamage(id, power) + GetCurrencyService()->GetSkillPower(SkillID::Damage);
    if (!attacksStructure) return damage;
    // The cap makes a ratio of 1.5 leave 0 damage and not a negative amount.
    return damage * (1 - std::min(Get<CombatComponent>(id).StructureDamageReductionRatio, 1.0f));
}

}  // namespace ombrik
