#include "modes/modules/RunModules.h"

#include <algorithm>

#include "common/localization/Localization.h"
#include "items/gears/GearService.h"
#include "platform/data/Format.h"
#include "run/bookkeeping/GameProgressManager.h"

namespace ombrik {

void DeckLoaderModeModule::InitModule() { GetGearService()->ChangeDeck(_deckIndex); }

std::vector<FactionStatModifierData> FactionStatsModifierModeModule::GetData(FactionName faction) const {
    std::vector<FactionStatModifierData> found;
    std::ranges::copy_if(_factionStatModifierDatas, std::back_inserter(found),
                         [&](const auto& modifier) { return modifier.FactionName == faction; });
    return found;
}

std::string ProgressIndicatorModeModule::GetProgressText() const {
    const auto progress = GameProgressManager::Instance();
    const int fights = progress->FightCount();
    return Format(Localization::GetTranslation(_localizationKey),
                  std::clamp(progress->FightIndex() + 1, 1, std::max(1, fights)), fights);
}

}  // namespace ombrik
