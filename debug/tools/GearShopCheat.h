#pragma once

#include <vector>

#include "board/gear/IGearHolder.h"
#include "platform/scene/Component.h"
#include "platform/ui/PointerEvents.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

class Button;
class ScriptableGear;
class ScrollRect;
class Toggle;

// A shelf of all gears, for developers: a gear that is dragged from it onto the board is free, and a new one
// takes its place. The gears are objects of the world, which lie behind the slots of the shelf.

// One gear at one merge tier.
class GearSlotCheat : public Component, public IGearHolder, public IDragHandler {
    DESCRIBED_CLASS(GearSlotCheat, Component)

public:
    // The gears rest below `gearsHolder`; the first one is created below `parent`. Outside of `window` gears are hidden.
    void Initialize(const Ref<ScriptableGear>& settings, const Ref<SceneObject>& gearsHolder,
                    const Ref<SceneObject>& parent, int tier, const Ref<RectTransform>& window);
    Ref<GearController> Gear;
    Ref<ScriptableGear> Settings;

    Ref<SceneObject> HolderObject() const override { return Owner(); }
    float DefaultRotation() const override { return 0; }
    float ScaleMultiplier() const override { return 0.5f; }
    bool CanBeUsedInSwaps() const override { return false; }
    void RemoveGear(GearController& gear) override;
    void AddGear(GearController& gear) override;

    void OnDrag(const PointerEvent&) override {}  // keeps the list from scrolling
    void LateUpdate() override;
    void OnDestroyed() override;

private:
    void SpawnGear(const Ref<SceneObject>& parent);
    void UpdateTargetPosition() const;

    Ref<SceneObject> _targetRestingPosition;
    Ref<RectTransform> _window;
    int _tier = 1;
    bool _isBeingDestroyed = false;
};

// The row of one gear: its first tier, and the others while the shelf is expanded.
class GearTierRowCheat : public Component {
    DESCRIBED_CLASS(GearTierRowCheat, Component)

public:
    void Initialize(const Ref<ScriptableGear>& gear, const Ref<SceneObject>& gearHolder,
                    const Ref<SceneObject>& gearsParent, const Ref<RectTransform>& window);
    void SetExpanded(bool isExpanded);
    const std::vector<Ref<GearSlotCheat>>& Tiles() const { return _tiles; }

private:
    Ref<GearSlotCheat> SpawnTile(int tier);

    Ref<GearSlotCheat> _slotPrefab;
    std::vector<Ref<GearSlotCheat>> _tiles;
    Ref<ScriptableGear> _gear;
    Ref<SceneObject> _gearHolder, _gearsParent;
    Ref<RectTransform> _window;
    std::vector<int> _availableTiers;
};

// The shelf itself, which slides in from the side.
class GearShopCheat : public Component {
    DESCRIBED_CLASS(GearShopCheat, Component)

public:
    // Null for gears that the shelf leaves out.
    const std::vector<Ref<GearTierRowCheat>>& Rows() const { return _rows; }
    void OnOpenScroll();
    void OnExpandToggleChanged(bool isExpanded);

    void OnFirstFrame() override;
    void OnDestroyed() override;

private:
    void Init();
    void Clear();
    void SpawnGears();
    void AnimateToPosition();
    Vec2 GetPosition() const;

    Ref<Button> _button;
    Ref<RectTransform> _root;
    Vec2 _openPosition, _openExpandedPosition, _closePosition;
    Ref<GearTierRowCheat> _rowPrefab;
    Ref<ScrollRect> _scrollRect;
    Ref<Toggle> _expandToggle;
    std::vector<Ref<GearTierRowCheat>> _rows;
    Ref<SceneObject> _gearHolder, _gearsParent;
    bool _opened = false, _expanded = false;
};

}  // namespace ombrik
