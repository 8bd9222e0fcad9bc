#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "common/names/ItemId.h"
#include "items/balancing/Components.h"
#include "platform/content/Asset.h"
#include "platform/data/Json.h"

namespace ombrik {

// A row of a balancing table.
struct EntityData {
    DESCRIBED_RECORD(EntityData)
    ItemNames Id = NoItem;
    std::vector<std::shared_ptr<IDataComponent>> Components;
};

// A packaged table. Mistakes in it are errors when it is read.
class BalancingTable : public Asset {
    DESCRIBED_CLASS(BalancingTable, Asset)

public:
    std::vector<EntityData> Rows;

protected:
    void OnLoaded() override;

private:
    Json _roles;
    Json _datas;
};

// The numbers of many items, found by class and id with two reads: battles ask thousands of times a second.
//
//     {"Roles": {"Fighter": [{"$type": "CombatComponent", "BudgetScore": 10, "DamageShare": 0.2}]},
//      "Datas": [{"Id": "GearViking", "Role": "Fighter", "Components": [{"$type": "CombatComponent", "DamageShare": 0.3}]}]}
//
// A row begins with the components of its role, or of several, and its own members win one by one. A later text
// replaces whole components.
class EntityDataProvider {
public:
    // An unreadable component or row is logged with its place and left out; its neighbours stay.
    static std::vector<EntityData> ReadJsonAsset(std::string_view text, std::string_view source = {});
    static std::vector<EntityData> ReadRows(const Json& datas, const Json* roles,
                                            std::vector<std::string>& problems);
    void LoadData(const std::vector<EntityData>& datas);
    void Load(std::string_view text, std::string_view source = {}) { LoadData(ReadJsonAsset(text, source)); }

    // Null when the item has no such component. The pointer is valid until the next load.
    template <class T>
    const T* TryGet(ItemNames id) const {
        static const int component = IndexOf(T::StaticType());
        return static_cast<const T*>(Find(component, id));
    }
    // Raises a NotFoundError that names item and component.
    template <class T>
    const T& Get(ItemNames id) const {
        const T* found = TryGet<T>(id);
        if (!found) FailToFind(T::StaticType(), id);
        return *found;
    }

    // The damage of an attack at this power.
    double GetDamage(ItemNames id, double power) const;
    double GetHealth(ItemNames id, double power) const;
    double GetHealing(ItemNames id, double power) const;  // 0 for items that don't heal
    TargetCategory GetIdealTargets(ItemNames id) const;

private:
    static int IndexOf(const Type& component);
    [[noreturn]] static void FailToFind(const Type& component, ItemNames id);
    const IDataComponent* Find(int component, ItemNames id) const {
        const auto entity = static_cast<std::size_t>(static_cast<int>(id) + 1);
        if (entity >= _entities.size() || static_cast<std::size_t>(component) >= _entities[entity].size())
            return nullptr;
        return _entities[entity][component].get();
    }

    std::vector<std::vector<std::shared_ptr<IDataComponent>>> _entities;  // by id + 1, then by class
};

// The player's gears.
class GearDataProvider : public EntityDataProvider {
public:
    // Includes the skill tree's bonus. Structures take less damage.
    double GetTotalDamage(ItemNames id, double power, bool attacksStructure) const;
};

}  // namespace ombrik
