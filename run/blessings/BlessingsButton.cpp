/*
 * Shows whether blessings are active and how long the shortest timer still runs, and opens their
 * popup. Two layers of subscriptions keep it current: blessing notifications decide which timers
 * are followed, and the updates of those timers redraw the labels. Both are dropped when the
 * button is disabled and built anew when it is enabled.
 */
#include "run/blessings/BlessingsButton.h"

#include "actions/blessings/BlessingsService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "framework/widgets/AccessControlButton.h"
#include "persistence/records/BlessingData.h"
#include "persistence/timers/Timer.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"
#include "run/blessings/BlessingsPopUp.h"

namespace ombrik {

DESCRIBE(BlessingsButton, _accessButton, _activeGlow, _titleLabel, _timerLabel)

void BlessingsButton::OnCreated() {
    _titleLabel->Owner()->SetAsLastSibling();  // over the glow
    _accessButton->Clicked.Add([](bool hasAccess) {
        if (hasAccess) Popup::New<BlessingsPopUp>().SetBackdrop(BackdropUsage::TriggerEvent);
    });
}

void BlessingsButton::OnEnabled() {
    // Leaves before subscribing, so a button that hides itself holds no connections.
    if (!GetBlessingsService()->BlessingsEnabled()) return Owner()->SetActive(false);
    for (const auto* event : {&NotificationMeta::ActivateBlessing, &NotificationMeta::DeactivateBlessing})
        _blessings.emplace_back(
            GetNotificationService()->Subscribe(*event, [this](auto&&) { FollowTimers(); }));
    FollowTimers();
}

void BlessingsButton::OnDisabled() {
    _blessings.clear();
    _timers.clear();
}

void BlessingsButton::FollowTimers() {
    // The old connections go first, or a timer that still runs would be followed twice.
    _timers.clear();
    const auto service = GetBlessingsService();
    for (const BlessingType type : BlessingsService::Types) {
        const BlessingData& blessing = service->GetBlessingData(type);
        if (blessing.IsActive())
            _timers.emplace_back(blessing.Timer->OnUpdate.Add([this](Timer&) { Refresh(); }));
    }
    Refresh();
}

void BlessingsButton::Refresh() const {
    const auto service = GetBlessingsService();
    const auto timer = service->GetShortestActiveTimer();
    const bool isActive = service->HasActiveBlessings();
    _activeGlow->SetActive(isActive);
    _timerLabel->Owner()->SetActive(timer != nullptr);
    _titleLabel->Owner()->SetActive(!timer);  // bought ones have none
    if (timer) _timerLabel->SetText(Format(timer->TimeLeft()));
}

std::string BlessingsButton::Format(TimeSpan left) {
    // The total includes whole days, so 25 hours and 5 minutes give "25h05". Below one hour the
    // format changes: 247 seconds give "4:07".
    const auto hours = static_cast<int>(left.TotalHours());
    // The namespace is spelled out because the member function hides the free one of the same
    // name.
    return hours > 0 ? ombrik::Format("{0}h{1:D2}", hours, left.Minutes())
                     : ombrik::Format("{0}:{1:D2}", left.Minutes(), left.Seconds());
}

}  // namespace ombrik
