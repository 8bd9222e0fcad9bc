/*
 * Lists the fields of a chapter for the data description under their member names. A field added
 * to the class has to be added to this list too if it is to be described.
 */
#include "run/generation/ChapterSettings.h"

#include "items/definitions/ScriptableTroop.h"
#include "platform/data/Describe.h"
#include "platform/sound/AudioClip.h"
#include "run/generation/EnvironmentThemeView.h"
#include "run/generation/ScriptableLevel.h"
#include "run/towers/SiegeTowerEnemySkin.h"

namespace ombrik {

DESCRIBE(ChapterSettings, ID, DisplayNameLocalizationKey, ShowWorldUnlock, LocalizationStrings, Levels,
         AllMiniBosses, EnvironmentTheme, SlopeSprite, SiegeTowerEnemySkin, HeroBuildingEnvironmentOffset,
         MainMusic, FightMusic, BossMusic, FightMusicCombatVolume, FightMusicShopVolume)

}  // namespace ombrik
