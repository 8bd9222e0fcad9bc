#pragma once

#include <string>
#include <vector>

#include "platform/content/Asset.h"

namespace ombrik {

class ChapterSettings;
class SceneObject;
class ScriptableTroop;
class Sprite;

// One boss: a short run that is played again and again, each time harder.
class BossMissionSO : public Asset {
    DESCRIBED_CLASS(BossMissionSO, Asset)

public:
    std::string LevelID;  // as in the bosses' configuration
    Ref<ombrik::ChapterSettings> ChapterSettings;
    bool IsForeshadowed = false;     // announced, but can't be played
    std::string LockInfoTextLocKey;  // says how it is unlocked; may be empty

    std::string GetLocalizedDisplayName() const;
    std::string GetLocalizedTaunt() const;  // the key of a random taunt

    Ref<ScriptableTroop> Troop;  // the unit on its page
    Ref<Sprite> MainTroopDisplaySprite, SmallTroopDisplaySprite;
    Ref<Sprite> BackgroundDisplaySprite;
    float BackgroundOffsetY = 0;                    // as a part of the picture's height
    Ref<SceneObject> PregameEnvironment;            // the world behind its page
    Ref<SceneObject> ChapterSelectionButtonPrefab;  // with a BossModeChapterSelectionButton

protected:
    void OnLoaded() override;  // refuses keys without a text

private:
    std::string _displayNameLocKey;
    std::vector<std::string> _taunts;
};

// All boss missions, in the order in which screens show them.
class BossMissionSettingsSO : public Asset {
    DESCRIBED_CLASS(BossMissionSettingsSO, Asset)

public:
    std::vector<Ref<BossMissionSO>> AllBossMissions;

protected:
    void OnLoaded() override;  // refuses a list with a boss twice
};

}  // namespace ombrik
