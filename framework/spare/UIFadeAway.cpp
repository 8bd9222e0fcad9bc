#include "framework/spare/UIFadeAway.h"

#include "platform/data/Describe.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"

namespace ombrik {

DESCRIBE(UIFadeAway, image, fadeRate, FadeAway)

void UIFadeAway::FadeAway() {
    constexpr float from = -0.1f, to = 1;
    Tween::Value(from, to, (to - from) / fadeRate,
                 [material = image->OwnMaterial()](float amount) {
                     material->Properties.SetFloat("_FadeAmount", amount);
                 })
        .SetEase(Ease::Linear)
        .BindTo(this)
        .OnComplete([self = Ref(this)] { self->Owner()->SetActive(false); });
}

}  // namespace ombrik
