#pragma once

#include "framework/popups/Popup.h"

namespace ombrik {

class BossMissionSO;
class Image;

// Announces a boss that has been unlocked.
class BossUnlockedPopup : public Popup {
    DESCRIBED_CLASS(BossUnlockedPopup, Popup)

public:
    void Initialize(const BossMissionSO& mission);

private:
    Ref<Image> _bossImage;
};

// Tells something about a level of a boss. All of it stands in the template. No boss of the game uses it.
class BossLevelPopup : public Popup {
    DESCRIBED_CLASS(BossLevelPopup, Popup)
};
class TheFactoryBossLevelPopup : public BossLevelPopup {
    DESCRIBED_CLASS(TheFactoryBossLevelPopup, BossLevelPopup)
};

}  // namespace ombrik
