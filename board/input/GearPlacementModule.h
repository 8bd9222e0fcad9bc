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

// Moves a gear in the player's hand and back to its place, finds out what dropping it would do, and does it.
//
// If something else than letting go ends a drag, call SetSelected(false): the gear glides back, and nothing
// of the drag is left on the screen.
class GearPlacementModule : public AGearModule,
                            public IModuleUpdate,
                            public IModuleLateUpdate,
                            public IModuleDestroy {
public:
    static constexpr int DropLayer = 10;  // of the colliders of gears, and of all that they can be dropped on
    // How high above the finger a gear is held, to stay visible, and how smoothly it rises: 0 is at once.
    static inline float DragOffsetY = 0.6f, DragOffsetSmooth = 0;
    // The same on the present board: its gears may be smaller, and a place below would get them.
    static float HeightInHand();

    explicit GearPlacementModule(GearController& gear);

    Announcement<> onBeginDrag;
    Announcement<PlacementResult, Ref<GearPeg>> onDrag;  // when the result has changed, and at the end
    Announcement<> onEndDrag;
    // Whether the gear was picked up. False when it was let go, and when it can't be picked up.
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
    PlacementResult LastResult() const { return _lastResult; }  // of a drop at the present place

    Vec2 RestingPosition() const { return _restingPosition; }
    void SetRestingPosition(Vec2 position) { _restingPosition = position; }
    Vec2 TargetPosition() const { return _targetPosition; }  // to which the gear is moving
    void SetTargetPosition(Vec2 position) { _targetPosition = position; }
    // While the gear rests it follows this object, which is a part of its holder; null for none.
    void SetTrackingTransform(Ref<SceneObject> transform);
    void JumpToPosition();
    // Keep the gear where it is: for some seconds, or until this is switched off again.
    void SetDelayMotion(float seconds) { _delayMotion = seconds; }
    void SetDisableAutoMotion(bool isDisabled) { _disableAutoMotion = isDisabled; }
    void CopyPlacementTo(GearPlacementModule& other) const;

    void Tick() override;
    void LateTick() override;
    void OnModuleDestroy() override { SetSelected(false); }

private:
    void Refuse() const;
    void SayWhyRefused(const Drop& drop) const;
    Vec2 HandPosition() const;
    // Some players aim with the gear, others with the finger below it. So the gear is dropped between both.
    Vec2 AimPosition() const;
    void MoveTo(Vec2 position, float speed);
    Drop DropOnGear(const Ref<GearController>& other) const;
    Drop DropOnPeg(const Ref<GearPeg>& peg) const;
    bool CanSwapWith(const GearController& other) const;
    void MarkPeg(const Drop& drop);
    void Forecast(PlacementResult drop, const Ref<GearPeg>& peg) const;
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
