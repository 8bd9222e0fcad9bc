/*
 * Makes a row of views grow in turn from half size to the scale they have now, by giving each
 * tween a longer delay.
 */
#include "framework/widgets/ViewRoot.h"

#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

void IViewRootExtension::DoChain(const std::vector<Ref<IViewRoot>>& views, float delayBetween) {
    float delay = 0;
    for (const Ref<IViewRoot>& view : views) {
        const Ref<SceneObject> root = view->Root();
        const std::string id = std::to_string(root->InstanceId()) + "chain";
        Tween::CompleteAllSilently(root);  // so that the present size is the final one
        Tween::Scale(root, root->LocalScale(), 0.3f)
            .From(0.5f)
            .SetEase(Ease::OutQuart)
            .SetDelay(delay)
            .SetId(id);
        // With 0.1 between them, three views start at 0, 0.1 and 0.2 seconds.
        delay += delayBetween;
    }
}

}  // namespace ombrik
