/*
 * Gathers the bindings of the features under their ids from two sources: factories in a shared
 * list, which the constructor runs, and bindings passed in by hand. A factory that joins the list
 * after the catalog is built has no effect on it. InitializeAll then hands the registry and the
 * server to each binding held at that moment.
 */
#include "liveops/instances/FeatureCatalog.h"

#include "platform/core/Log.h"
#include "platform/data/Format.h"

namespace ombrik {

std::vector<FeatureCatalog::Factory>& FeatureCatalog::Declared() {
    static std::vector<Factory> declared;
    return declared;
}

FeatureCatalog::FeatureCatalog() {
    for (const auto& factory : Declared()) {
        auto binding = factory();
        // Copied, since the binding that returned the reference is about to be moved away.
        const std::string id = binding->FeatureId();
        // The first factory for an id wins here, while Register replaces what is there.
        if (!_byId.try_emplace(id, std::move(binding)).second) {
            Log::Warning(
                Format("[LiveOps] Skipping auto binding for FeatureId='{0}' — a hand-registered binding "
                       "exists.",
                       id));
        }
    }
}

void FeatureCatalog::Register(std::unique_ptr<IFeatureBinding> binding) {
    const std::string id = binding->FeatureId();
    if (_byId.contains(id)) {
        Log::Error(Format(
            "[LiveOps] Duplicate binding for FeatureId='{0}'. Hand-registered binding overrides auto.", id));
    }
    _byId.insert_or_assign(id, std::move(binding));
}

void FeatureCatalog::InitializeAll(const std::shared_ptr<FeatureRegistry>& registry,
                                   const Ref<NakamaServer>& server) {
    for (const auto& [id, binding] : _byId) binding->Initialize(registry, server);
}

}  // namespace ombrik
