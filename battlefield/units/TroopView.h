#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "battlefield/actions/runtime/ActionReferences.h"
#include "platform/scene/Component.h"

namespace ombrik {

class GiantFall;
class SortingGroup;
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
    void ShowDeath();  // of a boss: others have only their death object

    Ref<TroopController> Troop() const { return _troop; }

    // For the CrowdView, which says where the unit is drawn: `Aside` of its place, at last at `Home`.
    void Show(bool isAlly, int contourLayer);
    Vec2 Aside, Home;
    float Breadth = 0.4f;   // half of the body's width
    int Kind = 0;           // the same for units that look the same
    int Neighbours = 0;     // whose pictures touch its own
    bool IsHidden = false;  // by somebody who looks the same
    bool Yields = false;    // to others who stand in the way; bosses and buildings don't
    bool HasCome = false;   // the whole of a boss has been in the picture, and stays there

    Ref<SpriteRenderer> DisplaySprite;
    std::vector<GameObjectReference> ReferencedObjects;

private:
    void OnSideChanged(bool isAlly);
    void ShowSide(bool isAlly) const;  // on the ground below it
    // Fits the size and place of ice, stars, auras and food to the unit's body.
    void FitConditions();
    void JoinCrowd();
    void Land();

    Ref<StatusDisplayerContainer> _statusEffectDisplayer;
    Ref<SpriteRenderer> _shadow;
    Ref<Sprite> _allyShadow, _enemyShadow;
    Ref<GiantFall> _giantFall;
    double _nextDust = 0;
    Ref<TroopContour> _contour;
    Ref<SortingGroup> _group;
    Ref<TroopController> _troop;
};

}  // namespace ombrik
