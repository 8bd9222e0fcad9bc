#pragma once

#include <array>
#include <functional>
#include <string>
#include <vector>

#include "platform/data/Described.h"
#include "platform/scene/Component.h"
#include "sdk_bridge/zub/IZubVexaPlugin.h"

namespace ombrik {

class AudioSource;
class Text;

// The behaviour of the local network: probabilities from 0 to 1, times in seconds.
struct LocalAdSettings {
    DESCRIBED_RECORD(LocalAdSettings)
    double LoadSeconds = 0;
    double VideoSeconds = 3, InterstitialSeconds = 3;
    double NoFill = 0;             // there is no ad to load
    double ShowFails = 0;          // a loaded ad can't be shown
    double NeverAnswers = 0;       // no event comes
    double Revenue = 0.012;        // for one impression, in dollars
    double SecondsBetweenAds = 0;  // an interstitial isn't available for this time after an ad
};

// The ad: a card that covers the screen, with a countdown, a button to close it and a link.
class LocalAdvert : public Component {
    DESCRIBED_CLASS(LocalAdvert, Component)

public:
    // `onClosed` gets whether the ad was watched to its end.
    void Begin(double seconds, std::function<void()> onClicked, std::function<void(bool)> onClosed);
    void Close();
    void Click() { _onClicked(); }

    void Update() override;

private:
    double SecondsLeft() const;

    Ref<Text> _countdown;
    Ref<AudioSource> _end;
    double _endsAt = 0;
    int _shownSeconds = -1;
    std::function<void()> _onClicked;
    std::function<void(bool)> _onClosed;
};

// An ad network without a publisher. An ad takes some time to load, may not be available, and can be shown
// once. The network answers only by events, from a thread of its own. The frame in which an event is due
// waits for it, so that the same seed gives the same run.
class LocalAdNetwork : public IZubVexaPlugin {
public:
    explicit LocalAdNetwork(LocalAdSettings settings);
    ~LocalAdNetwork() override;

    void Initialize(IZubVexaCallback& callback) override;
    bool IsInitialized() const override { return _isInitialized; }
    void SetPublisherSignal(const std::string& key, const std::string& value) override;
    void SetPublisherSignals(const std::string& json) override { _signals = json; }
    void SetVerboseLogging(bool enabled) override { _isVerbose = enabled; }
    void SetSdkParameter(const std::string& key, const std::string& value) override;
    void SetTestMode(bool enabled) override { _isTestMode = enabled; }
    std::optional<std::string> LogSdkDebugInfo() const override;

    void LoadInterstitial() override { Load(_interstitial); }
    bool IsInterstitialReady() const override { return _interstitial.IsReady; }
    void ShowInterstitial() override { Show(_interstitial); }
    void LoadRewardedAd() override { Load(_rewarded); }
    bool IsRewardedAdReady() const override { return _rewarded.IsReady; }
    void ShowRewardedAd() override { Show(_rewarded); }

    // Sends the events that are due. Called in each frame.
    void Step();

    LocalAdSettings Settings;

private:
    struct Placement {
        std::string Events;    // the first part of their names: "OnInterstitial"
        std::string Template;  // for the card
        bool IsLoading = false, IsReady = false;
        int Ads = 0;
    };
    struct DueEvent {
        double Time;
        std::string Text;
    };

    void Load(Placement& placement);
    void Show(Placement& placement);
    void Say(const Placement& placement, const char* what, double after, bool isRewarded = false);

    IZubVexaCallback* _callback = nullptr;
    bool _isInitialized = false, _isVerbose = false, _isTestMode = false;
    std::string _signals;
    std::vector<std::pair<std::string, std::string>> _parameters;
    Placement _interstitial{.Events = "OnInterstitial", .Template = "sdk/Interstitial"};
    Placement _rewarded{.Events = "OnRewardedAd", .Template = "sdk/RewardedVideo"};
    std::vector<DueEvent> _due;
};

}  // namespace ombrik
