/*
 * Builds a shelf of free gears for developers, with a row for each kind and a slot for each merge
 * tier shown. The shelf creates the rows, a row its slots, and a slot its gear, which is replaced
 * as soon as it is taken away. Slots belong to the interface while gears are world objects, so
 * each slot moves a holder object in the world that its gear follows. Init can run repeatedly and
 * therefore starts by clearing what an earlier run built.
 */
#include "debug/tools/GearShopCheat.h"

#include <algorithm>

#include "board/gear/GearController.h"
#include "board/input/GearPlacementModule.h"
#include "board/modules/GearMergeModule.h"
#include "board/modules/GearPurchaseModule.h"
#include "framework/BaseGameContext.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/GearService.h"
#include "platform/data/Describe.h"
#include "platform/draw/Camera.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/ScrollRect.h"
#include "platform/ui/controls/Toggle.h"
#include "sdk_bridge/AccessProcess.h"

namespace ombrik {

DESCRIBE(GearSlotCheat)
DESCRIBE(GearTierRowCheat, _slotPrefab)
DESCRIBE(GearShopCheat, _button, _root, _openPosition, _openExpandedPosition, _closePosition, _rowPrefab,
         _scrollRect, _expandToggle)

// One gear

void GearSlotCheat::Initialize(const Ref<ScriptableGear>& settings, const Ref<SceneObject>& gearsHolder,
                               const Ref<SceneObject>& parent, int tier, const Ref<RectTransform>& window) {
    _targetRestingPosition = SceneObject::Create("gearSlotHolder", gearsHolder);
    _window = window;
    UpdateTargetPosition();
    Settings = settings;
    _tier = tier;
    SpawnGear(parent);
}

void GearSlotCheat::SpawnGear(const Ref<SceneObject>& parent) {
    const auto gear = Settings->InstantiateGear(parent);
    gear->MergeModule().InitializeMergeTier(_tier);
    gear->PurchaseModule().SetCost(0);
    // Gear is set only in AddGear, and the row reads it right after the slot's Initialize, so
    // AddGear must have been called by the end of this method.
    gear->SetCurrentGearHolder(this);
    gear->PlacementModule().JumpToPosition();
}

void GearSlotCheat::AddGear(GearController& gear) {
    Gear = &gear;
    GearPlacementModule& placement = gear.PlacementModule();
    placement.SetRestingPosition(Vec2::Of(_targetRestingPosition->Position()));
    placement.SetTrackingTransform(_targetRestingPosition);
    placement.JumpToPosition();
}

void GearSlotCheat::RemoveGear(GearController& gear) {
    // A gear that this slot no longer holds must not empty it or bring in another one.
    if (Gear != &gear) return;
    // Detached so that it doesn't go down with the shelf's own parent object when the shelf is
    // cleared.
    if (!gear.Destroyed()) gear.Owner()->SetParent(nullptr);
    gear.PlacementModule().SetTrackingTransform(nullptr);
    Gear = nullptr;
    const auto scene = Owner()->GetScene();
    // No replacement is made while the scene is unloading or the slot is going away, as it would
    // be left behind.
    const bool isOpen = scene && scene->IsLoaded() && _targetRestingPosition;
    if (isOpen && !_isBeingDestroyed) SpawnGear(nullptr);
}

void GearSlotCheat::UpdateTargetPosition() const {
    constexpr float depth = 10;
    constexpr Vec3 outOfSight{0, -1000, 0};
    const Vec3 place = Owner()->Position();
    // The slot's position is used as a screen point. At (300, 500) inside the window the holder
    // goes to the world point 10 in front of the camera there; outside the window it goes to (0,
    // -1000, 0), since the list can't clip world objects.
    const bool isSeen = _window->ContainsScreenPoint({place.X, place.Y});
    _targetRestingPosition->SetPosition(isSeen ? Camera::Main()->ScreenToWorld({place.X, place.Y, depth})
                                               : outOfSight);
}

// Repeated each frame because the slots move when the list scrolls or the shelf slides.
void GearSlotCheat::LateUpdate() {
    if (_targetRestingPosition) UpdateTargetPosition();
}

void GearSlotCheat::OnDestroyed() {
    // Must be set before the gear is destroyed, because its removal may come back to RemoveGear,
    // which would otherwise spawn a new one.
    _isBeingDestroyed = true;
    if (_targetRestingPosition) Destroy(_targetRestingPosition);
    if (Gear) Destroy(Gear->Owner());
}

// One kind

void GearTierRowCheat::Initialize(const Ref<ScriptableGear>& gear, const Ref<SceneObject>& gearHolder,
                                  const Ref<SceneObject>& gearsParent, const Ref<RectTransform>& window) {
    _gear = gear;
    _gearHolder = gearHolder;
    _gearsParent = gearsParent;
    _window = window;
    // The first tile's gear is asked for the tiers, so that tile has to exist first. It is kept
    // for as long as the row lives.
    _availableTiers = SpawnTile(1)->Gear->MergeModule().GetAvailableTiers();
}

Ref<GearSlotCheat> GearTierRowCheat::SpawnTile(int tier) {
    _tiles.push_back(Instantiate(_slotPrefab, Owner()));
    _tiles.back()->Initialize(_gear, _gearHolder, _gearsParent, tier, _window);
    return _tiles.back();
}

void GearTierRowCheat::SetExpanded(bool isExpanded) {
    // Shrinks to the first tile in either case, so expanding twice adds no duplicates. With the
    // tiers 1, 2 and 3, expanding then adds tiles for 2 and 3; entry 0 is skipped as the tile
    // already there.
    while (_tiles.size() > 1) {
        Destroy(_tiles.back()->Owner());
        _tiles.pop_back();
    }
    if (!isExpanded) return;
    for (std::size_t i = 1; i < _availableTiers.size(); ++i) SpawnTile(_availableTiers[i]);
}

// The shelf

void GearShopCheat::OnFirstFrame() {
    if (AccessProcess::IsGranted()) Init();
    GetLogger().LogWarning("GearShopCheat", "The gears of the shelf are always initialised in the scene.");
    AccessProcess::InstantiateAccessButton().Add(this, &GearShopCheat::Init);
}

// Called each time access is granted.
void GearShopCheat::Init() {
    Clear();
    SpawnGears();
    _opened = _expanded = false;
    _root->SetAnchoredPosition(_closePosition);
    _button->Clicked.Add(this, &GearShopCheat::OnOpenScroll);
    _expandToggle->SetIsOnWithoutNotify(false);
    _expandToggle->ValueChanged.Add(this, &GearShopCheat::OnExpandToggleChanged);
}

void GearShopCheat::Clear() {
    // Init adds its handlers again, and two of them would open and close the shelf with one press.
    _button->Clicked.RemoveAll();
    _expandToggle->ValueChanged.RemoveAll();
    for (const auto& row : std::exchange(_rows, {})) {
        if (row) Destroy(row->Owner());
    }
    for (auto* holder : {&_gearHolder, &_gearsParent}) {
        if (*holder) Destroy(std::exchange(*holder, nullptr));
    }
}

void GearShopCheat::SpawnGears() {
    _gearHolder = SceneObject::Create("CHEAT-GEAR");
    _gearsParent = SceneObject::Create("CHEAT-GEARS-PARENT");
    const auto gears = GetGearService();
    const auto& core = gears->CoreGear();
    for (const auto& gear : gears->GearSettings) {
        const bool isCore = std::ranges::find(core, gear) != core.end();
        if (!isCore && !(gear->Rarity && gear->HasGearController())) continue;
        // The entry comes before the exclusion test, so an excluded gear leaves a null in its
        // place: with the second of three excluded, the rows are row, null, row. Loops over the
        // rows must check for that.
        _rows.emplace_back();
        if (gear->ExcludeFromCheats) continue;
        _rows.back() = Instantiate(_rowPrefab, _scrollRect->Content()->Owner());
        _rows.back()->Initialize(gear, _gearHolder, _gearsParent, _scrollRect->Viewport());
    }
}

void GearShopCheat::OnOpenScroll() {
    _opened = !_opened;
    AnimateToPosition();
}

void GearShopCheat::OnExpandToggleChanged(bool isExpanded) {
    _expanded = isExpanded;
    for (const auto& row : _rows) {
        if (row) row->SetExpanded(isExpanded);
    }
    AnimateToPosition();
}

void GearShopCheat::AnimateToPosition() {
    // A slide still under way jumps to its end, so two never pull at the shelf together. Real time
    // keeps it moving while the game is paused.
    Tween::CompleteAll(_root);
    Tween::AnchoredMove(_root, GetPosition(), 0.25f).SetEase(Ease::Linear).SetRealTime();
}

Vec2 GearShopCheat::GetPosition() const {
    // While closed, the toggle changes the rows but not the place of the shelf.
    return !_opened ? _closePosition : _expanded ? _openExpandedPosition : _openPosition;
}

void GearShopCheat::OnDestroyed() {
    // The two holder objects were created without a parent, so they wouldn't go with the shelf by
    // themselves.
    if (!Engine::IsQuitting()) Clear();
}

}  // namespace ombrik
