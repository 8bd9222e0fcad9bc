/*
 * Computes UTC as a reference moment plus the unscaled engine time that has passed since. The
 * reference starts as the device's time and is replaced by the first valid Date header from
 * servers asked in parallel. With or without an answer, the source then counts as initialised and
 * calls those who wait. With debug access a second clock wraps it, which shifts the time or
 * replaces it and keeps its state in the preferences.
 */
#include "framework/Realtime.h"

#include <fmt/format.h>

#include <cstdlib>
#include <sstream>

#include "common/TrustedTime.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/scene/Engine.h"
#include "platform/system/Device.h"
#include "platform/system/Http.h"
#include "platform/system/Preferences.h"
#include "sdk_bridge/AccessProcess.h"

namespace ombrik {

namespace {

constexpr const char* BuiltInServers = "http://example.com/ http://example.org/ http://example.net/";
constexpr int Attempts = 3;
constexpr double SecondsBetweenAttempts = 2;
constexpr int TimeoutMilliseconds = 3000;

constexpr const char* PrefKeyMode = "CheatTime_Mode";
constexpr const char* PrefKeyOffsetSeconds = "CheatTime_OffsetSeconds";
constexpr const char* PrefKeyManualUtc = "CheatTime_ManualUtc";
// Holds whole seconds, so a stored manual time loses its fraction.
constexpr const char* DateFormat = "yyyy-MM-dd HH:mm:ss";

std::shared_ptr<ITimeSource> source;
const ResetHook reset([] { source = nullptr; });

// The time that a server has sent; empty if there is none.
std::optional<DateTime> ReadDate(const std::string& server, const HttpResponse& response, bool isFirst) {
    if (response.Outcome != HttpOutcome::Answered) {
        const bool isLate = response.Outcome == HttpOutcome::TimedOut;
        if (isFirst)  // without a network each attempt would say the same
            Log::Warning(isLate ? "NTP request to " + server + " timed out."
                                : "Exception during NTP request to " + server + ": " + response.ErrorText);
        return std::nullopt;
    }
    const std::string* date = response.FindHeader("Date");
    if (!response.IsSuccess() || !date) {
        Log::Error(fmt::format("NTP request failed for {}: {}", server, HttpStatusName(response.Status)));
        return std::nullopt;
    }
    const auto utc = DateTime::TryParse(*date, "ddd, dd MMM yyyy HH:mm:ss 'GMT'");
    // An unreadable date returns empty and so counts as a failed answer.
    if (!utc) Log::Error("Failed to parse Date header: " + *date);
    return utc;
}

// Asks all servers at once and returns the first time. The other answers are ignored.
Task<std::optional<DateTime>> AskAll(const std::vector<std::string>& servers, bool isFirst) {
    const TaskSource<std::optional<DateTime>> first;
    // Shared, because each callback holds its own copy of the captures and all must count down the
    // same number.
    const auto waitingFor = std::make_shared<std::size_t>(servers.size());
    // Without servers no callback would run and the awaiting caller would never go on.
    if (servers.empty()) first.TrySetResult(std::nullopt);
    for (const std::string& server : servers) {
        HttpRequest request;
        request.Url = server;
        request.TimeoutMilliseconds = TimeoutMilliseconds;
        request.HeadersOnly = true;
        Http::Send(std::move(request), [=](const HttpResponse& response) {
            const auto utc = ReadDate(server, response, isFirst);
            // Only failures count down, as a valid time skips the decrement. With three servers,
            // two failures leave 1 and the third ends the round empty; after one success the count
            // can't reach 0.
            if (utc || --*waitingFor == 0) first.TrySetResult(utc);
        });
    }
    return first.Task();
}

}  // namespace

ITimeSource& Realtime::Source() {
    if (!source) {
        source = RealTimeSource::Start(RealTimeSource::DefaultServers());
        // Access is checked once, when the source is made.
        if (AccessProcess::IsGranted()) source = std::make_shared<CheatTimeSource>(source);
    }
    return *source;
}

bool Realtime::IsConfirmed() {
    constexpr std::int64_t tolerance = 60;  // seconds
    // Otherwise the trusted time must agree: 60 seconds apart still passes, 61 does not.
    return Source().IsConfirmed() ||
           (TrustedTime::Trusted() &&
            std::abs(TrustedTime::Timestamp() - UtcNow().ToUnixSeconds()) <= tolerance);
}

// Gives UtcNow a usable value before any server has answered.
RealTimeSource::RealTimeSource() { SetReference(Clock::UtcNow()); }

std::shared_ptr<RealTimeSource> RealTimeSource::Start(std::vector<std::string> timeServers) {
    const std::shared_ptr<RealTimeSource> created(new RealTimeSource());
    RequestNetworkTime(created, std::move(timeServers)).Forget();
    return created;
}

std::vector<std::string> RealTimeSource::DefaultServers() {
    if (!Device::IsInternetReachable()) return {};
    std::istringstream text(Preferences::GetText("TimeServers", BuiltInServers));
    std::vector<std::string> servers;
    for (std::string server; text >> server;) servers.push_back(server);
    return servers;
}

// Holds the source by shared pointer, so it outlives the awaits even if its creator drops it.
Task<> RealTimeSource::RequestNetworkTime(std::shared_ptr<RealTimeSource> self,
                                          std::vector<std::string> timeServers) {
    for (int attempt = 0; attempt < Attempts; ++attempt) {
        if (const auto utc = co_await AskAll(timeServers, attempt == 0)) {
            self->SetReference(*utc);
            self->_isConfirmed = true;
            break;
        }
        Log::Warning("Failed to synchronize network time from any NTP server. Using device UTC.");
        // Also follows the last failed round. Three rounds of up to 3 seconds with 2 seconds after
        // each take about 15 seconds; with no servers it is about 6.
        co_await tasks::DelayRealtime(SecondsBetweenAttempts);
    }
    // Set before the event, so a callback that asks or subscribes again finds the source
    // initialised.
    self->_isInitialized = true;
    self->_onRealtimeLoaded.Raise();
}

void RealTimeSource::SetReference(DateTime utc) {
    _networkUtcTime = utc;
    _offset = Clock::UnscaledTime();
}

DateTime RealTimeSource::UtcNow() const {
    // A reference of 12:00:00 taken at second 40 reads 12:01:00 at second 100.
    return _networkUtcTime + TimeSpan::FromSeconds(Clock::UnscaledTime() - _offset);
}

void RealTimeSource::SubscribeOnInitFinishedEventInternal(std::function<void()> callback) {
    if (_isInitialized)
        callback();
    else
        _onRealtimeLoaded.Add(std::move(callback));
}

// A stored manual time runs on from this start, so the time between two sessions is not added. If
// it can't be parsed, the device's time is used.
CheatTimeSource::CheatTimeSource(std::shared_ptr<ITimeSource> source)
    : _source(std::move(source)),
      _mode(static_cast<TimeMode>(Preferences::GetInt(PrefKeyMode))),
      _offset(TimeSpan::FromSeconds(Preferences::GetFloat(PrefKeyOffsetSeconds))),
      _manualUtc(
          DateTime::TryParse(Preferences::GetText(PrefKeyManualUtc), DateFormat).value_or(Clock::UtcNow())),
      _manualSetAtRealtime(Clock::UnscaledTime()) {}

DateTime CheatTimeSource::UtcNow() const {
    // The offset counts in this mode alone; manual time ignores it.
    if (_mode == TimeMode::Server) return _source->UtcNow() + _offset;
    return _manualUtc + TimeSpan::FromSeconds(Clock::UnscaledTime() - _manualSetAtRealtime);
}

void CheatTimeSource::SetMode(TimeMode mode) {
    _mode = mode;
    Preferences::SetInt(PrefKeyMode, static_cast<int>(mode));
    OnTimeChanged.Raise();
}

void CheatTimeSource::SetManualTime(DateTime utc) {
    _manualUtc = utc;
    _manualSetAtRealtime = Clock::UnscaledTime();
    Preferences::SetText(PrefKeyManualUtc, utc.ToText(DateFormat));
    // Comes last, since it raises the event and listeners must already read the new time.
    SetMode(TimeMode::Manual);
}

void CheatTimeSource::FastForward(TimeSpan span) {
    if (_mode == TimeMode::Manual) {
        // The moment of setting stays, so elapsed time is kept: 10:00:00 set 30 seconds ago reads
        // 11:00:30 after one hour forward.
        _manualUtc += span;
        Preferences::SetText(PrefKeyManualUtc, _manualUtc.ToText(DateFormat));
    } else {
        _offset += span;
        // A float holds whole seconds exactly up to 16,777,216, about 194 days.
        Preferences::SetFloat(PrefKeyOffsetSeconds, static_cast<float>(_offset.TotalSeconds()));
    }
    OnTimeChanged.Raise();
}

// Writes the fields directly instead of calling SetMode, so listeners are told once, after
// everything is back.
void CheatTimeSource::Reset() {
    _mode = TimeMode::Server;
    _offset = {};
    _manualUtc = Clock::UtcNow();
    _manualSetAtRealtime = Clock::UnscaledTime();
    Preferences::SetInt(PrefKeyMode, 0);
    Preferences::SetFloat(PrefKeyOffsetSeconds, 0);
    Preferences::Delete(PrefKeyManualUtc);
    OnTimeChanged.Raise();
}

}  // namespace ombrik
