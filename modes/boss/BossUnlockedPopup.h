#pragma once

#include "framework/popups/Popup.h"

namespace ombrik {

class BossMissionSO;
class Image;

// Announces a boss that can be fought from now on.
class BossUnlockedPopup : public Popup {
    DESCRIBED_CLASS(BossUnlockedPopup, Popup)

public:
    void Initialize(const BossMissionSO& mission);

private:
    Ref<Image> _bossImage;
};

// About a level of a boss: its template says everything. No boss of the game has one.
class BossLevelPopup : public Popup {
    DESCRIBED_CLASS(BossLevelPopup, Popup)
};
class TheFactoryBossLevelPopup : public BossLevelPopup {
    DESCRIBED_CLASS(TheFactoryBossLevelPopup, BossLevelPopup)
};

}  // namespace ombrik
