#pragma once

#include "platform/core/Event.h"
#include "platform/core/Task.h"
#include "platform/scene/Component.h"

namespace ombrik {

// A view that keeps many copies of something and can make them one by one.
class IPrewarmable {
public:
    virtual ~IPrewarmable() = default;
    virtual int TotalInstances() const = 0;
    virtual void OnStartPrewarm() = 0;
    virtual void SpawnInstance() = 0;
    virtual void OnCompletePrewarm() = 0;
    Event<> OnFinishPrewarmRequest;  // it needs the rest at once
};

// Spreads that work over frames, so that none of them takes long.
class UIPrewarmer : public Component {
    DESCRIBED_CLASS(UIPrewarmer, Component)

public:
    void FinishPrewarmImmediately() { _finishInOneFrame = true; }  // in the next frame
    bool IsDonePrewarming() const { return _spawnedInstances >= _prewarmable->TotalInstances(); }
    const Ref<IPrewarmable>& Prewarmable() const { return _prewarmable; }

    void OnFirstFrame() override;

private:
    Task<> Prewarm();

    Ref<IPrewarmable> _prewarmable;
    int _instancesPerFrame = 1;
    int _spawnedInstances = 0;
    bool _finishInOneFrame = false;
};

}  // namespace ombrik
