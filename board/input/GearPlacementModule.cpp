/*
 * Moves a gear between the player's hand and its resting place, and decides what a drop does.
 * OnBeginDrag selects the gear; then Tick calls OnDrag each frame, which tests the place through
 * GetPlacementResult and shows the outcome, until OnEndDrag tests once more and Act carries it
 * out. SetSelected(false) gives up a drag without a drop. A gear that isn't held eases back to
 * _restingPosition, so a refused drop needs no motion of its own. LateTick shifts that position
 * along with the tracked object.
 */
#include "board/input/GearPlacementModule.h"

#include <algorithm>

#include "battlefield/stage/CameraManager2D.h"
#include "board/gear/GearController.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/grid/GearRotationModule.h"
#include "board/input/GearDeadzone.h"
#include "board/input/GearSellingController.h"
#include "board/modules/GearLockModule.h"
#include "board/modules/GearMergeModule.h"
#include "board/modules/GearPurchaseModule.h"
#include "board/modules/GearVisualModule.h"
#include "board/pieces/PassingHint.h"
#include "board/pieces/PieceText.h"
#include "board/production/BoardForecast.h"
#include "common/haptics/HapticService.h"
#include "common/localization/Localization.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "items/RaritySO.h"
#include "items/gears/Gear.h"
#include "platform/core/Clock.h"
#include "platform/data/Numbers.h"
#include "platform/draw/Camera.h"
#include "platform/input/Input.h"
#include "platform/motion/Tween.h"
#include "platform/physics/Collider.h"
#include "platform/physics/Physics.h"
#include "platform/scene/Scene.h"
#include "platform/scene/SceneObject.h"
#include "platform/system/Preferences.h"
#include "run/shop/GearStoreSlot.h"
#include "run/shop/PurchaseShopController.h"

namespace ombrik {

namespace {

// Shared by all gears, so a successful drop of one withdraws what was said about another.
std::string lastRefusal;  // what was said when a place refused a gear

constexpr double FlickSeconds = 0.15;

}  // namespace

GearPlacementModule::GearPlacementModule(GearController& gear) : AGearModule(gear) {
    DragOffsetY = Preferences::GetFloat("cheat_drag_offset_y", 0.6f);
    DragOffsetSmooth = Preferences::GetFloat("cheat_drag_smooth", 0);
    // A new gear waits 1.5 above the middle of the camera until it is given a place, or above the
    // origin if there is no camera.
    const auto camera = CameraManager2D::Instance();
    const Vec3 above = camera ? camera->Owner()->Position() : Vec3();
    _restingPosition = _targetPosition = {above.X, above.Y + 1.5f};
}

// In the hand

float GearPlacementModule::HeightInHand() {
    // Small gears are lifted less, large ones no higher than the full offset: 0.6 becomes 0.3 at a
    // scale of 0.5 and stays 0.6 at 1.4.
    return DragOffsetY * std::min(GearVisualModule::ScaleOnBoard(), 1.0f);
}

void GearPlacementModule::OnBeginDrag() {
    const auto peg = Gear.CurrentPeg();
    // A frozen gear or one behind a gate raises no event, as Refuse shakes it directly. One that
    // is held otherwise raises OnSelectionStatusChanged below, by which its chain rattles.
    if (Gear.LockModule().IsFrozen() || (peg && peg->IsBehindGate())) return Refuse();
    if (!Gear.LockModule().Moveable()) {
        const std::string why = PieceText::WhyHeld(Gear);
        PassingHint::Say(why.empty() ? PieceText::WhyHeldForNow(Gear) : why);
        // False without a true before it: listeners learn of the attempt, though nothing was
        // selected.
        OnSelectionStatusChanged.Raise(Gear, false);
        return;
    }
    _timeOfHoldStart = Clock::UnscaledTime();
    _currentAppliedOffsetY = 0;
    _lastResult = PlacementResult::Place;  // it is still at home
    // Forgets the last drag, so that OnDrag doesn't compare its first result with an old one.
    _lastReport = {};
    if (Gear.audioContainer) Gear.audioContainer->TryPlay(GearAudio::PickUp);
    _selected = true;
    if (const auto board = GearGridController::Instance()) board->AddHighlighter(&Gear);
    Gear.Owner()->SetAsLastSibling();
    Gear.VisualModule().SetRaised(true);
    if (const auto zone = GearSellingController::Instance()) zone->HeldGearChanged(&Gear);
    OnSelectionStatusChanged.Raise(Gear, true);
    onBeginDrag.Raise();
    FadeOtherOffers();

    // Earlier effects end first, or two tweens would work on the same scale. At a board scale of
    // 0.8 the gear grows to 1.2.
    Gear.VisualModule().StopScaleEffects();
    const Tween growing =
        Tween::Scale(Gear.baseReferenceContainer->ScalerRoot, 1.5f * GearVisualModule::ScaleOnBoard(), 0.15f);
    growing.SetEase(Ease::OutBack);
    Gear.VisualModule().SetScaleEffect(growing);
    Gear.MergeModule().BeginDragMergeFeedback();
}

// Shows that the gear can't be picked up, so that the player knows that the touch was noticed.
void GearPlacementModule::Refuse() const {
    PassingHint::Say(PieceText::WhyHeld(Gear));
    Gear.VisualModule().Shake();
    if (Gear.audioContainer) Gear.audioContainer->TryPlay(GearAudio::FailPurchase);
}

Vec2 GearPlacementModule::HandPosition() const {
    const Vec3 place = Camera::Main()->ScreenToWorld(Input::PointerPosition());
    return {place.X, place.Y + _currentAppliedOffsetY};
}

// Halfway between the finger and the lifted gear: with an offset of 0.6 and the finger at 2, the
// gear is drawn at 2.6 and aims at 2.3. OnDrag and OnEndDrag both use it, so a drop hits what was
// marked.
Vec2 GearPlacementModule::AimPosition() const {
    const Vec2 hand = HandPosition();
    return {hand.X, hand.Y - _currentAppliedOffsetY / 2};
}

void GearPlacementModule::OnDrag() {
    // A smoothing of 0 applies the full offset at once. With 10 and a frame of 0.02 seconds, a
    // fifth of what is missing is added each frame.
    const float ease = DragOffsetSmooth > 0 ? Clamp01(DragOffsetSmooth * Clock::DeltaTime()) : 1;
    _currentAppliedOffsetY += (HeightInHand() - _currentAppliedOffsetY) * ease;
    _targetPosition = HandPosition();
    const Drop drop = GetPlacementResult(AimPosition());
    _lastResult = drop.Result;
    if (const auto zone = GearSellingController::Instance())
        zone->SetHoveringStatus(drop.Result == PlacementResult::Sell);
    GearMergeModule& merging = Gear.MergeModule();
    // The old target is let go before a new one is set, so the magnet below works with the current
    // result.
    merging.ClearActiveMergeTargetIfNotMerging(drop.Result);
    if (drop.Result == PlacementResult::Merge) merging.SetActiveMergeTarget(drop.Gear);
    merging.UpdateMergeMagnet();
    MarkPeg(drop);
    const std::pair report(drop.Result, drop.Cell());
    // The listeners and the forecast are only bothered when the result or the peg changes. The
    // magnet and the marks above are renewed each frame.
    if (std::exchange(_lastReport, report) == report) return;
    onDrag.Raise(report.first, report.second);
    // After onDrag, because its listeners apply the effects that the forecast has to count.
    Forecast(report.first, report.second);  // with what the held gear does for those beside it
}

// Giving up a drag changes neither the holder nor the resting position, so Tick brings the gear
// back by itself. The feedback is taken away before the events, and a second call with the same
// value raises nothing.
void GearPlacementModule::SetSelected(bool selected) {
    if (_selected == selected) return;
    _selected = selected;
    if (!selected) {
        StopFeedback();
        CloseSellZone();
    }
    OnSelectionStatusChanged.Raise(Gear, selected);
    if (!selected) onEndDrag.Raise();
}

void GearPlacementModule::StopFeedback() {
    _disableAutoMotion = false;
    // Keeps the gear raised on its way home; Tick lowers it on arrival.
    _isOnItsWay = true;
    if (const auto board = GearGridController::Instance()) board->RemoveHighlighter(&Gear);
    Gear.MergeModule().ClearMergeFeedback();
    MarkPeg({});
    Forecast(PlacementResult::Error, nullptr);
    RestoreShopSlotFadeIfNeeded();
}

void GearPlacementModule::CloseSellZone() {
    const auto zone = GearSellingController::Instance();
    if (!zone) return;
    zone->SetHoveringStatus(false);
    zone->HeldGearChanged(nullptr);
}

void GearPlacementModule::OnEndDrag() {
    // The gear may have been locked while it was in the hand. Then it goes back without a drop.
    if (Gear.LockModule().IsFrozen() || !Gear.LockModule().Moveable()) {
        SetSelected(false);
        return;
    }
    // Set directly and not through SetSelected, which would raise the end of the drag before the
    // drop has been carried out.
    _selected = false;
    StopFeedback();
    _targetPosition = HandPosition();
    // Before Act, which may give the gear another holder than the slot.
    if (const auto slot = Gear.CurrentGearHolder().As<GearStoreSlot>()) ReplaceToStoreSlot(*slot);
    const Drop drop = GetPlacementResult(AimPosition());
    // Read before Act: a drop that hit a gear's own collider has no peg, and after a swap that
    // gear stands elsewhere.
    const auto cell = drop.Cell();
    Act(drop);
    // Only now, so that during a sale the zone still knows which gear is held.
    CloseSellZone();
    OnSelectionStatusChanged.Raise(Gear, false);
    // Listeners get the final result before the end, even if it differs from the last frame's.
    onDrag.Raise(drop.Result, cell);
    onEndDrag.Raise();
}

void GearPlacementModule::MarkPeg(const Drop& drop) {
    const bool takes = drop.Result == PlacementResult::Place, swaps = drop.Result == PlacementResult::Swap;
    // A swap marks the peg of the other gear, which is null if that one lies aside. Merging and
    // selling mark no peg.
    const auto peg = swaps ? drop.Gear->CurrentPeg() : takes ? drop.Peg : nullptr;
    const auto before = std::exchange(_markedPeg, peg);
    // A peg that stays marked isn't switched off in between.
    if (before && before != peg) before->ShowDrop(false, false);
    if (peg) peg->ShowDrop(takes, swaps);
}

void GearPlacementModule::Forecast(PlacementResult drop, const Ref<GearPeg>& peg) const {
    if (const auto board = GearGridController::Instance()) ShowForecast(*board, Gear, drop, peg);
}

// Dropping

Ref<GearPeg> GearPlacementModule::Drop::Cell() const { return Peg || !Gear ? Peg : Gear->CurrentPeg(); }

// Goes through everything under the place and takes the first that accepts the gear. One that
// refuses doesn't end the search, since a peg or a zone may lie beneath it. If nothing accepts,
// the nearest peg decides, and its answer also carries the reason for a refusal.
GearPlacementModule::Drop GearPlacementModule::GetPlacementResult(Vec2 position) const {
    if (!Gear.LockModule().Moveable()) return {};
    for (const auto& collider : Physics::FindAllAt(position, 1 << DropLayer)) {
        const auto object = collider->Owner();
        Drop drop;
        if (const auto gear = object->GetComponent<GearController>()) {
            drop = DropOnGear(gear);
        } else if (const auto zone = object->GetComponent<GearSellingController>()) {
            drop = {.Result = PlacementResult::Sell, .SellingController = zone};
        } else if (const auto peg = object->GetComponent<GearPeg>()) {
            drop = DropOnPeg(peg);
        } else if (const auto deadzone = object->GetComponent<GearDeadzone>();
                   deadzone && !deadzone->Locked()) {
            drop = {.Result = PlacementResult::Place, .Deadzone = deadzone};
        }
        if (drop.Result != PlacementResult::Error) return drop;
    }
    const auto board = GearGridController::Instance();
    const auto nearest = board ? board->TryGetNearestPeg(position) : nullptr;
    return nearest ? DropOnPeg(nearest) : Drop();
}

GearPlacementModule::Drop GearPlacementModule::DropOnPeg(const Ref<GearPeg>& peg) const {
    const auto other = peg->GearDisplay();
    // On its own peg the held gear counts as absent, so putting it back is an ordinary placement.
    if (other && other != &Gear) {
        Drop drop = DropOnGear(other);
        // The peg goes along even if the gear on it refuses, because SayWhyRefused needs both.
        drop.Peg = peg;
        return drop;
    }
    if (peg->Locked()) return {.Peg = peg};
    return {.Result = PlacementResult::Place, .Peg = peg};
}

GearPlacementModule::Drop GearPlacementModule::DropOnGear(const Ref<GearController>& other) const {
    // The held gear's own collider can lie under the place, too, and must not hide what is below.
    if (other == &Gear) return {};
    if (other->LockModule().Static()) return {.Gear = other};
    // Merging goes before swapping, so two gears that could do both are merged.
    if (Gear.MergeModule().EvaluateMerge(other)) return {.Result = PlacementResult::Merge, .Gear = other};
    if (CanSwapWith(*other)) return {.Result = PlacementResult::Swap, .Gear = other};
    return {.Gear = other};
}

// Both sides have to meet the same conditions, since each one leaves its holder and takes the
// other's. A gear without a holder can't swap; one that lies aside has no peg, so no peg lock
// applies to it.
bool GearPlacementModule::CanSwapWith(const GearController& other) const {
    const auto canSwap = [](const GearController& gear) {
        const auto holder = gear.CurrentGearHolder();
        const bool isPegLocked = gear.CurrentPeg() && gear.CurrentPeg()->Locked();
        return holder && holder->CanBeUsedInSwaps() && !isPegLocked && !gear.LockModule().IsFrozen() &&
               gear.LockModule().Moveable();
    };
    return canSwap(Gear) && canSwap(other);
}

void GearPlacementModule::Act(const Drop& drop) {
    GearPurchaseModule& purchase = Gear.PurchaseModule();
    // The two are equally large, so the player may have hoped for a merge. The other gear shows
    // that there is none.
    if (drop.Gear && drop.Result != PlacementResult::Merge && Gear.MergeModule().IsAsLargeAs(*drop.Gear))
        drop.Gear->MergeModule().RefuseMerge();
    if (drop.Result != PlacementResult::Error)
        PassingHint::Withdraw(lastRefusal);  // the player has understood
    switch (drop.Result) {
        case PlacementResult::Error:
            // A gear let go within 0.15 seconds where nothing takes it was rather tapped than
            // dragged, so its video button answers. After 0.2 seconds it just turns back to fit
            // its holder.
            if (Clock::UnscaledTime() - _timeOfHoldStart < FlickSeconds &&
                purchase.RewardedADButtonForPurchase)
                purchase.TryBuy(true);
            else if (const auto holder = Gear.CurrentGearHolder())
                Gear.RotationModule().AlignTargetToHolder(*holder);
            SayWhyRefused(drop);
            break;
        case PlacementResult::Place:
            PutDown(drop);
            break;
        case PlacementResult::Swap:
            // If the purchase fails, neither gear moves, and the held one returns to its resting
            // place.
            if (purchase.TryBuy(false)) SwapWith(*drop.Gear);
            break;
        case PlacementResult::Merge:
            if (!purchase.TryBuy(false)) break;
            // The payment may come through later, when the target has changed or gone. So the
            // merge is judged again, and if it no longer works the paid gear comes to the board.
            // The target is captured as a copy, since the drop may be over by then.
            purchase.WhenPaid([this, target = drop.Gear] {
                if (Gear.MergeModule().EvaluateMerge(target))
                    Gear.MergeModule().Merge(*target);
                else
                    Gear.PurchaseModule().BringToBoard();
            });
            break;
        case PlacementResult::Sell:
            // A gear that still costs something hasn't been paid for and can't be sold.
            if (purchase.CurrentCost() == 0) purchase.Sell(*drop.SellingController);
            break;
    }
}

void GearPlacementModule::SayWhyRefused(const Drop& drop) const {
    // Can only be refused if its own peg is locked. Going back there needs no explanation.
    const bool isAtHome = drop.Peg && drop.Peg == Gear.CurrentPeg();
    if (isAtHome) return;
    // Who drags a gear off the board may look for a place where it can wait.
    const bool leavesBoard = Gear.CurrentPeg() && !drop.Gear && !drop.Peg;
    const auto shelf = leavesBoard ? Scenes::FindFirst<GearDeadzone>() : nullptr;
    if (!shelf || shelf->Locked()) {
        lastRefusal = PieceText::WhyRefused(Gear, drop.Gear, drop.Peg);
        return PassingHint::Say(lastRefusal);
    }
    PassingHint::Say(Localization::GetTranslation("l_hint_aside"));
    Tween::CompleteAll(shelf->Owner());  // or it would keep a size from the middle of the last one
    Tween::Scale(shelf->Owner(), {0.1f, 0.1f, 0}, 1).AsPunch(2, 1);
}

void GearPlacementModule::PutDown(const Drop& drop) {
    const auto rarity = Gear.Data->Rarity();
    // Asked before the purchase and the new holder, after which the gear no longer belongs to the
    // slot.
    const bool landsWithEffect =
        Gear.CurrentGearHolder().As<GearStoreSlot>() && rarity && rarity->Order >= RaritySO::Legendary;
    // Without a purchase the old holder stays, and with it the resting place to which the gear
    // returns.
    if (!Gear.PurchaseModule().TryBuy(false)) return;
    HapticService::Play(HapticIntensity::Success);
    // A drop has either a peg or an area to put gears aside. The chain is looked up afterwards, as
    // it starts from the new peg.
    Gear.SetCurrentGearHolder(drop.Peg ? Ref<IGearHolder>(drop.Peg) : Ref<IGearHolder>(drop.Deadzone));
    if (Gear.audioContainer) Gear.audioContainer->TryPlay(GearAudio::PlaceDown);
    LetChainNod();
    GetNotificationService()->Notify(NotificationGameplay::GearPlaced, {});
    if (landsWithEffect) Gear.VisualModule().DoLegendaryScaleEffect();
}

void GearPlacementModule::SwapWith(GearController& other) {
    // Both holders are noted first, because the steps below overwrite them. The held gear lets go
    // before the other takes its place, so at no step do both have the same holder.
    const auto own = Gear.CurrentGearHolder(), others = other.CurrentGearHolder();
    other.PlacementModule().SetTargetPosition(_restingPosition);
    Gear.SetCurrentGearHolder(nullptr);
    other.SetCurrentGearHolder(own);
    Gear.SetCurrentGearHolder(others);
    LetChainNod();
}

// The gears that turn with it from now on react one after the other, as soon as it lands.
void GearPlacementModule::LetChainNod() const {
    const auto peg = Gear.CurrentPeg();
    if (!peg) return;
    for (const auto& other : GearGridController::Instance()->CollectAllChainPegs(*peg)) {
        // Steps along the grid, not the straight distance: one step waits 0.2 seconds, three wait
        // 0.3. The gear itself is at 0 and is left out.
        const int way = std::abs(other->Cell.X - peg->Cell.X) + std::abs(other->Cell.Y - peg->Cell.Y);
        if (way > 0)
            other->GearDisplay()->VisualModule().TriggerBoop(0.15f + 0.05f * static_cast<float>(way));
    }
}

// The shop's slots

void GearPlacementModule::FadeOtherOffers() {
    const auto shop = PurchaseShopController::OpenShop();
    if (!shop || !Gear.CurrentGearHolder().As<GearStoreSlot>()) return;
    // Remembers that there is something to undo, since at the end of the drag the gear may no
    // longer be in a slot.
    _shopSlotsFadedOnDrag = true;
    for (const auto& offer : shop->GetCurrentGearsInSlots()) {
        const auto slot = offer && offer != &Gear ? offer->CurrentGearHolder().As<GearStoreSlot>() : nullptr;
        if (slot) slot->Fade(0.25f, 0.2f);
    }
}

void GearPlacementModule::RestoreShopSlotFadeIfNeeded() {
    const auto shop = PurchaseShopController::OpenShop();
    // The exchange comes first, so the flag is cleared even if the shop has closed meanwhile.
    if (!std::exchange(_shopSlotsFadedOnDrag, false) || !shop) return;
    for (const auto& offer : shop->GetCurrentGearsInSlots()) {
        const auto slot = offer ? offer->CurrentGearHolder().As<GearStoreSlot>() : nullptr;
        if (slot) slot->Fade(1, 0.2f);
    }
}

// The gear flies above the other offers.
void GearPlacementModule::ReplaceToStoreSlot(const GearStoreSlot& slot) {
    const auto row = slot.Owner()->Parent(), gear = Gear.Owner();
    if (!row) return;
    // As a child of the row the gear is no longer bound to its slot's place among the others.
    gear->SetParent(row);
    Tween::DelayedCall(0.2f, [slot = Ref(&slot), row, gear] {
        // Returns to the slot only if it is still in the row. A gear that has been given another
        // parent within the 0.2 seconds stays there.
        if (slot && gear->Parent() == row) slot->Attach(*gear->GetComponent<GearController>());
    }).BindTo(gear);
}

// Movement

void GearPlacementModule::SetTrackingTransform(Ref<SceneObject> transform) {
    _trackingTransform = transform;
    // Starting from the present place, LateTick counts only what the object moves from now on.
    if (transform) _lastCheckedPosition = transform->Position();
}

void GearPlacementModule::CopyPlacementTo(GearPlacementModule& other) const {
    other._restingPosition = _restingPosition;
    other._targetPosition = _targetPosition;
    // Through the setter, so that the copy also starts from where the object is now.
    other.SetTrackingTransform(_trackingTransform);
}

void GearPlacementModule::JumpToPosition() {
    // The target moves along, or it would still point to the old place.
    _targetPosition = _restingPosition;
    Gear.Owner()->SetPosition(_restingPosition);
}

void GearPlacementModule::MoveTo(Vec2 position, float speed) {
    const Vec3 place = Gear.Position(), target = position;
    if (place == target) return;
    // Covers a share of the remaining way: a speed of 8 and a frame of 0.02 seconds give 16
    // percent. The clamp keeps a long frame from overshooting.
    const Vec3 next = place + (target - place) * Clamp01(speed * Clock::DeltaTime());
    // Shares of the way never quite add up to the whole, so the last bit is skipped. Then the
    // comparison above ends the motion.
    Gear.Owner()->SetPosition(Distance(next, target) < 0.0005f ? target : Vec3{next.X, next.Y, 0});
}

void GearPlacementModule::Tick() {
    // The release is handled before the drag goes on, so the drop happens where the finger left.
    if (_selected && Input::IsPointerReleased()) OnEndDrag();
    // Catches a pointer that is gone without a release, which counts as giving up. After a drop
    // the gear is no longer selected, and this does nothing.
    if (_selected && !Input::IsPointerHeld()) SetSelected(false);
    if (Gear.LockModule().Static()) return;
    if (_selected) {
        OnDrag();
        MoveTo(_targetPosition, 16);
    } else if (_delayMotion > 0) {
        // Runs down only while the gear isn't held; the motion starts in the frame after it is
        // used up.
        _delayMotion -= static_cast<float>(Clock::DeltaTime());
    } else if (!_disableAutoMotion) {
        MoveTo(_restingPosition, 8);
        // Until it rests it flies above other gears.
        if (_isOnItsWay && Distance(Gear.Position(), _restingPosition) < 0.1f) {
            _isOnItsWay = false;
            Gear.VisualModule().SetRaised(false);
        }
    }
}

void GearPlacementModule::LateTick() {
    if (!_trackingTransform) return;
    const Vec3 place = _trackingTransform->Position();
    if (place == _lastCheckedPosition) return;
    const Vec3 way = place - _lastCheckedPosition;
    _lastCheckedPosition = place;
    _restingPosition += Vec2::Of(way);
    // A child of the tracked object has already moved with it, and adding the way again would move
    // it twice. Its resting place has to be shifted in both cases.
    if (Gear.Owner()->Parent() != _trackingTransform) Gear.Owner()->SetPosition(Gear.Position() + way);
}

}  // namespace ombrik
