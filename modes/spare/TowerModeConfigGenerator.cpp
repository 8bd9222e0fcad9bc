#include "modes/spare/TowerModeConfigGenerator.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(TowerModeConfigGenerator, _json, _config, ToJson, FromJson)

void TowerModeConfigGenerator::ToJson() { _json = JsonWriter().Write(_config).ToText(); }
void TowerModeConfigGenerator::FromJson() { _config = ReadJson<TowerModeConfig>(_json); }

}  // namespace ombrik
