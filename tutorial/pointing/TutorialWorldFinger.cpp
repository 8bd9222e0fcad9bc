/*
 * Moves a finger over the board between two places, which are stored as functions rather than
 * points and are evaluated again in each LateUpdate, so the finger stays right while camera or
 * screen change. A single place is a movement whose start and end are equal. A glow that marks a
 * peg is handled apart from the finger.
 */
#include "tutorial/pointing/TutorialWorldFinger.h"

#include "board/grid/GearPeg.h"
#include "platform/data/Describe.h"
#include "platform/draw/Camera.h"
#include "platform/draw/Display.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Canvas.h"
#include "tutorial/pointing/Fingertip.h"

namespace ombrik {

DESCRIBE(TutorialWorldFinger, _root, _screenOffset, _dragSeconds, _targetGlowPrefab, (_camera, Optional))

TutorialWorldFinger::Place TutorialWorldFinger::OnScreen(Vec3 world) const {
    return [this, world] {
        const auto camera = _camera ? _camera : Camera::Main();
        const Vec2 place = Vec2::Of(camera ? camera->WorldToScreen(world) : _root->Position());
        return place + _screenOffset * Owner()->GetComponentInParent<Canvas>()->ScaleFactor();
    };
}

void TutorialWorldFinger::Show(Place start, Place end) {
    // An old sweep would go on writing _way. Put is called at once, so that the finger doesn't
    // appear at its former place first.
    _dragTween.Kill();
    _start = std::move(start);
    _end = std::move(end);
    _way = 0;
    _root->SetActive(true);
    Put();
}

void TutorialWorldFinger::ShowAt(const Ref<GearPeg>& cell) {
    const Place place = OnScreen(cell->RestingPosition());
    Show(place, place);
    UpdateGlow(*cell);
}

void TutorialWorldFinger::ShowDrag(Vec3 worldStart, const Ref<GearPeg>& cell) {
    Sweep(OnScreen(worldStart), OnScreen(cell->RestingPosition()));
    UpdateGlow(*cell);
}

void TutorialWorldFinger::Sweep(Vec2 screenStart, Vec2 screenEnd) {
    const auto place = [](Vec2 point) {  // relative, so that it also fits after the device is turned
        // At 270 on a screen 1080 wide the part is 0.25, which gives 480 once the screen is 1920
        // wide.
        const Vec2 part{point.X / Display::Size().X, point.Y / Display::Size().Y};
        return [part] { return Vec2{part.X * Display::Size().X, part.Y * Display::Size().Y}; };
    };
    Sweep(place(screenStart), place(screenEnd));
}

void TutorialWorldFinger::Sweep(Place start, Place end) {
    Show(std::move(start), std::move(end));
    // Has to follow Show, which kills the running tween and sets _way to 0.
    _dragTween = Tween::Value(0, 1, _dragSeconds, [this](float way) { _way = way; });
    _dragTween.SetEase(Ease::InOutSine).SetLoops(-1).SetRealTime().BindTo(Ref<Object>(this));
}

void TutorialWorldFinger::UpdateGlow(const GearPeg& cell) {
    if (cell.GearDisplay())
        HideTargetGlow();
    else
        ShowTargetGlow(cell.RestingPosition());
}

void TutorialWorldFinger::ShowTargetCue(const Ref<GearPeg>& cell) {
    _dragTween.Kill();
    _root->SetActive(false);
    ShowTargetGlow(cell->RestingPosition());
}

void TutorialWorldFinger::ShowTargetGlow(Vec3 worldPosition) {
    if (!_targetGlowPrefab) return;
    if (!_targetGlow) _targetGlow = Instantiate(_targetGlowPrefab);
    // The depth stays that of the prefab; only X and Y come from the peg.
    _targetGlow->SetPosition({worldPosition.X, worldPosition.Y, _targetGlowPrefab->Position().Z});
    _targetGlow->SetActive(true);
}

void TutorialWorldFinger::HideTargetGlow() {
    if (_targetGlow) _targetGlow->SetActive(false);
}

void TutorialWorldFinger::Hide() {
    _dragTween.Kill();
    _root->SetActive(false);
    HideTargetGlow();
}

bool TutorialWorldFinger::IsShown() const { return _root->IsActiveInHierarchy(); }

void TutorialWorldFinger::LateUpdate() {
    // _start and _end are empty until the first Show, and calling an empty std::function throws,
    // so _root has to be inactive until then.
    if (_root->IsActive()) Put();
}

void TutorialWorldFinger::Put() const { LayFinger(*_root, Lerp(_start(), _end(), _way), {}); }

void TutorialWorldFinger::OnDestroyed() { Destroy(_targetGlow); }

}  // namespace ombrik
