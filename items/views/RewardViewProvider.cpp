/*
 * Turns an item or a reward into a filled-in view beneath a given parent. The GetView overloads
 * settle rarity and icon in a Look, then go through GetRewardView, which takes two objects: a copy
 * of the item's template and, below its root, the background of the rarity. Afterwards they put
 * the chosen icon, and the amount if there is one, over what GetRewardView has set. Release gives
 * both objects back.
 */
#include "items/views/RewardViewProvider.h"

#include "common/names/ItemNames.h"
#include "common/pooling/Pool.h"
#include "common/pooling/PoolSystem.h"
#include "items/ItemService.h"
#include "items/NumberExtension.h"
#include "items/rewards/RewardLook.h"
#include "items/views/RewardView.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

DESCRIBE(RewardViewDatabaseSO, _views, _viewsOverride)

namespace {

// The look of an item, which options can change.
struct Look {
    Ref<RaritySO> Rarity;
    Ref<Sprite> Icon;

    Look(const Ref<RaritySO>& rarity, const Ref<Sprite>& icon, const RewardOptionList& options)
        : Rarity(RarityWith(options, rarity)), Icon(IconWith(options, icon)) {
        // GetRewardView reads the background from the rarity, so it must not stay null here.
        if (!Rarity) Rarity = GetItemService()->GetRarity(0);
    }
};

}  // namespace

const Ref<RewardView>& RewardViewDatabaseSO::GetView(const ItemSO& item) const {
    const auto own = _viewsOverride.find(item.Id);
    // An entry for the single item wins over the one for its type.
    return own != _viewsOverride.end() ? own->second : _views.at(item.Type());
}

RewardViewProvider::RewardViewProvider(Ref<RewardViewDatabaseSO> settings) : _settings(std::move(settings)) {}

RewardViewProvider::~RewardViewProvider() {
    for (const auto& [of, pool] : _pools) pool->Clear();
}

Ref<SceneObject> RewardViewProvider::Take(const Ref<SceneObject>& of, const Ref<SceneObject>& parent) {
    // A template seen for the first time gets an empty entry here, which the next line fills with
    // its pool.
    auto& pool = _pools[of];
    if (!pool) pool = std::make_shared<Pool>(of);
    const auto copy = pool->Spawn(parent->Position(), parent->Rotation(), parent);
    // Spawn is given the parent's world position; this then puts the copy exactly at its anchor.
    RectTransform::Of(*copy)->SetAnchoredPosition({0, 0});
    return copy;
}

Ref<RewardView> RewardViewProvider::GetRewardView(const Ref<ItemSO>& item, const Ref<RaritySO>& rarity,
                                                  const Ref<SceneObject>& parent) {
    const auto view = Take(_settings->GetView(*item)->Owner(), parent)->GetComponent<RewardView>();
    view->SetItem(item)
        .SetIcon(item->OfferIcon())
        .SetRarity(rarity, Take(rarity->RewardBG, view->Root()))
        .SetMultiplayableActive(false);
    return view;
}

Ref<RewardView> RewardViewProvider::GetView(const Ref<ItemSO>& item, const RewardOptionList& options,
                                            const Ref<SceneObject>& parent) {
    const Look look(item->Rarity, item->OfferIcon(), options);
    const auto view = GetRewardView(item, look.Rarity, parent);
    view->SetIcon(look.Icon);
    return view;
}

Ref<RewardView> RewardViewProvider::GetView(const IReward& reward, const Ref<SceneObject>& parent) {
    const auto view = GetView(reward.Reward ? reward.Reward : GetItemSo(reward), reward.Options, parent);
    view->SetAmountWithFormatting(reward.Amount);
    return view;
}

Ref<RewardView> RewardViewProvider::GetView(const RewardData& reward, const Ref<SceneObject>& parent) {
    const Ref<ItemSO> item = reward.Item->Settings();
    // The rarity comes from this particular item, not from its settings as in the overload for an
    // ItemSO.
    const Look look(reward.Item->Rarity(), item->OfferIcon(), reward.Options);
    const auto view = GetRewardView(item, look.Rarity, parent);
    view->SetItem(*reward.Item).SetIcon(look.Icon).SetAmountWithFormatting(reward.Amount);
    return view;
}

Ref<RewardView> RewardViewProvider::GetView(const ItemDrop& drop, const Ref<SceneObject>& parent) {
    const auto view = GetView(drop.Item, drop.Options, parent);
    // The formats belong to the view, so the text can be made only once the view exists.
    const auto text = [&](double amount) {
        return Format(view->AmountFormatting(), NumberExtension::Format(amount, view->DecimalFormatting()));
    };
    const DropRange range = drop.GetDropRange();
    // With plain formats, a range from 5 to 10 reads "5-10", and one from 5 to 5 just "5".
    view->SetAmount(range.Min == range.Max ? text(range.Min) : text(range.Min) + "-" + text(range.Max));
    return view;
}

void RewardViewProvider::Release(const Ref<RewardView>& view) {
    if (!view) return;
    // The background was taken from a pool of its own, so it is returned separately, while the
    // view can still tell which it is.
    PoolSystem::Despawn(view->Background);
    PoolSystem::Despawn(view->Owner());
}

}  // namespace ombrik
