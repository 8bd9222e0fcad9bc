/*
 * Owns the handles of the live features, keyed by the type object of their wrapper class. Get
 * creates a handle at the first request, while the other lookups only see those that exist
 * already. Entries are never removed, so references and raw pointers handed out stay valid as long
 * as the registry.
 */
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "liveops/instances/FeatureHandle.h"

namespace ombrik {

// The handles of all live features, one for each wrapper class.
class FeatureRegistry {
public:
    using Entry = std::pair<const Type*, IFeatureHandle*>;

    template <class Wrapper>
    FeatureHandle<Wrapper>& Get() {
        auto& handle = _handles[&Wrapper::StaticType()];
        if (!handle) handle = std::make_unique<FeatureHandle<Wrapper>>();
        // The cast holds because a slot is filled only here, with the handle class of its own key.
        return static_cast<FeatureHandle<Wrapper>&>(*handle);
    }
    // Null if nobody has asked for that handle yet.
    IFeatureHandle* TryGetByType(const Type& wrapper) const {
        const auto found = _handles.find(&wrapper);
        return found == _handles.end() ? nullptr : found->second.get();
    }
    std::vector<Entry> GetWhere(const std::function<bool(const IFeatureHandle&)>& condition) const {
        std::vector<Entry> found;
        // The map is sorted by the addresses of the types, so the order of the result has no
        // meaning.
        for (const auto& [type, handle] : _handles) {
            if (condition(*handle)) found.emplace_back(type, handle.get());
        }
        return found;
    }
    std::vector<Entry> GetAll() const {
        return GetWhere([](const IFeatureHandle&) { return true; });
    }

private:
    std::map<const Type*, std::unique_ptr<IFeatureHandle>> _handles;
};

}  // namespace ombrik
