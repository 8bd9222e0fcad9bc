/*
 * Simulates an ad network inside the game: requests to load or show an ad become JSON events with
 * a due time, which a frame hook later delivers to the callback. Load and Show queue their answers
 * through Say; Step hands over those that are due and updates the ready flags. A shown ad is a
 * card whose LocalAdvert counts down and queues further events through closures. Chances from the
 * settings decide whether a request fails or stays unanswered. Initialize has to come first, since
 * Load does nothing without it.
 */
#include "sdk_bridge/zub/LocalAdNetwork.h"

#include <algorithm>
#include <thread>

#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Random.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/sound/AudioSource.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(LocalAdSettings, (LoadSeconds, "loadSeconds"), (VideoSeconds, "videoSeconds"),
         (InterstitialSeconds, "interstitialSeconds"), (NoFill, "noFill"), (ShowFails, "showFails"),
         (NeverAnswers, "neverAnswers"), (Revenue, "revenue"), (SecondsBetweenAds, "secondsBetweenAds"))
DESCRIBE(LocalAdvert, _countdown, _end, Close, Click)

namespace {

// The constructor adds each network and the destructor removes it, so the hook steps only those
// that exist.
std::vector<LocalAdNetwork*> networks;
const FrameHook step(FramePhase::Input, 100, [] {
    for (LocalAdNetwork* network : networks) network->Step();
});

// A chance of 0 returns before a number is drawn, so a setting that is off leaves the random
// sequence as it was.
bool Happens(double chance) { return chance > 0 && Random::Looks().Double() < chance; }

}  // namespace

void LocalAdvert::Begin(double seconds, std::function<void()> onClicked, std::function<void(bool)> onClosed) {
    _endsAt = Clock::UnscaledTime() + seconds;
    _onClicked = std::move(onClicked);
    _onClosed = std::move(onClosed);
    Owner()->GetComponent<AudioSource>()->Play();
    // Sets the countdown text at once. With 0 seconds this already closes the ad, so onClosed can
    // run before Begin returns.
    Update();
}

double LocalAdvert::SecondsLeft() const { return _endsAt - Clock::UnscaledTime(); }

void LocalAdvert::Update() {
    if (!_onClosed) return;
    if (SecondsLeft() <= 0) {
        Close();
        return;
    }
    // Rounded up, so 2.4 seconds left show as 3. The text is set only when that number changes.
    const int seconds = CeilToInt(SecondsLeft());
    if (seconds != _shownSeconds) _countdown->SetText(Format("{0}", _shownSeconds = seconds));
}

void LocalAdvert::Close() {
    // Taking the callback out first makes a second call do nothing, whether the button or the
    // countdown came first.
    const auto onClosed = std::exchange(_onClosed, nullptr);
    if (!onClosed) return;
    _end->Play();
    Destroy(Owner());
    // Closing with 1.2 seconds left passes false, running out passes true.
    onClosed(SecondsLeft() <= 0);
}

LocalAdNetwork::LocalAdNetwork(LocalAdSettings settings) : Settings(settings) { networks.push_back(this); }
LocalAdNetwork::~LocalAdNetwork() { std::erase(networks, this); }

void LocalAdNetwork::Initialize(IZubVexaCallback& callback) {
    _callback = &callback;
    _isInitialized = true;
    // Queued instead of sent, so the callback runs in a later Step and not inside Initialize.
    _due.push_back(
        {Clock::UnscaledTime(), R"({"name":"OnSdkInitializedEvent","isSuccessfullyInitialized":true})"});
}

void LocalAdNetwork::SetPublisherSignal(const std::string& key, const std::string& value) {
    Json signals = _signals.empty() ? Json::Members() : Json::Parse(_signals);
    signals.Set(key, value);
    _signals = signals.ToText();
}

void LocalAdNetwork::SetSdkParameter(const std::string& key, const std::string& value) {
    _parameters.emplace_back(key, value);
}

std::optional<std::string> LocalAdNetwork::LogSdkDebugInfo() const {
    Json parameters = Json::Members();
    for (const auto& [key, value] : _parameters) parameters.Set(key, value);
    Json report =
        Json::Members{{"test_mode", _isTestMode}, {"verbose", _isVerbose}, {"parameters", parameters}};
    report.Set("publisher_signals", _signals.empty() ? Json::Members() : Json::Parse(_signals));
    return report.ToText({.Indent = 2});
}

void LocalAdNetwork::Load(Placement& placement) {
    if (!_isInitialized || placement.IsLoading || placement.IsReady) return;
    // Returns before IsLoading is set, so that a later request isn't refused as already loading.
    if (Happens(Settings.NeverAnswers)) return;
    placement.IsLoading = true;
    ++placement.Ads;
    Say(placement, Happens(Settings.NoFill) ? "LoadFailed" : "Loaded", Settings.LoadSeconds);
}

void LocalAdNetwork::Show(Placement& placement) {
    if (!placement.IsReady) return;
    placement.IsReady = false;
    if (Happens(Settings.NeverAnswers)) return;
    // An ad that can't be shown is reported as closed at once.
    if (Happens(Settings.ShowFails)) return Say(placement, "Hidden", 0);
    const bool isShown = Guarded("an ad", [&] {
        const Ref<SceneObject> card = Instantiate(Assets::Load<SceneObject>(placement.Template));
        card->SurviveSceneChanges();
        // Both are queued before Begin, because an ad of 0 seconds queues its Hidden event inside
        // Begin, and that one has to come last.
        Say(placement, "Displayed", 0);
        Say(placement, "Impression", 0);
        card->GetComponent<LocalAdvert>()->Begin(
            &placement == &_rewarded ? Settings.VideoSeconds : Settings.InterstitialSeconds,
            [this, &placement] { Say(placement, "Clicked", 0); },
            [this, &placement](bool isWhole) { Say(placement, "Hidden", 0, isWhole); });
    });
    if (!isShown) Say(placement, "Hidden", 0);
}

void LocalAdNetwork::Say(const Placement& placement, const char* what, double after, bool isRewarded) {
    // The number of the ad also picks the creative: ad 1 gets card-2, ad 2 card-3 and ad 3 card-1.
    Json event = Json::Members{{"name", placement.Events + what + "Event"},
                               {"id", Format("local-{0}", placement.Ads)},
                               {"adFormat", &placement == &_rewarded ? "rewarded" : "interstitial"},
                               {"revenue", Settings.Revenue},
                               {"creativeId", Format("card-{0}", placement.Ads % 3 + 1)},
                               {"rewardUser", isRewarded}};
    if (std::string_view(what) == "LoadFailed") {
        event.Set("errorCode", 204);
        event.Set("errorMessage", "no fill");
    }
    _due.push_back({Clock::UnscaledTime() + after, event.ToText()});
}

void LocalAdNetwork::Step() {
    std::vector<DueEvent> due;
    const auto isLater = [](const DueEvent& event) { return event.Time > Clock::UnscaledTime(); };
    // Moves the due events to the front in the order in which they were queued. They leave _due
    // before delivery, since a handler may request an ad and so append to it.
    const auto later = std::stable_partition(_due.begin(), _due.end(), std::not_fn(isLater));
    due.assign(_due.begin(), later);
    _due.erase(_due.begin(), later);
    for (const DueEvent& event : due) {
        for (Placement* placement : {&_interstitial, &_rewarded}) {
            const bool isLoaded = event.Text.find(placement->Events + "LoadedEvent") != std::string::npos;
            if (!isLoaded && event.Text.find(placement->Events + "LoadFailedEvent") == std::string::npos)
                continue;
            // Set before the callback runs, so a handler that asks whether an ad is ready gets the
            // new state.
            placement->IsLoading = false;
            placement->IsReady = isLoaded;
        }
        std::thread([&] { _callback->OnEvent(event.Text); }).join();
    }
}

}  // namespace ombrik
