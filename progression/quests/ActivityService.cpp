/*
 * Keeps the quest tracks of the game, feeds them progress, pays out claims and starts new periods.
 * InitializeAsync chooses the configs, PostInitializeAsync builds the tracks from them, and
 * LateInitialize then draws the active quests, so they have to run in that order. Progress comes
 * in through AddQuestGoalProgress, which passes it to the tracks and raises events for the quests
 * they return. QuestsEnabled gates progress and quest claims. A loop that starts when quests are
 * first enabled looks about once a second for tracks whose period is over.
 */
#include "progression/quests/ActivityService.h"

#include <algorithm>
#include <cctype>

#include "common/names/ItemNames.h"
#include "common/utility/UsefulExtensions.h"
#include "framework/BaseGameContext.h"
#include "framework/Realtime.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "framework/popups/Popup.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencySO.h"
#include "items/flight/FlyingCurrencyService.h"
#include "items/rewards/Chest.h"
#include "items/rewards/RewardSystem.h"
#include "persistence/local/LocalValues.h"
#include "persistence/local/QuestKeys.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/TimerManager.h"
#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/TextCase.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "progression/quests/QuestSO.h"
#include "progression/quests/QuestVariants.h"
#include "progression/quests/views/QuestPopup.h"

namespace ombrik {

DESCRIBE(ActivityService, _remoteConfigService, _featureUnlockerService, _notificationService, _itemService,
         _flyingCurrencyService)

namespace {

using namespace questKeys;

constexpr const char* ActivitySystemMigrationKey = "ACTIVITY_SYSTEM_V1_MIGRATED";

bool hasLaunched = false;  // reported, once in the life of the program
const ResetHook resetLaunch([] { hasLaunched = false; });

// A type without an entry leads to the root tab. Blessings has no entry because ExecuteCTA opens a
// popup for it before it gets here.
TabId ResolveTargetTab(CTAType ctaType) {
    static const std::map<CTAType, TabId> tabs{{CTAType::Deck, TabId::Deck},
                                               {CTAType::Skill, TabId::Skill},
                                               {CTAType::Summon, TabId::Gacha},
                                               {CTAType::Boss, TabId::Boss},
                                               {CTAType::Shop, TabId::IAPShop}};
    const auto tab = tabs.find(ctaType);
    return tab == tabs.end() ? TabId::Root : tab->second;
}

}  // namespace

// Life

ActivityService::ActivityService()
    : ActivityService(Assets::Load<ActivitySettings>("quests/Tracks")->ActivityTrackConfigs,
                      Assets::Load<ActivitySettings>("quests/Tracks")->ActivityTrackConfigsAbStaticQuests) {}

// The active set is copied from the member, since the parameter has already been moved from. This
// relies on _defaultTrackConfigs being declared before _trackConfigs.
ActivityService::ActivityService(TrackConfigs trackConfigs, TrackConfigs abStaticTrackConfigs)
    : _defaultTrackConfigs(std::move(trackConfigs)),
      _abStaticTrackConfigs(std::move(abStaticTrackConfigs)),
      _trackConfigs(_defaultTrackConfigs) {}

ActivityService::~ActivityService() = default;

Task<> ActivityService::InitializeAsync() {
    const bool isStatic = _remoteConfigService->GetRemoteConfiguration<ABStaticQuests>()->Activate;
    // Has to be settled before PostInitializeAsync, where BuildTracks reads the chosen set. Later
    // rebuilds use the same choice.
    _trackConfigs = isStatic ? _abStaticTrackConfigs : _defaultTrackConfigs;
    return Service::InitializeAsync();
}

Task<> ActivityService::PostInitializeAsync() {
    DefineNotificationMap();
    _notificationService->SubscribeGlobal(this, &ActivityService::MainNotificationCallback);
    // Starts the quests at the moment of the unlock, without waiting for the next visit of the
    // lobby. Other locks are ignored.
    _featureUnlockerService->onFeatureUnlock.Add(this, [this](const std::string& lockId) {
        if (lockId == MissionsUnlockId) TryToActivateQuestsSystem();
    });
    BuildTracks();
    // A track reads its saved values when it is constructed, so another player needs new tracks.
    NakamaManager::OnPlayerChanged().Add(this, &ActivityService::BuildTracks);
    return Task<>::Completed();
}

void ActivityService::BuildTracks() {
    // Destroys the old tracks, so a pointer from GetTracks or GetTrack must not be kept across a
    // rebuild.
    _tracks.clear();
    _tracksByLegacyType.clear();
    for (const auto& config : _trackConfigs) {
        if (!config) continue;
        auto track = std::make_unique<ActivityTrack>(config);
        if (!track->Initialize()) continue;
        // The pointer stays right after the moves below, because moving a unique_ptr doesn't move
        // the track. If two tracks share a group type, the later one is found by type, while both
        // stay in _tracks.
        _tracksByLegacyType[track->LegacyGroupType()] = track.get();
        // Of two configs whose ids differ at most in case, the later replaces the earlier and
        // takes its place in the order. Such ids would also share their saved keys.
        const auto twin = std::ranges::find_if(
            _tracks, [&](const auto& each) { return EqualIgnoringCase(each->TrackId(), config->TrackId); });
        if (twin == _tracks.end())
            _tracks.push_back(std::move(track));
        else
            *twin = std::move(track);
    }
}

void ActivityService::LateInitialize() {
    // Runs once per saved state: all tracks go back to their first pool with no progress, and the
    // flag is written only after that.
    if (LocalValues::GetInt(ActivitySystemMigrationKey) != 1) {
        for (const auto& track : _tracks) track->Reset(true);
        LocalValues::SetInt(ActivitySystemMigrationKey, 1);
    }
    for (const auto& track : _tracks) {
        // With false the quests of the pool keep their progress; only the choice of active quests
        // is made again.
        track->RefreshActiveQuests(false);
        TellOfActiveQuests(*track);
    }
}

void ActivityService::TellOfActiveQuests(const ActivityTrack& track) {
    // The amount 0 tells listeners that the list was announced without new progress.
    if (const auto group = track.ActiveQuestGroup())
        QuestEvents::OnQuestUpdate.Raise(Quests(group->Quests), 0);
}

// The feature

void ActivityService::TryToActivateQuestsSystem() {
    // The feature is locked. If the saved flag says that quests had been unlocked, their progress
    // is wiped as well.
    if (!IsUIMissionButtonUnlocked()) {
        DisableQuests();
        if (!AreQuestsLocked()) ResetQuestsSystem();
        return;
    }
    // UnlockQuests saves the flag, so this branch and its report are passed once, until the flag
    // is lost.
    if (AreQuestsLocked()) {
        UnlockQuests();
        QuestReports::FeatureUnlocked.Raise();
    }
    // Has to come before the reports below, because AddQuestGoalProgress drops everything while
    // quests are disabled.
    EnableQuests();
    if (std::exchange(hasLaunched, true)) return;  // a day that begins while the game is open doesn't count
    // The days and periods depend on the real time, so the reports wait for it. By then the
    // service may be gone or the quests disabled, hence the test at the start.
    Realtime::WhenKnown([self = Ref(this)] {
        if (!self || !self->QuestsEnabled) return;
        for (const auto& track : self->_tracks) CheckTimer(*track);  // this start counts for the new quests
        self->Report(QuestGoalActionType::LaunchTheGame);
        self->ReportDay();
    });
}

void ActivityService::Report(QuestGoalActionType action) {
    // The action travels as the subtype, so one goal type serves all repeated actions.
    AddQuestGoalProgress(QuestGoalType::RepeatAction, 1, static_cast<int>(action));
}

void ActivityService::ReportDay() {
    const DateTime now = Realtime::UtcNow();
    // Compares calendar days in UTC, not spans of 24 hours: starts at 23:50 and 00:10 count as two
    // days. Without a saved date the epoch stands in, so the first start counts too.
    if (now.Date() == LocalValues::GetDate(QuestsLastTimeOpenedKey, DateTime::UnixEpoch()).Date()) return;
    LocalValues::SetDate(QuestsLastTimeOpenedKey, now);
    Report(QuestGoalActionType::PlayDayInARow);
}

void ActivityService::EnableQuests() {
    QuestsEnabled = true;
    // DisableQuests doesn't stop this loop: it only clears the flag, and the periods of the tracks
    // go on.
    StartTimerLoop();
}

bool ActivityService::AreQuestsLocked() const { return LocalValues::GetInt(QuestsSystemUnlockedKey) != 1; }

// The reset makes the first period begin at the unlock and not at the time when the tracks were
// first built.
void ActivityService::UnlockQuests() {
    LocalValues::SetInt(QuestsSystemUnlockedKey, 1);
    ResetQuestsSystem();
}

bool ActivityService::IsUIMissionButtonUnlocked() const {
    return _featureUnlockerService->IsUnlocked(MissionsUnlockId);
}

// Goes back to the first pool of each track and clears XP, claimed milestones and progress,
// whereas RefreshTrack leaves the XP and the period alone.
void ActivityService::ResetQuestsSystem() {
    for (const auto& track : _tracks) {
        track->Reset(true);
        TellOfActiveQuests(*track);
        QuestEvents::OnTrackReset.Raise(track->TrackId());
    }
}

void ActivityService::RefreshTrack(QuestGroupType groupType, bool resetPoolQuests) {
    const auto track = GetTrack(groupType);
    if (!track) return;
    track->RefreshActiveQuests(resetPoolQuests);
    TellOfActiveQuests(*track);
}

// Time

void ActivityService::StartTimerLoop() {
    // The flag is never cleared, so repeated calls of EnableQuests don't add a second loop.
    if (!std::exchange(_isTimerRunning, true)) CheckTimersLoopAsync(this).Forget();
}

// Static, with the service held in `self`, so that each pass can test whether it still exists
// before touching it.
Task<> ActivityService::CheckTimersLoopAsync(Ref<ActivityService> self) {
    while (self) {
        // A skipped pass loses nothing: CheckTimer compares dates instead of counting seconds, so
        // a later pass still finds the period over.
        if (TimerManager::MayEnd()) {
            Guarded("the periods of quests", [&] {
                for (const auto& track : self->_tracks) CheckTimer(*track);
            });
        }
        co_await tasks::DelayRealtime(1);
    }
}

void ActivityService::CheckTimer(ActivityTrack& track) {
    // Nothing is raised while the period lasts. Once it is over, the track has already cleared its
    // XP and picked new quests, so listeners of the events below read the new state.
    if (!track.CheckTimerAndRefreshIfNeeded()) return;
    QuestEvents::OnTrackReset.Raise(track.TrackId());
    TellOfActiveQuests(track);
    QuestReports::Initialized.Raise(track);
}

void ActivityService::AdvanceOneDay() {
    for (const auto& track : _tracks) {
        track->AdvanceOneDay();
        // Checked at once, so the new period shows immediately. AdvanceOneHour and SetToOneMinute
        // leave that to the timer loop.
        CheckTimer(*track);
    }
}

void ActivityService::AdvanceOneHour() {
    for (const auto& track : _tracks) track->AdvanceOneHour();
}

void ActivityService::SetToOneMinute(int seconds) {
    for (const auto& track : _tracks) track->SetToOneMinute(seconds);
}

void ActivityService::CheatSimulateNewDayLaunch() {
    // Yesterday's date makes ReportDay count again, and clearing hasLaunched lets the launch be
    // reported again. The start dates of the tracks stay as they are.
    LocalValues::SetDate(QuestsLastTimeOpenedKey, Realtime::UtcNow() - TimeSpan::FromDays(1));
    hasLaunched = false;
    TryToActivateQuestsSystem();
}

// The single way in for progress. The report is raised even if no quest cares about the goal, and
// one call can advance quests in several tracks.
void ActivityService::AddQuestGoalProgress(QuestGoalTypeTag goalType, int amount, int subType) {
    if (!QuestsEnabled) return;
    QuestReports::Counted.Raise(goalType, amount, subType);
    Quests reached;
    for (const auto& track : _tracks) {
        const auto quests = track->AddQuestProgress(goalType, amount, subType);
        reached.insert(reached.end(), quests.begin(), quests.end());
    }
    if (reached.empty()) return;
    // Listeners get the full list here, before it is cut down to the quests that are completed and
    // still unclaimed. An update therefore comes before the completion.
    QuestEvents::OnQuestUpdate.Raise(reached, amount);
    std::erase_if(reached,
                  [](const auto& quest) { return !quest->IsCompleted() || quest->HasBeenClaimed(); });
    if (!reached.empty()) QuestEvents::OnQuestCompleted.Raise(reached);
}

// Claims

void ActivityService::ClaimQuestRewards(const Ref<SceneObject>& source, const Ref<QuestSO>& quest) {
    const auto refuse = [&](const char* reason) {
        const std::string which = quest ? " | quest=" + quest->ID : "";
        Log::Error(std::string("[ActivityService] ClaimQuestRewards failed: ") + reason + which);
    };
    if (!quest) return refuse("quest_null");
    if (!source) return Log::Error("[ActivityService] ClaimQuestRewards failed: source_null");
    if (!QuestsEnabled) return refuse("quests_disabled");
    const auto track = GetTrackByQuestId(quest->ID);
    if (!track) return refuse("track_not_found");
    ActivityTrack::XPChange xp;
    // The track does the real check and marks the claim. After a refusal the quest is asked again
    // to find the reason; if it is completed and unclaimed, only the group can have refused.
    if (!track->TryClaimQuest(quest, xp))
        return refuse(!quest->IsCompleted()     ? "not_completed"
                      : quest->HasBeenClaimed() ? "already_claimed"
                                                : "group_id_mismatch");
    // These are copies, so nothing below reads the track again, whatever the listeners of the
    // events do to it.
    const Vec3 position = source->Position();
    const std::string trackId = track->TrackId();
    const bool isDaily = track->LegacyGroupType() == QuestGroupType::Daily;
    QuestEvents::OnQuestClaimed.Raise(position, quest);
    QuestEvents::OnQuestUpdate.Raise({quest}, 0);
    // Passes the full reward but the capped total: at 90 XP of at most 100, a reward of 20 is
    // raised as 20 with a total of 100.
    QuestEvents::OnXPAdded.Raise(trackId, quest->XPReward, xp.Current);
    if (_flyingCurrencyService)
        _flyingCurrencyService->BurstCurrency(quest->XPReward, {position.X, position.Y},
                                              ItemNames::ActivityXP);
    for (const int milestone : xp.NewlyUnlockedMilestones)
        QuestEvents::OnMilestoneUnlocked.Raise(trackId, milestone);
    // Claiming a daily quest is itself progress, and it goes to all tracks, so a weekly quest can
    // count daily ones. It counts at the claim, not at the completion.
    if (isDaily) AddQuestGoalProgress(QuestGoalType::DailyQuestCompleted, 1, 0);
    QuestReports::Claimed.Raise(*quest, trackId);
    _notificationService->Notify(NotificationMeta::MissionCompleted);
}

bool ActivityService::TryClaimMilestone(const std::string& trackId, int milestoneIndex, Vec3 source) {
    const auto track = GetTrack(trackId);
    // The track saves the claim before any reward is granted, so a second call gets nothing. An
    // unknown track, a bad index, a locked milestone and a claimed one all end in false.
    const auto milestone = track ? track->TryClaimMilestone(milestoneIndex) : std::nullopt;
    if (!milestone) return false;
    GrantMilestoneRewards(*milestone, source);
    QuestEvents::OnMilestoneClaimed.Raise(trackId, milestoneIndex);
    return true;
}

// Expects a milestone that the track has already marked as claimed. A currency reward without a
// currency or with an amount of 0 or less is skipped; a chest is given once, whatever the amount
// says.
void ActivityService::GrantMilestoneRewards(const ActivityMilestone& milestone, Vec3 source) const {
    for (const auto& reward : milestone.Rewards) {
        Guarded("the reward of a milestone", [&] {
            if (reward.IsCurrencyReward() && reward.Currency && reward.Amount > 0)
                reward.Currency->Add(reward.Amount, {source.X, source.Y},
                                     TransactionLocation::CompleteMissions);
            else if (reward.IsChestReward() && reward.Chest)
                _itemService->Reward().Claim(reward.Chest, 1, TransactionLocation::CompleteMissions);
        });
    }
}

void ActivityService::ExecuteCTA(const Ref<QuestSO>& quest) {
    if (quest && !quest->HasBeenClaimed()) ExecuteCTA(quest->CTAType);
}

void ActivityService::ExecuteCTA(CTAType ctaType) {
    // Closed first, so the popup goes away even if there is no main menu to lead to.
    if (const auto popup = Popup::TryGetActive<QuestPopup>()) popup->Close();
    const auto menu = GetMainMenuScreen();
    if (!menu) return;
    if (ctaType == CTAType::Blessings) {
        PopupSystem::Current()->Request(nullptr, "BlessingsPopUp", {}, true)->BackdropUsage =
            BackdropUsage::TriggerEvent;
        return;
    }
    if (const auto controller = menu->TabsController())
        controller->AccessTab(ResolveTargetTab(ctaType), false);
}

// What there is

std::vector<Ref<ActivityTrack>> ActivityService::GetTracks() const {
    std::vector<Ref<ActivityTrack>> tracks;
    for (const auto& track : _tracks) tracks.push_back(track.get());
    return tracks;
}

Ref<ActivityTrack> ActivityService::GetTrack(const std::string& trackId) const {
    for (const auto& track : _tracks) {
        if (EqualIgnoringCase(track->TrackId(), trackId)) return track.get();
    }
    return nullptr;
}

Ref<ActivityTrack> ActivityService::GetTrack(QuestGroupType groupType) const {
    // Uses find, because operator[] would add an empty entry for an unknown type, and couldn't be
    // used in a const method.
    const auto found = _tracksByLegacyType.find(groupType);
    return found == _tracksByLegacyType.end() ? nullptr : found->second;
}

// Looks only at the active quests. A quest that waits in a pool gives null here, though
// GetQuestById finds it.
Ref<ActivityTrack> ActivityService::GetTrackByQuestId(const std::string& questId) const {
    for (const auto& track : _tracks) {
        if (!questId.empty() && track->ContainsQuest(questId)) return track.get();
    }
    return nullptr;
}

std::optional<std::string> ActivityService::TryGetTrackIdByQuestId(const std::string& questId) const {
    const auto track = GetTrackByQuestId(questId);
    return track ? std::optional(track->TrackId()) : std::nullopt;
}

Ref<QuestSO> ActivityService::GetQuestById(const std::string& questId) const {
    for (const auto& track : _tracks) {
        if (const auto quest = track->TryFindQuestById(questId)) return quest;
    }
    return nullptr;
}

// Searches the pools like GetQuestById, so it can name a type where TryGetTrackIdByQuestId has no
// answer.
std::optional<QuestGroupType> ActivityService::TryGetQuestGroupTypeById(const std::string& questId) const {
    for (const auto& track : _tracks) {
        if (track->TryFindQuestById(questId)) return track->LegacyGroupType();
    }
    return std::nullopt;
}

bool ActivityService::HasPendingQuestsToClaim() const {
    return std::ranges::any_of(_tracks, [](const auto& track) { return track->HasPendingQuestsToClaim(); });
}

bool ActivityService::HasPendingQuestsToClaim(QuestGroupType groupType) const {
    const auto track = GetTrack(groupType);
    return track && track->HasPendingQuestsToClaim();
}

bool ActivityService::HasRewardsToClaim() const {
    return std::ranges::any_of(_tracks, [](const auto& track) { return track->HasRewardsToClaim(); });
}

bool ActivityService::HasRewardsToClaim(QuestGroupType groupType) const {
    const auto track = GetTrack(groupType);
    return track && track->HasRewardsToClaim();
}

ActivityService::Quests ActivityService::GetPendingQuestsToClaim() const {
    Quests all;
    for (const auto& track : _tracks) {
        const auto quests = track->GetPendingQuestsToClaim();
        all.insert(all.end(), quests.begin(), quests.end());
    }
    return all;
}

Ref<QuestGroupSO> ActivityService::GetActiveQuestGroupNoRefresh(QuestGroupType groupType) const {
    const auto track = GetTrack(groupType);
    return track ? track->ActiveQuestGroup() : nullptr;
}

std::string ActivityService::GetRemainingTime(QuestGroupType groupType) const {
    const auto track = GetTrack(groupType);
    // An empty text means that there is no track; a period that is over gives the text for zero.
    return track ? UsefulExtensions::ToTimerString(track->GetRemainingTime()) : std::string();
}

int ActivityService::GetQuestProgression(const Ref<QuestSO>& quest) const {
    return quest ? quest->GetProgression() : 0;
}

std::vector<int> ActivityService::GetUnclaimedMilestones(const std::string& trackId) const {
    const auto track = GetTrack(trackId);
    return track ? track->GetUnclaimedMilestones() : std::vector<int>();
}

int ActivityService::GetCurrentTrackXP(const std::string& trackId) const {
    const auto track = GetTrack(trackId);
    return track ? track->CurrentXP() : 0;
}

int ActivityService::GetTrackMaxXP(const std::string& trackId) const {
    const auto track = GetTrack(trackId);
    // Without milestones GetMaxXP returns the largest int, meaning no limit. Callers get 0
    // instead.
    return track && !track->Milestones().empty() ? track->GetMaxXP() : 0;
}

Ref<ActivityService> GetActivityService() { return BaseGameContext::TryGet<ActivityService>(); }

}  // namespace ombrik
