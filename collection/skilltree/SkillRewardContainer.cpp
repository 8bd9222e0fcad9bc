/*
 * Shows one reward by borrowing a view from the provider and giving it back on the next
 * Initialize, on Hide or on destruction.
 */
#include "collection/skilltree/SkillRewardContainer.h"

#include "items/ItemService.h"
#include "items/definitions/ScriptableGear.h"
#include "items/views/RewardView.h"
#include "items/views/RewardViewProvider.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(SkillRewardContainer, _canShowAmount, _rewardViewSize)

void SkillRewardContainer::Initialize(const Ref<ItemSO>& item, int amount, int rarity) {
    // Gives back the former view first; otherwise a container that is filled twice would keep both
    // on its object.
    Release();
    Owner()->SetActive(true);
    _rewardViewHandle =
        GetItemService()->RewardViewProvider().GetView(GetItemDrop(item, amount, rarity), Owner());
    _rewardViewHandle->SetSize(_rewardViewSize.X, _rewardViewSize.Y).SetAmountActive(_canShowAmount);
    // The view is for display only and shouldn't take presses meant for the button around it.
    _rewardViewHandle->SetInteractable(false);
    _rewardViewHandle->Owner()->SetLocalPosition({});
}

SimpleDrop SkillRewardContainer::GetItemDrop(const Ref<ItemSO>& item, int amount, int rarity) {
    SimpleDrop drop;
    drop.Item = item;
    drop.Amount = amount;
    if (const auto gear = item.As<ScriptableGear>()) {
        // Only a dummy uses the rarity passed in. With 2 passed, a dummy gets 2, while real gear
        // whose own rarity is 3 keeps 3.
        drop.Options = gear->IsDummy() ? RewardOptions::Rarity(rarity) : RewardOptions::Rarity(gear->Rarity);
        if (gear->GearIcon) drop.Options.push_back(std::make_shared<IconOption>(gear->GearIcon));
    } else {
        drop.Options = RewardOptions::Rarity(item->Rarity);
    }
    return drop;
}

void SkillRewardContainer::Hide() {
    Release();
    Owner()->SetActive(false);
}

void SkillRewardContainer::Release() {
    // The handle is cleared before Despawn is called, so Hide followed by destruction gives the
    // view back once.
    if (_rewardViewHandle) std::exchange(_rewardViewHandle, nullptr)->Despawn();
}

Vec2 SkillRewardContainer::GetIconPosition() const { return Vec2::Of(Owner()->Position()); }

}  // namespace ombrik
