/*
 * Loads the item catalogue, checks it and finds items by id. Loading the settings fills the list
 * and rejects duplicate ids; initializing the service then builds the index and numbers the
 * rarities. TryGet and Get read that index, so before initialization they find nothing, whereas
 * GetAll goes through the list of the settings and works earlier.
 */
#include "items/ItemService.h"

#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "items/rewards/RewardSystem.h"
#include "items/views/RewardViewProvider.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ItemServiceSO, Items, Rarities, RewardViewDatabaseSetting, NameToId)
DESCRIBE(ItemService)

ItemServiceSO::ItemServiceSO()
    : NameToId{{"blue_coins", ItemNames::BlueCoins},
               {"diamonds", ItemNames::Diamonds},
               {"free_chests", ItemNames::FreeChest},
               {"green_coins", ItemNames::GreenCoins},
               {"paid_chests", ItemNames::PaidChest}} {}

void ItemServiceSO::OnLoaded() {
    // A catalogue that lists its items is taken as it is; the folder is searched only when the
    // list is empty.
    if (Items.empty()) Items = Assets::LoadAll<ItemSO>("items");
    std::unordered_map<ItemNames, const ItemSO*> known;
    for (const auto& item : Items) {
        if (item->Id == ItemNames::UNDEFINED) continue;  // a table of rewards without an id
        // On a duplicate, try_emplace keeps the first entry and returns it, which lets the error
        // name both assets.
        const auto [other, isNew] = known.try_emplace(item->Id, item.Get());
        if (!isNew) {
            throw FormatError(item->Path() + " and " + other->second->Path() + " have the same id, " +
                              NameOf(item->Id) + ".");
        }
    }
}

ItemService::ItemService() : ItemService(Assets::Load<ItemServiceSO>("items/Catalogue")) {}
// Members are initialized in the order of their declaration, so _settings has to stay declared
// before the view provider that reads it. The reward system receives this service before _items is
// constructed, so its constructor must not look up items.
ItemService::ItemService(Ref<ItemServiceSO> settings)
    : _settings(std::move(settings)),
      _rewardSystem(std::make_unique<RewardSystem>(*this)),
      _rewardViewProvider(
          std::make_unique<ombrik::RewardViewProvider>(_settings->RewardViewDatabaseSetting)) {}
// Defined here because the unique_ptrs need the complete types of the reward system and the view
// provider, which the header only declares.
ItemService::~ItemService() = default;

Task<> ItemService::InitializeAsync() {
    if (_isInitialized) return Task<>::Completed();
    for (const auto& item : _settings->Items) {
        if (item->Id != ItemNames::UNDEFINED) _items.emplace(item->Id, item);
    }
    // The position in the list is the rank: the third rarity gets 2. GetRarity uses the same
    // number as its index.
    for (std::size_t order = 0; order < _settings->Rarities.size(); ++order) {
        _settings->Rarities[order]->Order = static_cast<int>(order);
    }
    return Service::InitializeAsync();
}

Ref<ItemSO> ItemService::TryGet(ItemNames id) const {
    const auto found = _items.find(id);
    return found == _items.end() ? nullptr : found->second;
}

Ref<ItemSO> ItemService::Get(ItemNames id) const {
    const auto item = TryGet(id);
    if (!item) throw NotFoundError("There is no item " + NameOf(id) + ".");
    return item;
}

Ref<RaritySO> ItemService::GetRarity(int order) const {
    // An order beyond the last rarity throws std::out_of_range; only negative ones give null.
    return order < 0 ? nullptr : _settings->Rarities.at(static_cast<std::size_t>(order));
}

Ref<ItemService> GetItemService() { return BaseGameContext::Get<ItemService>(); }

}  // namespace ombrik
