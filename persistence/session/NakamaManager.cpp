#include "persistence/session/NakamaManager.h"

#include "persistence/OmbrikDataConfigurator.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(NakamaManager)

namespace {

Ref<NakamaManager> instance;

}  // namespace

Ref<NakamaManager> NakamaManager::Instance() { return instance; }

bool NakamaManager::ReloadingGame() { return false; }

void NakamaManager::OnCreated() { instance = this; }

Task<> NakamaManager::InitializeAsync() {
    _dataManager = std::make_unique<DataManager>();
    OmbrikDataConfigurator().InstallData(*_dataManager);
    _isInitialized = true;
    return Task<>::Completed();
}

void NakamaManager::LogMissing(const Type& type) const {
    Log::Error(_dataManager ? "Data of type " + type.Name() + " not installed."
                            : "Nakama not initialized when asking data of type " + type.Name() + ".");
}

}  // namespace ombrik
