#pragma once

#include "persistence/ServerBaseData.h"
#include "platform/core/Ref.h"
#include "start/OmbrikDataConfigurator.h"

// An example for records of your own: there are two, and this shows how they are installed, read and changed.
namespace ombrik::NakamaExample {

class LevelSaveData : public ServerBaseData {
    DESCRIBED_CLASS(LevelSaveData, ServerBaseData)

public:
    int level = 0;
};

class CurrenciesSaveData : public ServerBaseData {
    DESCRIBED_CLASS(CurrenciesSaveData, ServerBaseData)

public:
    int soft = 0;
};

// The records of the game, and these two.
class ExampleDataConfigurator : public OmbrikDataConfigurator {
public:
    void InstallData(DataManager& data) const override;
};

class ExampleSaveSystem {
public:
    static Ref<LevelSaveData> LevelData();  // null, with an error in the log, if it isn't installed
    static Ref<CurrenciesSaveData> CurrenciesData();

    static int GetCurrentLevel();
    static void SetCurrentLevel(int level);
    static int GetCurrentSoft();
    static void SetCurrentSoft(int soft);
};

}  // namespace ombrik::NakamaExample
