#include <fmt/format.h>

#include "server_client/local/Answers.h"
#include "server_client/messages/LiveFeatures.h"

namespace ombrik::localServer {
namespace {

// The instance that runs now or the next one, once it is announced.
std::optional<FeatureInstance> CurrentInstance(const ServerFeature& feature, DateTime now) {
    const TimeSpan period = TimeSpan::FromDays(feature.PeriodDays);
    const TimeSpan length = TimeSpan::FromDays(feature.RunningDays);
    const TimeSpan announced = TimeSpan::FromDays(feature.AnnouncedDays);
    DateTime start = feature.FirstStart;
    int number = 1;
    for (; now >= start + length; ++number) start += period;
    if (now < start - announced) return std::nullopt;

    FeatureInstance instance;
    instance.TimingData = {int((now - start).TotalSeconds()), int((now - (start + length)).TotalSeconds())};
    instance.FeatureId = feature.FeatureId;
    instance.InstanceId = fmt::format("{}-{}", feature.Name, number);
    instance.ContainerId = instance.InstanceId;
    instance.State = now < start ? FeatureState::ANTICIPATION : FeatureState::RUNNING;
    instance.AnticipationSecs = int(announced.TotalSeconds());
    return instance;
}

}  // namespace

Json ListFeatureInstances(LocalRequest& request) {
    FeatureInstanceListResp answer;
    for (const ServerFeature& feature : request.World.Features) {
        if (auto instance = CurrentInstance(feature, request.Now))
            answer.Instances.push_back(std::move(*instance));
    }
    return ToAnswer(answer);
}

Json GetBattlePassConfigs(LocalRequest& request) {
    OmbrikBattlePassGetConfigsResp answer;
    for (const std::string& id : request.Read<OmbrikBattlePassGetConfigsReq>().InstanceIds) {
        for (const ServerFeature& feature : request.World.Features) {
            if (id.substr(0, id.rfind('-')) != feature.Name) continue;
            answer.Configs.insert_or_assign(id,
                                            {.Config = {{feature.Configuration.ToText()}}, .Version = "1"});
        }
    }
    return ToAnswer(answer);
}

}  // namespace ombrik::localServer
