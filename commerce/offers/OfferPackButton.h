#pragma once

#include <vector>

#include "common/names/OfferType.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Text;

// The way from the lobby to offers, while one of them is there.
class OfferPackButton : public Component {
    DESCRIBED_CLASS(OfferPackButton, Component)

public:
    void Click();

    void OnEnabled() override;
    void Update() override;

private:
    void Refresh();

    std::vector<OfferType> _offerTypes;
    Ref<SceneObject> _root;              // what is seen
    Ref<SceneObject> _notificationPill;  // something can be claimed
    Ref<Text> _countdownText;
    std::vector<OfferType> _active;
    double _nextRefresh = 0;
};

}  // namespace ombrik
