#pragma once

#include "run/rules/ABaseMode.h"

namespace ombrik {

// Common base of the campaign and of boss missions.
class ALevelMode : public ABaseMode {
public:
    void OnLoseFight() override {}
    ABTestingGetAllGearsRVConfig& GetAllGearsRVConfig() const override;
    ABTestingGetBestGearRVConfig& GetBestGeasRVConfig() const override;

protected:
    void RegisterHealthModule();
    void RegisterLastModules();  // deck, progress, and the popups at the end
};

}  // namespace ombrik
