#include "liveops/FeatureInstancesManager.h"

#include "persistence/session/NakamaServer.h"
#include "persistence/timers/Timer.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/system/Build.h"
#include "sdk_bridge/Analytics.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/Privacy.h"
#include "server_client/messages/LiveFeatures.h"

namespace ombrik {

DESCRIBE(FeatureInstancesManager)

FeatureInstancesManager::FeatureInstancesManager(Ref<NakamaServer> server) : _server(std::move(server)) {}

void FeatureInstancesManager::OnServicesPostInitialization() {
    SaveHandler::OnLocalLiveFeatureTerminated().Add(this, &FeatureInstancesManager::OnLocalFeatureTerminated);
}

void FeatureInstancesManager::FetchActiveLiveFeaturesAsync() {
    const auto log = [](const std::exception& error) { Log::Error(error.what()); };
    _server->Client().FeatureInstanceList(
        FeatureInstanceListReq{GetPLParams()},
        [self = Ref(this)](const auto& answer) {
            if (self && answer) self->ApplySnapshot(*answer);
        },
        log, log);
}

PLParams FeatureInstancesManager::GetPLParams() {
    const auto session = AnalyticsSessionManager::SessionInfo();
    const GrindlePrivacy privacy = GrindleCore::GetPrivacy();
    PLParams params;
    params.AppOpenCount = AnalyticsStorageHelper::GetAppLaunchCount();
    params.AppVersion = build::Version();
    params.BundleId = "com.ombrik.game";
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

void FeatureInstancesManager::ApplySnapshot(const FeatureInstanceListResp& answer) {
    _definitions.clear();
    for (const FeatureInstance& instance : answer.Instances) {
        const LiveFeatureDefinition& feature = _definitions.emplace_back(instance);
        if (instance.State != FeatureState::ANTICIPATION) continue;
        auto timer = Timer::TryGet(feature.ID);
        if (!timer)
            timer = Timer::New(-instance.TimingData.value_or(TimingData()).StartDeltaSeconds, feature.ID);
        if (!timer->OnComplete.Has(this, &FeatureInstancesManager::OnTimerComplete))
            timer->OnComplete.Add(this, &FeatureInstancesManager::OnTimerComplete);
    }
}

}  // namespace ombrik
