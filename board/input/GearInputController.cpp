/*
 * Turns the pointer's presses into events about gears and starts their drags. Press finds the gear
 * under the finger and keeps it in _pendingGear; from there Hold announces it after a while or
 * hands it over to its placement module as a drag, and TakeTap handles a short touch. Release ends
 * whatever is left of the press. While a token blocks the input, Update does nothing and the pegs
 * are locked.
 */
#include "board/input/GearInputController.h"

#include <algorithm>

#include "battlefield/stage/GameStateManager.h"
#include "board/gear/GearController.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/input/GearDeadzone.h"
#include "board/input/GearPlacementModule.h"
#include "board/input/GlassPane.h"
#include "board/modules/GearPurchaseModule.h"
#include "board/pieces/BoardPiece.h"
#include "board/pieces/PassingHint.h"
#include "board/pieces/PieceText.h"
#include "common/localization/Localization.h"
#include "framework/RemoteConfigService.h"
#include "items/config/RunSettings.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/draw/Camera.h"
#include "platform/input/Input.h"
#include "platform/physics/Collider.h"
#include "platform/physics/Physics.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/EventSystem.h"

namespace ombrik {

DESCRIBE(GearInputController)
DESCRIBE(GearHandle)

namespace {

// Whether something of the UI, such as a popup, covers the board there.
bool IsBelowUI(Vec2 place) {
    // A hit on a GlassPane doesn't count as cover; one hit without it is enough.
    return std::ranges::any_of(EventSystem::RaycastAll(place),
                               [](const auto& hit) { return !hit->template GetComponent<GlassPane>(); });
}

}  // namespace

void GearInputController::OnFirstFrame() {
    const auto settings = GetRemoteConfiguration<GearInputsConfig>();
    _holdDuration = settings->HoldDurationBeforeShowingInfoPopup;
    _showInfoPopupWhileDragged = settings->ShowInfoPopupWhileDragged;
    _startDragDistance = settings->StartDragDistance;
}

bool GearInputController::BlockInput(const std::string& token) {
    Log::Information("Blocking input with token: " + token, this);
    // The token goes in first, because LockPegs reads the handler. Since Update stands still from
    // now on, the press and the drag have to be ended here.
    const bool hasChanged = _tokenHandler.DisableWithToken(token);
    LockPegs();
    Release();
    // The field keeps its gear after a drag is over; SetSelected changes nothing then.
    if (const auto gear = std::exchange(_draggedGear, nullptr)) gear->PlacementModule().SetSelected(false);
    return hasChanged;
}

bool GearInputController::UnblockInput(const std::string& token) {
    Log::Information("Unblocking input with token: " + token, this);
    // The pegs open again only if no other token is left.
    const bool hasChanged = _tokenHandler.EnableWithToken(token);
    LockPegs();
    return hasChanged;
}

void GearInputController::LockPegs() {
    const auto board = GearGridController::Instance();
    if (!board) return;
    for (const auto& peg : board->AllPegs) {
        if (!peg) continue;
        if (_tokenHandler.IsTokenFree())
            peg->RemovePegLock(this);
        else
            peg->AddPegLock(this);
    }
}

void GearInputController::Update() {
    if (!_tokenHandler.IsTokenFree()) return;
    if (Input::IsPointerPressed()) Press();
    if (_pendingGear) Hold();
    // The end of a drag gets here without a pending gear, too, so TellAboutPlace has to tell it
    // from a tap. A long press on a gear still has its pending gear and says nothing about the
    // place.
    if (Input::IsPointerReleased() && !TakeTap() && !_pendingGear) TellAboutPlace();
    const bool hasToldEnough = Clock::UnscaledTime() > _tappedUntil ||
                               GameStateManager::Instance()->CurrentGameState() != GameState::Store;
    // After a tap the finger is already up, so the time decides and not the pointer. Leaving the
    // store ends it early.
    if (_tappedUntil > 0 ? hasToldEnough : !Input::IsPointerHeld()) Release();
}

void GearInputController::Press() {
    _tappedUntil = 0;
    // A gear tapped before may still be telling about itself. It has to finish before the new
    // press is announced.
    if (_holdActive) {
        OnGearPressEnded.Raise();
        EndHold();
    }
    _pendingGear = nullptr;
    _touchStartPosition = Input::PointerPosition();
    _holdStartTime = Clock::UnscaledTime();
    if (IsBelowUI(_touchStartPosition)) return;
    const Vec3 place = Camera::Main()->ScreenToWorld(_touchStartPosition);
    for (const auto& collider : Physics::FindAllAt({place.X, place.Y}, 1 << GearPlacementModule::DropLayer)) {
        const auto handle = collider->Owner()->GetComponent<GearHandle>();
        // A handle stands for its gear. The first collider that yields a gear wins; the others are
        // passed over.
        _pendingGear = handle ? handle->Gear() : collider->Owner()->GetComponent<GearController>();
        if (_pendingGear) break;
    }
    if (_pendingGear) OnGearPressed.Raise(*_pendingGear);
}

void GearInputController::Hold() {
    // Runs before the drag check, so a finger that rests long enough is announced even where no
    // drag is allowed, as in combat.
    if (!_holdActive && Clock::UnscaledTime() - _holdStartTime >= _holdDuration) AnnounceHold();
    // With a distance of 15, a finger that has moved exactly 15 still holds, and one at 16 drags.
    if (Distance(Input::PointerPosition(), _touchStartPosition) <= _startDragDistance) return;
    if (GameStateManager::Instance()->CurrentGameState() != GameState::Store) return;
    // AnnounceHold reads _pendingGear, so it has to run before that is emptied below. If the popup
    // stays during the drag, Release ends the hold when the finger goes up.
    if (!_showInfoPopupWhileDragged)
        EndHold();
    else if (!_holdActive)
        AnnounceHold();
    OnGearPressEnded.Raise();
    _draggedGear = std::exchange(_pendingGear, nullptr);
    _draggedGear->PlacementModule().OnBeginDrag();
}

void GearInputController::Release() {
    if (_pendingGear || _holdActive) OnGearPressEnded.Raise();
    EndHold();
    _pendingGear = nullptr;
    _tappedUntil = 0;
}

// After a tap the gear tells about itself for a while, or until the next press. In combat only a held one does. A tap on the
// button for its video buys it.
bool GearInputController::TakeTap() {
    constexpr double secondsToRead = 4;
    if (!_pendingGear || !Input::IsPointerTapped(TapDetector::Longest) ||
        GameStateManager::Instance()->CurrentGameState() != GameState::Store)
        return false;
    // A reference of its own, since Release empties _pendingGear before the purchase.
    const auto gear = _pendingGear;
    if (gear->PurchaseModule().OffersVideoAt(
            Vec2::Of(Camera::Main()->ScreenToWorld(Input::PointerPosition())))) {
        Release();
        gear->PurchaseModule().TryBuy(true);
        return true;
    }
    OnGearPressEnded.Raise();
    // Without an earlier hold the announcement starts here, while the pending gear is still set.
    // The hold then outlives the press until _tappedUntil.
    if (!_holdActive) AnnounceHold();
    if (const auto peg = gear->CurrentPeg()) PassingHint::Say(PieceText::About(*peg));
    _pendingGear = nullptr;
    _tappedUntil = Clock::UnscaledTime() + secondsToRead;
    return true;
}

// A tap beside all gears may have been on a free place that has something special, or where gears are put aside.
void GearInputController::TellAboutPlace() const {
    const auto board = GearGridController::Instance();
    const bool isDrag = Distance(Input::PointerPosition(), _touchStartPosition) > _startDragDistance;
    if (!board || isDrag || !Input::IsPointerTapped(TapDetector::Longest) || IsBelowUI(_touchStartPosition) ||
        GameStateManager::Instance()->CurrentGameState() != GameState::Store)
        return;
    const Vec3 world = Camera::Main()->ScreenToWorld(_touchStartPosition);
    const Vec2 place{world.X, world.Y};
    for (const auto& collider : Physics::FindAllAt(place, 1 << GearPlacementModule::DropLayer)) {
        const auto aside = collider->Owner()->GetComponent<GearDeadzone>();
        if (aside && !aside->Locked()) return PassingHint::Say(Localization::GetTranslation("l_hint_aside"));
    }
    // An occupied or locked peg says nothing here. The place is where the touch began, not where
    // the finger was lifted.
    const auto peg = board->TryGetNearestPeg(place);
    if (peg && !peg->GearDisplay() && !peg->Locked()) PassingHint::Say(PieceText::About(*peg));
}

void GearInputController::AnnounceHold() {
    _holdActive = true;
    OnGearHeld.Raise(*_pendingGear);
}

void GearInputController::EndHold() {
    // The exchange pairs each OnGearHeld with one OnGearReleased, however often this is called.
    if (std::exchange(_holdActive, false)) OnGearReleased.Raise();
}

Ref<GearController> GearHandle::Gear() const {
    // The search starts at the parent, because the handle lies beside the gear and not above it.
    // So a handle needs a parent.
    return Owner()->Parent()->GetComponentInChildren<GearController>();
}

}  // namespace ombrik
