#pragma once

#include "framework/screens/Screen.h"
#include "platform/core/Event.h"

namespace ombrik {

class Text;
class UIProgressBar;

// The home of the lobby: where the player stands in the campaign, and the way into the next run.
class PreGameRootCanvasController : public Screen {
    DESCRIBED_CLASS(PreGameRootCanvasController, Screen)

public:
    Event<> OnPlayButtonPressed;

    void OnStartPressed();          // refused until the lobby has shown all that is new
    void UpdateMainMissionPanel();  // a won level fills the bar

protected:
    void OnOpen() override { ShowMission(); }

private:
    void ShowMission();

    Ref<Text> _chapterNameText;
    Ref<Text> _missionProgressText;
    Ref<UIProgressBar> _progressBar;
};

}  // namespace ombrik
