#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "framework/IService.h"
#include "platform/content/Asset.h"
#include "platform/core/Log.h"

namespace ombrik {

// An authored list of assets that is a service: it finds them by key. A registry of its own is two lines:
//
//     class TroopRegistry : public AssetRegistry<ScriptableTroop> { DESCRIBED_CLASS(TroopRegistry, Asset) };
//     DESCRIBE(TroopRegistry, _assets)
//
template <class T>
class AssetRegistry : public Asset, public IService {
public:
    std::string Name() const override { return GetType().Name(); }
    bool IsInitialized() const override { return _isInitialized; }

    // Builds the index. Of two assets with one key the first stays, with a warning in the log.
    Task<> InitializeAsync() override {
        _lookup.clear();
        for (const Ref<T>& asset : _assets) {
            if (!asset) continue;
            const std::string key = GetKey(*asset);
            if (!_lookup.try_emplace(key, asset).second) {
                Log::Warning(Name() + ": duplicate key '" + key + "' — skipping " + asset->Name(), this);
            }
        }
        _isInitialized = true;
        return Task<>::Completed();
    }

    Ref<T> TryGet(const std::string& key) const {  // null when there is none
        const auto found = _lookup.find(key);
        return found == _lookup.end() ? nullptr : found->second;
    }
    Ref<T> Get(const std::string& key) const {  // raises a NotFoundError
        const Ref<T> asset = TryGet(key);
        if (!asset) throw NotFoundError(Name() + " has no asset '" + key + "'.");
        return asset;
    }
    const std::vector<Ref<T>>& GetAll() const { return _assets; }
    virtual std::string GetKey(const T& asset) const { return asset.Name(); }

protected:
    std::vector<Ref<T>> _assets;

private:
    std::unordered_map<std::string, Ref<T>> _lookup;
    bool _isInitialized = false;
};

}  // namespace ombrik
