#pragma once

#include <functional>

#include "persistence/session/AccountTypes.h"

namespace ombrik {

class DataManager;

// Lists the records, and says what the game does before and after they are loaded.
class IDataConfigurator {
public:
    virtual ~IDataConfigurator() = default;
    virtual void InstallData(DataManager& data) const = 0;
    // Lets the player choose between the account that is signed in and the one that has `otherRecords`.
    virtual void OpenCloudSaveSelectAccountPopUp(const ServerRecords& otherRecords,
                                                 std::function<void(AccountMergeOption)> decide) const = 0;
    virtual void ReloadGame() const {}
    // With `isReloading` services may still hold the records from before.
    virtual void OnDataLoaded(bool isReloading) const = 0;
};

// Used if the game has set none: logs what is missing.
class DummyDataConfig : public IDataConfigurator {
public:
    void InstallData(DataManager& data) const override;
    void OpenCloudSaveSelectAccountPopUp(const ServerRecords& otherRecords,
                                         std::function<void(AccountMergeOption)> decide) const override;
    void ReloadGame() const override;
    void OnDataLoaded(bool isReloading) const override;
};

}  // namespace ombrik
