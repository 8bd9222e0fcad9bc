#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "common/names/ItemId.h"
#include "framework/IService.h"
#include "items/ItemSO.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

class RewardSystem;
class RewardViewDatabaseSO;
class RewardViewProvider;

// The catalogue as it is authored.
class ItemServiceSO : public Asset {
    DESCRIBED_CLASS(ItemServiceSO, Asset)

public:
    ItemServiceSO();

    std::vector<Ref<ItemSO>> Items;       // none listed: all below assets/items
    std::vector<Ref<RaritySO>> Rarities;  // the lowest first
    Ref<RewardViewDatabaseSO> RewardViewDatabaseSetting;
    OrderedMap<std::string, ItemNames> NameToId;

protected:
    void OnLoaded() override;
};

// The catalogue of everything that can be owned.
class ItemService : public Service {
    DESCRIBED_CLASS(ItemService, Service)

public:
    ItemService();
    explicit ItemService(Ref<ItemServiceSO> settings);
    ~ItemService() override;
    Task<> InitializeAsync() override;

    // Raises a NotFoundError for an id without a definition, and an InvalidCastError for one of another kind.
    Ref<ItemSO> Get(ItemNames id) const;
    template <class T>
    Ref<T> Get(ItemNames id) const {
        const auto item = Get(id).template As<T>();
        if (!item) throw InvalidCastError(NameOf(id) + " is no " + T::StaticType().Name() + ".");
        return item;
    }
    Ref<ItemSO> TryGet(ItemNames id) const;  // or null
    template <class T>
    std::vector<Ref<T>> GetAll() const {
        std::vector<Ref<T>> all;
        for (const auto& item : _settings->Items) {
            if (const auto match = item.template As<T>()) all.push_back(match);
        }
        return all;
    }
    Ref<RaritySO> GetRarity(int order) const;  // null for a negative one

    const Ref<ItemServiceSO>& Settings() const { return _settings; }
    RewardSystem& Reward() const { return *_rewardSystem; }
    ombrik::RewardViewProvider& RewardViewProvider() const { return *_rewardViewProvider; }

private:
    Ref<ItemServiceSO> _settings;
    std::unique_ptr<RewardSystem> _rewardSystem;
    std::unique_ptr<ombrik::RewardViewProvider> _rewardViewProvider;
    std::unordered_map<ItemNames, Ref<ItemSO>> _items;
};

Ref<ItemService> GetItemService();

}  // namespace ombrik
