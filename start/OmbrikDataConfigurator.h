/*
 * Extends the general data configurator with the game's own records, its choice between two
 * accounts and the work that follows a reload.
 */
#pragma once

#include "persistence/IDataConfigurator.h"

namespace ombrik {

// The records of the game itself.
class OmbrikDataConfigurator : public IDataConfigurator {
public:
    void InstallData(DataManager& data) const override;
    void OpenCloudSaveSelectAccountPopUp(const ServerRecords& otherRecords,
                                         std::function<void(AccountMergeOption)> decide) const override;
    void OnDataLoaded(bool isReloading) const override;
};

}  // namespace ombrik
