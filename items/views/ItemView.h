#pragma once

#include <functional>
#include <string>

#include "framework/widgets/ViewRoot.h"
#include "items/Item.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Button;
class Image;
class ItemDrop;
class Text;

// The picture and the name of an item. It can be tapped if it has a listener.
class ItemView : public Component, public IViewRoot {
    DESCRIBED_CLASS(ItemView, Component)

public:
    using OnSelect = std::function<void(ItemView&)>;

    void Initialize(const Ref<ombrik::ItemSO>& item, OnSelect onSelect = nullptr) {
        Initialize(item, item->Rarity, item->Icon, std::move(onSelect));
    }
    virtual void Initialize(const Ref<ombrik::ItemSO>& item, const Ref<RaritySO>& rarity,
                            const Ref<Sprite>& icon, OnSelect onSelect = nullptr);
    virtual void Initialize(const Item& item, OnSelect onSelect = nullptr);  // for an item that somebody owns
    virtual void Select();
    void SetOnSelect(OnSelect onSelect);  // it can be tapped while there is one

    void SetIcon(const Ref<Sprite>& icon);
    void SetBackground(const Ref<Sprite>& sprite);
    void SetBackground(Color color);
    void SetName(const std::string& name);

    const Ref<ombrik::ItemSO>& ItemSO() const { return _item; }  // the item that was shown last
    const Ref<ombrik::Button>& Button() const { return _button; }
    Ref<SceneObject> Root() const override { return _root ? _root : Owner(); }
    void OnCreated() override;

protected:
    const OnSelect& SelectCallback() const { return _onSelect; }

    // All may be null.
    Ref<SceneObject> _root;
    Ref<Image> _icon, _background;

private:
    void Show(const std::string& name, const Ref<RaritySO>& rarity, const Ref<Sprite>& icon,
              OnSelect onSelect);

    Ref<ombrik::Button> _button;  // this and the next may be null
    Ref<Text> _name;
    bool _useRarityColorForBackground = false;
    bool _colorName = false;
    std::string _nameFormating = "{0}";

    Ref<ombrik::ItemSO> _item;
    OnSelect _onSelect;
};

// A line of a table of rewards: an item, how much of it, and how likely it is.
class DropView : public Component, public IViewRoot {
    DESCRIBED_CLASS(DropView, Component)

public:
    void Initialize(const ItemDrop& drop, ItemView::OnSelect onSelect = nullptr);
    Ref<SceneObject> Root() const override { return _itemView->Root(); }
    const Ref<ombrik::ItemView>& ItemView() const { return _itemView; }

private:
    std::string AmountText(const ItemDrop& drop) const;

    Ref<ombrik::ItemView> _itemView;
    bool _localizeAmount = false;  // the formats are keys
    std::string _amountFormating = "{0}";
    std::string _multipleAmountFormating = "{0}-{1}";
    int _amountDecimals = 1;
    Ref<Text> _amount;  // this and the next text may be null
    bool _concatName = false;
    std::string _dropRateFormating = "{0}%";
    int _dropRateDecimals = 4;
    Ref<Text> _dropRate;
};

}  // namespace ombrik
