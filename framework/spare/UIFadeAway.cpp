#include "platform/data/Describe.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"

namespace ombrik {

// Lets an image dissolve, and hides its object then.
class UIFadeAway : public Component {
    DESCRIBED_CLASS(UIFadeAway, Component)

public:
    void FadeAway() {
        constexpr float from = -0.1f, to = 1;
        Tween::Value(from, to, (to - from) / fadeRate,
                     [material = image->OwnMaterial()](float amount) {
                         material->Properties.SetFloat("_FadeAmount", amount);
                     })
            .SetEase(Ease::Linear)
            .BindTo(this)
            .OnComplete([self = Ref(this)] { self->Owner()->SetActive(false); });
    }

private:
    Ref<Image> image;
    float fadeRate = 1;  // parts of the image a second
};
DESCRIBE(UIFadeAway, image, fadeRate, FadeAway)

}  // namespace ombrik
