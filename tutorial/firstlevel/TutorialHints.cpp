/*
 * Shows the player where to drag a gear or where to point. The drag hint is a routine that asks
 * for the current gear in each frame, keeps a glowing cue for it if wanted, and shows the finger's
 * gesture once the screen has been left alone long enough. The cue listens to the board: at rest
 * the gear pulses and glows, and while it is dragged the target is marked instead. Cue and routine
 * share one world finger, and both hide it when they end.
 */
#include "tutorial/firstlevel/TutorialHints.h"

#include <cmath>

#include "board/gear/GearController.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/input/GearPlacementModule.h"
#include "board/modules/GearVisualModule.h"
#include "board/pieces/PassingHint.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/input/Input.h"
#include "platform/scene/SceneObject.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/firstlevel/TutorialBoardLock.h"
#include "tutorial/pointing/TutorialWorldFinger.h"

namespace ombrik::FTUE {

DESCRIBE(TutorialGearCue)
DESCRIBE(TutorialDragHint, _hideFinger, _idleSeconds, _highlight)
DESCRIBE(TutorialFingerHint, _fingerType, _offset, _rotation, _scale)

// Cue

namespace {

// Adds a copy of the pulsing glow that marks possible partners of a merge.
Ref<SceneObject> Highlight(const Ref<GearController>& gear) {
    const auto effect = gear ? gear->baseReferenceContainer->MergeHighlightVFX : nullptr;
    if (!effect) return nullptr;
    const auto copy = Instantiate(effect, effect->Parent());
    copy->SetLocalPosition(effect->LocalPosition());
    copy->SetLocalRotation(effect->LocalRotation());
    copy->SetLocalScale(effect->LocalScale());
    copy->SetActive(true);
    for (const auto& picture : copy->GetComponentsInChildren<SpriteRenderer>(true)) {
        // Read before it is cleared, since it is the goal of the fade: a picture with alpha 0.8
        // goes from 0 to 0.8 in 0.45 seconds and back in the next 0.45.
        const float alpha = picture->Alpha();
        picture->SetAlpha(0);
        Tween::Fade(picture, alpha, TutorialGearCue::CUE_SECONDS)
            .SetLoops(-1, LoopType::Yoyo)
            .SetRealTime()
            .BindTo(copy);
    }
    return copy;
}

void Remove(Ref<SceneObject>& highlight) {
    if (highlight) Destroy(highlight);
    highlight = nullptr;
}

// Does nothing while the gear is being animated or dragged.
Tween Pulse(GearController& gear) {
    GearVisualModule& visuals = gear.VisualModule();
    const auto& root = gear.baseReferenceContainer->ScalerRoot;
    const float rest = visuals.TargetScale();
    // With a rest scale of 1, a width of 1.01 counts as settled and 1.05 doesn't. The empty tween
    // returned then makes Update try again in the next frame.
    const bool isAtRest =
        root && std::abs(root->LocalScale().X - rest) < TutorialGearCue::PULSE_SETTLE_TOLERANCE;
    if (!isAtRest || visuals.ScaleEffect().IsActive() || gear.PlacementModule().Selected()) return Tween();
    // Removes the tolerated difference, as the loop swings between this start and its goal: from
    // 0.8 to 0.92 for a rest scale of 0.8.
    root->SetLocalScale({rest, rest, rest});
    const Tween pulse = Tween::Scale(root, rest * TutorialGearCue::PULSE_SCALE, TutorialGearCue::CUE_SECONDS);
    pulse.SetEase(Ease::InOutSine).SetLoops(-1, LoopType::Yoyo).SetRealTime().BindTo(gear.Owner());
    visuals.SetScaleEffect(pulse);
    return pulse;
}

}  // namespace

TutorialGearCue::TutorialGearCue(Ref<TutorialWorldFinger> finger, Ref<GearController> grabbed,
                                 Ref<GearPeg> target)
    : _finger(finger), _grabbed(grabbed), _target(target), _grabbedHighlight(Highlight(grabbed)) {
    GearGridController::Instance()->OnAnyGearDragStateChanged.Add(this, &TutorialGearCue::DragStateChanged);
}

TutorialGearCue::~TutorialGearCue() {
    _pulse.Kill();
    Remove(_grabbedHighlight);
    Remove(_targetHighlight);
    if (_finger) _finger->Hide();
}

void TutorialGearCue::Update() {
    if (!_holding && _grabbed && !_pulse.IsActive()) _pulse = Pulse(*_grabbed);
}

void TutorialGearCue::DragStateChanged(GearController& gear, bool isDragged) {
    if (_grabbed != &gear) return;
    // Update starts no pulse while this is set. After the drop it does so again as soon as the
    // gear has settled.
    _holding = isDragged;
    if (_grabbedHighlight) _grabbedHighlight->SetActive(!isDragged);
    _pulse.Kill();
    ShowTarget(isDragged);
}

void TutorialGearCue::ShowTarget(bool isShown) {
    // Clears the old mark first, so there is at most one. A target with a gear glows like a merge
    // partner, an empty peg gets the finger's cue.
    Remove(_targetHighlight);
    _finger->Hide();
    if (!isShown || !_target) return;
    if (_target->GearDisplay())
        _targetHighlight = Highlight(_target->GearDisplay());
    else
        _finger->ShowTargetCue(_target);
}

// Drag

Routine TutorialDragHint::Run(Ref<TutorialSystem> system, std::function<Ref<GearController>()> gear,
                              Ref<GearPeg> target, std::function<bool()> isDone) {
    const auto finger = system->UI()->WorldFinger();
    std::unique_ptr<TutorialGearCue> cue;
    Ref<GearController> grabbed;
    Vec3 start;
    double idle = 0;
    while (!isDone()) {
        // A missing gear also leads in here in each frame, which keeps the finger hidden until
        // there is one.
        if (const auto current = gear(); current != grabbed || !current) {
            grabbed = current;
            cue =
                _highlight && grabbed ? std::make_unique<TutorialGearCue>(finger, grabbed, target) : nullptr;
            finger->Hide();
        }
        if (cue) cue->Update();
        if (!_hideFinger && grabbed && target) {
            const bool isTouching = !Input::Touches().empty() || Input::IsPointerHeld();
            // With _idleSeconds at 3, a touch after 2 seconds starts the count from 0 again.
            idle = isTouching ? 0 : idle + Clock::DeltaTime();
            if (isTouching && finger->IsShown() && _idleSeconds > 0) finger->Hide();
            // If the screen is turned, the shop moves.
            const bool hasMoved = Distance(grabbed->Position(), start) > 0.3f;
            if (!isTouching && idle >= _idleSeconds && (!finger->IsShown() || hasMoved)) {
                // Kept to notice a shift: 0.2 units leave the gesture running, 0.5 start it anew
                // from the new place.
                start = grabbed->Position();
                finger->ShowDrag(start, target);
            }
        }
        co_await wait::NextFrame();
    }
    cue.reset();
    finger->Hide();
    // The temporary lock has locked nothing and just supplies the text by which the hint is
    // withdrawn.
    PassingHint::Withdraw(TutorialBoardLock().WhyClosed());  // the player has followed it
}

void TutorialFingerHint::Show(TutorialSystem& system, const Ref<SceneObject>& target) const {
    system.UI()->ShowFinger(Look(), target);
}

}  // namespace ombrik::FTUE
