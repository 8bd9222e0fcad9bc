#include "lobby/settings/DiscordFreeCurrency.h"

#include "framework/notifications/NotificationService.h"
#include "items/ContextVariables.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(DiscordFreeCurrency, _indicator, _minimumChapter)

void DiscordFreeCurrency::OnFirstFrame() {
    const auto bus = GetNotificationService();
    bus->Subscribe(ContextVariables::MAIN_MENU_SEQUENCE_COMPLETED, this,
                   &DiscordFreeCurrency::OnMainMenuSequenceCompleted);
    bus->Subscribe(ContextVariables::DISCORD_BUTTON_CLICKED, this,
                   &DiscordFreeCurrency::OnDiscordButtonClicked);
    OnMainMenuSequenceCompleted({});
}

void DiscordFreeCurrency::OnMainMenuSequenceCompleted(NotificationEventData) {
    const auto params = GetData<GameParams>();
    _indicator->SetActive(params && !params->DiscordFreeCurrencyClaimed &&
                          params->Chapter() >= _minimumChapter);
}

void DiscordFreeCurrency::OnDiscordButtonClicked(NotificationEventData) { _indicator->SetActive(false); }

void DiscordFreeCurrency::OnDestroyed() {
    const auto bus = GetNotificationService();
    if (!bus) return;
    bus->UnSubscribe(ContextVariables::MAIN_MENU_SEQUENCE_COMPLETED, this,
                     &DiscordFreeCurrency::OnMainMenuSequenceCompleted);
    bus->UnSubscribe(ContextVariables::DISCORD_BUTTON_CLICKED, this,
                     &DiscordFreeCurrency::OnDiscordButtonClicked);
}

}  // namespace ombrik
