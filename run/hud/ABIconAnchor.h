#pragma once

#include <functional>
#include <vector>

#include "battlefield/stage/GameStateManager.h"
#include "common/IRemoteConfig.h"
#include "platform/scene/Component.h"

namespace ombrik {

// Where the icons stand, as indexes of their anchors.
class ABIconPositioningConfig : public IRemoteConfig {
    DESCRIBED_CLASS(ABIconPositioningConfig, IRemoteConfig)

public:
    int HealthCombatAnchorIndex = 0, HealthStoreAnchorIndex = 0;
    int EnemyCountCombatAnchorIndex = 0, EnemyCountStoreAnchorIndex = 0;
    int CurrencyCombatAnchorIndex = 0, CurrencyStoreAnchorIndex = 0;
};

// Moves an icon of the run's screen to the place that the player's variant sets: one during fights, another
// in the shop. In other phases the icon stays where it is.
class ABIconAnchor : public Component {
    DESCRIBED_CLASS(ABIconAnchor, Component)

public:
    // Both return the index of an anchor in the record.
    using AnchorGetter = std::function<int(const ABIconPositioningConfig&)>;
    void Initialize(AnchorGetter combatAnchor, AnchorGetter storeAnchor);

private:
    void Apply(GameState state);

    Ref<SceneObject> _icon;
    std::vector<Ref<SceneObject>> _anchors;
    AnchorGetter _combatAnchor, _storeAnchor;
};

}  // namespace ombrik
