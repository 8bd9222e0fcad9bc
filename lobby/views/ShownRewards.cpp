/*
 * Remembers the reward views it hands out by their origin, since Release despawns those from the
 * provider but destroys the instantiated copies together with their objects.
 */
#include "lobby/views/ShownRewards.h"

#include <utility>

#include "items/ItemService.h"
#include "items/views/RewardView.h"
#include "items/views/RewardViewProvider.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

Ref<RewardView> ShownRewards::Add(const ItemDrop& drop, const Ref<SceneObject>& parent, Vec2 size) {
    _pooled.push_back(GetItemService()->RewardViewProvider().GetView(drop, parent));
    _pooled.back()->SetSize(size.X, size.Y);
    return _pooled.back();
}

void ShownRewards::AddCopy(const Ref<RewardView>& of, const Ref<SceneObject>& parent, Vec2 size) {
    _copies.push_back(Instantiate(of, parent));
    _copies.back()->SetSize(size.X, size.Y);
}

// Each list is emptied before its views go, so a second call finds nothing to release. Views that
// are already gone are skipped.
void ShownRewards::Release() {
    for (const auto& view : std::exchange(_pooled, {})) {
        if (view) view->Despawn();
    }
    for (const auto& view : std::exchange(_copies, {})) {
        if (view) Destroy(view->Owner());
    }
}

}  // namespace ombrik
