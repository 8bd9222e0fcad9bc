/*
 * Runs pegs that look usual until a given fight and then switch to a special form. The base class
 * reads the number of that fight, listens to the game state and swaps the pictures in SetStatus.
 * The subclasses decide in StateChanged when to switch and what follows: the peg falls with its
 * gear, freezes it when combat starts, or raises its production. SetWear goes through SetStatus
 * too, so a peg can become active without a change of the game state.
 */
#include "board/pieces/SpecialPegs.h"

#include <algorithm>

#include "battlefield/stage/GameStateManager.h"
#include "battlefield/stage/IRun.h"
#include "board/modules/GearVisualModule.h"
#include "board/pieces/BoostController.h"
#include "board/pieces/IceGearController.h"
#include "board/production/GearSpawnerController.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/motion/Particles.h"
#include "platform/physics/Rigidbody.h"

namespace ombrik {

DESCRIBE(PegWarningController, _pegWarningObject)
DESCRIBE(SpecialPegController, _activeObject, _rendererForBasePeg, (_pegWarningObject, Optional),
         (_warningObject, Optional))
DESCRIBE(FallingPegController, _rb)
DESCRIBE(FrostyPegController, _iceGearPrefab, (_snowBurstSystem, Optional))
DESCRIBE(PowerPegController, _powerBuffController)

void PegWarningController::Update() {
    if (_taps.WasTapped()) _pegWarningObject->SetActive(true);
}

void SpecialPegController::OnCreated() {
    GearPeg::OnCreated();
    if (_pegWarningObject) _pegWarningObject->SetEnabled(false);
    _activeObject->SetActive(false);
}

void SpecialPegController::OnFirstFrame() {
    GameStateManager::Instance()->OnStateChanged.Add(this, &SpecialPegController::StateChanged);
}

void SpecialPegController::InformationReceived(const std::vector<std::string>& information, GearPeg&, bool) {
    const auto fight = BoardPiece::ReadNumber(*this, information);
    if (!fight) return;
    WaveToActivate = *fight;
    // The current state is applied at once, since the peg would otherwise wait for the next change
    // to learn that its fight has come.
    StateChanged(GameStateManager::Instance()->CurrentGameState());
}

int SpecialPegController::CurrentFight() {
    const auto run = IRun::Current();
    return run ? run->FightIndex() : 0;
}

void SpecialPegController::SetStatus(bool isActive) {
    // Some pegs ask for the active status at every shop visit; stopping here keeps the warning
    // from being opened again each time.
    if (isActive == _isActive) return;
    _isActive = isActive;
    if (_pegWarningObject) _pegWarningObject->SetEnabled(isActive);
    _rendererForBasePeg->SetEnabled(!isActive);
    _activeObject->SetActive(isActive);
    // IsExplained must be asked before the warning is shown, because it looks through all pegs,
    // this one included, and would find its own.
    if (isActive && _warningObject && !IsExplained()) _warningObject->SetActive(true);
    RecheckGlow();
}

bool SpecialPegController::IsExplained() const {
    return std::ranges::any_of(GearGridController::Instance()->AllPegs, [this](const auto& peg) {
        const auto* other = peg ? peg->template As<SpecialPegController>() : nullptr;
        // Compares the actual types, so the warning of a frosty peg does not silence that of a
        // power peg.
        return other && &other->GetType() == &GetType() && other->_warningObject &&
               other->_warningObject->IsActive();
    });
}

bool SpecialPegController::ValidatePegGlow(const Ref<GearController>& gear) const {
    return _isActive && GearPeg::ValidatePegGlow(gear);
}

// The glow stays while the player holds the gear.
void SpecialPegController::SelectionChanged(GearController& gear, bool) {
    // The given status is replaced: the base class gets true for an empty peg and false for one
    // that holds a gear.
    GearPeg::SelectionChanged(gear, GearDisplay() == nullptr);
}

void FallingPegController::StateChanged(GameState state) {
    // A revive opens the shop, where this peg falls, and may bring gears just before that: none may come here.
    if (state == GameState::FailGame && IsActive()) AddPegLock(this);
    if (state != GameState::Store) return;
    // With WaveToActivate 3, the shop at fight 3 makes the peg active and the next shop state
    // drops it. The test is for equality, so a peg still inactive at fight 4 is not activated
    // here.
    if (IsActive())
        KillThis();
    else if (CurrentFight() == WaveToActivate)
        SetStatus(true);
}

void FallingPegController::KillThis() {
    if (const auto gear = GearDisplay()) gear->VisualModule().BreakThis();
    // Taken from its parent so that it can go on falling after the peg itself is destroyed below.
    _rb->Owner()->SetParent(nullptr);
    if (const auto group = _rb->Owner()->GetComponent<SortingGroup>())
        group->SetSortingOrder(99);  // over the board, below its gear
    _rb->Kind = BodyKind::Dynamic;
    const float x = Random::Looks().Float(-1, 1);
    // Dividing by the length gives every direction the same strength of 12: x = 0.75 has length
    // 1.25, so the impulse is (7.2, 9.6).
    _rb->AddImpulse(Vec2{x, 1} * (12 / std::hypot(x, 1.0f)));
    _rb->AddAngularImpulse(20 * x);
    Destroy(_rb->Owner(), 5);
    Destroy(Owner());
    GearGridController::BoardHasChanged();
}

void FrostyPegController::StateChanged(GameState state) {
    // A peg whose fight has already passed still becomes active at the next shop visit, unlike the
    // falling peg.
    if (state == GameState::Store && CurrentFight() >= WaveToActivate) SetStatus(true);
    if (state == GameState::Combat && IsActive()) FreezeThis();
}

void FrostyPegController::FreezeThis() {
    if (!GearDisplay()) return;
    if (_snowBurstSystem) _snowBurstSystem->Play();
    IceGearController::Freeze(_iceGearPrefab, *GearDisplay());
}

float PowerPegController::ProductionBoost() const {
    return SpecialPegController::ProductionBoost() +
           (IsActive() ? _powerBuffController->ProductionBoost() : 0);
}

void PowerPegController::OnCreated() {
    SpecialPegController::OnCreated();
    OnGearChanged.Add(this, &PowerPegController::OnOnGearChanged);
}

void PowerPegController::StateChanged(GameState state) {
    if (state == GameState::Store && CurrentFight() >= WaveToActivate) SetStatus(true);
}

void PowerPegController::SetStatus(bool isActive) {
    SpecialPegController::SetStatus(isActive);
    // A gear that already sits here causes no change event when the peg becomes active, so the
    // handler is called by hand. The base call comes first because the handler reads IsActive.
    OnOnGearChanged(GearDisplay());
}

void PowerPegController::OnOnGearChanged(Ref<GearController> gear) {
    // An inactive peg returns before it remembers the gear; otherwise the call from SetStatus
    // would take that gear for an old one and give it no buff.
    if (!IsActive() || gear == _previousGearController) return;
    _previousGearController = gear;
    // The buff of the former gear is cleared before anything else, so it ends even if the peg is
    // now empty or the new gear is no spawner.
    if (_activeBuffController) _activeBuffController->Clear();
    _activeBuffController = nullptr;
    if (!gear || !gear->As<GearSpawnerController>()) return;
    _activeBuffController = Instantiate(_powerBuffController, gear->Owner());
    _activeBuffController->Attach(*gear);
}

}  // namespace ombrik
