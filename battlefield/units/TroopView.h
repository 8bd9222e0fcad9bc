#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "battlefield/actions/runtime/ActionReferences.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Sprite;
class SpriteRenderer;
class StatusDisplayerContainer;
class TroopController;

// How a unit is seen: it looks to where its side goes, shows its statuses, and has objects that actions find by name.
class TroopView : public Component {
    DESCRIBED_CLASS(TroopView, Component)

public:
    void Init(TroopController& troop);
    // Turns it to the right or to the left; without a value, to where its side goes.
    void RefreshDirection(std::optional<bool> right = std::nullopt);
    void ForceDirection(bool front);
    Ref<SceneObject> TryGetObject(std::string_view id) const;  // null when there is none

    Ref<TroopController> Troop() const { return _troop; }

    Ref<SpriteRenderer> DisplaySprite;
    std::vector<GameObjectReference> ReferencedObjects;

private:
    void OnSideChanged(bool isAlly);
    void ShowSide(bool isAlly) const;  // on the ground below it
    // Fits the size and place of ice, stars, auras and food to the unit's body.
    void FitConditions();
    void Land();
    void StepAside();  // moves its pictures a little, so that units who fight in a line don't hide each other

    Ref<StatusDisplayerContainer> _statusEffectDisplayer;
    Ref<SpriteRenderer> _shadow;
    Ref<Sprite> _allyShadow, _enemyShadow;
    Ref<TroopController> _troop;
};

}  // namespace ombrik
