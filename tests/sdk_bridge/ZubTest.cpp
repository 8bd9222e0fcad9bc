/*
 * Exercises the ad SDK from raw event texts up to rewards, signals and retries, with a local
 * network in place of a real one. Events may come from other threads; they are queued and reach
 * their handlers during an engine step, so a test forwards or requests something, steps and then
 * looks. Time passes through these steps alone, which lets minutes of waiting run at once. Several
 * tests reset the engine midway to check what a new start reads back from storage.
 */
#include <gmock/gmock.h>

#include <atomic>
#include <thread>

#include "platform/core/Log.h"
#include "platform/data/Json.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/system/Device.h"
#include "platform/system/Preferences.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Text.h"
#include "sdk_bridge/AccessProcess.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/LocalGrindleBackend.h"
#include "sdk_bridge/SdkDebugger.h"
#include "sdk_bridge/zub/ZubSdk.h"
#include "sdk_bridge/zub/signals/ZubContextSignals.h"
#include "sdk_bridge/zub/signals/ZubPublisherSignals.h"

namespace ombrik {
namespace {

using testing::ElementsAre;

class ZubTest : public testing::Test {
protected:
    ZubTest() { Engine::Reset(); }
    ~ZubTest() override { Engine::Reset(); }

    // Starts the SDK and waits until ads are loaded.
    void Start(LocalAdSettings ads = {}) {
        // The backend has to exist before its network can be given settings, and the settings must
        // be in place before the steps in which the first ads are requested.
        Grindle::SetBackend(std::make_unique<LocalGrindleBackend>());
        Network().Settings = ads;
        Steps(5);
    }
    static void Steps(int count) {
        // Each step is a tenth of a second, so Steps(10) lets one second pass.
        for (int i = 0; i < count; ++i) Engine::Step(0.1);
    }
    static LocalAdNetwork& Network() {
        return static_cast<LocalGrindleBackend&>(Grindle::Backend()).AdNetwork();
    }
    static Json Signals() { return Json::Parse(*ZubSdk::LogSdkDebugInfo()); }
};

TEST_F(ZubTest, EventsReachThoseWhomTheyConcernWithWhatCanBeRead) {
    std::vector<std::string> heard;
    // The returned handle keeps the subscription alive, so it is stored even though it isn't used
    // again.
    const auto hidden = ZubSdkCallbacks::Rewarded.OnAdHidden.Add([&](bool isRewarded, const ZubAdInfo& ad) {
        heard.push_back((isRewarded ? "reward " : "none ") + ad.ToText());
    });
    const auto failed = ZubSdkCallbacks::Interstitial.OnAdLoadFailed.Add(
        [&](const ZubErrorInfo& error) { heard.push_back(error.ToText()); });
    auto gone = ZubSdkCallbacks::Interstitial.OnAdLoadFailed.Add(
        [&](const ZubErrorInfo&) { heard.push_back("gone"); });
    // Without "rewardUser" a hidden video counts as rewarded, and " False" is understood despite
    // the space and the capital. Numbers may come as text and text as numbers; an error code that
    // cannot be read, or is missing, becomes -1.
    for (const char* text :
         {R"({"name":"OnRewardedAdHiddenEvent"})",
          R"({"name":"OnRewardedAdHiddenEvent","rewardUser":" False","revenue":"0.25","id":7})",
          R"({"name":"OnInterstitialLoadFailedEvent","errorCode":"12","errorMessage":"x"})",
          R"({"name":"OnInterstitialLoadFailedEvent","errorCode":"abc"})"})
        ZubSdkCallbacks::ForwardEvent(text);
    // Dropping the handle ends the subscription even for events that have already been forwarded
    // but not yet delivered, so "gone" must not appear.
    gone = nullptr;
    EXPECT_TRUE(heard.empty());
    Engine::Step(0.1);
    EXPECT_THAT(
        heard,
        ElementsAre(
            "reward [ZubAdInfo: name=OnRewardedAdHiddenEvent, id=, adFormat=, revenue=0, creativeId=]",
            "none [ZubAdInfo: name=OnRewardedAdHiddenEvent, id=7, adFormat=, revenue=0.25, creativeId=]",
            "[ErrorInfo code: 12, message: x]", "[ErrorInfo code: -1, message: ]"));
    LogCapture log;
    // An array, an object without a name and an unknown name are logged and dropped without an
    // exception.
    for (const char* text : {"[]", "{}", R"({"name":"New"})"}) ZubSdkCallbacks::ForwardEvent(text);
    EXPECT_TRUE(log.Contains(LogLevel::Error, "invalid event data"));
    EXPECT_TRUE(log.Contains(LogLevel::Error, "Event name is missing"));
    EXPECT_TRUE(log.Contains(LogLevel::Warning, "Unknown Zub Ads event fired: New"));
}

// An ad network whose events the test sends.
class TalkingNetwork : public LocalAdNetwork {
public:
    TalkingNetwork() : LocalAdNetwork({}) {}
    // Keeps the callback and loads no ads, so the events come from the test alone. The callback is
    // null until the SDK has been initialized.
    void Initialize(IZubVexaCallback& callback) override { Callback = &callback; }
    IZubVexaCallback* Callback = nullptr;
};

// The data of an event, as it arrives or is expected.
struct Heard {
    // Atomic because four threads add to the expected sums at the same time.
    std::atomic<int> Revenue = 0, Cards = 0;
};

// A random event: valid, or one that must be ignored because it is cut off, random text, or has an unknown name.
std::string AnyEvent(Random& random, Heard& expected) {
    const int revenue = random.Below(100);
    const std::string number = std::to_string(revenue);
    std::string text = R"({"name":"OnInterstitialImpressionEvent","revenue":")" + number + R"("})";
    // The first two cases are valid and enter the expected sums; the others must leave the sums as
    // they are.
    switch (random.Below(5)) {
        case 0:
            expected.Revenue += revenue;
            return text;
        case 1:
            ++expected.Cards;
            // The revenue has the wrong shape, but the event still counts and its creative id must
            // arrive.
            return R"({"name":"OnRewardedAdLoadedEvent","creativeId":"card","revenue":[{}]})";
        case 2:
            // The length drawn is below the full size, so at least the closing brace is missing.
            return text.substr(0, static_cast<std::size_t>(random.Below(static_cast<int>(text.size()))));
        case 3:
            for (char& letter : text) letter = static_cast<char>(random.Below(256));
            return text;
        default:
            return R"({"revenue":{},"name":)" + number + "}";
    }
}

TEST_F(ZubTest, ManyThreadsMayReportAtOnceWhateverTheySay) {
    const auto network = std::make_shared<TalkingNetwork>();
    ZubSdk::SetPlugin(network);
    // The plugin is set first, since this call hands it the callback that the threads use below.
    ZubSdk::Initialize(ZubSdkInitializationMode::Standalone, false, {}, {});
    Log::SetPrintedLevel(LogLevel::Exception);  // hides the complaints about invalid events
    Heard expected, heard;
    const auto onImpression = ZubSdkCallbacks::Interstitial.OnAdImpression.Add(
        [&](const ZubAdInfo& ad) { heard.Revenue += ToInt(ad.Revenue); });
    const auto onLoaded = ZubSdkCallbacks::Rewarded.OnAdLoaded.Add(
        [&](const ZubAdInfo& ad) { heard.Cards += ad.CreativeId == "card"; });
    std::vector<std::thread> threads;
    // Every thread has a generator of its own with a fixed seed, so nothing is shared and the same
    // events are drawn in each run: 4 * 2500 = 10,000.
    for (const std::uint64_t seed : {1, 2, 3, 4})
        threads.emplace_back([&, seed] {
            Random random(seed);
            for (int i = 0; i < 2500; ++i) network->Callback->OnEvent(AnyEvent(random, expected));
        });
    // Delivers events on this thread while the others are still reporting, so queue and handlers
    // are used from both sides at once.
    for (int i = 0; i < 100; ++i) {
        // Handlers are added and removed meanwhile.
        const auto other = ZubSdkCallbacks::Interstitial.OnAdImpression.Add([](const ZubAdInfo&) {});
        Engine::Step(0.01);
    }
    // The threads must have ended before the last step, which delivers what is still queued;
    // otherwise the sums could be compared too early.
    for (std::thread& thread : threads) thread.join();
    Engine::Step(0.1);
    Log::SetPrintedLevel(LogLevel::Information);
    EXPECT_EQ(heard.Revenue, expected.Revenue);
    EXPECT_EQ(heard.Cards, expected.Cards);
}

TEST_F(ZubTest, WithoutConsentTheNetworkLearnsAVersionAlone) {
    ZubPublisherSignals::Initialize(false, {});
    // Even an ad request reported after the start must not add a signal while consent is missing.
    AnalyticsManager::Events().OnInterstitialLoadRequestEvent.Raise({});
    EXPECT_EQ(Signals(), Json(Json::Members{{"vexa_version", Grindle::Version()}}));
}

TEST_F(ZubTest, SignalsTellTheLifeOfAnAd) {
    Start({.InterstitialSeconds = 2, .Revenue = 0.02});
    Json signals = Signals();
    EXPECT_EQ(signals.At("count_req").AsInteger(), 2);
    EXPECT_EQ(signals.At("fs_load_index").AsInteger(), 2);
    EXPECT_FALSE(signals.Find("prev_session_start_date"));
    const Json loaded = signals.At("last_x_session_desc").AsArray()[0];
    EXPECT_EQ(loaded.At("is_shown").AsInteger(), 0);
    // A revenue of 0.02 for one ad makes 0.02 * 1000 = 20 per thousand.
    EXPECT_EQ(loaded.At("cpm").AsDouble(), 20);

    std::optional<bool> answer;
    Grindle::ShowInterstitial([&](bool isShown) { answer = isShown; }, true);
    Steps(5);
    Scenes::FindFirst<LocalAdvert>()->Click();
    // 4 seconds outlast the ad of 2 seconds, so it ends by itself and is reported as clicked but
    // not skipped.
    Steps(40);
    EXPECT_EQ(answer, true);
    signals = Signals();  // the signals of the next ad
    const Json closed = signals.At("last_x_session_desc").AsArray()[0];
    EXPECT_EQ(closed.At("is_shown").AsInteger(), 1);
    EXPECT_EQ(closed.At("is_clicked").AsInteger(), 1);
    EXPECT_EQ(closed.At("is_skipped").AsInteger(), 0);
    EXPECT_EQ(closed.At("duration").AsInteger(), 2);
    EXPECT_EQ(closed.At("cpm").AsDouble(), 20);  // the revenue that was expected when it was loaded
    EXPECT_EQ(signals.At("rev_gen").At("fs").AsDouble(), 0.02);
    EXPECT_EQ(signals.At("has_skip_prior_rv").AsInteger(), 1);

    // After a restart, this belongs to the history.
    Engine::Reset();
    Start();
    signals = Signals();
    EXPECT_TRUE(signals.Find("prev_session_start_date"));
    EXPECT_EQ(signals.At("prev_x_session_desc").AsArray().size(), 3u);
    // The new session begins at 0, while the sum since the install still holds the 0.02.
    EXPECT_EQ(signals.At("rev_gen").At("fs").AsDouble(), 0);
    EXPECT_EQ(signals.At("rev_gen_since_install").At("fs").AsDouble(), 0.02);
}

TEST_F(ZubTest, SignalsTellHowOftenTheGameStutters) {
    Start();
    for (const double seconds : {0.01, 0.04, 0.3, 60.0, 0.1}) Engine::Step(seconds);
    ZubPublisherSignals::SendSignals();
    // The first frames after a start count as well. The last one is part of the next report.
    EXPECT_EQ(Signals().At("perf_metrics").ToText(), R"({"bad_frames":5,"terrible_frames":2})");
}

TEST_F(ZubTest, TheDebuggerCopiesAllThatTheNetworkKnows) {
    const auto copyReport = [] {
        AccessProcess::Trust();
        SdkDebugger::TryOpen();
        const auto debugger = Scenes::FindFirst<SdkDebugger>();
        const auto press = [&](const std::string& label) {
            // The label is a child of the control, so the click goes to its parent. Returning at
            // once matters because a click may rebuild the page whose texts the loop walks
            // through.
            for (const auto& text : debugger->Owner()->GetComponentsInChildren<Text>())
                if (text->GetText() == label) return void(EventSystem::Click(text->Owner()->Parent()));
            ADD_FAILURE() << label;
        };
        press("Zub Debugger");
        press("Copy SDK Info");
        const Json report = Json::Parse(Device::Clipboard());
        std::string keys;
        // The keys are joined in the order of the report, so the comparison covers their order as
        // well as their presence.
        for (const auto& [key, value] : report.At("publisher_signals").AsObject()) keys += key + " ";
        return keys;
    };
    Start();
    Engine::Reset();  // the second start reads what the first one has saved
    Start();
    // A purchase, an interstitial and a video come first, because a signal with nothing to tell
    // can be missing, as the date of the previous session is on a first start.
    Grindle::Purchase(Bundle("com.ombrik.gems.80"));
    Grindle::ShowInterstitial([](bool) {}, true);
    Steps(40);
    Grindle::ShowRewardedVideo([](bool) {});
    Steps(60);
    // There is no attribution service and no app store.
    EXPECT_EQ(copyReport(),
              "vexa_version grindle_version plugin_version session_id install_date session_start_date "
              "prev_session_start_date app_open_count_since_install session_count_since_install tan_user_id "
              "game_count_since_install game_count perf_metrics game_count_success play_time total_time "
              "attribution fs_load_index rv_load_index fs_count_since_install rv_count_since_install "
              "fs_click_count_since_install rv_click_count_since_install rev_gen rev_gen_since_install "
              "tan_impression_id tan_fs_impression_id tan_rv_impression_id count_req has_last_click "
              "last_x_session_desc prev_x_session_desc first_x_session_desc has_skip_prior_rv "
              "purchase_since_install ambrel_signals ");
}

TEST_F(ZubTest, AVideoThatIsClosedEarlyPaysNothing) {
    Start();
    std::vector<bool> earned;
    const auto watch = [&](bool toTheEnd) {
        Grindle::ShowRewardedVideo([&](bool hasEarned) { earned.push_back(hasEarned); });
        Steps(3);
        if (!toTheEnd) Scenes::FindFirst<LocalAdvert>()->Close();
        // 4 seconds let the video end and the next one load, so the second round has something to
        // show.
        Steps(40);
    };
    watch(false);
    watch(true);
    EXPECT_THAT(earned, ElementsAre(false, true));
}

TEST_F(ZubTest, AVideoPaysThoughTheGameHasStoodStillBehindIt) {
    Start();
    std::optional<bool> earned;
    Grindle::ShowRewardedVideo([&](bool hasEarned) { earned = hasEarned; });
    // One frame of 30 seconds, as when the game stands still behind the ad. The video must still
    // count as watched.
    Engine::Step(30);
    Steps(5);
    EXPECT_EQ(earned, true);
}

TEST_F(ZubTest, AVideoPaysOnceHoweverLongItLasts) {
    Start({.VideoSeconds = 200});
    std::vector<bool> earned;
    Grindle::ShowRewardedVideo([&](bool hasEarned) { earned.push_back(hasEarned); });
    Steps(2050);
    // The video runs for 200 seconds, but the caller is not kept waiting that long: it hears false
    // first and true when the video has really ended. 2050 steps are 205 seconds and cover both
    // answers.
    EXPECT_THAT(earned, ElementsAre(false, true));
    ZubSdkCallbacks::ForwardEvent(R"({"name":"OnRewardedAdHiddenEvent"})");  // once more
    Steps(1);
    EXPECT_EQ(earned.size(), 2u);
}

TEST_F(ZubTest, AnAdWhoseEndIsNeverReportedBlocksNoOthersForGood) {
    Start();
    for (const bool isRewarded : {true, false}) {
        std::optional<bool> answer;
        const auto note = [&](bool result) { answer = result; };
        isRewarded ? Grindle::ShowRewardedVideo(note) : Grindle::ShowInterstitial(note, true);
        Steps(3);
        // Removes the ad without closing it, so its end is not reported to the SDK.
        Destroy(Scenes::FindFirst<LocalAdvert>()->Owner());
        Steps(1);
        Engine::Step(1000);  // the game has stood still, so it may still be open
        EXPECT_EQ(answer, std::nullopt) << isRewarded;
        // 185 seconds in short frames exceed the waiting time, while the single frame of 1000
        // seconds before didn't use it up.
        Steps(1850);
        // An interstitial is taken as shown, but a video pays nothing, as there is no sign that it
        // was watched.
        EXPECT_EQ(answer, !isRewarded);
        EXPECT_TRUE(Grindle::IsRewardedVideoAvailable()) << isRewarded;
        EXPECT_TRUE(Grindle::IsInterstitialAvailable()) << isRewarded;
    }
}

TEST_F(ZubTest, ANetworkThatFailsIsAskedAgainWithGrowingPausesAndHoldsNobodyUp) {
    Start({.NoFill = 1});
    EXPECT_FALSE(Grindle::IsRewardedVideoAvailable());
    int requests = 0;
    AnalyticsManager::Events().OnRewardedVideoLoadRequestEvent.Add(
        [&](const AdAnalyticsInfo&) { ++requests; });
    for (int second = 0; second < 15; ++second) Steps(10);
    EXPECT_EQ(requests, 3);  // repeated after 2, 6 and 14 seconds
    Network().Settings.NoFill = 0;
    // If the pause doubles once more to 16 seconds, the next request comes at about 30 seconds,
    // within the 15 + 17 that have passed by then.
    for (int second = 0; second < 17; ++second) Steps(10);
    EXPECT_TRUE(Grindle::IsRewardedVideoAvailable());
    Network().Settings.NoFill = 1;
    Grindle::ShowRewardedVideo([](bool) {});
    Steps(45);
    // The 4.5 seconds before let the video end and the next request fail. Had the pauses gone on
    // growing from 16 seconds, no request would fall into the 8 seconds counted here.
    requests = 0;
    for (int second = 0; second < 8; ++second) Steps(10);
    EXPECT_GE(requests, 1) << "after a success the pauses are short again";
    Engine::Reset();

    Start({.NeverAnswers = 1});
    // Later requests are answered again, but the open one stays silent. The SDK has to give it up
    // and ask anew within 35 seconds.
    Network().Settings.NeverAnswers = 0;
    for (int second = 0; second < 35; ++second) Steps(10);
    EXPECT_TRUE(Grindle::IsRewardedVideoAvailable());
    Engine::Reset();

    for (const LocalAdSettings& broken :
         {LocalAdSettings{.ShowFails = 1}, LocalAdSettings{.NeverAnswers = 1}}) {
        Start();
        // Set after the start, so a video is loaded and it is the showing that goes wrong. The
        // caller must hear false within 4.5 seconds in both cases.
        Network().Settings = broken;
        std::optional<bool> answer;
        Grindle::ShowRewardedVideo([&](bool hasEarned) { answer = hasEarned; });
        Steps(45);
        EXPECT_EQ(answer, false);
        Engine::Reset();
    }
}

// Claims to be supported and inherits the rest, so the checks of the settings run without a real
// library.
struct SignalsLibrary : ZubContextSignalsUnsupportedPlatform {
    bool IsSupported() const override { return true; }
};

TEST_F(ZubTest, ContextualSignalsNeedAKeyWhichIsNeverLogged) {
    LogCapture log;
    ZubContextSignals().Initialize({});  // without a library there is nothing to say
    EXPECT_THAT(log.Entries(), testing::IsEmpty());
    ZubContextSignals signals(std::make_unique<SignalsLibrary>());
    signals.Initialize({.enabled = false, .licenseKey = "secret"});
    signals.Initialize({});
    signals.Initialize({.licenseKey = "secret"});
    EXPECT_THAT(log.Messages(LogLevel::Warning), testing::SizeIs(2));
    // Looks through the entries of every level, not just the two warnings, for the key.
    for (const LogEntry& entry : log.Entries()) EXPECT_EQ(entry.Message.find("secret"), std::string::npos);
    // Text becomes the narrowest type that fits: a boolean in any case of letters, then an
    // integer, then a decimal number, and otherwise it stays text.
    EXPECT_EQ(ZubDictionaryConverter::ConvertValues({{"a", "TRUE"}, {"b", "42"}, {"c", "1.5"}, {"d", "x"}})
                  .ToText(),
              R"({"a":true,"b":42,"c":1.5,"d":"x"})");
}

}  // namespace
}  // namespace ombrik
