#pragma once

#include <utility>
#include <vector>

#include "common/utility/Singleton.h"
#include "platform/core/Ref.h"
#include "platform/data/Geometry.h"

namespace ombrik {

class Camera;
class SortingGroup;
class TroopSortingController;
class TroopView;

// How a crowd is seen. Units that would cover each other are drawn a little apart; where a great many stand on one spot,
// one of a kind stands for those whom it would cover. Whoever is fought comes before those who would hide him, and a boss
// before all, always whole in the picture. The contours of an army lie below all its bodies, except where it fights: there
// they part it from the enemies behind it. Only pictures move; the rules know nothing of it.
class CrowdView : public Singleton<CrowdView> {
    DESCRIBED_CLASS(CrowdView, Singleton<CrowdView>)

public:
    void Add(TroopView& unit);
    // How far from its place a unit is drawn, for effects that show what it does or suffers.
    static Vec3 AsideOf(const SceneObject& unit);
    // Where on the screen it stands, for what flies from there to a counter.
    static Vec2 OnScreen(const SceneObject& unit);
    // Whether a boss is seen in a part of the screen.
    bool ShowsBossIn(const Rect& area) const;

    void LateUpdate() override;

private:
    struct Unit {
        Ref<TroopView> View;
        Ref<SortingGroup> Picture;  // is drawn aside, or hidden by somebody who looks the same
        Ref<TroopSortingController> Sorting;
        int Number;        // in which they came
        std::size_t Kind;  // the same for units that look the same
        bool Yields;       // to others who stand in the way; bosses and buildings don't
        bool IsBoss;
        float Height;          // of its body
        Vec2 Reach{0, 0};      // of a boss's picture, to the left and to the right
        Vec2 Home{0, 0};       // how far aside it is drawn when nobody stands there
        bool HasCome = false;  // the whole of a boss has been in the picture, and stays there

        // What follows holds for one frame.
        Vec2 Place{0, 0};   // where it is drawn
        float Breadth = 0;  // half of its body's width
        bool IsAlly = false, IsBeast = false;
        Vec2 Push{0, 0};
        int Pushes = 0;
        int Neighbours = 0, NeighboursBefore = 0;  // whose pictures touch its own; before: in the last frame
        int Order = 0;                             // in which it would be drawn
        int Least = 0;                             // with which it is seen
        int Covers = 0;                            // the order of the nearest enemy behind it
        bool HasDouble = false;                    // somebody who looks the same stands before it
    };

    void Gather(const Camera& camera);
    void Compare(Unit& one, Unit& other);
    static void Reveal(const Unit& ally, Unit& enemy);
    void HideDoubles();
    static void Move(Unit& unit, const Rect& seen, float seconds);

    int _count = 0;            // of all who have ever come
    std::vector<Unit> _units;  // by the x of their places
    // Of one kind, and so near that the second can stand for the first.
    std::vector<std::pair<Unit*, Unit*>> _doubles;
};

}  // namespace ombrik
