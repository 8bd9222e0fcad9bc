#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

class NotificationEventData;

// The badge on the way to the community, while a gift waits there.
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
