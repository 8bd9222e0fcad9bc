#pragma once

#include "board/gear/AGearModule.h"
#include "platform/core/Event.h"
#include "platform/data/Geometry.h"

namespace ombrik {

class SceneObject;

// Brings a gear to where it rests.
class GearPlacementModule : public AGearModule, public IModuleUpdate {
public:
    explicit GearPlacementModule(GearController& gear) : AGearModule(gear) {}

    Event<GearController&, bool> OnSelectionStatusChanged;

    bool Selected() const { return _selected; }  // it is in the player's hand
    void SetSelected(bool selected);

    Vec2 RestingPosition() const { return _restingPosition; }
    void SetRestingPosition(Vec2 position) { _restingPosition = position; }
    // The point of the holder that the gear follows; null for none.
    void SetTrackingTransform(Ref<SceneObject> transform) { _trackingTransform = transform; }
    void JumpToPosition();

    void Tick() override;

private:
    bool _selected = false;
    Vec2 _restingPosition;
    Ref<SceneObject> _trackingTransform;
};

}  // namespace ombrik
