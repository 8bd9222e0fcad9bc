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
    bool IsForeshadowed = false;     // it only comes soon
    std::string LockInfoTextLocKey;  // how it opens; may be empty

    std::string GetLocalizedDisplayName() const;
    std::string GetLocalizedTaunt() const;  // the key of any of them

    Ref<ScriptableTroop> Troop;  // stands on its page
    Ref<Sprite> MainTroopDisplaySprite, SmallTroopDisplaySprite;
    Ref<Sprite> BackgroundDisplaySprite;
    float BackgroundOffsetY = 0;                    // in parts of the picture's height
    Ref<SceneObject> PregameEnvironment;            // the world behind its page
    Ref<SceneObject> ChapterSelectionButtonPrefab;  // with a BossModeChapterSelectionButton

protected:
    void OnLoaded() override;  // refuses texts that nobody wrote

private:
    std::string _displayNameLocKey;
    std::vector<std::string> _taunts;
};

// All of them, in their order on every screen.
class BossMissionSettingsSO : public Asset {
    DESCRIBED_CLASS(BossMissionSettingsSO, Asset)

public:
    std::vector<Ref<BossMissionSO>> AllBossMissions;

protected:
    void OnLoaded() override;  // refuses a boss that is there twice
};

}  // namespace ombrik
