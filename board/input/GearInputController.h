#pragma once

#include <string>

#include "framework/IBoardInput.h"
#include "framework/localization/TokenHandler.h"
#include "platform/core/Announcement.h"
#include "platform/data/Geometry.h"
#include "platform/scene/Component.h"

namespace ombrik {

class GearController;

// The player's finger on the board: it presses a gear, which tells about it, and drags it away, which is allowed between two
// fights.
class GearInputController : public Component, public IBoardInput {
    DESCRIBED_CLASS(GearInputController, Component)

public:
    static constexpr int Order = -100;  // a gear follows the finger in the frame in which the drag begins

    // The player wants to know more of a gear; and no longer.
    Announcement<GearController&> OnGearHeld;
    Announcement<> OnGearReleased;
    Announcement<GearController&> OnGearPressed;
    Announcement<> OnGearPressEnded;

    // Ends a press; a gear in the player's hand goes home. Until all tokens are free again presses are ignored, and no peg takes
    // a gear.
    bool BlockInput(const std::string& token) override;
    bool UnblockInput(const std::string& token) override;

    void OnFirstFrame() override;
    void Update() override;

private:
    void LockPegs();
    void Press();
    void Hold();
    void Release();
    bool ShowAfterTap();
    void AnnounceHold();
    void EndHold();

    TokenHandler _tokenHandler{"GearInputController"};
    Vec2 _touchStartPosition;
    Ref<GearController> _pendingGear;  // pressed, but not dragged yet
    Ref<GearController> _draggedGear;  // the latest
    double _holdStartTime = 0;
    double _tappedUntil = 0;  // when a tapped gear has told enough; 0 if none was tapped
    bool _holdActive = false;
    float _holdDuration = 0;
    bool _showInfoPopupWhileDragged = true;
    float _startDragDistance = 15;
};

}  // namespace ombrik
