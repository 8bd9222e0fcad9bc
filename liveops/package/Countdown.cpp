/*
 * Shows the time left until a TimeConditions ends. Init decides whether there is anything to
 * count, and Update rewrites the text when the whole second changes.
 */
#include "liveops/package/Countdown.h"

#include "common/localization/Localization.h"
#include "liveops/conditions/Conditions.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"

namespace ombrik::Tesker {

DESCRIBE(Countdown, _useShortTxt, _countdownText, (_container, Optional))

void Countdown::Init(bool display, std::shared_ptr<TimeConditions> activeTime) {
    // Without an end there is nothing to count: the display is hidden and the old time is dropped,
    // so IsOver gives false.
    const bool isShown = display && activeTime && activeTime->HasEnd();
    Display(isShown);
    _activeTime = isShown ? std::move(activeTime) : nullptr;
}

void Countdown::Display(bool isShown) { (_container ? _container : Owner())->SetActive(isShown); }

bool Countdown::IsOver() const { return _activeTime && _activeTime->GetRemainingTime() <= TimeSpan(); }

std::string Countdown::FormatOf(TimeSpan left) const {
    const auto choose = [this](const char* shortFormat, const char* key) {
        return _useShortTxt ? shortFormat : Localization::GetTranslation(key);
    };
    if (left > TimeSpan::FromDays(1)) return Format(choose("{0} D", "l_days_left"), left.Days());
    // The limits are exclusive: 36 hours give "1 D", exactly 24 hours "24 H", and exactly 12 hours
    // "12:00:00" in the short form. Hours are rounded down, so 13.5 shows as 13.
    if (left > TimeSpan::FromHours(12))
        return Format(choose("{0} H", "l_end_in_hours"), FloorToInt(left.TotalHours()));
    if (left > TimeSpan::FromHours(1)) {
        return Format(choose("{0:D2}:{1:D2}:{2:D2}", "l_hours_minutes_seconds"), left.Hours(), left.Minutes(),
                      left.Seconds());
    }
    return Format(choose("{0:D2}:{1:D2}", "l_minutes_seconds"), left.Minutes(), left.Seconds());
}

void Countdown::Update() {
    const TimeSpan left = _activeTime ? _activeTime->GetRemainingTime() : TimeSpan();
    const bool isOver = left <= TimeSpan();
    // -1 marks the end and differs from 0, the last part of a second. So 0.5 s left still shows
    // "00:00", and the final text follows after it.
    const std::int64_t seconds = isOver ? -1 : left.Ticks() / TimeSpan::TicksPerSecond;
    if (std::exchange(_shownSeconds, seconds) == seconds) return;
    _countdownText->SetText(isOver ? Localization::GetTranslation("LastChance") : FormatOf(left));
}

}  // namespace ombrik::Tesker
