/*
 * Draws zigzag lines over a building's picture and adds more of them as its health falls. The
 * health controller's event drives it: a new value is turned into a stage, and for each stage
 * newly reached a set of cracks is grown and the stones play. Cracks are kept as lists of points
 * in the picture's own plane, and drawing only reads them. Nothing removes them, so healing leaves
 * them as they are.
 */
#include <vector>

#include "battlefield/effects/PictureShape.h"
#include "battlefield/units/TroopHealthController.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"
#include "platform/draw/Display.h"
#include "platform/draw/Painter.h"
#include "platform/draw/Renderer.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/motion/Particles.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

// The cracks in the walls of a building: some when it has lost a third of its health, more at two thirds. Each time stones
// fly off.
class WallCracks : public Renderer {
    DESCRIBED_CLASS(WallCracks, Renderer)

public:
    void Draw(Painter& painter, const Affine& toScreen) const override {
        constexpr float widest = 0.09f, narrowest = 0.025f;
        for (const auto& crack : _cracks)
            painter.DrawLine(crack, widest, narrowest, InkColor, InkColor, toScreen * Plane());
    }
    Rect Bounds() const override { return _building->Bounds(); }
    void OnFirstFrame() override {
        const auto health = Owner()->GetComponentInParent<TroopHealthController>();
        // Without an open display nobody would see the cracks, so the event isn't subscribed to
        // and none grow.
        if (health && Display::IsOpen()) health->OnHealthChanged.Add(this, &WallCracks::OnHealthChanged);
    }

private:
    void OnHealthChanged(TroopHealthController& health, double value) {
        const double left = value / health.MaxHealth();
        // The limits belong to the worse stage: of 300 health, 201 left is stage 0, 200 is stage 1
        // and 100 is stage 2.
        const int stage = left > 2 / 3.0 ? 0 : left > 1 / 3.0 ? 1 : 2;
        // A blow that takes the building from stage 0 to 2 grows both sets at once. The stage
        // never falls, so a unit that is healed and hurt again doesn't crack twice.
        while (_stage < stage) {
            ++_stage;
            Grow();
            _stones->Play();
        }
    }
    // Each begins at a random place of the wall and runs on in zigzags, with a branch, as long as there is wall.
    void Grow() {
        if (!_building->Sprite()) return;
        auto& random = Random::Looks();
        const PictureShape shape(*_building->Sprite());
        const Rect& area = shape.Area();
        const auto run = [&](Vec2 place, float angle, int steps) {
            std::vector<Vec2> crack{place};
            for (int i = 0; i < steps; ++i) {
                // With an angle of 270, the steps turn by about 315 and 230 in alternation, each
                // up to 15 off.
                const float way = angle + (i % 2 == 0 ? 45.0f : -40.0f) + random.Float(-15, 15);
                const Vec2 next = crack.back() + Affine::Turned(way).AxisX * random.Float(0.14f, 0.3f);
                if (!shape.Has(next)) break;
                crack.push_back(next);
            }
            if (crack.size() > 2) _cracks.push_back(crack);
            return crack;
        };
        constexpr int most = 5, tries = 30;
        int found = 0;
        for (int i = 0; i < tries && found < most; ++i) {
            const Vec2 start{area.X + random.Float(0.1f, 0.9f) * area.Width,
                             area.Y + random.Float(0.2f, 0.95f) * area.Height};
            if (!shape.Has(start)) continue;
            const float angle = random.Float(230, 310);  // down the wall
            const auto crack = run(start, angle, 6);
            // A crack of three points has been stored by now and stays visible, but gets no branch
            // and doesn't count as found.
            if (crack.size() < 4) continue;
            run(crack[2], angle + (found % 2 == 0 ? 70.0f : -70.0f), 3);
            ++found;
        }
    }

    Ref<SpriteRenderer> _building;
    Ref<ParticleSystem> _stones;
    std::vector<std::vector<Vec2>> _cracks;
    int _stage = 0;
};
DESCRIBE(WallCracks, _building, _stones)

}  // namespace ombrik
