/*
 * Shows or hides its object by whether the faction service reports the faction as buffed, and
 * raises the matching event on every refresh.
 */
#include "items/views/FactionBonusUIElement.h"

#include "framework/BaseGameContext.h"
#include "items/definitions/FactionService.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"

namespace ombrik {

DESCRIBE(FactionBonusUIElement, (_factionIcon, Optional), _onActivateEvent, _onDeactivateEvent)

void FactionBonusUIElement::Refresh(const Ref<FactionSO>& faction) {
    const auto service = BaseGameContext::TryGet<FactionService>();
    // Without a faction service nothing counts as buffed, so the marker hides.
    const bool isBuffed = service && service->FactionBuffed(faction);
    Owner()->SetActive(isBuffed);
    (isBuffed ? _onActivateEvent : _onDeactivateEvent).Raise();
    if (isBuffed && _factionIcon) _factionIcon->SetSprite(faction->Icon);
}

}  // namespace ombrik
