/*
 * Puts a reward's item, background, amount and state marks together from optional parts. Most
 * setters of RewardView return the view, so that calls can be chained, and pass pictures on to the
 * inner ItemView. The background and the view itself are borrowed: SetRarity attaches the one,
 * Despawn gives back the other. LegacyRewardView has no background or marks and fills itself from
 * a reward in one call.
 */
#include "items/views/RewardView.h"

#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "items/ItemService.h"
#include "items/NumberExtension.h"
#include "items/views/RewardViewProvider.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/SetShown.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(RewardView, _itemView, (_isMultiplayable, Optional), (_canvasGroup, Optional), (_claimed, Optional),
         (_claimable, Optional), (_locked, Optional), _amountFormating, (_amount, Optional), _decimals)
DESCRIBE(LegacyRewardView, (_itemView, Optional), _amountFormating, (_amount, Optional), _decimals)

namespace {

// Lets both kinds of view go without an amount label.
void Write(const Ref<Text>& text, const std::string& value) {
    if (text) text->SetText(value);
}

}  // namespace

RewardView& RewardView::SetItem(const Ref<ItemSO>& item) {
    _itemView->Initialize(item);
    return *this;
}

RewardView& RewardView::SetItem(const Item& item) {
    _itemView->Initialize(item);
    return *this;
}

RewardView& RewardView::SetIcon(const Ref<Sprite>& icon) {
    _itemView->SetIcon(icon);
    return *this;
}

// Takes over a background that may have been used elsewhere: it is moved under the root, put first
// so that it is drawn behind the other children, and its rotation and scale are reset.
RewardView& RewardView::SetRarity(const Ref<RaritySO>& rarity, const Ref<SceneObject>& background) {
    Rarity = rarity;
    Background = background;
    background->SetParent(Root(), false);
    background->SetAsFirstSibling();
    background->SetLocalRotation({});
    background->SetLocalScale({1, 1, 1});
    for (const auto& object : {background, Root()}) {
        const auto rectangle = RectTransform::Of(*object);
        // Anchors at opposite corners with zero offsets make both the background and the root fill
        // their parents. If the root is the view's own object, this overwrites its size, so
        // SetSize has to come afterwards.
        rectangle->SetAnchors({0, 0}, {1, 1});
        rectangle->SetOffsets({0, 0}, {0, 0});
    }
    return *this;
}

RewardView& RewardView::SetMultiplayableActive(bool isActive) {
    SetShown(_isMultiplayable, isActive);
    return *this;
}

RewardView& RewardView::SetAmount(const std::string& text) {
    Write(_amount, text);
    return *this;
}

RewardView& RewardView::SetAmountWithFormatting(double amount) {
    return SetAmount(Format(_amountFormating, NumberExtension::Format(amount, _decimals)));
}

RewardView& RewardView::SetAmountActive(bool isActive) {
    SetShown(_amount, isActive);
    return *this;
}

RewardView& RewardView::SetSize(float width, float height) {
    // The size goes to the view's own object; a separate root below it follows, once SetRarity has
    // stretched it.
    RectTransform::Of(*Owner())->SetSize({width, height});
    return *this;
}

void RewardView::SetClaimed(bool isClaimed) { SetShown(_claimed, isClaimed); }
void RewardView::SetClaimable(bool isClaimable) { SetShown(_claimable, isClaimable); }
void RewardView::SetLocked(bool isLocked) { SetShown(_locked, isLocked); }

void RewardView::SetInteractable(bool isInteractable) {
    if (!_canvasGroup) return;
    _canvasGroup->SetInteractable(isInteractable);
    // Not just the controls are switched off: touches also pass through the view to what lies
    // behind.
    _canvasGroup->SetBlocksRaycasts(isInteractable);
}

void RewardView::Despawn() {
    // The service may be gone already, and then there is no provider to take the view back. After
    // this call the view belongs to the provider again, so callers should drop it.
    if (const auto items = BaseGameContext::TryGet<ItemService>()) items->RewardViewProvider().Release(this);
}

void LegacyRewardView::Initialize(const RewardData& reward, ItemView::OnSelect onSelect) {
    const Ref<ItemSO> item = reward.Item->Settings();
    // The rarity is that of the owned item, but the picture is the offer icon from its settings,
    // hence the overload that takes both.
    _itemView->Initialize(item, reward.Item->Rarity(), item->OfferIcon(), std::move(onSelect));
    SetAmount(Format(_amountFormating, NumberExtension::Format(reward.Amount)));
}

void LegacyRewardView::Initialize(const PendingReward& reward, ItemView::OnSelect onSelect) {
    // A pending reward carries just an id, so the item and its rarity come from the item service.
    const Ref<ItemSO> item = GetItemService()->Get(reward.Id);
    if (!_itemView) {
        Log::Error(Format("ItemView {0} not found", NameOf(reward.Id)), this);
        // Without an inner view the amount isn't written either.
        return;
    }
    _itemView->Initialize(item, item->Rarity, item->OfferIcon(), std::move(onSelect));
    SetAmount(Format(_amountFormating, NumberExtension::Format(reward.Amount, _decimals)));
}

void LegacyRewardView::SetAmount(const std::string& text) { Write(_amount, text); }
void LegacyRewardView::SetAmountActive(bool isActive) { SetShown(_amount, isActive); }

}  // namespace ombrik
