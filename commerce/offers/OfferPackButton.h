#pragma once

#include <vector>

#include "common/names/OfferType.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Text;

// The lobby's button for offer packs, shown while one of them is available.
class OfferPackButton : public Component {
    DESCRIBED_CLASS(OfferPackButton, Component)

public:
    void Click();

    void OnEnabled() override;
    void Update() override;

private:
    void Refresh();

    std::vector<OfferType> _offerTypes;
    Ref<SceneObject> _root;              // shown and hidden
    Ref<SceneObject> _notificationPill;  // shown when something can be claimed
    Ref<Text> _countdownText;
    std::vector<OfferType> _active;
    double _nextRefresh = 0;
};

}  // namespace ombrik
