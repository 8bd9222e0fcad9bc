/*
 * Remembers a screen's views in two lists by origin, because pooled ones must be despawned and
 * copies destroyed.
 */
#include "items/views/ShownRewards.h"

#include <utility>

#include "items/views/RewardView.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

Ref<RewardView> ShownRewards::Keep(const Ref<RewardView>& view, Vec2 size) {
    view->SetSize(size.X, size.Y);
    _pooled.push_back(view);
    return view;
}

void ShownRewards::AddCopy(const Ref<RewardView>& of, const Ref<SceneObject>& parent, Vec2 size) {
    _copies.push_back(Instantiate(of, parent));
    _copies.back()->SetSize(size.X, size.Y);
}

void ShownRewards::Release() {
    // The list is emptied before the loop, so a second Release finds nothing to return twice.
    for (const auto& view : std::exchange(_pooled, {})) {
        if (view) view->Despawn();
    }
    for (const auto& view : std::exchange(_copies, {})) {
        if (view) Destroy(view->Owner());
    }
}

}  // namespace ombrik
