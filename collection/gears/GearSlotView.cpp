/*
 * Keeps the inventory index of the gear in a slot and shows its card, with a negative index for an
 * empty slot.
 */
#include "collection/gears/GearSlotView.h"

#include "collection/gears/GearView.h"
#include "items/gears/GearService.h"
#include "platform/data/Describe.h"
#include "platform/motion/Animator.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(GearSlotView, View, (_lockRoot, Optional), (_animator, Optional), _objectsToDisableOnDisable)

void GearSlotView::SetContent(int inventoryIndex) {
    _content = inventoryIndex;
    View->Owner()->SetActive(!IsEmpty());
    // An empty slot has no valid index, so the inventory is read only for a filled one.
    if (!IsEmpty()) View->Initialize(GetGearService()->Inventory()[inventoryIndex]);
}

void GearSlotView::SetLocked() {
    if (_lockRoot) _lockRoot->SetActive(true);
    // A locked slot also loses its content.
    SetContent(-1);
}

void GearSlotView::UnlockAnimation() {
    if (_lockRoot) _lockRoot->SetActive(false);
    if (!_animator) return;
    // The animator is switched on first, then given its trigger.
    _animator->SetEnabled(true);
    _animator->SetTrigger("Unlock");
}

void GearSlotView::OnDisabled() {
    for (const auto& object : _objectsToDisableOnDisable) object->SetActive(false);
}

}  // namespace ombrik
