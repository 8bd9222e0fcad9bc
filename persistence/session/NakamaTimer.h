#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "platform/core/Event.h"
#include "platform/scene/Component.h"

namespace ombrik {

struct NakamaDelayedCallback {
    double CallbackTime = 0;  // in real time since the start of the program
    std::function<void()> Callback;
    bool Periodic = false;  // runs in every frame until it is cancelled
    Ref<Object> Target;
    events::Identity Identity;
};

// Calls operations of an object after some real time, or in every frame. When the object is gone they are
// dropped.
class NakamaTimer : public Component {
    DESCRIBED_CLASS(NakamaTimer, Component)

public:
    template <class T>
    void DelayedCallback(double seconds, T* target, void (T::*method)()) {
        Add(seconds, false, target, method);
    }
    template <class T>
    void UpdateCallback(T* target, void (T::*method)()) {
        Add(0, true, target, method);
    }
    // Removes all calls of that operation.
    template <class T>
    void CancelCallback(T* target, void (T::*method)()) {
        const auto identity = events::Identity::Of(target, method);
        std::erase_if(_callbacks, [&](const auto& each) { return each->Identity == identity; });
    }

    bool IsIdle() const { return _callbacks.empty(); }

    void Update() override;

private:
    template <class T>
    void Add(double seconds, bool isPeriodic, T* target, void (T::*method)()) {
        Add({seconds, [target, method] { (target->*method)(); }, isPeriodic, target,
             events::Identity::Of(target, method)});
    }
    void Add(NakamaDelayedCallback callback);

    std::vector<std::shared_ptr<NakamaDelayedCallback>> _callbacks;
};

}  // namespace ombrik
