#pragma once

#include <vector>

#include "framework/IService.h"
#include "platform/scene/Component.h"

namespace ombrik {

// Ticks objects that are neither services nor components, such as projectiles. It holds references only.
class UpdateService : public Component, public IService {
    DESCRIBED_CLASS(UpdateService, Component)

public:
    // The object joins the lists of those interfaces that it implements: IUpdate, ILateUpdate, IFixedUpdate.
    // Null is ignored, and nobody is listed twice. It is first ticked in the next walk.
    void Register(const Ref<Object>& object);
    void Unregister(const Ref<Object>& object);

    std::string Name() const override { return GetType().Name(); }
    bool IsInitialized() const override { return _isInitialized; }
    Task<> InitializeAsync() override;
    void Update() override;
    void LateUpdate() override;
    void FixedUpdate() override;

private:
    std::vector<Ref<IUpdate>> _updates;
    std::vector<Ref<ILateUpdate>> _lateUpdates;
    std::vector<Ref<IFixedUpdate>> _fixedUpdates;
    bool _isInitialized = false;
};

}  // namespace ombrik
