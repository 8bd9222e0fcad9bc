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

// How the local network behaves: chances from 0 to 1, times in seconds.
struct LocalAdSettings {
    DESCRIBED_RECORD(LocalAdSettings)
    double LoadSeconds = 0;
    double VideoSeconds = 3, InterstitialSeconds = 3;
    double NoFill = 0;             // there is no ad
    double ShowFails = 0;          // there is one, but it can't be shown
    double NeverAnswers = 0;       // nothing comes back
    double Revenue = 0.012;        // of an impression, in dollars
    double SecondsBetweenAds = 0;  // an interstitial waits so long after the last ad
};

// The card that covers the screen, with its countdown, a cross and a link.
class LocalAdvert : public Component {
    DESCRIBED_CLASS(LocalAdvert, Component)

public:
    // `onClosed` hears whether the ad was seen to its end.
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

// An ad network without a publisher. An ad takes a while to load, may not be there, is shown once, and then another one has to
// be loaded. It answers by events alone, from a thread of its own; the frame in which an event is due waits for that, so the same
// seed gives the same run.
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

    // Says what is due. Each frame does.
    void Step();

    LocalAdSettings Settings;

private:
    struct Placement {
        std::string Events;    // "OnInterstitial"
        std::string Template;  // of the card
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
