#pragma once

#include "platform/scene/AuthoredEvent.h"
#include "platform/scene/Component.h"

namespace ombrik {

class FactionSO;
class Image;

// Marks gears of a faction that the current mode favours.
class FactionBonusUIElement : public Component {
    DESCRIBED_CLASS(FactionBonusUIElement, Component)

public:
    void Refresh(const Ref<FactionSO>& faction);

private:
    Ref<Image> _factionIcon;  // may be null
    AuthoredEvent<> _onActivateEvent, _onDeactivateEvent;
};

}  // namespace ombrik
