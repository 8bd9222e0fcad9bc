#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

enum class TabId;

// A hint above the tray, on the lobby's home, that the gears are too weak for the next level.
class UpgradeTooltip : public Component {
    DESCRIBED_CLASS(UpgradeTooltip, Component)

public:
    void Initialize();  // whenever the lobby is set up
    void Refresh(TabId tab);
    void RefreshTooltipFromDeckScreen();
    void RefreshFromGearReplacerView(bool isShown);
    bool HasFreePurchaseAvailable() const;

private:
    Ref<SceneObject> _deckTabBadge;  // gives way to the hint
    bool _hasBeenShown = false;
};

}  // namespace ombrik
