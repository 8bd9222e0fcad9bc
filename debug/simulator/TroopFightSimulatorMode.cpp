/*
 * Runs a developers' mode that pits chosen units against each other on the main scene's
 * battlefield. Button presses come in from the screen's panels and either start a fight through
 * the fight controller or hand a list of fights to the chain controller, which calls back for each
 * one. Each of these fights passes through SetState, which tells the listeners and then fits the
 * panels to the state. Entering takes over the board and the game state, and exiting gives both
 * back, so the two must stay in step.
 */
#include "debug/simulator/TroopFightSimulatorMode.h"

#include "battlefield/stage/GameStateManager.h"
#include "board/grid/GearGridController.h"
#include "debug/simulator/SimulatorScreen.h"
#include "framework/modes/ModeManager.h"
#include "framework/screens/UIManager.h"
#include "items/definitions/ScriptableTroop.h"
#include "lobby/MainMenu.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "sdk_bridge/AccessProcess.h"

namespace ombrik {

DESCRIBE(TroopFightSimulatorMode)

void TroopFightSimulatorMode::Open() {
    const auto modes = ModeManager::Instance();
    if (!AccessProcess::IsGranted() || !modes->CurrentMode().As<MainMenu>()) return;
    const auto screens = UIManager::Instance()->ScreenSystem();
    // The screen stands for both objects: if it is there, the mode was added too. It is added
    // first because Initialize looks it up.
    if (!screens->TryGetScreen<SimulatorScreen>()) {
        screens->AddScreen(Assets::Load<Screen>("debug/Simulator"));
        modes->AddMode(
            SceneObject::Create("Simulator", modes->Owner())->AddComponent<TroopFightSimulatorMode>());
    }
    ModeManager::ChangeTo<TroopFightSimulatorMode>();
}

void TroopFightSimulatorMode::Initialize() {
    _screen = UIManager::Instance()->GetScreen<SimulatorScreen>();
    _screen->Initialize();
}

void TroopFightSimulatorMode::OnEnterInternal() {
    // The fight would build the board for the next run, whatever that will be, and its troops would join in.
    _board = GearGridController::Instance();
    _board->StopAllRoutines();
    _board->SetEnabled(false);
    const auto phase = GameStateManager::Instance();
    _previousGameState = phase->CurrentGameState();
    phase->SetGameState(GameState::Combat);
    UIManager::Instance()->Open<SimulatorScreen>();
    SubscribeToEvents();
    _screen->ChainPanel->Hide();
    SetState(SimulatorState::CONFIGURING);
}

void TroopFightSimulatorMode::SubscribeToEvents() {
    // The connections are kept so that OnExitInternal can drop them together; each entry
    // subscribes afresh.
    const auto on = [this](auto& event, auto function) { _subscriptions.emplace_back(event.Add(function)); };
    auto& config = *_screen->ConfigPanel;
    on(config.OnStartPressed, [this](const SimulatorFightConfig& fight) { OnStartFight(fight); });
    on(config.OnLeavePressed, [this] { OnLeave(); });
    on(config.OnFightAllPressed, [this](const SimulatorChainConfig& chain) { OnStartChain(chain); });
    on(_screen->SpeedPanel->OnSkipPressed, [this] { SkipCurrentFight(); });
    on(_screen->ChainPanel->OnStopPressed, [this] { OnStopChainPressed(); });
    on(_chainController.OnFightStarting, [this](int number, int total, const Ref<ScriptableTroop>& opponent) {
        OnChainFightStarting(number, total, opponent);
    });
    on(_chainController.OnChainCompleted, [this] { _screen->ChainPanel->Hide(); });
    on(SimulatorEvents::OnFightEnded, [this] { SetState(SimulatorState::FIGHT_ENDED); });
}

// Listeners hear of the change before the panels follow. Ending a fight raises two changes,
// FIGHTING to FIGHT_ENDED and then FIGHT_ENDED to CONFIGURING, since ApplyState doesn't let the
// ended state last.
void TroopFightSimulatorMode::SetState(SimulatorState state) {
    const auto before = std::exchange(_state, state);
    SimulatorEvents::RaiseStateChanged(before, state);
    ApplyState();
}

void TroopFightSimulatorMode::ApplyState() {
    if (_state == SimulatorState::FIGHT_ENDED) {
        _screen->SpeedPanel->Hide(_chainController.IsActive());
        _fightController.Cleanup();
        _state = SimulatorState::CONFIGURING;
        // Listeners may have begun the next fight of a chain when this returns.
        SimulatorEvents::RaiseStateChanged(SimulatorState::FIGHT_ENDED, SimulatorState::CONFIGURING);
    }
    // Read only now, together with the state below, because the listeners above may have changed
    // both. If they began another fight, the state is FIGHTING again and the configuration stays
    // hidden.
    const bool preserveSpeed = _chainController.IsActive();
    if (_state == SimulatorState::FIGHTING) {
        _screen->ConfigPanel->Hide();
        _screen->SpeedPanel->Show(preserveSpeed);
    } else {
        _screen->ConfigPanel->Show();
        _screen->SpeedPanel->Hide(preserveSpeed);
    }
}

void TroopFightSimulatorMode::OnStartFight(const SimulatorFightConfig& config) {
    SetState(SimulatorState::FIGHTING);
    _fightController.StartFight(config);
}

void TroopFightSimulatorMode::SkipCurrentFight() {
    if (_state == SimulatorState::FIGHTING) SetState(SimulatorState::FIGHT_ENDED);
}

void TroopFightSimulatorMode::OnStartChain(const SimulatorChainConfig& config) {
    _screen->ChainPanel->Show();
    _screen->SpeedPanel->Show(false);  // the speed can't be changed from now on
    // Fights of a chain start through the same method as single ones, so they go through the same
    // change of state.
    _chainController.StartChain(config, [this](const SimulatorFightConfig& fight) { OnStartFight(fight); });
}

void TroopFightSimulatorMode::OnChainFightStarting(int number, int total,
                                                   const Ref<ScriptableTroop>& opponent) {
    // "TroopArcher" is shown as "Archer"; a name without the prefix stays whole.
    constexpr std::string_view prefix = "Troop";
    std::string name = opponent->Asset::Name();
    if (name.starts_with(prefix)) name.erase(0, prefix.size());
    _screen->ChainPanel->UpdateProgress(number, total, name);
}

void TroopFightSimulatorMode::OnStopChainPressed() {
    // The chain must stop first, because ending the fight raises the state change on which a chain
    // goes on to its next fight.
    _chainController.StopChain();
    SkipCurrentFight();
}

void TroopFightSimulatorMode::OnLeave() { ChangeMode<MainMenu>(); }

void TroopFightSimulatorMode::OnExitInternal() {
    // Goes first, so that nothing raised by the steps below calls back into a mode that is being
    // left.
    _subscriptions.clear();
    _chainController.StopChain();
    _fightController.Cleanup();
    HideAllPanels();
    SimulatorEvents::ClearAll();
    // Set directly, as SetState would raise an event and show the configuration panel again.
    _state = SimulatorState::CONFIGURING;
    GameStateManager::Instance()->SetGameState(_previousGameState);
    if (_board) _board->SetEnabled(true);
}

void TroopFightSimulatorMode::HideAllPanels() {
    _screen->ConfigPanel->Hide();
    _screen->SpeedPanel->Hide(false);
    _screen->ChainPanel->Hide();
}

// Resets the speed, in case the scene is unloaded during a fight.
void TroopFightSimulatorMode::OnDestroyed() {
    if (IsActive() && _state == SimulatorState::FIGHTING) SimulatorSpeedPanel::RestoreTimescale();
}

}  // namespace ombrik
