/*
 * Fills in the picture, name, colours and tap listener of an item, and builds a reward table's
 * line on top of that. Both Initialize overloads with a body here remember the item and end in
 * Show, which goes through the single setters. DropView hands its inner view a rarity and an icon
 * worked out from the drop's options, then writes the amount and the chance itself. Parts that the
 * content leaves out are skipped.
 */
#include "items/views/ItemView.h"

#include "common/localization/Localization.h"
#include "items/NumberExtension.h"
#include "items/rewards/RewardLook.h"
#include "items/rewards/RewardSO.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(ItemView, (_button, Optional), (_root, Optional), (_icon, Optional), (_background, Optional),
         _useRarityColorForBackground, _colorName, _nameFormating, (_name, Optional))
DESCRIBE(DropView, (_itemView, Optional), _localizeAmount, _amountFormating, _multipleAmountFormating,
         _amountDecimals, (_amount, Optional), _concatName, _dropRateFormating, _dropRateDecimals,
         (_dropRate, Optional))

void ItemView::OnCreated() {
    if (_button) _button->Clicked.Add(this, &ItemView::Select);
}

void ItemView::Initialize(const Ref<ombrik::ItemSO>& item, const Ref<RaritySO>& rarity,
                          const Ref<Sprite>& icon, OnSelect onSelect) {
    _item = item;
    // The name is looked up only if there is a label to write it on.
    Show(_name ? item->Name() : "", rarity, icon, std::move(onSelect));
}

void ItemView::Initialize(const Item& item, OnSelect onSelect) {
    _item = item.Settings();
    Show(_name ? item.Name() : "", item.Rarity(), item.Icon(), std::move(onSelect));
}

void ItemView::Show(const std::string& name, const Ref<RaritySO>& rarity, const Ref<Sprite>& icon,
                    OnSelect onSelect) {
    SetOnSelect(std::move(onSelect));
    SetIcon(icon);
    // Without a rarity the background keeps whatever colour it had, also when the view is filled
    // again.
    if (rarity && _useRarityColorForBackground) SetBackground(rarity->Colors.MeteorColor);
    SetName(rarity && _colorName ? rarity->ColorString(name) : name);
}

void ItemView::SetOnSelect(OnSelect onSelect) {
    _onSelect = std::move(onSelect);
    // Without a listener the button's graphic stops catching touches, so they reach whatever lies
    // behind it.
    if (_button) _button->TargetGraphic()->SetRaycastTarget(bool(_onSelect));
}

void ItemView::Select() {
    // The button stays connected from OnCreated on, so the listener may be empty here.
    if (_onSelect) _onSelect(*this);
}

void ItemView::SetIcon(const Ref<Sprite>& icon) {
    if (_icon) _icon->SetSprite(icon);
}
void ItemView::SetBackground(const Ref<Sprite>& sprite) {
    if (_background) _background->SetSprite(sprite);
}
void ItemView::SetBackground(Color color) {
    if (_background) _background->SetColor(color);
}
void ItemView::SetName(const std::string& name) {
    if (_name) _name->SetText(Format(_nameFormating, name));
}

void DropView::Initialize(const ItemDrop& drop, ItemView::OnSelect onSelect) {
    if (_itemView)
        _itemView->Initialize(drop.Item, RarityWith(drop.Options, drop.Item->Rarity),
                              IconWith(drop.Options, drop.Item->Icon), std::move(onSelect));
    if (_amount) _amount->SetText(AmountText(drop));
    if (_dropRate) {
        _dropRate->SetText(
            Format(_dropRateFormating, NumberExtension::Format(drop.Percentage, _dropRateDecimals)));
    }
}

std::string DropView::AmountText(const ItemDrop& drop) const {
    const DropRange range = drop.GetDropRange();
    // A drop of exactly 5 takes the single format; one from 2 to 5 takes the other, with 2 as {0}
    // and 5 as {1}. Both numbers are passed either way.
    const std::string& format = range.Min == range.Max ? _amountFormating : _multipleAmountFormating;
    const std::string text = Format(_localizeAmount ? Localization::GetTranslation(format) : format,
                                    NumberExtension::Format(range.Min, _amountDecimals),
                                    NumberExtension::Format(range.Max, _amountDecimals));
    // The name is added after the formatting, so a translated format has no say in where it
    // stands.
    return _concatName ? text + " " + drop.Item->Name() : text;
}

}  // namespace ombrik
