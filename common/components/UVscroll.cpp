/*
 * Scrolls the main texture of the object's sprite at a steady speed.
 */
#include "common/components/UVscroll.h"

#include <cmath>

#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(UVscroll, _scrollSpeed)

void UVscroll::OnFirstFrame() { _rend = Owner()->GetComponent<SpriteRenderer>(); }

void UVscroll::Update() {
    if (!_rend) return;
    // Keeps only the fraction, as a repeating texture looks the same after a whole turn, and cuts
    // before narrowing to float: 12.5 s at 0.3 give 3.75, thus 0.75.
    const auto offset = [](float speed) { return static_cast<float>(std::fmod(Clock::Time() * speed, 1)); };
    _rend->OwnMaterial()->Properties.SetTextureOffset("_MainTex",
                                                      {offset(_scrollSpeed.X), offset(_scrollSpeed.Y)});
}

}  // namespace ombrik
