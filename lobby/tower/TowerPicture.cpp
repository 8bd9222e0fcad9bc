/*
 * Shows the tower either as floors seen from near or as a sky with a chest, seen from afar.
 * ResetAnim and SetAsSky set up a still picture. The two scroll methods build a sequence that ends
 * in the sky, and Begin keeps it in _sequence, where KillAnim can stop it.
 */
#include "lobby/tower/TowerPicture.h"

#include <memory>

#include "platform/data/Describe.h"
#include "platform/motion/Animator.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

DESCRIBE(TowerPicture, _floors, _enemies, _foreground, _sky, _skyChest, _skyChestAnimator, _skyChestParticles,
         _closedChest, _openedChest, _mainTower, _startZoom, _unzoomDuration, _unzoomEase)

void TowerPicture::Show(bool floors, bool sky, bool chest) {
    for (const auto& floor : _floors) floor->Owner()->SetActive(floors);
    _enemies->SetActive(floors);
    _sky->Owner()->SetActive(sky);
    _skyChest->SetActive(chest);
}

void TowerPicture::ShowChest(bool isOpen) {
    _closedChest->SetActive(!isOpen);
    _openedChest->SetActive(isOpen);
}

void TowerPicture::KillAnim() { _sequence.Kill(); }

void TowerPicture::ResetAnim() {
    KillAnim();
    Show(true, false, false);
    ShowChest(false);
    _skyChestAnimator->SetEnabled(true);
    _mainTower->SetLocalScale({_startZoom, _startZoom, 1});
    _foreground->SetAlpha(0);
    // A scroll leaves the floors shifted and in another order, so each returns to its own place:
    // 478, 2784, 5090 and so on.
    for (std::size_t i = 0; i < _floors.size(); ++i)
        _floors[i]->SetAnchoredY(FLOORS_BASE_Y + FLOORS_STEP_Y * static_cast<float>(i));
}

void TowerPicture::SetAsSky() {
    KillAnim();
    Show(false, true, true);
    _mainTower->SetLocalScale({1, 1, 1});
    _sky->SetAnchoredY(SKY_END_Y);
    _skyChestParticles->SetActive(false);
    // Switched off before the open chest is set by hand; ResetAnim switches it on again.
    _skyChestAnimator->SetEnabled(false);
    ShowChest(true);
}

void TowerPicture::OpenChestAnim() { _skyChestAnimator->SetTrigger("Open"); }

// Stops the sequence before, so that two never move the same parts. The callbacks hold a plain
// `this`, hence the binding to this object.
Tween TowerPicture::Begin(const TweenSequence& sequence) {
    KillAnim();
    sequence.BindTo(Ref<Object>(this));
    return _sequence = sequence;
}

void TowerPicture::AddSkyPart(const TweenSequence& sequence) {
    sequence
        .AppendCallback([this] {
            Show(false, true, false);
            _sky->SetAnchoredY(SKY_START_Y);
        })
        .Append(Tween::AnchoredMove(_sky, Axis::Y, SKY_END_Y, 1))
        .Join(Tween::Scale(_mainTower, 1, _unzoomDuration).SetEase(_unzoomEase))
        .Join(Tween::DelayedCall(0.6f, [this] { _skyChest->SetActive(true); }));
}

Tween TowerPicture::ScrollSkyPart(std::function<void()> onOpened) {
    const TweenSequence sequence;
    AddSkyPart(sequence);
    sequence.AppendCallback([this] { OpenChestAnim(); })
        .AppendInterval(1)
        .AppendCallback(std::move(onOpened));
    return Begin(sequence);
}

Tween TowerPicture::ScrollEverything(std::function<void()> onComplete) {
    Show(true, false, false);
    _enemies->SetActive(false);  // the floor below them moves away
    const TweenSequence sequence;
    sequence
        .Append(Tween::Value(0, DEFAULT_SCROLL_DISTANCE, DEFAULT_SCROLL_DURATION,
                             [this, last = std::make_shared<float>(0)](float distance) {
                                 // The tween gives the whole distance so far, MoveFloors wants the
                                 // step: from 100 to 130 it is 30.
                                 MoveFloors(distance - std::exchange(*last, distance));
                             })
                    .SetEase(Ease::InQuad))
        .Insert(0.3f, Tween::Fade(_foreground, 1, 0.4f).SetEase(Ease::InQuad));
    // Begins after 1 second, when the floors stop. The foreground is opaque from 0.7 on and hides
    // the change to the sky.
    AddSkyPart(sequence);
    // Fades out when the top becomes visible.
    sequence.Insert(DEFAULT_SCROLL_DURATION, Tween::Fade(_foreground, 0, 0.4f).SetEase(Ease::InQuad));
    if (onComplete) sequence.AppendCallback(std::move(onComplete));
    return Begin(sequence);
}

void TowerPicture::MoveFloors(float distance) {
    // With three floors the loop is 6918: moved by 2400, the lowest goes from 478 to -1922, below
    // -1828, and returns at 4996, one step above the highest.
    const float loop = FLOORS_STEP_Y * static_cast<float>(_floors.size());
    for (const auto& floor : _floors) {
        float y = floor->AnchoredY() - distance;
        while (y < FLOORS_END_Y) y += loop;
        floor->SetAnchoredY(y);
    }
}

}  // namespace ombrik
