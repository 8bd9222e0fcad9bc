/*
 * Connects a feature id with one wrapper type and keeps that type's registry handle in step with
 * the feature's first instance. Initialize stores the registry and server that the other methods
 * use, so it has to come first. ApplyAsync then makes the handle inactive, anticipated or active,
 * and TryTerminate ends the run whose container id ApplyAsync noted. A LiveFeature puts a factory
 * for such a binding on the catalog's declared list.
 */
#pragma once

#include "liveops/instances/FeatureCatalog.h"
#include "platform/core/Log.h"
#include "platform/data/Format.h"

namespace ombrik {

// For a feature with only one run at a time, whose wrapper needs nothing but the instance.
template <class Wrapper>
class SingleWrapperBinding : public IFeatureBinding {
public:
    explicit SingleWrapperBinding(std::string featureId) : _featureId(std::move(featureId)) {}

    const std::string& FeatureId() const override { return _featureId; }
    std::vector<const Type*> OwnedWrapperTypes() const override { return {&Wrapper::StaticType()}; }
    void Initialize(std::shared_ptr<FeatureRegistry> registry, Ref<NakamaServer> server) override {
        _registry = std::move(registry);
        _server = std::move(server);
    }

    Task<> ApplyAsync(std::vector<FeatureInstance> instances, int,
                      std::function<bool()> isStillCurrent) override {
        auto& handle = _registry->Get<Wrapper>();
        // Cleared before the new id is read, so an empty list leaves no owned run behind and
        // TryTerminate then refuses every id.
        _ownedContainerId.clear();
        if (!instances.empty()) _ownedContainerId = instances[0].ContainerId.value_or("");
        if (instances.size() > 1) {
            Log::Warning(
                Format("[LiveOps] Multiple instances for single-wrapper FeatureId='{0}' — using the first.",
                       _featureId));
        }
        if (instances.empty() || instances[0].State == FeatureState::NOT_STARTED) {
            if (handle.IsCurrent()) handle.SetInactive();
            return Task<>::Completed();
        }
        // The same run is already active, so its wrapper is kept. Without a container id the runs
        // can't be compared, and a new wrapper is built.
        if (handle.Status() == FeatureStatus::Active && !_ownedContainerId.empty() &&
            handle.Instance()->FeatureDefinition().ID == _ownedContainerId)
            return Task<>::Completed();
        const auto wrapper = std::make_shared<Wrapper>(instances[0], _server);
        if (instances[0].State != FeatureState::ANTICIPATION)
            return ActivateWhenReadyAsync(wrapper, std::move(isStillCurrent));
        handle.SetAnticipation(wrapper);
        return Task<>::Completed();
    }

    bool TryTerminate(const std::string& containerId) override {
        if (_ownedContainerId.empty() || containerId != _ownedContainerId) return false;
        _ownedContainerId.clear();
        _registry->Get<Wrapper>().SetFinished();
        return true;
    }

private:
    // Both parameters are taken by value, because they must live on in the coroutine while it
    // waits. A later apply may own the handle by then, so neither success nor failure touches it
    // once isStillCurrent says no.
    Task<> ActivateWhenReadyAsync(std::shared_ptr<Wrapper> wrapper, std::function<bool()> isStillCurrent) {
        auto& handle = _registry->Get<Wrapper>();
        try {
            co_await wrapper->Ready();
            if (isStillCurrent()) handle.SetActive(wrapper);
        } catch (const std::exception& error) {
            if (!isStillCurrent()) co_return;
            handle.SetInactive();
            Log::Error(Format("[LiveOps] Feature {0} failed to init: {1}", Wrapper::StaticType().Name(),
                              error.what()));
        }
    }

    const std::string _featureId;
    std::string _ownedContainerId;
    std::shared_ptr<FeatureRegistry> _registry;
    Ref<NakamaServer> _server;
};

// Declares, beside a wrapper class, the feature for which it is used:
// `const LiveFeature<SnowFestival> declared("snow_festival");`
template <class Wrapper>
struct LiveFeature {
    // The id is captured by copy, since the factory can run after the argument is gone.
    explicit LiveFeature(const std::string& featureId) {
        FeatureCatalog::Declared().push_back(
            [featureId] { return std::make_unique<SingleWrapperBinding<Wrapper>>(featureId); });
    }
};

}  // namespace ombrik
