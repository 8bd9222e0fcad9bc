#include "persistence/IDataConfigurator.h"
#include "platform/core/Log.h"
#include "platform/data/Format.h"

namespace ombrik {

namespace {
void Say(const std::string& message) { Log::Error(message + ". This is a dummy implementation."); }
}  // namespace

void DummyDataConfig::InstallData(DataManager&) const { Say("Fake data installation"); }

void DummyDataConfig::OpenCloudSaveSelectAccountPopUp(const ServerRecords&,
                                                      std::function<void(AccountMergeOption)>) const {
    Say("Fake cloud save select account popup");
}

void DummyDataConfig::ReloadGame() const { Say("Fake game reload"); }

void DummyDataConfig::OnDataLoaded(bool isReloading) const {
    Say(Format("On Data Loaded, isReloading: {0}", isReloading));
}

}  // namespace ombrik
