/*
 * Offers a video in windows of some hours, each backed by a tagged timer and saved with the local
 * data. RefreshStatus goes on to the next window once the timer of the current one is gone.
 * IsAvailable looks at the stored state alone, so RefreshStatus has to be called first.
 */
#include "collection/summon/TimeLimitedRV.h"

#include "collection/summon/SummonTables.h"
#include "framework/RemoteConfigService.h"
#include "persistence/local/SaveGameService.h"
#include "persistence/timers/Timer.h"
#include "platform/data/Format.h"

namespace ombrik {

TimeLimitedRV::TimeLimitedRV(std::string referenceID) : _referenceID(std::move(referenceID)) {
    const auto& saved = GetSaveGameService()->RVValues.RVInfos;
    if (const auto found = saved.find(_referenceID); found != saved.end())
        _rvInfo = found->second;
    else
        _rvInfo.Amount = GetRemoteConfiguration<ABGachaTimers>()->RVPerPeriod;
}

// The status is a set of bits, so Clicked can stand beside Visible.
bool TimeLimitedRV::Has(RVStatus status) const {
    return (static_cast<int>(_rvInfo.Status) & static_cast<int>(status)) != 0;
}

bool TimeLimitedRV::IsAvailable() const { return Has(RVStatus::Visible) && _rvInfo.Amount > 0; }

void TimeLimitedRV::RVTaken() {
    _rvInfo.Status =
        static_cast<RVStatus>(static_cast<int>(_rvInfo.Status) | static_cast<int>(RVStatus::Clicked));
    --_rvInfo.Amount;
    Save();
}

void TimeLimitedRV::RefreshStatus() {
    if (_rvInfo.Status == RVStatus::None) return OpenWindow();
    const RVStatus window = Has(RVStatus::Visible) ? RVStatus::Visible : RVStatus::Hidden;
    if (!Has(window) || IsRunning(window)) return;
    // Visible alone that has run out becomes Hidden if the configuration wants it. Visible with
    // Clicked, or Hidden, leads to a new visible window.
    const bool wasIgnored = window == RVStatus::Visible && !Has(RVStatus::Clicked);
    if (wasIgnored && GetRemoteConfiguration<ABGachaTimers>()->HideRVIfNotClicked)
        SetStatus(RVStatus::Hidden);
    else
        OpenWindow();
}

std::string TimeLimitedRV::TagOf(RVStatus window) const {
    return Format("{0}:{1}", _referenceID, NameOf(window));
}
bool TimeLimitedRV::IsRunning(RVStatus window) const { return bool(Timer::TryGet(TagOf(window))); }

void TimeLimitedRV::OpenWindow() {
    _rvInfo.Amount = _maxRVAmount;
    SetStatus(RVStatus::Visible);
}

void TimeLimitedRV::SetStatus(RVStatus status) {
    // Replaces all bits, so a click counts for its own window and not for the next.
    _rvInfo.Status = status;
    // The hours are read when a window begins, so ModifyInterval has to come before that to affect
    // it.
    Timer::New(TimeSpan::FromHours(_rvRechargeTimeHours), TagOf(status));
    Save();
}

void TimeLimitedRV::Save() const {
    const auto local = GetSaveGameService();
    local->RVValues.RVInfos[_referenceID] = _rvInfo;
    local->SaveLocalData();
}

}  // namespace ombrik
