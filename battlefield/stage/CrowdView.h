#pragma once

#include <limits>
#include <utility>
#include <vector>

#include "common/utility/Singleton.h"
#include "platform/data/Geometry.h"

namespace ombrik {

class Camera;
class TroopView;

// How a crowd is seen. Units that would cover each other are drawn a little apart; where a great many stand on one spot,
// one of a kind stands for those whom it would cover. The contours of an army lie below all its bodies, except where it
// fights: there they part it from the enemies behind it. Only pictures move; the rules know nothing of it.
class CrowdView : public Singleton<CrowdView> {
    DESCRIBED_CLASS(CrowdView, Singleton<CrowdView>)

public:
    void Add(TroopView& unit);
    // How far from its place a unit is drawn, for effects that show what it does or suffers.
    static Vec3 AsideOf(const SceneObject& unit);

    void LateUpdate() override;

private:
    struct Seen {
        TroopView* View;
        Vec2 Place;     // where it is drawn
        float Y;        // where it stands
        float Breadth;  // half of its width
        bool IsAlly;
        int Order;  // in which they came
        Vec2 Push{0, 0};
        int Pushes = 0, Neighbours = 0;
        float Covers = std::numeric_limits<float>::infinity();  // the height of the nearest enemy behind it
        bool HasDouble = false;  // somebody who looks the same stands before it
    };

    void Gather(const Camera& camera);
    void Compare(Seen& one, Seen& other);
    void HideDoubles();

    std::vector<Ref<TroopView>> _views;
    std::vector<Seen> _units;  // by x
    std::vector<std::pair<Seen*, Seen*>>
        _doubles;  // of one kind, so near that the second can stand for the first
};

}  // namespace ombrik
