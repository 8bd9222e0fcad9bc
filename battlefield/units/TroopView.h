#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "battlefield/actions/runtime/ActionReferences.h"
#include "platform/scene/Component.h"

namespace ombrik {

class GiantFall;
class Sprite;
class SpriteRenderer;
class StatusDisplayerContainer;
class TroopContour;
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
    // It has struck somebody: if it is large, dust flies.
    void ShowBlow(const SceneObject& struck);
    // Of a beast: it strikes everybody around that unit.
    void ShowSweep(const SceneObject& struck, float reach) const;
    void ShowBeast(bool isBeast);  // larger than its like, until it calms down
    void ShowDeath();              // of a boss: others have only their death object

    Ref<TroopController> Troop() const { return _troop; }
    float Breadth() const { return _breadth; }                     // half of the body's width
    const Ref<TroopContour>& Contour() const { return _contour; }  // may be null

    Ref<SpriteRenderer> DisplaySprite;
    std::vector<GameObjectReference> ReferencedObjects;

private:
    void OnSideChanged(bool isAlly);
    void ShowSide(bool isAlly) const;  // on the ground below it
    // Fits the size and place of ice, stars, auras and food to the unit's body.
    void FitConditions();
    void Land();

    Ref<StatusDisplayerContainer> _statusEffectDisplayer;
    Ref<SpriteRenderer> _shadow;
    Ref<Sprite> _allyShadow, _enemyShadow;
    Ref<GiantFall> _giantFall;
    float _breadth = 0.4f;
    double _nextDust = 0;
    Ref<TroopContour> _contour;
    Ref<TroopController> _troop;
};

}  // namespace ombrik
