/*
 * Declares a popup that asks whether a saved run goes on or ends; Initialize takes the save and
 * one callback for each answer. Resuming goes straight to Leave with its callback, while ending
 * first runs the coroutine AskBeforeEnd.
 */
#pragma once

#include <functional>

#include "framework/popups/Popup.h"
#include "items/views/ShownRewards.h"

namespace ombrik {

class Text;
class UIProgressBar;
struct ResumeRunSave;

// Asks whether the player wants to continue an interrupted run, whose mode is set already.
class ResumeRunPopup : public Popup {
    DESCRIBED_CLASS(ResumeRunPopup, Popup)

public:
    void Initialize(const ResumeRunSave& run, std::function<void()> onResume, std::function<void()> onEndRun);

protected:
    void OnClose() override;

private:
    void SetupContext();
    void SetupProgressIndicator(int fightIndex, int totalWaves);
    void RefreshRewards();
    void AddRewards();
    void OnResumeClicked() { Leave(true, _onResume); }
    void OnEndRunClicked() { AskBeforeEnd(this).Forget(); }
    // Static with a Ref to the popup, because the coroutine's frame keeps that copy and can test
    // it after a suspension, where a bare this could dangle.
    static Task<> AskBeforeEnd(Ref<ResumeRunPopup> self);
    void Leave(bool resumes, const std::function<void()>& action);

    Ref<Text> _contextLabel, _missionLabel, _waveLabel;
    Ref<UIProgressBar> _progressIndicator;
    Ref<SceneObject> _rewardContainer;
    Vec2 _rewardViewSize{50, 50};
    Ref<Button> _resumeButton, _endRunButton;

    std::function<void()> _onResume, _onEndRun;
    bool _didResume = false;
    ShownRewards _rewardViews;
};

}  // namespace ombrik
