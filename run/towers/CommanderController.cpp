#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "battlefield/stage/GameStateManager.h"
#include "battlefield/statuses/Status.h"
#include "battlefield/structures/TowerStructure.h"
#include "platform/data/Describe.h"
#include "platform/motion/Animator.h"
#include "platform/scene/Component.h"

namespace ombrik {

// The figure on a siege tower, which is animated with it: it cheers, gets hurt and dies. Triggers with an
// empty name aren't used.
class CommanderController : public Component {
    DESCRIBED_CLASS(CommanderController, Component)

public:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Damaged();
    void Destroyed();
    void Reset();
    void WaveWon();
    void WaveStarted();
    void StatusAdded(Status& status);
    void StatusRemoved(Status& status);
    void StateChanged(GameState state);
    void ReturnFromDeath();
    void Trigger(const std::string& name, bool isSet = true);
    void ShowInvulnerable();

    Ref<Animator> _animator;
    bool _returnsOnTransition = false;  // otherwise it returns as soon as its tower stands again
    std::string _transitionTrigger = "Transition";
    std::string _transitionEndTrigger = "TransitionEnd";
    std::string _hitTrigger = "Hit";
    std::string _destroyedTrigger = "Dead";
    std::string _winTrigger = "Win";
    std::string _enterTrigger = "Enter";
    std::string _invulnerableBool = "Invulnerable";

    bool _destroyed = false;
    bool _winTransitionConsumed = false;  // the transition that follows its death is over
    int _invulnerableCount = 0;
    std::vector<ScopedConnection> _followed;
};

DESCRIBE(CommanderController, (_animator, Optional), _returnsOnTransition, _transitionTrigger,
         _transitionEndTrigger, _hitTrigger, _destroyedTrigger, _winTrigger, _enterTrigger, _invulnerableBool)

void CommanderController::OnEnabled() {
    _destroyed = _winTransitionConsumed = false;
    const auto tower = Owner()->GetComponentInParent<TowerStructure>();
    const auto follow = [this](auto& event, auto method) { _followed.emplace_back(event.Add(this, method)); };
    follow(tower->OnDamaged, &CommanderController::Damaged);
    follow(tower->OnTowerDestroyed, &CommanderController::Destroyed);
    follow(tower->OnReset, &CommanderController::Reset);
    follow(tower->OnWaveWon, &CommanderController::WaveWon);
    follow(tower->OnWaveStart, &CommanderController::WaveStarted);
    follow(tower->OnStatusAdded, &CommanderController::StatusAdded);
    follow(tower->OnStatusRemoved, &CommanderController::StatusRemoved);
    follow(GameStateManager::Instance()->OnStateChanged, &CommanderController::StateChanged);
}

void CommanderController::OnDisabled() {
    _followed.clear();
    if (std::exchange(_invulnerableCount, 0) > 0) ShowInvulnerable();
}

void CommanderController::Trigger(const std::string& name, bool isSet) {
    if (!_animator || name.empty()) return;
    if (isSet)
        _animator->SetTrigger(name);
    else
        _animator->ResetTrigger(name);
}

void CommanderController::WaveStarted() {
    if (!_destroyed) Trigger(_enterTrigger);
}

void CommanderController::Damaged() {
    if (!_destroyed) Trigger(_hitTrigger);
}

void CommanderController::WaveWon() {
    Trigger(_enterTrigger, false);
    Trigger(_winTrigger);
}

void CommanderController::Destroyed() {
    _destroyed = true;
    _winTransitionConsumed = false;
    if (!_returnsOnTransition) Trigger(_transitionTrigger, false);
    Trigger(_destroyedTrigger);
}

void CommanderController::Reset() {
    if (_destroyed) ReturnFromDeath();
}

void CommanderController::ReturnFromDeath() {
    _destroyed = _winTransitionConsumed = false;
    Trigger(_winTrigger, false);
    Trigger(_enterTrigger, false);
    Trigger(_transitionTrigger);
}

void CommanderController::StateChanged(GameState state) {
    if (state == GameState::Combat || state == GameState::Store) {
        if (!_destroyed) Trigger(_transitionEndTrigger);
    } else if (state == GameState::Transition) {
        if (!_destroyed)
            Trigger(_transitionTrigger);
        else if (_returnsOnTransition && std::exchange(_winTransitionConsumed, true))
            ReturnFromDeath();
    }
}

void CommanderController::StatusAdded(Status& status) {
    if (status.Type != StatusType::INVULNERABLE) return;
    ++_invulnerableCount;
    ShowInvulnerable();
}

void CommanderController::StatusRemoved(Status& status) {
    if (status.Type != StatusType::INVULNERABLE) return;
    _invulnerableCount = std::max(0, _invulnerableCount - 1);
    ShowInvulnerable();
}

void CommanderController::ShowInvulnerable() {
    if (_animator && !_invulnerableBool.empty())
        _animator->SetBool(_invulnerableBool, _invulnerableCount > 0);
}

}  // namespace ombrik
