#pragma once

#include <optional>
#include <utility>

#include "board/gear/AGearModule.h"
#include "platform/core/Announcement.h"
#include "platform/data/Enumeration.h"
#include "platform/data/Geometry.h"

namespace ombrik {

class GearDeadzone;
class GearPeg;
class GearSellingController;
class GearStoreSlot;
class SceneObject;

// What dropping a gear somewhere does.
DESCRIBED_ENUM(PlacementResult, Error, Place, Swap, Merge, Sell)

// Moves a gear: in the player's hand, and back to where it rests. Judges what dropping it would do, and does it.
//
// Whatever ends a drag in another way than letting go ends in SetSelected(false): the gear glides home, and nothing of the
// drag is left on the screen.
class GearPlacementModule : public AGearModule,
                            public IModuleUpdate,
                            public IModuleLateUpdate,
                            public IModuleDestroy {
public:
    static constexpr int DropLayer = 10;  // of the colliders of gears, and of all that they can be dropped on
    // How high above the pointer a gear is held, so that the finger doesn't hide it, and how fast it gets there: 0 is at once.
    static inline float DragOffsetY = 0.6f, DragOffsetSmooth = 0;

    explicit GearPlacementModule(GearController& gear);

    Announcement<> onBeginDrag;
    Announcement<PlacementResult, Ref<GearPeg>> onDrag;  // when what is under it has changed, and at the end
    Announcement<> onEndDrag;
    // It was picked up or let go; also false when it refuses to be picked up.
    Announcement<GearController&, bool> OnSelectionStatusChanged;

    bool Selected() const { return _selected; }  // it is in the player's hand
    void SetSelected(bool selected);
    void OnBeginDrag();
    void OnDrag();
    void OnEndDrag();

    struct Drop {
        PlacementResult Result = PlacementResult::Error;
        Ref<GearController> Gear;  // to swap or merge with
        Ref<GearPeg> Peg;
        Ref<GearDeadzone> Deadzone;
        Ref<GearSellingController> SellingController;

        Ref<GearPeg> Cell() const;  // under the gear, or null
    };
    Drop GetPlacementResult(Vec2 position) const;
    PlacementResult LastResult() const { return _lastResult; }  // where it is held now

    Vec2 RestingPosition() const { return _restingPosition; }
    void SetRestingPosition(Vec2 position) { _restingPosition = position; }
    Vec2 TargetPosition() const { return _targetPosition; }  // where the hand takes it
    void SetTargetPosition(Vec2 position) { _targetPosition = position; }
    // The point of the holder that the gear follows; null for none.
    void SetTrackingTransform(Ref<SceneObject> transform);
    void JumpToPosition();
    // It stays where it is, for so many seconds or until it is switched on again.
    void SetDelayMotion(float seconds) { _delayMotion = seconds; }
    void SetDisableAutoMotion(bool isDisabled) { _disableAutoMotion = isDisabled; }
    void CopyPlacementTo(GearPlacementModule& other) const;

    void Tick() override;
    void LateTick() override;
    void OnModuleDestroy() override { SetSelected(false); }

private:
    void Refuse() const;
    Vec2 HandPosition() const;
    // Some players aim with the gear, others with the finger below it: what lies between both decides where it is dropped.
    Vec2 AimPosition() const;
    void MoveTo(Vec2 position, float speed);
    Drop DropOnGear(const Ref<GearController>& other) const;
    Drop DropOnPeg(const Ref<GearPeg>& peg) const;
    bool CanSwapWith(const GearController& other) const;
    void MarkPeg(const Drop& drop);
    void Act(const Drop& drop);
    void PutDown(const Drop& drop);
    void SwapWith(GearController& other);
    void LetChainNod() const;
    void StopFeedback();
    void CloseSellZone();
    void FadeOtherOffers();
    void RestoreShopSlotFadeIfNeeded();
    void ReplaceToStoreSlot(const GearStoreSlot& slot);

    bool _selected = false;
    PlacementResult _lastResult{};
    Ref<GearPeg> _markedPeg;
    std::optional<std::pair<PlacementResult, Ref<GearPeg>>> _lastReport;
    float _currentAppliedOffsetY = 0;
    double _timeOfHoldStart = 0;
    bool _shopSlotsFadedOnDrag = false;
    Vec2 _restingPosition;
    Vec2 _targetPosition;
    Ref<SceneObject> _trackingTransform;
    Vec3 _lastCheckedPosition;
    float _delayMotion = 0;
    bool _disableAutoMotion = false;
    bool _isOnItsWay = false;  // let go, and not at rest yet
};

}  // namespace ombrik
