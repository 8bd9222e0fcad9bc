#pragma once

#include "common/names/ItemNames.h"
#include "items/flight/TabAttractors.h"
#include "platform/scene/Component.h"
#include "progression/battlepass/ABattlePass.h"

namespace ombrik {

class AccessControlButton;
class FeatureLocker;

// The lobby's button for the season's pass. Hidden while there is no season.
class BattlePassOpener : public Component {
    DESCRIBED_CLASS(BattlePassOpener, Component)

public:
    void OnCreated() override;

private:
    void Refresh();
    void RefreshPill();

    Ref<AccessControlButton> _accessButton;
    Ref<SceneObject> _notificationPill;
    Ref<FeatureLocker> _featureLocker;
    Ref<ABattlePass> _battlePass;
    bool _initialized = false;
};

// The season's experience flies to this button.
class BattlePassOpenerAttractor : public TabElementAttractorBase {
    DESCRIBED_CLASS(BattlePassOpenerAttractor, TabElementAttractorBase)
    std::vector<ItemNames> GetTargetedItems() const override { return {ItemNames::BattlePassXP}; }
};

}  // namespace ombrik
