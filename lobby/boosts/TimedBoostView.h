#pragma once

#include "items/definitions/ScriptableGlobalGameplayBoostData.h"
#include "platform/core/Event.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Image;
class Text;

// A timed boost: offers it for a video, and then shows its remaining time.
class TimedBoostView : public Component {
    DESCRIBED_CLASS(TimedBoostView, Component)

public:
    void Initialize(Ref<ScriptableGlobalGameplayBoostData> boost);
    void WatchVideo();

private:
    void Refresh();

    Ref<ScriptableGlobalGameplayBoostData> _boost;
    Ref<Image> _icon;
    Ref<Text> _description, _timeLeft;
    Ref<SceneObject> _watch;
    ScopedConnection _countdown;
};

// Shows all timed boosts on the lobby's home page.
class TimedBoostsPanel : public Component {
    DESCRIBED_CLASS(TimedBoostsPanel, Component)

public:
    void OnFirstFrame() override;

private:
    Ref<TimedBoostView> _viewPrefab;
};

}  // namespace ombrik
