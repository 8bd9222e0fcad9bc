/*
 * Scrolls sprite textures by computing the offset from the clock instead of adding to it each
 * frame, so no error builds up and equal speeds stay in step.
 */
#include "common/spare/UVscroll.h"

#include <cmath>

#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(UVscroll, _scrollSpeed)
DESCRIBE(CloudScroller, _scrollSpeed)

namespace {

// The remainder keeps the offset within one picture: 0.5 a second after 3 seconds gives 0.5.
// Negative speeds give offsets from 0 down to above -1.
float OffsetNow(float speed) { return static_cast<float>(std::fmod(Clock::Time() * speed, 1)); }

}  // namespace

void UVscroll::OnFirstFrame() { _rend = Owner()->GetComponent<SpriteRenderer>(); }

void UVscroll::Update() {
    if (!_rend) return;
    _rend->OwnMaterial()->Properties.SetTextureOffset("_MainTex",
                                                      {OffsetNow(_scrollSpeed.X), OffsetNow(_scrollSpeed.Y)});
}

void CloudScroller::Update() {
    const auto clouds = Owner()->GetComponent<SpriteRenderer>();
    if (!clouds) return;
    auto& properties = clouds->OwnMaterial()->Properties;
    // Y is read back and written again, because the offset is set as a pair.
    properties.SetTextureOffset("_MainTex", {OffsetNow(_scrollSpeed), properties.GetTextureOffset().Y});
}

}  // namespace ombrik
