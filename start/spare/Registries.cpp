/*
 * Describes the single field `_assets` for every registry declared in the header. A new registry
 * takes its own line here as well as its class there, as each of the present ones has both.
 */
#include "start/spare/Registries.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ChapterSettingsRegistry, _assets)
DESCRIBE(CurrencyRegistry, _assets)
DESCRIBE(FallingEntityControllerRegistry, _assets)
DESCRIBE(GearControllerRegistry, _assets)
DESCRIBE(GearRegistry, _assets)
DESCRIBE(GridDataRegistry, _assets)
DESCRIBE(LevelRegistry, _assets)
DESCRIBE(PerkRegistry, _assets)
DESCRIBE(PlayerProfileItemRegistry, _assets)
DESCRIBE(PopupRegistry, _assets)
DESCRIBE(QuestRegistry, _assets)
DESCRIBE(RewardRegistry, _assets)
DESCRIBE(ScreenRegistry, _assets)
DESCRIBE(TroopControllerRegistry, _assets)
DESCRIBE(TroopRegistry, _assets)
DESCRIBE(TroopSetRegistry, _assets)
DESCRIBE(TutorialRegistry, _assets)

}  // namespace ombrik
