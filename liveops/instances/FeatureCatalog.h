#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "liveops/instances/FeatureRegistry.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

// Sets the handles of one feature by the instances that the server has of it.
class IFeatureBinding {
public:
    virtual ~IFeatureBinding() = default;

    virtual const std::string& FeatureId() const = 0;
    virtual std::vector<const Type*> OwnedWrapperTypes() const = 0;
    virtual void Initialize(std::shared_ptr<FeatureRegistry> registry, Ref<NakamaServer> server) = 0;
    // Call `isStillCurrent` after each wait: a newer answer may have come. The binding lives until this has ended.
    virtual Task<> ApplyAsync(std::vector<FeatureInstance> instances, int version,
                              std::function<bool()> isStillCurrent) = 0;
    // Called when the game itself has closed that run. False if it doesn't belong to this feature.
    virtual bool TryTerminate(const std::string& containerId) = 0;
};

// All bindings, by the id of their feature.
class FeatureCatalog {
public:
    using Factory = std::function<std::unique_ptr<IFeatureBinding>()>;

    FeatureCatalog();  // with those of `LiveFeature`

    void Register(std::unique_ptr<IFeatureBinding> binding);  // replaces one for the same feature
    void InitializeAll(const std::shared_ptr<FeatureRegistry>& registry, const Ref<NakamaServer>& server);
    const OrderedMap<std::string, std::unique_ptr<IFeatureBinding>>& AllBindings() const { return _byId; }

    static std::vector<Factory>& Declared();

private:
    OrderedMap<std::string, std::unique_ptr<IFeatureBinding>> _byId;
};

}  // namespace ombrik
