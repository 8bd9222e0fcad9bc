#pragma once

#include <string>

#include "framework/IBoardInput.h"
#include "framework/localization/TokenHandler.h"
#include "platform/core/Announcement.h"
#include "platform/data/Geometry.h"
#include "platform/scene/Component.h"

namespace ombrik {

class GearController;

// Follows the player's finger on the board. Pressing a gear shows what it does; between two fights he can
// also drag it.
class GearInputController : public Component, public IBoardInput {
    DESCRIBED_CLASS(GearInputController, Component)

public:
    static constexpr int Order = -100;  // a gear follows the finger in the frame in which the drag begins

    // Between these two the player wants to know more about a gear.
    Announcement<GearController&> OnGearHeld;
    Announcement<> OnGearReleased;
    Announcement<GearController&> OnGearPressed;
    Announcement<> OnGearPressEnded;

    // Ends a press, and a gear in the player's hand goes back. Until each token is unblocked, presses are
    // ignored and no peg takes a gear.
    bool BlockInput(const std::string& token) override;
    bool UnblockInput(const std::string& token) override;

    void OnFirstFrame() override;
    void Update() override;

private:
    void LockPegs();
    void Press();
    void Hold();
    void Release();
    bool TakeTap();
    void TellAboutPlace() const;
    void AnnounceHold();
    void EndHold();

    TokenHandler _tokenHandler{"GearInputController"};
    Vec2 _touchStartPosition;
    Ref<GearController> _pendingGear;  // pressed, but not dragged yet
    Ref<GearController> _draggedGear;  // the latest
    double _holdStartTime = 0;
    double _tappedUntil = 0;  // how long a tapped gear tells about itself; 0 if none was tapped
    bool _holdActive = false;
    float _holdDuration = 0;
    bool _showInfoPopupWhileDragged = true;
    float _startDragDistance = 15;
};

// Lies beside a gear, as its price does in the shop. Whoever presses it presses the gear that its parent holds.
class GearHandle : public Component {
    DESCRIBED_CLASS(GearHandle, Component)

public:
    Ref<GearController> Gear() const;
};

}  // namespace ombrik
