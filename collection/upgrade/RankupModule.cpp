/*
 * Shows either the offer of the next rank or, at the last rank, just the gear. Initialize makes
 * that choice and fills only the matching view, while Activate tells the preview which case holds.
 */
#include "collection/upgrade/RankupModule.h"

#include "collection/gears/GearView.h"
#include "collection/upgrade/GearPreview.h"
#include "collection/upgrade/RankupOffer.h"
#include "items/gears/GearService.h"
#include "platform/data/Describe.h"
#include "platform/scene/SetShown.h"

namespace ombrik {

DESCRIBE(RankupModule, _preview, _offer, _maxRankGearView, _activateOnMaxRank, _deactivateOnMaxRank)

void RankupModule::Initialize(const std::shared_ptr<Gear>& gear) {
    UpgradeModule::Initialize(gear);
    const bool isMaxRank = GetGearService()->UpgradeSystem().IsMaxRank(*gear);
    SetShown(_deactivateOnMaxRank, !isMaxRank);
    SetShown(_activateOnMaxRank, isMaxRank);
    if (isMaxRank) {
        _maxRankGearView->Initialize(gear);
        // The offer stays unfilled here, because it takes only gears below the last rank.
        return;
    }
    _offer->Initialize(gear, [self = Ref(this)] {
        if (self) self->CloseScreen();
    });
}

void RankupModule::Activate() {
    UpgradeModule::Activate();
    _preview->PreviewRankup(GetGearService()->UpgradeSystem().IsMaxRank(*_upgradingGear));
}

}  // namespace ombrik
