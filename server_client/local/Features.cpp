#include <fmt/format.h>

#include "server_client/local/Answers.h"
#include "server_client/messages/LiveFeatures.h"

namespace ombrik::localServer {
namespace {

// The times in the file are those of the first instance; the others follow at regular intervals.
FeatureInstance DescribeInstance(const ServerFeature& feature, int number, DateTime now) {
    const DateTime start = feature.FirstStart + TimeSpan::FromDays(feature.PeriodDays) * (number - 1);
    const DateTime end = start + TimeSpan::FromDays(feature.RunningDays);
    FeatureInstance instance;
    instance.TimingData = {int((now - start).TotalSeconds()), int((now - end).TotalSeconds())};
    instance.FeatureId = feature.FeatureId;
    instance.InstanceId = fmt::format("{}-{}", feature.Name, number);
    instance.ContainerId = instance.InstanceId;
    instance.State = now < start ? FeatureState::ANTICIPATION
                     : now < end ? FeatureState::RUNNING
                                 : FeatureState::FINISHED;
    instance.AnticipationSecs = feature.AnnouncedDays * 86400;
    return instance;
}

// The number of instances that are over at that time.
int CountFinished(const ServerFeature& feature, DateTime time) {
    const TimeSpan sinceFirstEnd = time - feature.FirstStart - TimeSpan::FromDays(feature.RunningDays);
    if (sinceFirstEnd < TimeSpan()) return 0;
    return 1 + int(sinceFirstEnd.Ticks() / TimeSpan::FromDays(feature.PeriodDays).Ticks());
}

}  // namespace

// Each feature has one instance that runs or is announced. An instance that is over stays in the list as long
// as the player's saves name it, because the game closes a save, and pays what it owes, when it hears of the
// end.
Json ListFeatureInstances(LocalRequest& request) {
    FeatureInstanceListResp answer;
    const StorageObject* saves = FindObject(request.Account().Objects, "PlayerData", "LiveOpsSave");
    for (const ServerFeature& feature : request.World.Features) {
        const int finished = CountFinished(feature, request.Now);
        FeatureInstance next = DescribeInstance(feature, finished + 1, request.Now);
        if (next.TimingData->StartDeltaSeconds >= -next.AnticipationSecs)
            answer.Instances.push_back(std::move(next));
        for (int number = finished; number > CountFinished(feature, request.Account().CreateTime); --number) {
            FeatureInstance old = DescribeInstance(feature, number, request.Now);
            if (!saves || saves->Value->find('"' + *old.InstanceId + '"') != std::string::npos)
                answer.Instances.push_back(std::move(old));
        }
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
