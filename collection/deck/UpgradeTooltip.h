#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

enum class TabId;

// A hint above the tabs of the lobby's home that the gears are too weak for the next level, for whoever has lost it. It
// leads to the page where the player can pay for something that helps; without such a page there is no hint.
class UpgradeTooltip : public Component {
    DESCRIBED_CLASS(UpgradeTooltip, Component)

public:
    void Initialize();  // whenever the lobby is set up
    void Refresh(TabId tab);
    void RefreshTooltipFromDeckScreen();
    void RefreshFromGearReplacerView(bool isShown);
    bool HasFreePurchaseAvailable() const;
    bool CoversDeckBadge() const;

private:
    Ref<SceneObject> WayToStrength() const;
    void Show(const Ref<SceneObject>& way);

    Ref<SceneObject> _toGears, _toSkills, _toSummon;  // above their tabs, one at a time
    Ref<SceneObject> _deckTabBadge;                   // hidden while the first of these hints is shown
    bool _hasBeenShown = false;
};

}  // namespace ombrik
