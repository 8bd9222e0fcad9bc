#pragma once

#include <string>
#include <vector>

#include "platform/content/Asset.h"
#include "platform/data/Geometry.h"
#include "platform/draw/Sprite.h"

namespace ombrik {

class AudioClip;
class EnvironmentThemeView;
class ScriptableLevel;
class ScriptableTroop;
class SiegeTowerEnemySkin;

// A chapter of the campaign: its levels, and how they look and sound.
class ChapterSettings : public Asset {
    DESCRIBED_CLASS(ChapterSettings, Asset)

public:
    int LevelCount() const { return static_cast<int>(Levels.size()); }

    std::string ID;
    std::string DisplayNameLocalizationKey;
    bool ShowWorldUnlock = false;
    std::vector<std::string> LocalizationStrings;  // introduce the new world
    std::vector<Ref<ScriptableLevel>> Levels;
    std::vector<Ref<ScriptableTroop>> AllMiniBosses;  // one of them may replace a structure

    Ref<ombrik::EnvironmentThemeView> EnvironmentTheme;  // null: that of the chapter before stays
    Ref<Sprite> SlopeSprite;
    Ref<ombrik::SiegeTowerEnemySkin> SiegeTowerEnemySkin;
    Vec3 HeroBuildingEnvironmentOffset;  // moves the backdrop while there are siege towers

    Ref<AudioClip> MainMusic;  // plays in the lobby
    Ref<AudioClip> FightMusic;
    Ref<AudioClip> BossMusic;  // of fights against a boss; null: FightMusic
    float FightMusicCombatVolume = 1;
    float FightMusicShopVolume = 0.5f;
};

}  // namespace ombrik
