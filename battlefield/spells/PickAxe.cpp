/*
 * Sends a pickaxe to a stone gear on the board and mines it, or leaves the object to another
 * component. OnCreated makes that choice, LateUpdate flies to the stone and starts the animation,
 * OnSlice does the mining and AnimationCompleted removes the object.
 */
#include "board/grid/GearGridController.h"
#include "board/pieces/SpecialSpellGears.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/motion/Animator.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

// Mines a stone gear of the board. Without one it is the sword that lies ready on the same object.
class SpellPickAxeController : public Component {
    DESCRIBED_CLASS(SpellPickAxeController, Component)

public:
    void OnCreated() override {
        if (const auto board = GearGridController::Instance()) {
            board->ForEachGear([this](GearController& gear) {
                auto* stone = gear.As<GearStoneController>();
                // The last condition keeps the first stone that has something left to mine; later
                // ones are passed over.
                if (stone && stone->NumMineRemaining() > 0 && !_targetMineGear) _targetMineGear = stone;
            });
        }
        _sliceController->SetEnabled(!_targetMineGear);
        // Removes just this component, since the object is still needed by _sliceController, which
        // was enabled above.
        if (!_targetMineGear) Destroy(this);
    }
    void OnFirstFrame() override { _startingPosition = Owner()->Position(); }
    void LateUpdate() override {
        if (!_targetMineGear) return Destroy(Owner());
        // Worked out anew each frame, so the pickaxe follows a stone that moves.
        const Vec3 goal = _targetMineGear->Position() + Vec3{_offset.X, _offset.Y, 0};
        const Vec3 place = _startingPosition + (goal - _startingPosition) * Clamp01(_currentLerp);
        Owner()->SetPosition({place.X, place.Y, 0});
        // Covers a share of the remaining way, fast at first and then slower. At 60 frames a
        // second the share is 0.067, giving 0.067, then 0.129, and about 67 frames to 0.99. That
        // limit is needed because such steps approach 1 without reaching it.
        _currentLerp += (1 - _currentLerp) * Clamp01(static_cast<float>(4 * Clock::DeltaTime()));
        if (_isMining || _currentLerp < 0.99f) return;
        _isMining = true;
        Owner()->GetComponent<Animator>()->SetTrigger("Slice");
    }
    void OnSlice() {
        // The stone can have gone between the start of the animation and the strike.
        if (_targetMineGear) _targetMineGear->MineThis();
    }
    void AnimationCompleted() { Destroy(Owner()); }

private:
    Ref<Component> _sliceController;
    Vec2 _offset{0.3f, 0.5f};
    Ref<GearStoneController> _targetMineGear;
    Vec3 _startingPosition;
    float _currentLerp = 0;
    bool _isMining = false;
};
DESCRIBE(SpellPickAxeController, _sliceController, _offset, OnSlice, AnimationCompleted)

}  // namespace ombrik
