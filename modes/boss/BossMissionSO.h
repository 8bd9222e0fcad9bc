#pragma once

#include <string>
#include <vector>

#include "platform/content/Asset.h"

namespace ombrik {

class ChapterSettings;
class Sprite;

// One boss: a short run that is played again and again, each time harder.
class BossMissionSO : public Asset {
    DESCRIBED_CLASS(BossMissionSO, Asset)

public:
    std::string LevelID;  // as in the bosses' configuration
    Ref<ombrik::ChapterSettings> ChapterSettings;
    bool IsForeshadowed = false;  // it only comes soon
    Ref<Sprite> MainTroopDisplaySprite;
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
