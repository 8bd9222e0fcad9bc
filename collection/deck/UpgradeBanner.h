#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

// A hint that the deck is far too weak for the next level.
class UpgradeBanner : public Component {
    DESCRIBED_CLASS(UpgradeBanner, Component)

public:
    void RefreshOnTabBattleClicked();
    void Hide();
};

}  // namespace ombrik
