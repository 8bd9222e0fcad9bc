/*
 * Holds the state of one quest track: its current pool, active quests, XP, claimed milestones and
 * the start of its period, all saved under keys made from the track's id. RefreshActiveQuests
 * picks quests from the current pool and builds a group from them, and that in turn rescales the
 * milestones to the XP these quests can give. Claimed quests add XP, and XP unlocks milestones,
 * each of which can be claimed once in a period. When the period is over,
 * CheckTimerAndRefreshIfNeeded moves to the next pool and starts afresh. Initialize has to succeed
 * before a track is used.
 */
#include "progression/quests/ActivityTrack.h"

#include <algorithm>
#include <limits>

#include "common/names/ItemNames.h"
#include "common/utility/StringExtensions.h"
#include "framework/Realtime.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/rewards/UsefulReward.h"
#include "persistence/local/QuestKeys.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"
#include "progression/quests/QuestSO.h"
#include "progression/quests/QuestVariants.h"

namespace ombrik {

DESCRIBE(ActivityTrack)

namespace {

// Both separators are part of the saved text. With a different one, a list of several quests saved
// earlier would be read as a single unknown id.
constexpr std::string_view QuestsListSeparator = "(##:qst:##)";
constexpr char ClaimedMilestonesSeparator = ',';

// Gives "ACTIVITY_DAILY" plus the suffix for "daily". Only a to z are changed, so the key doesn't
// depend on the locale, and ids that differ in case share their saved values. A changed id loses
// what was saved.
std::string KeyOf(const ActivityTrackConfig& config, const char* suffix) {
    std::string id = config.TrackId;
    std::ranges::transform(id, id.begin(), [](unsigned char letter) {
        return letter >= 'a' && letter <= 'z' ? static_cast<char>(letter - 'a' + 'A')
                                              : static_cast<char>(letter);
    });
    return "ACTIVITY_" + (id.find_first_not_of(' ') == std::string::npos ? "UNKNOWN" : id) + suffix;
}

// The id is compared exactly, in lower case. Null leaves the rewards as they are in the config.
Ref<MissionRewardsRemoteConfig> RemoteRewards(const std::string& trackId) {
    if (trackId == "daily") return GetRemoteConfiguration<DailyMissionRewardsRemoteConfig>();
    if (trackId == "weekly") return GetRemoteConfiguration<WeeklyMissionRewardsRemoteConfig>();
    return nullptr;
}

// Takes amount and currency from the remote record for this milestone.
void BuildReward(MilestoneReward& reward, const MissionRewardsRemoteConfig& remote, std::size_t milestone) {
    // A record shorter than the list of milestones leaves the remaining rewards with their
    // configured values.
    if (milestone < remote.Amounts.size()) reward.Amount = remote.Amounts[milestone];
    if (milestone >= remote.CurrencyIds.size() || !reward.IsCurrencyReward()) return;
    // An unknown name, or an item that isn't a currency, keeps the configured currency.
    if (const auto item = EnumFromName<ItemNames>(remote.CurrencyIds[milestone])) {
        if (const auto currency = GetItemService()->TryGet(*item).As<CurrencySO>())
            reward.Currency = currency;
    }
    // The conversion can change both currency and amount, so the two are replaced together, after
    // the remote values are in.
    const PendingReward useful = ToUseful({reward.Currency->Id, static_cast<double>(reward.Amount)});
    reward.Currency = GetWallet()->Get(useful.Id);
    reward.Amount = ToInt(useful.Amount);
}

}  // namespace

// Without a saved start date the period begins now, so a new track gets its full length.
ActivityTrack::ActivityTrack(Ref<ActivityTrackConfig> config)
    : _config(config),
      _currentIndex(KeyOf(*config, questKeys::IndexKey), 0, true),
      _currentXP(KeyOf(*config, questKeys::XPKey), 0, true),
      _currentStartDate(KeyOf(*config, questKeys::StartDateKey), Realtime::UtcNow(), true),
      _activeQuestsList(KeyOf(*config, questKeys::ActiveListKey), {}, true),
      _claimedMilestones(KeyOf(*config, questKeys::MilestonesKey), {}, true) {}

bool ActivityTrack::Initialize() {
    // A blank id is refused, as all such tracks would share the same keys. BuildTracks then drops
    // the track.
    if (TrackId().find_first_not_of(' ') == std::string::npos) return false;
    ClampCurrentIndex();
    TryResumeActiveQuestsList();
    return true;
}

// Quests

std::vector<Ref<QuestSO>> ActivityTrack::AddQuestProgress(QuestGoalTypeTag goalType, int amount,
                                                          int subType) {
    if (!_activeQuestGroup) return {};
    return _activeQuestGroup->AddQuestProgress(goalType, amount, subType, TrackId());
}

bool ActivityTrack::ContainsQuest(const std::string& questId) const {
    return _activeQuestGroup && std::ranges::any_of(_activeQuestGroup->Quests,
                                                    [&](const auto& quest) { return quest->ID == questId; });
}

// Searches all pools, not just the current one, and returns the first match in their order.
Ref<QuestSO> ActivityTrack::TryFindQuestById(const std::string& questId) const {
    for (const auto& pool : QuestPools()) {
        for (const auto& quest : pool->Quests) {
            if (quest->ID == questId) return quest;
        }
    }
    return nullptr;
}

std::vector<Ref<QuestSO>> ActivityTrack::GetPendingQuestsToClaim() const {
    if (!_activeQuestGroup) return {};
    auto quests = _activeQuestGroup->Quests;
    std::erase_if(quests, [](const auto& quest) { return !quest->IsCompleted() || quest->HasBeenClaimed(); });
    return quests;
}

void ActivityTrack::TryResumeActiveQuestsList() {
    const std::string& list = _activeQuestsList;
    std::vector<Ref<QuestSO>> quests;
    for (std::size_t begin = 0; begin < list.size();) {
        // Without a further separator, find gives npos and min turns it into the end of the text.
        // For "a(##:qst:##)b" the parts begin at 0 and 12, and the next begin, 24, is past the
        // size of 13.
        const std::size_t end = std::min(list.find(QuestsListSeparator, begin), list.size());
        // Ids that are no longer in a pool are left out. If none remain, there is no active group
        // until RefreshActiveQuests makes one.
        if (const auto quest = TryFindQuestById(list.substr(begin, end - begin))) quests.push_back(quest);
        begin = end + QuestsListSeparator.size();
    }
    if (!quests.empty()) CreateRuntimeQuestGroup(std::move(quests));
}

void ActivityTrack::CreateRuntimeQuestGroup(std::vector<Ref<QuestSO>> quests) {
    // Replaces the old group, so a pointer to it from ActiveQuestGroup must not be kept. The
    // quests themselves are those of the pools, and carry their progress with them.
    _activeQuestGroup = std::make_unique<QuestGroupSO>();
    _activeQuestGroup->Quests = std::move(quests);
    _activeQuestGroup->QuestGroupType = LegacyGroupType();
    _activeQuestGroup->TrackId = TrackId();
    // Has to come last, because the scale is taken from the XP of the quests just set.
    RecomputeScaledMilestones();
}

void ActivityTrack::RefreshActiveQuests(bool resetPoolQuests) {
    ClampCurrentIndex();
    const auto pool = GetCurrentPoolGroup();
    // Must happen before Pick, which lets completed quests through without asking for their
    // conditions.
    if (pool && resetPoolQuests) pool->ResetData();
    const auto quests = pool ? Pick(*pool) : std::vector<Ref<QuestSO>>();
    std::string list;
    for (const auto& quest : quests) {
        // A quest without an id stays in the group, but can't be found again after a restart, so
        // it isn't saved.
        if (quest->ID.empty()) continue;
        if (!list.empty()) list += QuestsListSeparator;
        list += quest->ID;
    }
    _activeQuestsList = list;
    CreateRuntimeQuestGroup(quests);
}

std::vector<Ref<QuestSO>> ActivityTrack::Pick(const QuestGroupSO& pool) const {
    Random random = Random::Shared();  // a copy: quests don't change the battles of a seed
    auto shuffled = pool.Quests;
    // A Fisher-Yates shuffle from the end: each step swaps a random one of the first `left` quests
    // into the last of these places.
    for (int left = static_cast<int>(shuffled.size()); left > 1; --left)
        std::swap(shuffled[random.Below(left)], shuffled[left - 1]);

    std::vector<Ref<QuestSO>> picked;
    for (const auto& quest : shuffled) {
        if (static_cast<int>(picked.size()) >= _config->QuestAmountToShow) break;
        // A completed quest stays whatever its conditions say now, even if it was claimed: milestones count on it.
        if (!quest->IsCompleted() && !quest->CheckConditions()) continue;
        // A tag of 0 never counts as a twin. Twins are skipped, not replaced, so the result can be
        // short: with 3 to show and tags 5, 5 and 7, two quests are picked.
        const bool isTwin =
            pool.NoDuplicateGoalType && quest->GoalTag != 0 &&
            std::ranges::any_of(picked, [&](const auto& each) { return each->GoalTag == quest->GoalTag; });
        if (!isTwin) picked.push_back(quest);
    }
    return picked;
}

// XP and milestones

bool ActivityTrack::TryClaimQuest(const Ref<QuestSO>& quest, XPChange& change) {
    // Filled in before the checks, so a refused claim reports unchanged XP and no milestones.
    change = {CurrentXP(), CurrentXP(), {}};
    if (!_activeQuestGroup || !quest || !quest->IsCompleted() || quest->HasBeenClaimed() ||
        !_activeQuestGroup->TryClaimQuest(*quest))
        return false;
    change = AddXP(quest->XPReward);
    return true;
}

ActivityTrack::XPChange ActivityTrack::AddXP(int xpAmount) {
    XPChange change;
    change.Previous = CurrentXP();
    // Added in 64 bits so that a large reward can't overflow; a negative one counts as 0.
    const std::int64_t sum = std::int64_t{change.Previous} + std::max(xpAmount, 0);
    // XP beyond the highest threshold is lost. From 90 with a maximum of 100, a reward of 20 gives
    // 100.
    change.Current = static_cast<int>(std::clamp<std::int64_t>(sum, 0, std::max(GetMaxXP(), 0)));
    _currentXP = change.Current;
    const auto claimed = GetClaimedMilestoneSet();
    for (int i = 0; i < static_cast<int>(_scaledMilestones.size()); ++i) {
        const int threshold = _scaledMilestones[i].XPThreshold;
        // Takes only thresholds crossed by this step: going from 90 to 100 reports a milestone at
        // 100, but not the one at 50 again.
        if (threshold > change.Previous && threshold <= change.Current && !claimed.contains(i))
            change.NewlyUnlockedMilestones.push_back(i);
    }
    return change;
}

int ActivityTrack::GetMaxXP() const {
    if (_scaledMilestones.empty()) return std::numeric_limits<int>::max();
    return std::ranges::max(_scaledMilestones, {}, &ActivityMilestone::XPThreshold).XPThreshold;
}

void ActivityTrack::RecomputeScaledMilestones() {
    // Starts from the config each time; scaling the previous result would shrink the thresholds
    // further at every refresh.
    _scaledMilestones = _config->Milestones;
    if (_scaledMilestones.empty()) return;
    int sum = 0;
    for (const auto& quest : _activeQuestGroup->Quests) sum += quest->XPReward;
    // Still the configured maximum, since the thresholds are scaled only in the loop below.
    const int highest = GetMaxXP();
    // Thresholds only ever shrink. If the quests give 60 XP and the highest threshold is 100, the
    // ratio is 0.6, and 20, 50 and 100 become 12, 30 and 60. A ratio of 0 means no scaling.
    const float ratio =
        highest > 0 && sum > 0 ? std::min(static_cast<float>(sum) / static_cast<float>(highest), 1.0f) : 0;
    const auto remote = RemoteRewards(TrackId());
    for (std::size_t i = 0; i < _scaledMilestones.size(); ++i) {
        auto& [threshold, rewards] = _scaledMilestones[i];
        // At least 1, as a threshold rounded to 0 would be unlocked without any XP.
        if (ratio > 0) threshold = std::max(1, RoundToInt(static_cast<float>(threshold) * ratio));
        if (!remote) continue;
        for (auto& reward : rewards) BuildReward(reward, *remote, i);
    }
}

bool ActivityTrack::IsMilestoneUnlocked(int milestoneIndex) const {
    return milestoneIndex >= 0 && milestoneIndex < static_cast<int>(_scaledMilestones.size()) &&
           CurrentXP() >= _scaledMilestones[milestoneIndex].XPThreshold;
}

bool ActivityTrack::IsMilestoneClaimed(int milestoneIndex) const {
    return GetClaimedMilestoneSet().contains(milestoneIndex);
}

std::vector<int> ActivityTrack::GetUnclaimedMilestones() const {
    std::vector<int> unclaimed;
    for (int i = 0; i < static_cast<int>(_scaledMilestones.size()); ++i) {
        if (IsMilestoneUnlocked(i) && !IsMilestoneClaimed(i)) unclaimed.push_back(i);
    }
    return unclaimed;
}

std::optional<ActivityMilestone> ActivityTrack::TryClaimMilestone(int milestoneIndex) {
    auto claimed = GetClaimedMilestoneSet();
    // The unlock test also rejects indexes out of range, which the access below relies on. insert
    // reports false for a milestone that was already claimed.
    if (!IsMilestoneUnlocked(milestoneIndex) || !claimed.insert(milestoneIndex).second) return std::nullopt;
    SaveClaimedMilestoneSet(claimed);
    return _scaledMilestones[milestoneIndex];
}

std::set<int> ActivityTrack::GetClaimedMilestoneSet() const {
    std::set<int> indexes;
    for (const auto& each : StringExtensions::Split(_claimedMilestones.Value(), ClaimedMilestonesSeparator)) {
        // Parts that aren't numbers are skipped, so an empty text gives an empty set.
        if (const auto index = ParseInt(each)) indexes.insert(*index);
    }
    return indexes;
}

void ActivityTrack::SaveClaimedMilestoneSet(const std::set<int>& indexes) {
    std::string text;
    for (const int index : indexes) {
        if (!text.empty()) text += ClaimedMilestonesSeparator;
        text += std::to_string(index);
    }
    _claimedMilestones = text;
}

// Periods

TimeSpan ActivityTrack::Period() const {
    // At least an hour; with 0 the period would be over at every check.
    return TimeSpan::FromHours(std::max(_config->TimerDurationHours, 1));
}

bool ActivityTrack::CheckTimerAndRefreshIfNeeded() {
    const DateTime now = Realtime::UtcNow();
    // The period was started by a clock that was far ahead, and would last for years.
    if (Realtime::IsKnown() && StartDate() > now + Period()) _currentStartDate = now;
    if (!Realtime::HasPassed(StartDate() + Period())) return false;
    // The pool has to change before the refresh, which draws from the current one. After three
    // days away from a daily track, this moves on by one pool, and the new period counts from now.
    AdvancePoolGroup();
    _currentStartDate = now;
    _currentXP = 0;
    _claimedMilestones = std::string();
    // True clears what the quests of this pool kept from an earlier round.
    RefreshActiveQuests(true);
    return true;
}

TimeSpan ActivityTrack::GetRemainingTime() const {
    // Stays at zero between the end of the period and the check that starts the next one.
    return std::max(StartDate() + Period() - Realtime::UtcNow(), TimeSpan());
}

void ActivityTrack::Reset(bool resetPoolIndex) {
    if (resetPoolIndex) _currentIndex = 0;
    _currentXP = 0;
    _currentStartDate = Realtime::UtcNow();
    _claimedMilestones = std::string();
    // Clears all pools, where the end of a period clears only the one it moves to. The refresh
    // below therefore needs no reset of its own.
    for (const auto& pool : QuestPools()) pool->ResetData();
    RefreshActiveQuests(false);
}

void ActivityTrack::SetToOneMinute(int seconds) {
    // Moves the start back so that `seconds` remain: with a period of 24 hours and 60 seconds, it
    // lies 23 hours and 59 minutes ago.
    _currentStartDate = Realtime::UtcNow() - (Period() - TimeSpan::FromSeconds(seconds));
}

void ActivityTrack::ClampCurrentIndex() {
    const int last = static_cast<int>(QuestPools().size()) - 1;
    // The config may now have fewer pools than when the index was saved: 5 becomes 2 with three
    // pools. Without pools it is 0.
    const int index = std::clamp(_currentIndex.Value(), 0, std::max(last, 0));
    if (index != _currentIndex) _currentIndex = index;
}

void ActivityTrack::AdvancePoolGroup() {
    const int count = static_cast<int>(QuestPools().size());
    const int next = _currentIndex + 1;
    const bool loopsBack = _config->LoopBackIndex >= 0 && _config->LoopBackIndex < count;
    // With four pools and a loop back to 1, the order is 0, 1, 2, 3, 1, 2, 3. With an index out of
    // range, such as -1, the track stays on the last pool.
    _currentIndex = next < count ? next : loopsBack ? _config->LoopBackIndex : std::max(count - 1, 0);
}

Ref<QuestGroupSO> ActivityTrack::GetCurrentPoolGroup() const {
    const int last = static_cast<int>(QuestPools().size()) - 1;
    // Clamps for this call only, without changing the saved index.
    return last < 0 ? nullptr : QuestPools()[std::clamp(_currentIndex.Value(), 0, last)];
}

std::string ActivityTrack::GetCurrentGroupDebugName() const {
    return Format("{0}_{1}_{2}", TrackId(), DisplayName(), _currentIndex + 1);
}

}  // namespace ombrik
