#pragma once

#include <functional>

#include "persistence/session/AccountTypes.h"

namespace ombrik {

class DataManager;

// Which records there are, and what the game does around their loading.
class IDataConfigurator {
public:
    virtual ~IDataConfigurator() = default;
    virtual void InstallData(DataManager& data) const = 0;
    // Lets the player choose between the account that is signed in and the one with those records.
    virtual void OpenCloudSaveSelectAccountPopUp(const ServerRecords& otherRecords,
                                                 std::function<void(AccountMergeOption)> decide) const = 0;
    virtual void ReloadGame() const {}
    // `isReloading`: not for the first time, so that services may still hold what was there before.
    virtual void OnDataLoaded(bool isReloading) const = 0;
};

// For a start without any: says what is missing.
class DummyDataConfig : public IDataConfigurator {
public:
    void InstallData(DataManager& data) const override;
    void OpenCloudSaveSelectAccountPopUp(const ServerRecords& otherRecords,
                                         std::function<void(AccountMergeOption)> decide) const override;
    void ReloadGame() const override;
    void OnDataLoaded(bool isReloading) const override;
};

}  // namespace ombrik
