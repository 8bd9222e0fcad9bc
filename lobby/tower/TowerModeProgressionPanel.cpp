/*
 * Writes the name of the current chapter and the range of floors that the next run covers.
 */
#include "lobby/tower/TowerModeProgressionPanel.h"

#include "common/localization/Localization.h"
#include "modes/tower/TowerModeService.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(TowerModeProgressionPanel, _chapterText, _floorText, _floorLocalizationKey,
         _completedFloorLocalizationKey)

void TowerModeProgressionPanel::Refresh() {
    const auto tower = GetTowerModeService();
    const auto floors = tower->GetNextFloorIndexes();
    _chapterText->SetText(Localization::GetTranslation(tower->GetCurrentChapterData().TowerLocalizedName));
    // No next floors means that the tower is completed. Otherwise the first and last floor fill
    // the two places of the text: floors with FloorIndex 4, 5 and 6 give 4 and 6, and a single
    // floor gives its number twice.
    _floorText->SetText(floors.empty() ? Localization::GetTranslation(_completedFloorLocalizationKey)
                                       : Format(Localization::GetTranslation(_floorLocalizationKey),
                                                tower->GetFloorData(floors.front()).FloorIndex,
                                                tower->GetFloorData(floors.back()).FloorIndex));
}

}  // namespace ombrik
