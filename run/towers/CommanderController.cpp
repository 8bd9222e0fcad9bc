/*
 * Translates the events of a siege tower and the phases of the game into animator triggers for the
 * figure on it. While enabled, it follows its tower and the GameStateManager, and both must exist
 * by then. Two pieces of state steer it: whether the figure is dead, which suppresses most
 * triggers, and how many invulnerable statuses are active. Death ends with a reset of the tower
 * or, if so configured, with a later transition.
 */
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
    void OnEnabled() override {
        // Each enabling starts with a living figure, whatever happened before it was disabled.
        _destroyed = _winTransitionConsumed = false;
        const auto tower = Owner()->GetComponentInParent<TowerStructure>();
        // Keeps each connection in _followed, so that clearing the list in OnDisabled ends them
        // all.
        const auto follow = [this](auto& event, auto handler) {
            _followed.emplace_back(event.Add(this, handler));
        };
        follow(tower->OnDamaged, [this] { TriggerIfAlive(_hitTrigger); });
        follow(tower->OnTowerDestroyed, &CommanderController::Destroyed);
        // A tower can be reset without having fallen; then there is no death to return from.
        follow(tower->OnReset, [this] {
            if (_destroyed) ReturnFromDeath();
        });
        follow(tower->OnWaveWon, [this] {
            // Clears an Enter that is still pending, so that it can't interrupt the cheer.
            Trigger(_enterTrigger, false);
            Trigger(_winTrigger);
        });
        follow(tower->OnWaveStart, [this] { TriggerIfAlive(_enterTrigger); });
        follow(tower->OnStatusAdded, [this](Status& status) { CountInvulnerable(status, 1); });
        follow(tower->OnStatusRemoved, [this](Status& status) { CountInvulnerable(status, -1); });
        follow(GameStateManager::Instance()->OnStateChanged, &CommanderController::StateChanged);
    }
    void OnDisabled() override {
        _followed.clear();
        // Removals aren't heard while disabled, so the count restarts at 0. The animator only
        // needs an update if the count was above 0.
        if (std::exchange(_invulnerableCount, 0) > 0) ShowInvulnerable();
    }

private:
    void Trigger(const std::string& name, bool isSet = true) {
        if (!_animator || name.empty()) return;
        if (isSet)
            _animator->SetTrigger(name);
        else
            _animator->ResetTrigger(name);
    }
    void TriggerIfAlive(const std::string& name) {
        if (!_destroyed) Trigger(name);
    }
    void Destroyed() {
        _destroyed = true;
        _winTransitionConsumed = false;
        // Here a pending Transition is cleared, as it could lead the figure out of its death at
        // once.
        if (!_returnsOnTransition) Trigger(_transitionTrigger, false);
        Trigger(_destroyedTrigger);
    }
    void ReturnFromDeath() {
        _destroyed = _winTransitionConsumed = false;
        // Win and Enter may be left over from before the death. They are cleared first, so that
        // Transition alone decides what follows.
        Trigger(_winTrigger, false);
        Trigger(_enterTrigger, false);
        Trigger(_transitionTrigger);
    }
    void StateChanged(GameState state) {
        if (state == GameState::Combat || state == GameState::Store) {
            TriggerIfAlive(_transitionEndTrigger);
        } else if (state == GameState::Transition) {
            TriggerIfAlive(_transitionTrigger);
            // The exchange returns the old value, so the first transition after the death only
            // sets the flag and the second brings the figure back. Destroyed clears the flag for
            // the next death.
            if (_destroyed && _returnsOnTransition && std::exchange(_winTransitionConsumed, true))
                ReturnFromDeath();
        }
    }
    void CountInvulnerable(const Status& status, int change) {
        if (status.Type != StatusType::INVULNERABLE) return;
        // Statuses can overlap: with two active, removing one leaves 1 and the figure stays
        // invulnerable. The lower bound of 0 absorbs the removal of a status that was added before
        // this component listened.
        _invulnerableCount = std::max(0, _invulnerableCount + change);
        ShowInvulnerable();
    }
    void ShowInvulnerable() {
        if (_animator && !_invulnerableBool.empty())
            _animator->SetBool(_invulnerableBool, _invulnerableCount > 0);
    }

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

}  // namespace ombrik
