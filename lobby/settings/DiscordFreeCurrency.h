#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

class NotificationEventData;

// The badge on the button that leads to the community, shown while there is a reward for the visit.
class DiscordFreeCurrency : public Component {
    DESCRIBED_CLASS(DiscordFreeCurrency, Component)

public:
    void OnFirstFrame() override;
    void OnDestroyed() override;

private:
    void OnMainMenuSequenceCompleted(NotificationEventData data);
    void OnDiscordButtonClicked(NotificationEventData data);

    Ref<SceneObject> _indicator;
    int _minimumChapter = 2;
};

}  // namespace ombrik
