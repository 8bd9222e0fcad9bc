#pragma once

#include <vector>

#include "commerce/offers/OfferPackConfigService.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Text;

// The lobby's button for the offer packs of a family, shown while one of them is available.
class OfferPackButton : public Component {
    DESCRIBED_CLASS(OfferPackButton, Component)

public:
    void Click();

    void OnEnabled() override;
    void Update() override;

private:
    void Refresh();

    OfferFamily _family = OfferFamily::None;
    std::vector<OfferType> _offerTypes;  // those of the family that are there now
    Ref<SceneObject> _root;              // shown and hidden
    Ref<SceneObject> _notificationPill;  // shown when something can be claimed
    Ref<Text> _countdownText;
    double _nextRefresh = 0;
};

}  // namespace ombrik
