/*
 * Looks up the refreshers listed for a state and runs them, each writing its stored value into its
 * target.
 */
#include "framework/widgets/UIStatesComponent.h"

#include "framework/BaseGameContext.h"
#include "framework/ILogger.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(IUIRefresher)
DESCRIBE(UIObjectActivationRefresher, _target, _variable)
DESCRIBE(UIState, Refreshers)
DESCRIBE(UIStatesComponent, _states, SetState)

void UIObjectActivationRefresher::Refresh() { _target->SetActive(_variable); }

void UIStatesComponent::SetState(UIStateId newState) {
    const auto found = _states.find(newState);
    // An unknown state is logged and leaves the elements as they were.
    if (found == _states.end())
        return GetLogger().LogError(
            Format("{0} is not implemented in {1}", NameOf(newState), Owner()->Name()), "IU");
    // If two refreshers write to the same target, the later one wins.
    for (const auto& refresher : found->second.Refreshers) refresher->Refresh();
}

}  // namespace ombrik
