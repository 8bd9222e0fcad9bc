#pragma once

#include "framework/screens/Screen.h"
#include "platform/core/Event.h"

namespace ombrik {

class Text;

// The home of the lobby: where the player stands in the campaign, and the way into the next run.
class PreGameRootCanvasController : public Screen {
    DESCRIBED_CLASS(PreGameRootCanvasController, Screen)

public:
    Event<> OnPlayButtonPressed;

    void Play() { OnPlayButtonPressed.Raise(); }

protected:
    void OnOpen() override;

private:
    Ref<Text> _chapterText;
    Ref<Text> _levelText;
};

}  // namespace ombrik
