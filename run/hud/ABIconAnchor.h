#pragma once

#include <functional>
#include <vector>

#include "battlefield/stage/GameStateManager.h"
#include "platform/scene/Component.h"

namespace ombrik {

class ABIconPositioningConfig;

// Puts an icon of the run's screen where the player's variant wants it: one place during fights, one in the
// shop between them. In other phases the icon stays where it is.
class ABIconAnchor : public Component {
    DESCRIBED_CLASS(ABIconAnchor, Component)

public:
    // Each picks the index of one of the anchors from the record.
    using AnchorGetter = std::function<int(const ABIconPositioningConfig&)>;
    void Initialize(AnchorGetter combatAnchor, AnchorGetter storeAnchor);

private:
    void Apply(GameState state);

    Ref<SceneObject> _icon;
    std::vector<Ref<SceneObject>> _anchors;
    AnchorGetter _combatAnchor, _storeAnchor;
};

}  // namespace ombrik
