#include "modes/modules/PerkModeModule.h"

namespace ombrik {

void PerkModeModule::InitModule() {
    _perkService.InitializeAsync().Forget();
    for (const auto& [id, set] : _perkSets) _perkService.RegisterPerksSet(id, set);
    _perkService.Clear();
    if (_perksSet) _perkService.AddToPerkPool(_perksSet->Perks);
}

}  // namespace ombrik
