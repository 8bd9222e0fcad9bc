#include "liveops/FeatureInstancesManager.h"

#include <algorithm>

#include "framework/BaseGameContext.h"
#include "framework/Realtime.h"
#include "liveops/instances/BattlePassDispatcherBinding.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/session/NakamaServer.h"
#include "persistence/timers/TimerManager.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/system/Build.h"
#include "platform/system/Device.h"
#include "platform/system/Http.h"
#include "sdk_bridge/Analytics.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/Privacy.h"

namespace ombrik {

DESCRIBE(FeatureInstancesManager)

namespace {

// An instance without times would seem to be over, and what the player has reached and bought in it would go.
bool HasAllTimes(const FeatureInstanceListResp& answer) {
    for (const FeatureInstance& instance : answer.Instances) {
        if (instance.TimingData) continue;
        Log::Error(Format("Live features: the server doesn't tell the times of {0}.",
                          instance.ContainerId.value_or("")));
        return false;
    }
    return true;
}

// The time until the first running feature has ended, when the next season or tower may begin; at most a day.
TimeSpan UntilNextEnd(const std::vector<FeatureInstance>& instances) {
    constexpr int aDay = 86400, aMinute = 60, forServer = 2;  // seconds
    int seconds = aDay;
    for (const FeatureInstance& instance : instances) {
        const int left = -instance.TimingData->EndDeltaSeconds;  // the server may take its time after an end
        if (instance.State == FeatureState::RUNNING)
            seconds = std::min(seconds, left > 0 ? left + forServer : aMinute);
    }
    return TimeSpan::FromSeconds(seconds);
}

}  // namespace

FeatureInstancesManager::FeatureInstancesManager(Ref<NakamaServer> server) : _server(std::move(server)) {
    _catalog.Register(std::make_unique<BattlePassDispatcherBinding>());
    _catalog.InitializeAll(_registry, _server);
}

void FeatureInstancesManager::OnServicesPostInitialization() {
    SaveHandler::OnLocalLiveFeatureTerminated().Add(this, &FeatureInstancesManager::OnLocalFeatureTerminated);
}

// A phone that starts or wakes up may have no network yet, so the question is repeated until there is an answer.
void FeatureInstancesManager::FetchActiveLiveFeaturesAsync() {
    AskAfter(TimeSpan::FromMinutes(1));
    // Without a network the server isn't asked. The lobby calls this each time.
    if (!_server->Client().Session() || !Device::IsInternetReachable()) return;
    if (!Realtime::IsKnown() && !Realtime::IsConfirmed()) {  // by a wrong time they would seem to be over
        Realtime::WhenKnown([self = Ref(this)] {
            if (self) self->FetchActiveLiveFeaturesAsync();
        });
        return;
    }
    // When the session is over, as after a long sleep, the next login asks again.
    const auto log = [server = _server](const std::exception& error) {
        if (server && server->IsUserAuthenticated()) LogFailure("Live features:", error);
    };
    _server->Client().FeatureInstanceList(
        FeatureInstanceListReq{GetPLParams()},
        [self = Ref(this)](const auto& answer) {
            // Ignored if the account is being replaced; the lobby asks again afterwards.
            if (self && answer && !NakamaManager::ReloadingGame()) self->ApplySnapshotAsync(*answer).Forget();
        },
        log, log);
}

PLParams FeatureInstancesManager::GetPLParams() {
    const auto session = AnalyticsSessionManager::SessionInfo();
    const GrindlePrivacy privacy = GrindleCore::GetPrivacy();
    PLParams params;
    params.AppOpenCount = AnalyticsStorageHelper::GetAppLaunchCount();
    params.AppVersion = build::Version();
    params.BundleId = build::Identifier;
    params.DeviceManufacturer = DeviceUtils::Manufacturer();
    params.DeviceModel = DeviceUtils::Model();
    params.GamesCount = AnalyticsStorageHelper::GetGameCount();
    params.Platform = "android";
    params.SessionsCount = session.count;
    params.UserId = AnalyticsUserIdHelper::GetUserId();
    params.GrVersion = Grindle::Version();
    if (!privacy.HasLimitAdTrackingEnabled()) params.AdvertisingId = privacy.GetAdvertisingId(false);
    params.BestScore = RoundToInt(AnalyticsStorageHelper::GetGameHighestScore().value_or(0));
    params.DeveloperDeviceId = privacy.GetVendorId();
    params.Level = AnalyticsStorageHelper::GetCurrentLevel();
    if (const auto rate = AnalyticsStorageHelper::GetWinRate()) params.WinRate = Format("{0:0.##}", *rate);
    params.Locale = DeviceUtils::GetLocale();
    params.SessionId = session.id;
    return params;
}

// While one answer is applied, the next may arrive, or the account may be replaced: then the bindings stop with the old
// one.
Task<> FeatureInstancesManager::ApplySnapshotAsync(FeatureInstanceListResp answer) {
    if (!HasAllTimes(answer)) co_return;
    const int version = ++_snapshotVersion;
    const auto isStillCurrent = [self = Ref(this), version] {
        return self && self->_snapshotVersion == version && !NakamaManager::ReloadingGame();
    };
    std::map<std::string, std::vector<FeatureInstance>> instances;
    for (const auto& instance : answer.Instances)
        instances[instance.FeatureId.value_or("")].push_back(instance);
    std::vector<Task<>> bindings;
    for (const auto& [id, binding] : _catalog.AllBindings())
        bindings.push_back(binding->ApplyAsync(instances[id], version, isStillCurrent));
    co_await tasks::WhenAll(std::move(bindings));
    if (!isStillCurrent()) co_return;
    _definitions = {answer.Instances.begin(), answer.Instances.end()};
    AskAfter(UntilNextEnd(answer.Instances));
    for (const auto& instance : answer.Instances) {
        if (instance.State == FeatureState::ANTICIPATION) ScheduleAnticipationRefresh(instance);
    }
}

void FeatureInstancesManager::AskAfter(TimeSpan span) {
    const auto timers = BaseGameContext::Get<TimerManager>();
    if (_nextQuestion) timers->RemoveTimer(*_nextQuestion);
    _nextQuestion = timers->New(span);
    _nextQuestion->OnComplete.Add(this, &FeatureInstancesManager::OnTimerComplete);
}

void FeatureInstancesManager::OnTimerComplete(Timer&) { FetchActiveLiveFeaturesAsync(); }

// The start of an announced feature may have passed already: then the server is asked again after a while.
void FeatureInstancesManager::ScheduleAnticipationRefresh(const FeatureInstance& instance) {
    const std::string tag = instance.ContainerId.value_or("");
    auto timer = Timer::TryGet(tag);
    if (!timer) {
        const TimeSpan ahead =
            TimeSpan::FromSeconds(-double(instance.TimingData.value_or(TimingData()).StartDeltaSeconds));
        timer = Timer::New(ahead > TimeSpan() ? ahead : TimeSpan::FromSeconds(10), tag);
    }
    if (!timer->OnComplete.Has(this, &FeatureInstancesManager::OnTimerComplete))
        timer->OnComplete.Add(this, &FeatureInstancesManager::OnTimerComplete);
}

void FeatureInstancesManager::OnLocalFeatureTerminated(LiveFeatureDefinition feature) {
    if (feature.ID.empty()) return;
    for (const auto& [id, binding] : _catalog.AllBindings()) {
        if (!binding->TryTerminate(feature.ID)) continue;
        std::erase(_definitions, feature);
        return;
    }
}

}  // namespace ombrik
