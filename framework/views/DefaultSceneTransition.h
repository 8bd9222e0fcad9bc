#pragma once

#include "framework/BaseGameContext.h"
#include "framework/views/TransitionPopUp.h"

namespace ombrik {

// Covers a restart with the transition pop-up. Each restart takes a new one.
class DefaultSceneTransition : public ISceneTransition {
public:
    Task<> EnterAsync() override;  // until the screen is covered
    Task<> ExitAsync() override;   // the cover goes by itself

private:
    Ref<TransitionPopUp> _transitionPopUp;
};

}  // namespace ombrik
