#pragma once

#include <functional>

#include "platform/scene/Component.h"

namespace ombrik {

// What the player is doing: standing in the lobby, playing a run. One mode is active at a time.
class Mode : public Component {
    DESCRIBED_CLASS(Mode, Component)

public:
    void OnEnter();
    void OnExit();
    bool IsActive() const { return _isActive; }

    void Setup(std::function<void(const Type&)> changeMode) { _changeMode = std::move(changeMode); }
    template <class T>
    void ChangeMode() {
        if (_changeMode) _changeMode(T::StaticType());
    }

protected:
    virtual void Initialize() {}  // before it is entered for the first time
    virtual void OnEnterInternal() = 0;
    virtual void OnExitInternal() = 0;

private:
    std::function<void(const Type&)> _changeMode;
    bool _initialized = false;
    bool _isActive = false;
};

}  // namespace ombrik
