#pragma once

#include <functional>
#include <vector>

#include "framework/widgets/UIStatesComponent.h"

namespace ombrik {

class IPerk;
class Image;
class RectTransform;
class ScrollGrid;
class Sprite;
class StarsView;
class Text;

// Shows a perk, with as many stars as it has levels. What content leaves out isn't shown.
class PerkView : public Component {
    DESCRIBED_CLASS(PerkView, Component)

public:
    virtual void Initialize(const std::shared_ptr<IPerk>& perk);  // nothing happens without one
    void SetIcon(const Ref<Sprite>& icon);
    void SetTitle(const std::string& title);
    void SetDescription(const std::string& description);
    void SetStarsView(int level);

private:
    Ref<Image> _icon;
    Ref<Text> _title, _description;
    Ref<StarsView> _starsView;
};

// A perk that can be chosen.
class PerkSelectionView : public Component {
    DESCRIBED_CLASS(PerkSelectionView, Component)

public:
    using OnClick = std::function<void(const std::shared_ptr<IPerk>& perk, PerkSelectionView& view)>;

    void Initialize(std::shared_ptr<IPerk> perk, OnClick onClick);
    void Click();
    const std::shared_ptr<IPerk>& Perk() const { return _perk; }

private:
    Ref<PerkView> _view;
    std::shared_ptr<IPerk> _perk;
    OnClick _onClick;
};

DESCRIBED_ENUM(PerkSlotStates, LOCKED, EMPTY, FILLED, LOCKED_BUT_FILLED)

class PerkSlotView : public PerkView {
    DESCRIBED_CLASS(PerkSlotView, PerkView)

public:
    using OnClick = std::function<void(int slotIndex, PerkSlotView& view)>;

    void Initialize(int index, OnClick onClick);
    void Initialize(const std::shared_ptr<IPerk>& perk) override;
    void SetState(PerkSlotStates state);
    void Click();
    const std::shared_ptr<IPerk>& Perk() const { return _perk; }

private:
    OrderedMap<PerkSlotStates, UIState> _states;
    OnClick _onClick;
    int _slotIndex = 0;
    std::shared_ptr<IPerk> _perk;
};

// All perks that somebody has, in a long grid.
class PerkCollectionView : public Component {
    DESCRIBED_CLASS(PerkCollectionView, Component)

public:
    using PerksGetter = std::function<std::vector<std::shared_ptr<IPerk>>()>;

    void Initialize(PerksGetter perksGetter, PerkSelectionView::OnClick onPerkSelected);  // once
    void UpdateCollection();
    // Call this after a perk has joined the list, with its index. The cells glide to their new places.
    void AddPerk(int index);
    void RemovePerk(int index);
    void RemoveAndAdd(int removeIndex, int addIndex);
    std::shared_ptr<IPerk> GetPerk(int element) const;

private:
    Ref<PerkSelectionView> _perkViewPrefab;
    Ref<ScrollGrid> _scrollGrid;
    float _animationSpeed = 0.5f;
    PerksGetter _perksGetter;
};

// A picture on the reel of a PerkRandomWheelView.
class PerkIcon : public Component {
    DESCRIBED_CLASS(PerkIcon, Component)

public:
    void SetImage(const Ref<Sprite>& sprite);
    Ref<ombrik::RectTransform> RectTransform() const;

private:
    Ref<Image> _image;
};

}  // namespace ombrik
