#pragma once

#include <vector>

#include "platform/draw/Renderer.h"

namespace ombrik {

class ParticleSystem;
class SpriteRenderer;
class TroopHealthController;

// The cracks in the walls of a building: some when it has lost a third of its health, more at two thirds. Each time stones
// fly off.
class WallCracks : public Renderer {
    DESCRIBED_CLASS(WallCracks, Renderer)

public:
    void Draw(Painter& painter, const Affine& toScreen) const override;
    Rect Bounds() const override;
    void OnFirstFrame() override;

private:
    void OnHealthChanged(TroopHealthController& health, double value);
    void Grow();

    Ref<SpriteRenderer> _building;
    Ref<ParticleSystem> _stones;
    std::vector<std::vector<Vec2>> _cracks;
    int _stage = 0;
};

}  // namespace ombrik
