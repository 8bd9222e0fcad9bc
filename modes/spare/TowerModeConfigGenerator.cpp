#include "modes/tower/TowerModeConfig.h"
#include "platform/content/Asset.h"
#include "platform/data/Describe.h"

namespace ombrik {

// For authors of towers: converts a layout into the text of a remote value, and back.
class TowerModeConfigGenerator : public Asset {
    DESCRIBED_CLASS(TowerModeConfigGenerator, Asset)

public:
    void ToJson() { _json = JsonWriter().Write(_config).ToText(); }
    void FromJson() { _config = ReadJson<TowerModeConfig>(_json); }

private:
    std::string _json;
    TowerModeConfig _config;
};
DESCRIBE(TowerModeConfigGenerator, _json, _config, ToJson, FromJson)

}  // namespace ombrik
