#pragma once

#include <functional>
#include <memory>

#include "framework/IService.h"
#include "persistence/DataManager.h"
#include "platform/scene/Component.h"

namespace ombrik {

// The way to the game server and to what the player has saved.
class NakamaManager : public Component, public IService {
    DESCRIBED_CLASS(NakamaManager, Component)

public:
    static Ref<NakamaManager> Instance();

    // Null, with an error in the log, before the records are loaded.
    template <class T>
    Ref<T> GetData() const {
        const Ref<T> record = _dataManager ? _dataManager->GetData<T>() : nullptr;
        if (!record) LogMissing(T::StaticType());
        return record;
    }
    // True from the start of a logout or a change of the account until the new records are loaded. What ticks pauses
    // meanwhile.
    static bool ReloadingGame();
    // A run sets it, so that nobody is thrown out of a battle by a reload.
    std::function<bool()> CanReload;

    std::string Name() const override { return "NakamaManager"; }
    bool IsInitialized() const override { return _isInitialized; }
    Task<> InitializeAsync() override;

    void OnCreated() override;

private:
    void LogMissing(const Type& type) const;

    std::unique_ptr<DataManager> _dataManager;
    bool _isInitialized = false;
};

template <class T>
Ref<T> GetData() {
    const auto manager = NakamaManager::Instance();
    return manager ? manager->GetData<T>() : nullptr;
}

}  // namespace ombrik
