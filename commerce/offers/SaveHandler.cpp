/*
 * Turns server instances of live features into dated runs, and ends a run by paying out its
 * pending rewards. Ending goes in a fixed order: the saved entry is removed and the record stored,
 * then rewards are claimed and shown, and listeners hear of it last.
 */
#include "commerce/offers/SaveHandler.h"

#include "commerce/offers/LiveFeatureSave.h"
#include "framework/Realtime.h"
#include "items/ItemService.h"
#include "items/rewards/RewardSystem.h"
#include "items/views/RewardPopup.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Log.h"
#include "platform/scene/Engine.h"
#include "server_client/messages/LiveFeatures.h"

namespace ombrik {

namespace {

Event<LiveFeatureDefinition> terminated;
// The event outlives any single listener, so a reset has to drop them all.
const ResetHook reset([] { terminated.RemoveAll(); });

DateTime Before(DateTime now, int seconds) { return now - TimeSpan::FromSeconds(seconds); }

}  // namespace

LiveFeatureDefinition::LiveFeatureDefinition(const FeatureInstance& instance)
    : ID(instance.ContainerId.value_or("")), DictionaryID(ID) {
    const TimingData timing = instance.TimingData.value_or(TimingData());
    const DateTime now = Realtime::UtcNow();
    const DateTime end = Before(now, timing.EndDeltaSeconds);
    // Cuts off the part of a minute: 12:34:56 becomes 12:34:00. StartDate below keeps its seconds.
    EndDate = DateTime::FromTicks(end.Ticks() - end.Ticks() % TimeSpan::FromMinutes(1).Ticks());
    StartDate = Before(now, timing.StartDeltaSeconds);
}

Event<LiveFeatureDefinition>& SaveHandler::OnLocalLiveFeatureTerminated() { return terminated; }

void SaveHandler::TerminateLiveFeature(const LiveFeatureDefinition& feature) {
    const auto record = GetData<LiveOpsSave>();
    const auto found = record->LiveFeatureSaves.find(feature.DictionaryID);
    if (found == record->LiveFeatureSaves.end()) return;
    // This shared pointer keeps the save alive after its entry is erased, as the rewards are read
    // from it below.
    const std::shared_ptr<LiveFeatureSave> save = found->second.Known;
    if (!save || !save->CanTerminate(Realtime::UtcNow())) return;
    // Removed and stored before paying, so a second call finds no entry and can't pay again.
    record->LiveFeatureSaves.erase(feature.DictionaryID);
    record->Save();
    std::vector<RewardData> rewards;
    for (const PendingReward& pending : save->GetPendingRewards()) {
        // Each reward has its own guard, which names the feature if a claim fails.
        Guarded("a reward of " + feature.ID, [&] {
            for (auto& reward : GetItemService()->Reward().Claim(pending, save->Location()))
                rewards.push_back(std::move(reward));
        });
    }
    if (!rewards.empty()) RewardPopup::Present(rewards);
    terminated.Raise(feature);
}

}  // namespace ombrik
