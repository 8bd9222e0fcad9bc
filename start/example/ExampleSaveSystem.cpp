/*
 * Shows how to add records to those of the game and reach them through static getters and setters.
 * Each access asks NakamaManager for the record anew and keeps no reference, so it works on
 * whatever record the manager holds at that moment.
 */
#include "start/example/ExampleSaveSystem.h"

#include "persistence/session/NakamaManager.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"

namespace ombrik::NakamaExample {

DESCRIBE(LevelSaveData, (level, "level"))
DESCRIBE(CurrenciesSaveData, (soft, "soft"))

namespace {

template <class T>
Ref<T> GetFromServer() {
    const auto manager = NakamaManager::Instance();
    if (!manager) return nullptr;
    const Ref<T> record = manager->GetData<T>();
    if (!record) Log::Error("Asking config that doesn't exist in Nakama, check CloudDataConfig file");
    return record;
}

// Takes a pointer to member, so one function serves every int field. Without a manager or record
// it gives 0, which callers can't tell from a stored 0.
template <class T>
int Get(int T::*value) {
    const Ref<T> record = GetFromServer<T>();
    return record ? (*record).*value : 0;
}

template <class T>
void Set(int T::*value, int number) {
    const Ref<T> record = GetFromServer<T>();
    if (!record) return;
    (*record).*value = number;
    // Each change is saved at once; without a record the number is dropped.
    record->Save();
}

}  // namespace

void ExampleDataConfigurator::InstallData(DataManager& data) const {
    // The base call keeps the game's records installed beside the two examples.
    OmbrikDataConfigurator::InstallData(data);
    data.AddDataToSystem<LevelSaveData>();
    data.AddDataToSystem<CurrenciesSaveData>();
}

Ref<LevelSaveData> ExampleSaveSystem::LevelData() { return GetFromServer<LevelSaveData>(); }
Ref<CurrenciesSaveData> ExampleSaveSystem::CurrenciesData() { return GetFromServer<CurrenciesSaveData>(); }

int ExampleSaveSystem::GetCurrentLevel() { return Get(&LevelSaveData::level); }
void ExampleSaveSystem::SetCurrentLevel(int level) { Set(&LevelSaveData::level, level); }
int ExampleSaveSystem::GetCurrentSoft() { return Get(&CurrenciesSaveData::soft); }
void ExampleSaveSystem::SetCurrentSoft(int soft) { Set(&CurrenciesSaveData::soft, soft); }

}  // namespace ombrik::NakamaExample
