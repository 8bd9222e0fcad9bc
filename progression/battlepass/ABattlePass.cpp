/*
 * Keeps a season's tiers and rewards for several tracks, free or paid. For each track the save
 * holds a range of tiers that are unlocked but not yet claimed, both ends included. Progress moves
 * End forward, claiming moves Start past it, and a range whose Start is greater than its End is
 * empty. Start must be called before anything else, since it gives each track its range, and
 * Dispose ends the updates. Buying the premium track moves no range: it only makes the track's
 * waiting tiers available.
 */
#include "progression/battlepass/ABattlePass.h"

#include <algorithm>

#include "framework/BaseGameContext.h"
#include "items/ItemService.h"
#include "items/prices/IAPTransaction.h"
#include "items/rewards/RewardSystem.h"
#include "items/rewards/UsefulReward.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/Engine.h"
#include "progression/battlepass/BattlePassProgress.h"
#include "progression/battlepass/BattlePassService.h"
#include "sdk_bridge/age/MinorRestrictionService.h"

namespace ombrik {

DESCRIBE(ABattlePass)

namespace {

std::vector<PendingReward> RewardsIn(const TrackData& track, const TrackRange& range) {
    std::vector<PendingReward> rewards;
    // Both ends count: a range from 2 to 3 gives the rewards of two tiers, and one from 4 to 3
    // gives none.
    for (int tier = range.Start; tier <= range.End; ++tier) {
        const auto more = ABattlePass::RewardsOf(track, tier);
        rewards.insert(rewards.end(), more.begin(), more.end());
    }
    return rewards;
}

}  // namespace

// Only stores what it is given. Nothing is listened to or changed until Start.
ABattlePass::ABattlePass(std::shared_ptr<BattlePassSave> save, BattlePassConfig config,
                         std::function<void()> saveAction,
                         std::shared_ptr<IBattlePassProgressProvider> progress)
    : _save(std::move(save)),
      _config(std::move(config)),
      _saveAction(std::move(saveAction)),
      _progress(std::move(progress)) {}

void ABattlePass::Start() {
    _save->FirstTime = false;
    // The server may have added tracks since.
    if (_save->TrackRanges.size() < _config.Tracks.size()) _save->TrackRanges.resize(_config.Tracks.size());
    // The ranges must have their full size before this, because the handler indexes them by track.
    // The direct call afterwards catches up with progress made while nobody listened.
    _progress->OnValueChanged.Add(this, &ABattlePass::HandleProgressChanged);
    HandleProgressChanged();
}

void ABattlePass::Dispose() {
    _progress->OnValueChanged.Remove(this, &ABattlePass::HandleProgressChanged);
    // From here on StoreSave does nothing, so a late call can't write through an action whose
    // owner may be gone.
    _saveAction = nullptr;
}

void ABattlePass::StoreSave() const {
    if (_saveAction) _saveAction();
}

// Tracks

const TrackData* ABattlePass::PremiumTrack() const {
    // Takes the first paid track if there are several. The pointer leads into `_config` and is
    // valid as long as its tracks don't change.
    const auto found = std::ranges::find(_config.Tracks, int(TrackData::IAP), &TrackData::Type);
    return found == _config.Tracks.end() ? nullptr : &*found;
}

bool ABattlePass::IsAvailable(const TrackData& track) const {
    // A track of any other type is never available, even if its ID is among those bought.
    return track.Type == TrackData::Free || (track.Type == TrackData::IAP && _save->HasBought(track.ID));
}

bool ABattlePass::IsPremiumBought() const {
    const auto* premium = PremiumTrack();
    return premium && IsAvailable(*premium);
}

// Progress

int ABattlePass::GetProgress() const { return _progress->GetCurrentValue(); }

int ABattlePass::GetTierProgress() const {
    // Finds the first tier that is still out of reach and steps back by one, so the tiers must be
    // in ascending order. With tiers at 10, 20 and 30, a progress of 25 gives 1, a progress of 5
    // gives -1, and anything from 30 on gives 2.
    const auto next = std::ranges::find_if(_config.Tiers, [&](int tier) { return GetProgress() < tier; });
    return static_cast<int>(next - _config.Tiers.begin()) - 1;
}

void ABattlePass::HandleProgressChanged() {
    const int reached = GetTierProgress();
    for (std::size_t i = 0; i < _config.Tracks.size(); ++i) {
        const TrackData& track = _config.Tracks[i];
        // A track may have fewer tiers than the season, so its end stops at its own last one.
        const int end = std::min(reached, static_cast<int>(track.TrackRewards.size()) - 1);
        // End is stored before the hook runs, so OnTierUnlocked already sees the new range. If it
        // goes from 1 to 3, the hook runs for tiers 2 and 3. If progress has fallen, End falls too
        // and the hook isn't called.
        const int before = std::exchange(_save->TrackRanges[i].End, end);
        for (int tier = before + 1; tier <= end; ++tier) OnTierUnlocked(track, tier);
    }
    // Saved before anyone is told, so listeners react to a state that is already stored.
    StoreSave();
    OnProgressBeenChanged();
    OnProgressChanged.Raise();
}

// Rewards

std::vector<PendingReward> ABattlePass::RewardsOf(const TrackData& track, int tier) {
    // This is a copy, so ToUseful changes the result and not the configuration. A tier beyond the
    // track's end throws.
    auto rewards = track.TrackRewards.at(tier).TierRewards;
    for (PendingReward& reward : rewards) reward = ToUseful(reward);
    return rewards;
}

bool ABattlePass::HasUnclaimedRewards() const {
    for (std::size_t i = 0; i < _config.Tracks.size(); ++i) {
        const TrackRange& range = _save->TrackRanges[i];
        if (range.End >= range.Start && IsAvailable(_config.Tracks[i])) return true;
    }
    return false;
}

std::vector<ClaimedRewards> ABattlePass::PeekUnclaimedRewards() const {
    std::vector<ClaimedRewards> all;
    for (std::size_t i = 0; i < _config.Tracks.size(); ++i) {
        const TrackData& track = _config.Tracks[i];
        // Every track gets an entry, even one that isn't available, whose rewards then stay empty.
        // The entries are thus in the order of the configured tracks.
        all.push_back({track, {}, false});
        if (IsAvailable(track)) all.back().Rewards = RewardsIn(track, _save->TrackRanges[i]);
    }
    return all;
}

std::vector<PendingReward> ABattlePass::AllUnclaimedRewards() const {
    std::vector<PendingReward> rewards;
    for (const auto& track : PeekUnclaimedRewards())
        rewards.insert(rewards.end(), track.Rewards.begin(), track.Rewards.end());
    return rewards;
}

// Each tier is marked as claimed before it is granted, so that an error doesn't block the others, and nothing
// is granted twice.
std::vector<ClaimedRewards> ABattlePass::ClaimAllAvailableRewards() {
    std::vector<ClaimedRewards> all;
    for (std::size_t i = 0; i < _config.Tracks.size(); ++i) {
        const TrackData& track = _config.Tracks[i];
        TrackRange& range = _save->TrackRanges[i];
        all.push_back({track, {}, !IsAvailable(track)});
        auto& rewards = all.back().Rewards;
        // A track that isn't bought shows what it would give, but its Start stays, so the same
        // tiers can still be claimed after a purchase.
        if (all.back().IsPreview) {
            rewards = RewardsIn(track, range);
            continue;
        }
        // Copied because granting rewards may cause progress that moves End. Tiers unlocked
        // meanwhile wait for the next claim.
        const int end = range.End;
        // `tier` is the saved Start itself, so raising it marks the tier. From 2 to 3, the loop
        // claims both and leaves Start at 4, an empty range.
        for (int& tier = range.Start; tier <= end;) {
            const int claimed = tier++;
            OnTierClaimed(track, claimed);
            const auto tierRewards = RewardsOf(track, claimed);
            Guarded("a tier of " + track.ID, [&] {
                // The result lists what was really given, which is what Claim returns, and not
                // what the configuration promises. The label counts from 1, so tier 2 is "tier_3".
                for (const RewardData& given : GetItemService()->Reward().Claim(
                         std::vector<IReward>(tierRewards.begin(), tierRewards.end()),
                         TransactionLocation::BattlePassCollectRewards, Format("tier_{0}", claimed + 1)))
                    rewards.push_back({given.Item->Id(), given.Amount});
            });
        }
    }
    OnRewardsBeenClaimed();
    StoreSave();
    OnRewardsClaimed.Raise();
    return all;
}

void ABattlePass::MarkAsClaimed() {
    for (std::size_t i = 0; i < _config.Tracks.size(); ++i) {
        TrackRange& range = _save->TrackRanges[i];
        // Grants nothing and doesn't save. The maximum keeps Start from moving back after a fall
        // in progress: with Start 4 and End 1 it stays 4, not 2.
        if (IsAvailable(_config.Tracks[i])) range.Start = std::max(range.Start, range.End + 1);
    }
}

// The premium track

std::shared_ptr<ITransaction> ABattlePass::GetIAPTransaction() {
    // Null means that there is nothing to sell, so callers must be ready for it.
    if (!PremiumTrack() || IsPremiumBought() || BaseGameContext::Get<MinorRestrictionService>()->IsMinor())
        return nullptr;
    const BattlePassPhase phase = GetBattlePassService()->GetPhase(this);
    if (phase == BattlePassPhase::Inactive) return nullptr;
    // Nothing more opens in a season's last days: who comes then would pay for its first tier alone.
    if (phase == BattlePassPhase::Grace && GetTierProgress() < 1) return nullptr;
    return std::make_shared<IAPTransaction>(PremiumIapProductId(), PremiumOfferType(), true);
}

void ABattlePass::OnIapTransactionComplete(bool success, const std::string& trackName) {
    Log::Information(
        Format("[BattlePass] Track {0} purchased {1}.", trackName, success ? "successfully" : "failed"));
    if (!success) return;
    // Start hasn't moved while the track was locked, so all the tiers reached until now become
    // claimable at once. With Start 0 and End 5, that is six.
    _save->PurchasedTracks.push_back(trackName);
    StoreSave();
    OnProgressBeenChanged();  // there may be more to claim
}

}  // namespace ombrik
