#pragma once

#include <exception>
#include <memory>

#include "liveops/SaveHandler.h"
#include "platform/core/Ref.h"
#include "platform/core/Task.h"
#include "server_client/messages/LiveFeatures.h"

namespace ombrik {

class IMode;
class NakamaServer;

// One run of a live feature, with what the game needs to play it. Each feature has a class of its own.
class FeatureInstanceWrapper : public Described {
    DESCRIBED_CLASS(FeatureInstanceWrapper, Described)

public:
    const LiveFeatureDefinition& FeatureDefinition() const { return _featureDefinition; }
    // Ends once the feature can be used; fails if it never can.
    Task<> Ready() const { return _ready.Task(); }
    // Each call creates a new one. Null if the feature has no mode.
    virtual std::shared_ptr<IMode> GetMode() const = 0;

protected:
    FeatureInstanceWrapper(FeatureInstance instance, Ref<NakamaServer> server);

    void MarkReady() { _ready.TrySetResult(); }
    void MarkFailed(std::exception_ptr error) { _ready.TrySetError(std::move(error)); }

    const FeatureInstance _instance;
    const Ref<NakamaServer> _server;

private:
    const LiveFeatureDefinition _featureDefinition;
    TaskSource<> _ready;
};

}  // namespace ombrik
