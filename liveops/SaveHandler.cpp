/*
 * Identifies runs of live features and keeps their saves in the LiveOpsSave record under
 * DictionaryID. An offer's key joins id and end date, so FromKey can rebuild the run from the key
 * alone; CleanupSave uses this to find ended offers and passes them to TerminateLiveFeature, which
 * removes the save and pays out. The templates in the header cast what Find and FindOrAdd return,
 * and two shared events tell listeners about used and ended saves.
 */
#include "liveops/SaveHandler.h"

#include "framework/Realtime.h"
#include "items/ItemService.h"
#include "items/rewards/RewardSystem.h"
#include "items/views/RewardPopup.h"
#include "liveops/LiveFeatureSave.h"
#include "liveops/conditions/Conditions.h"
#include "liveops/offers/IFeature.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Announcement.h"
#include "platform/core/Task.h"
#include "platform/data/Numbers.h"
#include "platform/scene/Engine.h"
#include "server_client/messages/LiveFeatures.h"

namespace ombrik {

namespace {

struct Events {
    Announcement<LiveFeatureDefinition> Added, Terminated;
};
Events told;
const ResetHook reset([] { told = {}; });

constexpr char Separator = '|';

// Seconds count into the past, so a negative number gives a later time: -3600 is an hour from now.
DateTime Before(DateTime now, int seconds) { return now - TimeSpan::FromSeconds(seconds); }

// Rounds down: 10:15:42 becomes 10:15:00. Ends that are computed a few seconds apart within one
// minute thus give the same key.
DateTime InMinutes(DateTime date) {
    return DateTime::FromTicks(date.Ticks() - date.Ticks() % TimeSpan::FromMinutes(1).Ticks());
}

}  // namespace

LiveFeatureDefinition::LiveFeatureDefinition(std::string id, DateTime endDate)
    : ID(std::move(id)), EndDate(InMinutes(endDate)) {
    // Built from the rounded EndDate, not from the argument, or the key would change with the
    // seconds.
    DictionaryID = ID + Separator + std::to_string(EndDate.Ticks());
}

// Start and end don't depend on the time of this call, since `now` cancels out.
LiveFeatureDefinition::LiveFeatureDefinition(const Tesker::IFeature& feature)
    : LiveFeatureDefinition(feature.Id, [&] {
          const auto times = feature.GetCondition<Tesker::TimeConditions>();
          const DateTime now = Realtime::UtcNow();
          // Without time conditions the end lies at the maximum date, so the offer doesn't run
          // out.
          return times ? now + times->GetRemainingTimeOfConsecutiveDays(now) : DateTime::Maximum();
      }()) {}

LiveFeatureDefinition::LiveFeatureDefinition(const FeatureInstance& instance)
    : ID(instance.ContainerId.value_or("")), DictionaryID(ID) {
    const TimingData timing = instance.TimingData.value_or(TimingData());
    const DateTime now = Realtime::UtcNow();
    EndDate = InMinutes(Before(now, timing.EndDeltaSeconds));
    StartDate = Before(now, timing.StartDeltaSeconds);
}

std::optional<LiveFeatureDefinition> LiveFeatureDefinition::FromKey(const std::string& key) {
    // The last separator counts, so an id may contain the character itself: "a|b|0" has the id
    // "a|b".
    const auto end = key.rfind(Separator);
    if (end == std::string::npos) return std::nullopt;
    const auto ticks = ParseInt64(std::string_view(key).substr(end + 1));
    if (!ticks) {
        Log::Error("A live feature is saved as \"" + key + "\", which has no date.");
        return std::nullopt;
    }
    LiveFeatureDefinition feature(key.substr(0, end), DateTime::FromTicks(*ticks));
    // The constructor rounds the date and builds a new key. If the stored ticks aren't whole
    // minutes, that key would differ and the save wouldn't be found.
    feature.DictionaryID = key;
    return feature;
}

bool LiveFeatureDefinition::IsOver() const { return EndDate <= Realtime::UtcNow(); }

Event<LiveFeatureDefinition>& SaveHandler::OnLiveFeatureAdded() { return told.Added; }
Event<LiveFeatureDefinition>& SaveHandler::OnLocalLiveFeatureTerminated() { return told.Terminated; }

// Also true for a save that this build can't read, for which Find returns null. HasOtherSave
// relies on this difference.
bool SaveHandler::HasSave(const LiveFeatureDefinition& feature) {
    const auto record = GetData<LiveOpsSave>();
    return record && record->LiveFeatureSaves.contains(feature.DictionaryID);
}

SaveHandler::Save SaveHandler::Find(const LiveFeatureDefinition& feature) {
    const auto record = GetData<LiveOpsSave>();
    if (!record) return nullptr;
    const auto found = record->LiveFeatureSaves.find(feature.DictionaryID);
    return found == record->LiveFeatureSaves.end() ? nullptr : found->second.Known;
}

SaveHandler::Save SaveHandler::FindOrAdd(const LiveFeatureDefinition& feature,
                                         const std::function<Save()>& make) {
    const auto record = GetData<LiveOpsSave>();
    if (!record) return nullptr;
    auto& save = record->LiveFeatureSaves[feature.DictionaryID];
    // A damaged record may have null in its place.
    if (!save.Known && save.Unknown.IsNull()) save.Known = make();
    // Raised at each call, even if the save was there before.
    told.Added.Raise(feature);
    // Looked up again rather than taken from the reference above, since a listener may have ended
    // the feature and erased the entry. The result is null for a save of an unknown class.
    return Find(feature);
}

void SaveHandler::StoreChange(const LiveFeatureDefinition& feature, bool isThere) {
    if (isThere)
        GetData<LiveOpsSave>()->Save();
    else
        Log::Error("Trying to update a save for " + feature.DictionaryID + " that doesn't exist.");
}

void SaveHandler::Delete(const std::function<bool(const LiveFeatureSave&)>& isMeant) {
    const auto record = GetData<LiveOpsSave>();
    // Keys are collected first, because erasing inside the loop would disturb the iteration.
    std::vector<std::string> keys;
    for (const auto& [key, save] : record->LiveFeatureSaves) {
        if (save.Known && isMeant(*save.Known)) keys.push_back(key);
    }
    for (const auto& key : keys) record->LiveFeatureSaves.erase(key);
    record->Save();
}

void SaveHandler::CleanupSave() {
    // TerminateLiveFeature erases from the map that is being read here, so the ended offers are
    // gathered beforehand.
    std::vector<LiveFeatureDefinition> ended;
    for (const auto& [key, save] : GetData<LiveOpsSave>()->LiveFeatureSaves) {
        const auto feature = LiveFeatureDefinition::FromKey(key);
        if (feature && feature->IsOver()) ended.push_back(*feature);
    }
    for (const auto& feature : ended) TerminateLiveFeature(feature);
}

void SaveHandler::TerminateLiveFeature(const LiveFeatureDefinition& feature) {
    const auto record = GetData<LiveOpsSave>();
    const Save save = Find(feature);
    if (!save || !save->CanTerminate(Realtime::UtcNow())) return;
    // Must be read before StaysAfterEnd, which may change the save, and before the entry is
    // erased. The shared pointer keeps the save alive for Location below.
    const auto owed = save->GetPendingRewards();
    if (!save->StaysAfterEnd()) record->LiveFeatureSaves.erase(feature.DictionaryID);
    // The record is saved before anything is claimed, so that a payout that gets interrupted isn't
    // repeated at the next start.
    record->Save();
    std::vector<RewardData> rewards;
    for (const PendingReward& pending : owed) {
        Guarded("a reward of " + feature.ID, [&] {
            for (auto& reward : GetItemService()->Reward().Claim(pending, save->Location()))
                rewards.push_back(std::move(reward));
        });
    }
    // Listeners hear of the end even if nothing was owed or the save stays.
    told.Terminated.Raise(feature);
    if (!rewards.empty()) RewardPopup::PresentInLobby(std::move(rewards));
}

}  // namespace ombrik
