#pragma once

#include "platform/content/Asset.h"
#include "platform/draw/Sprite.h"

namespace ombrik {

// The look of the enemy's siege tower in a chapter.
class SiegeTowerEnemySkin : public Asset {
    DESCRIBED_CLASS(SiegeTowerEnemySkin, Asset)

public:
    Ref<Sprite> TowerSprite;
    Ref<Sprite> CheckPointsSkin;
    Ref<Sprite> FinalWaveSkin;
};

}  // namespace ombrik
