#pragma once

#include <memory>
#include <vector>

#include "platform/data/Enumeration.h"
#include "platform/data/OrderedMap.h"
#include "platform/scene/Component.h"

namespace ombrik {

class SceneObject;

DESCRIBED_ENUM(UIStateId, LOCKED, UNLOCKED, FORESHADOWED, SELECTED, CLAIMED)

// Writes one value into one element.
class IUIRefresher : public Described {
    DESCRIBED_CLASS(IUIRefresher, Described)

public:
    virtual void Refresh() = 0;
};

template <class TTarget, class TValue>
class UIRefresherBase : public IUIRefresher {
protected:
    Ref<TTarget> _target;
    TValue _variable{};
};

class UIObjectActivationRefresher : public UIRefresherBase<SceneObject, bool> {
    DESCRIBED_CLASS(UIObjectActivationRefresher, IUIRefresher)
    void Refresh() override;
};
struct UIState {
    DESCRIBED_RECORD(UIState)
    std::vector<std::shared_ptr<IUIRefresher>> Refreshers;  // in this order
};

// Lets an element look different in each state, without any code.
class UIStatesComponent : public Component {
    DESCRIBED_CLASS(UIStatesComponent, Component)

public:
    void SetState(UIStateId newState);  // one that content doesn't have is an error in the log

private:
    OrderedMap<UIStateId, UIState> _states;
};

}  // namespace ombrik
