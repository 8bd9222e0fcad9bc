/*
 * Shows or hides a badge. It is checked on the first frame and again whenever the main menu's
 * sequence completes, and appears if the reward is unclaimed and the player has come far enough. A
 * click on the button hides it.
 */
#include "framework/notifications/NotificationService.h"
#include "items/ContextVariables.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

// The badge on the button that leads to the community, shown while there is a reward for the visit.
class DiscordFreeCurrency : public Component {
    DESCRIBED_CLASS(DiscordFreeCurrency, Component)

public:
    void OnFirstFrame() override {
        const auto bus = GetNotificationService();
        bus->Subscribe(ContextVariables::MAIN_MENU_SEQUENCE_COMPLETED, this,
                       &DiscordFreeCurrency::OnMainMenuSequenceCompleted);
        bus->Subscribe(ContextVariables::DISCORD_BUTTON_CLICKED, this,
                       &DiscordFreeCurrency::OnDiscordButtonClicked);
        // Sets the badge at once instead of waiting for the next notification. The handler doesn't
        // read its data, so empty data will do.
        OnMainMenuSequenceCompleted({});
    }

private:
    void OnMainMenuSequenceCompleted(NotificationEventData) {
        const auto params = GetData<GameParams>();
        // Without saved parameters the badge stays hidden. With a minimum of 2, a player in
        // chapter 1 doesn't see it.
        _indicator->SetActive(params && !params->DiscordFreeCurrencyClaimed &&
                              params->Chapter() >= _minimumChapter);
    }

    // Hides the badge without looking at the save. If the reward is still unclaimed when the
    // menu's sequence next completes, the badge returns.
    void OnDiscordButtonClicked(NotificationEventData) { _indicator->SetActive(false); }

    Ref<SceneObject> _indicator;
    int _minimumChapter = 2;
};
DESCRIBE(DiscordFreeCurrency, _indicator, _minimumChapter)

}  // namespace ombrik
