#include "framework/views/DefaultSceneTransition.h"

#include "framework/views/UIService.h"

namespace ombrik {

// Without a pop-up there is nothing to wait for: the restart is more important than its cover.
Task<> DefaultSceneTransition::EnterAsync() {
    const TaskSource<> covered;
    _transitionPopUp = co_await GetUIService()->ShowPopUp<TransitionPopUp>(
        nullptr, nullptr, [covered] { covered.TrySetResult(); });
    if (_transitionPopUp) co_await covered.Task();
}

Task<> DefaultSceneTransition::ExitAsync() {
    if (_transitionPopUp) GetUIService()->HidePopUp(_transitionPopUp->Id());
    return Task<>::Completed();
}

}  // namespace ombrik
