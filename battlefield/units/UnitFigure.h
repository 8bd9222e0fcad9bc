#pragma once

#include <vector>

#include "platform/ui/Graphic.h"

namespace ombrik {

class ScriptableTroop;
class SpriteRenderer;

// A whole unit in the interface, moving as it does on the battlefield. It stands on the lower edge of its rectangle, as
// large as that allows. The unit itself is a puppet outside of the canvas, whose pictures only this draws.
class UnitFigure : public Graphic {
    DESCRIBED_CLASS(UnitFigure, Graphic)

public:
    UnitFigure() { _isRaycastTarget = false; }

    // Null shows nobody. Returns whether there is something to see.
    bool Show(const Ref<ScriptableTroop>& troop);
    float Top() const;  // of its head, from the lower edge of the rectangle

    // White, or the colour of a silhouette.
    ombrik::Color Color() const override { return _color; }
    void SetColor(ombrik::Color color) override;

    void Draw(Painter& painter, const Affine& toScreen, Vec2 size) const override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;

private:
    float ScaleIn(Vec2 size) const;  // 0 while there is nobody

    ombrik::Color _color;
    Ref<ScriptableTroop> _troop;
    Ref<SceneObject> _puppet;
    std::vector<Ref<SpriteRenderer>> _parts;  // in the order of drawing
    Rect _outline;                            // of the standing unit, without its shadow
};

}  // namespace ombrik
