/*
 * Checks boss missions when they load and supplies their texts. A mission's OnLoaded throws on
 * unknown text keys and on a playable boss without levels, so BossMode and the screens can count
 * on both. The settings' own OnLoaded makes sure that a LevelID stands for one boss.
 */
#include "modes/boss/BossMissionSO.h"

#include <set>

#include "common/localization/Localization.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Random.h"
#include "platform/data/Suggestion.h"
#include "platform/draw/Sprite.h"
#include "platform/scene/SceneObject.h"
#include "run/generation/ChapterSettings.h"

namespace ombrik {

DESCRIBE(BossMissionSO, LevelID, ChapterSettings, IsForeshadowed, LockInfoTextLocKey, Troop,
         MainTroopDisplaySprite, SmallTroopDisplaySprite, BackgroundDisplaySprite, BackgroundOffsetY,
         PregameEnvironment, ChapterSelectionButtonPrefab, _displayNameLocKey, _taunts)
DESCRIBE(BossMissionSettingsSO, AllBossMissions)

std::string BossMissionSO::GetLocalizedDisplayName() const {
    return _displayNameLocKey.empty() ? "" : Localization::GetTranslation(_displayNameLocKey);
}

std::string BossMissionSO::GetLocalizedTaunt() const {
    return _taunts.empty() ? "" : _taunts[Random::Looks().Below(static_cast<int>(_taunts.size()))];
}

void BossMissionSO::OnLoaded() {
    // A copy, so that the two single keys are checked with the taunts without becoming taunts
    // themselves.
    auto keys = _taunts;
    keys.insert(keys.end(), {_displayNameLocKey, LockInfoTextLocKey});
    for (const std::string& key : keys) {
        // Empty keys pass, as these texts may be left out.
        if (!key.empty() && !Localization::KeyExist(key))
            throw FormatError(
                Format("there is no text \"{0}\"{1}", key, DidYouMean(key, Localization::TranslationKeys())));
    }
    // BossMode::GetLevelOn divides by the number of levels, so a playable boss needs at least one.
    if (!IsForeshadowed && (!ChapterSettings || ChapterSettings->Levels.empty()))
        throw JsonError("chapterSettings: there is no level to play");
}

void BossMissionSettingsSO::OnLoaded() {
    std::set<std::string> known;
    for (const auto& mission : AllBossMissions) {
        if (!known.insert(mission->LevelID).second)
            throw JsonError("allBossMissions: " + mission->LevelID + " is there twice");
    }
}

}  // namespace ombrik
