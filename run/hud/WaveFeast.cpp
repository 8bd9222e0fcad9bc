/*
 * Reacts to the start and the end of each wave by switching prepared scene objects on. A start
 * shows the announcement with the mode's progress text; a successful end shows the feast, or the
 * triumph after the last fight, once the remains have been watched. The objects are switched off
 * before they are used again, so that their effects start anew.
 */
#include "battlefield/effects/Remains.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "platform/data/Describe.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"
#include "platform/sound/AudioSource.h"
#include "platform/ui/Text.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/flow/IWave.h"
#include "run/rules/GameplayService.h"
#include "run/rules/IMode.h"

namespace ombrik {

// Announces each wave while its first enemies are still on their way, and celebrates for a moment when it is
// won; the last one with more effects, before the victory.
class WaveFeast : public Component {
    DESCRIBED_CLASS(WaveFeast, Component)

public:
    void OnFirstFrame() override {
        GetNotificationService()->Subscribe(NotificationGameplay::WaveFinished, this,
                                            &WaveFeast::WaveFinished);
        GetNotificationService()->Subscribe(NotificationGameplay::WaveStarted, this, &WaveFeast::WaveStarted);
    }

private:
    void WaveStarted(NotificationEventData) {
        const auto progress = GameProgressManager::Instance();
        _begin->SetActive(false);
        // A run of a single fight gets no announcement.
        _begin->SetActive(progress->FightCount() > 1);
        // Modes without this module leave the text as it was.
        if (const auto module = CurrentMode()->TryGetModuleOfType<IProgressIndicatorModeModule>())
            _wave->SetText(module->GetProgressText());
    }
    void WaveFinished(NotificationEventData data) {
        const auto progress = GameProgressManager::Instance();
        // The index counts from 0: of 10 fights, index 9 is the last.
        const bool isLast = progress->FightIndex() + 1 >= progress->FightCount();
        _feast->SetActive(false);
        _triumph->SetActive(false);
        // Comes after both objects are switched off, so a wave that wasn't won also ends an
        // earlier celebration.
        if (data.GetValue<CompletionStatus>("status") != CompletionStatus::SUCCESS) return;
        const float seconds = Remains::SecondsToWatch();
        // Time to watch the remains means the conquest music, even after the last wave. Without it
        // the last wave gets no clip, and the others get _waveWon.
        const auto music = seconds > 0 ? _conquest : isLast ? nullptr : _waveWon;
        Tween::DelayedCall(seconds,
                           [music, feast = isLast ? _triumph : _feast] {
                               // The clip has to be set before the object is activated, as a
                               // source that plays on activation takes the clip it has then.
                               feast->GetComponent<AudioSource>()->SetClip(music);
                               feast->SetActive(true);
                           })
            .SetRealTime()
            .BindTo(this);
    }

    Ref<SceneObject> _begin, _feast, _triumph;
    Ref<Text> _wave;
    Ref<AudioClip> _waveWon, _conquest;  // the second after the fall of a keep or a boss
};
DESCRIBE(WaveFeast, _begin, _feast, _triumph, _wave, _waveWon, _conquest)

}  // namespace ombrik
