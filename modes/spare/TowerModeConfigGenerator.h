#pragma once

#include "modes/tower/TowerModeConfig.h"
#include "platform/content/Asset.h"

namespace ombrik {

// For authors of towers: converts a layout into the text of a remote value, and back.
class TowerModeConfigGenerator : public Asset {
    DESCRIBED_CLASS(TowerModeConfigGenerator, Asset)

public:
    void ToJson();
    void FromJson();

private:
    std::string _json;
    TowerModeConfig _config;
};

}  // namespace ombrik
