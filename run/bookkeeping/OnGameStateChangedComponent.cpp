/*
 * Raises authored events whenever the game enters a new state: each entry compares the new state
 * with its own and raises one of its two events.
 */
#include <vector>

#include "battlefield/stage/GameStateManager.h"
#include "platform/data/Describe.h"
#include "platform/scene/AuthoredEvent.h"
#include "platform/scene/Component.h"

namespace ombrik {

struct OnGameStateChangedEvent {
    DESCRIBED_RECORD(OnGameStateChangedEvent)
    GameState TargetedState{};
    AuthoredEvent<> OnStateEntered;
    // Also raised for a change between two other states, so listeners have to bear repeated calls.
    AuthoredEvent<> OnStateExited;  // raised at each change of the state
};
DESCRIBE(OnGameStateChangedEvent, TargetedState, OnStateEntered, OnStateExited)

// Lets content react to the phases of the game without code.
class OnGameStateChangedComponent : public Component {
    DESCRIBED_CLASS(OnGameStateChangedComponent, Component)

public:
    void OnFirstFrame() override {
        const auto states = GameStateManager::Instance();
        states->OnStateChanged.Add(this, &OnGameStateChangedComponent::StateChanged);
        // Subscribing reports just later changes, so the present state is passed on by hand;
        // entries with another target raise OnStateExited right at the start.
        StateChanged(states->CurrentGameState());
    }

private:
    void StateChanged(GameState state) {
        for (const OnGameStateChangedEvent& event : _events)
            (event.TargetedState == state ? event.OnStateEntered : event.OnStateExited).Raise();
    }

    std::vector<OnGameStateChangedEvent> _events;
};
DESCRIBE(OnGameStateChangedComponent, _events)

}  // namespace ombrik
