/*
 * Builds, finds and ends the running battle passes. Initialization subscribes to ended features
 * and concluded purchases, then tries to build the season's pass, and tries again when the
 * season's handle or the player changes; the tower's pass is built on call. Both builds check the
 * configuration, get the save, stop if that pass is already there, and hand a new one to `Keep`,
 * which registers it before it asks for purchases still to be delivered. Lookups, phases and
 * purchases go by the map `_battlePasses`. When a feature ends, its pass leaves the map before the
 * listeners are told.
 */
#include "progression/battlepass/BattlePassService.h"

#include <algorithm>

#include "common/GameState.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/Realtime.h"
#include "items/ItemService.h"
#include "items/prices/IAPPurchaseHandler.h"
#include "items/rewards/IKeptAtTimes.h"
#include "items/rewards/RewardSystem.h"
#include "liveops/FeatureInstancesManager.h"
#include "persistence/OwedPurchases.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/Timer.h"
#include "persistence/timers/TimerManager.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "progression/battlepass/BattlePassProgress.h"
#include "progression/battlepass/BattlePasses.h"
#include "progression/battlepass/MainBattlePassInstance.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/age/MinorRestrictionService.h"

namespace ombrik {

DESCRIBE(BattlePassService, _minorRestrictionService, _featureUnlockerService, _nakamaManager, _timerManager)

namespace {

// Leaves out items that this build doesn't know, and rewards for which there is no tier.
BattlePassConfig UsableParts(BattlePassConfig config) {
    // `config` is a copy, so the season's or the caller's own configuration keeps all its parts.
    for (TrackData& track : config.Tracks) {
        if (track.TrackRewards.size() > config.Tiers.size()) {
            Log::Error(Format("The battle pass's track {0} has rewards for {1} tiers, but there are {2}.",
                              track.ID, track.TrackRewards.size(), config.Tiers.size()));
            // This cuts from the end: of 12 entries for 10 tiers, those at index 10 and 11 go. A
            // track with fewer entries than tiers stays as it is.
            track.TrackRewards.resize(config.Tiers.size());
        }
        for (TierRewardsData& tier : track.TrackRewards) {
            // Only rewards are erased, not the tier's entry, even if it ends up empty. The index
            // of an entry is its tier, so removing one would shift all later rewards.
            std::erase_if(tier.TierRewards, [&](const PendingReward& reward) {
                if (GetItemService()->TryGet(reward.Id)) return false;
                Log::Error("The battle pass has an unknown item " + std::to_string(int(reward.Id)) + " in " +
                           track.ID + "; it is left out.");
                return true;
            });
        }
    }
    return config;
}

// Logs the fault under the feature's ID, so callers can just return on false.
bool IsSound(const BattlePassConfig& config, const LiveFeatureDefinition& feature) {
    const auto fault = config.FindFault();
    if (fault) Log::Error("There is no battle pass for " + feature.ID + ": " + *fault + ".");
    return !fault;
}

template <class T>
std::function<void()> Saving(const LiveFeatureDefinition& feature) {
    // The feature is captured by value, because the pass keeps this function longer than the
    // caller's reference need last.
    return [feature] { SaveHandler::UpdateLiveSave<T>(feature, nullptr); };
}

// The key of the tower's pass. If a wrong clock has changed the event's end, its save is moved.
LiveFeatureDefinition PassOf(const LiveFeatureDefinition& event) {
    LiveFeatureDefinition feature(event.ID + "_battlepass", event.EndDate);
    auto& saves = GetData<LiveOpsSave>()->LiveFeatureSaves;
    // The "|" belongs to the prefix: without it, an ID that merely begins with this one, such as
    // "a_battlepass2" for "a_battlepass", would match too.
    const auto found = std::ranges::find_if(
        saves, [&](const auto& each) { return each.first.starts_with(feature.ID + "|"); });
    if (found == saves.end()) return feature;
    // This copies the entry, so that key and save outlive the erasure below.
    const auto [key, save] = *found;
    const auto known = LiveFeatureDefinition::FromKey(key);
    const TimeSpan minute = TimeSpan::FromMinutes(1);
    // Ends up to a minute apart, either way, count as the same. With 30 seconds between them the
    // stored key stays in use; with two minutes, or if the key can't be read, the save moves to
    // the new key.
    if (known && known->EndDate >= feature.EndDate - minute && known->EndDate <= feature.EndDate + minute)
        return *known;
    saves.erase(key);
    saves[feature.DictionaryID] = save;
    return feature;
}

// Runs may end, and the lobby pay them, before the server has told of the season. What a lost run has earned isn't settled
// yet: a revival takes it back, and it is the lobby that pays it.
void GiveWaitingXP() {
    if (GamePhase::Current() == GameState::FailGame) return;
    RewardSystem& rewards = GetItemService()->Reward();
    double waiting = 0;
    for (const PendingReward& reward : rewards.GetPendingRewards()) {
        if (reward.Id == ItemNames::BattlePassXP) waiting += reward.Amount;
    }
    // On this return the experience stays pending, and the next build of a season tries again.
    if (waiting <= 0 || !CanBeGiven(*GetItemService()->Get(ItemNames::BattlePassXP))) return;
    // All entries are claimed as one sum: 30 and 45 give a single claim of 75. Clearing them
    // afterwards keeps the next call from paying them again.
    rewards.Claim(ItemNames::BattlePassXP, waiting, TransactionLocation::MainBattlePassXPGrant);
    rewards.ClearPendingRewards({ItemNames::BattlePassXP});
}

}  // namespace

BattlePassService::~BattlePassService() = default;

// Both listeners are added before the season is built, because building asks for unfinished
// purchases, and an answer during that call would otherwise find nobody.
Task<> BattlePassService::InitializeAsync() {
    _isInitialized = true;
    SaveHandler::OnLocalLiveFeatureTerminated().Add(this, &BattlePassService::OnFeatureTerminated);
    IAPPurchaseHandler::OnPurchaseConcluded().Add(this, &BattlePassService::OnPurchaseConcluded);
    BuildMainBattlePass();
    return Task<>::Completed();
}

// Queries

Ref<ABattlePass> BattlePassService::Get(const std::string& id) const {
    const auto found = _battlePasses.find(id);
    return found == _battlePasses.end() ? nullptr : found->second.Pass.get();
}

std::optional<int> BattlePassService::GetTierValue(const std::string& id, int tier) const {
    const auto pass = Get(id);
    // Tiers count from 0. With the values 0, 100 and 250, tier 2 gives 250 and tier 3 gives
    // nothing.
    if (!pass || tier < 0 || tier >= std::ssize(pass->Config().Tiers)) return std::nullopt;
    return pass->Config().Tiers[tier];
}

bool BattlePassService::IsMainBPUnlocked() const {
    return _featureUnlockerService->IsUnlocked(MAIN_BP_UNLOCK_LOCK_ID);
}

bool BattlePassService::IsXPEarningAllowed() const {
    return GetPhase(MAIN_BP_ID) == BattlePassPhase::Active && IsMainBPUnlocked();
}

bool BattlePassService::IsWaitingForSeason() const {
    // A minor never gets a season's pass, so without this check he would wait for one in vain.
    return MainHandle().Status() == FeatureStatus::Unknown && IsMainBPUnlocked() &&
           !_minorRestrictionService->IsMinor();
}

BattlePassPhase BattlePassService::GetPhase(const std::string& id) const {
    if (!Get(id)) return BattlePassPhase::Inactive;
    // Any other pass has no grace period: it is active for as long as it is registered.
    if (id != MAIN_BP_ID) return BattlePassPhase::Active;
    const auto& season = MainHandle().Instance();
    if (!season) return BattlePassPhase::Inactive;
    const auto& feature = season->FeatureDefinition();
    // A pass can still be registered when its feature is over, until `OnFeatureTerminated` removes
    // it.
    if (feature.IsOver()) return BattlePassPhase::Inactive;
    const TimeSpan grace = TimeSpan::FromSeconds(season->Config().GracePeriodSeconds);
    // With the default of 172800 seconds, which is two days, a season that ends on the 10th at
    // noon is in its grace period from the 8th at noon, that moment included.
    return Realtime::UtcNow() >= feature.EndDate - grace ? BattlePassPhase::Grace : BattlePassPhase::Active;
}

BattlePassPhase BattlePassService::GetPhase(const Ref<ABattlePass>& pass) const {
    for (const auto& [id, running] : _battlePasses) {
        // Passes are compared by identity; null matches none and so is inactive.
        if (pass && pass == running.Pass.get()) return GetPhase(id);
    }
    return BattlePassPhase::Inactive;
}

std::optional<DateTime> BattlePassService::TryGetPhaseEndUtc(const Ref<ABattlePass>& pass) const {
    const BattlePassPhase phase = GetPhase(pass);
    // Past this line the season's instance can't be null, since `GetPhase` calls a season without
    // one inactive.
    if (phase == BattlePassPhase::Inactive || pass != Get(MAIN_BP_ID)) return std::nullopt;
    const auto& season = *MainHandle().Instance();
    const DateTime end = season.FeatureDefinition().EndDate;
    return phase == BattlePassPhase::Grace ? end
                                           : end - TimeSpan::FromSeconds(season.Config().GracePeriodSeconds);
}

// The season

void BattlePassService::AddMainProgress(int xp) {
    if (const auto pass = Get(MAIN_BP_ID).As<MainBattlePass>()) pass->AddProgress(xp);
}

FeatureHandle<MainBattlePassInstance>& BattlePassService::MainHandle() const {
    return _nakamaManager->FeatureInstancesManager()->Get<MainBattlePassInstance>();
}

void BattlePassService::BuildMainBattlePass() {
    if (_minorRestrictionService->IsMinor()) return;
    MainHandle().Changed.Add(this, [this](FeatureStatus status) {
        // Other states build nothing and end nothing here, but listeners still hear of them.
        if (status == FeatureStatus::Active || status == FeatureStatus::Finished) TryBuildMain();
        OnPhaseChanged.Raise();
    });
    NakamaManager::OnPlayerChanged().Add(this, &BattlePassService::TryBuildMain);  // with the other save
    // The handle may have got its state before the listener was added, and then no change would
    // follow.
    TryBuildMain();
}

// This may be called at any time and as often as needed: it returns early unless there is a sound
// season whose pass isn't built with the present save.
void BattlePassService::TryBuildMain() {
    const auto& handle = MainHandle();
    const bool isThere =
        handle.Status() == FeatureStatus::Active || handle.Status() == FeatureStatus::Finished;
    const auto season = isThere ? handle.Instance() : nullptr;
    if (!season || !IsSound(season->Config(), season->FeatureDefinition())) return;
    const auto& feature = season->FeatureDefinition();
    if (_endedSeason == feature) return;  // the handle hears of the end later; a new save would pay all again
    const auto save = SaveHandler::GetOrCreateOfferSave<MainBattlePassSave>(feature);
    if (!save || IsBuilt(MAIN_BP_ID, feature, save)) return;
    const auto before = _battlePasses.find(MAIN_BP_ID);
    // Another season's pass really ends, which listeners are told. The same season with a newly
    // loaded save is only replaced, by the `Unregister` below, which does nothing if `End` has
    // already removed the entry.
    if (before != _battlePasses.end() && before->second.Feature != feature) End(MAIN_BP_ID);
    Unregister(MAIN_BP_ID);
    const auto saving = Saving<MainBattlePassSave>(feature);
    Keep(MAIN_BP_ID, MakeOwned<MainBattlePass>(save, UsableParts(season->Config()), saving, feature.ID),
         feature, save);
    ArmActiveEndTimer(*season);
    // This has to follow `Keep`, because `AddMainProgress` drops experience while no pass is
    // registered.
    GiveWaitingXP();
    OnPhaseChanged.Raise();
}

void BattlePassService::ArmActiveEndTimer(const MainBattlePassInstance& season) {
    // Without this, the timer of an earlier build could still report its end.
    if (_activeEndTimer) _activeEndTimer->OnComplete.Remove(this, &BattlePassService::OnActiveEnded);
    _activeEndTimer = nullptr;
    const TimeSpan left = season.FeatureDefinition().EndDate -
                          TimeSpan::FromSeconds(season.Config().GracePeriodSeconds) - Realtime::UtcNow();
    // A season that ends in five days, with two days of grace, gets a timer of three days. If it
    // ends in one day, the grace period has begun and no timer is needed, because `GetPhase` goes
    // by the clock.
    if (left <= TimeSpan()) return;
    _activeEndTimer = Timer::New(left);
    _activeEndTimer->OnComplete.Add(this, &BattlePassService::OnActiveEnded);
}

void BattlePassService::OnActiveEnded(Timer&) {
    _activeEndTimer = nullptr;
    OnPhaseChanged.Raise();
}

// The tower

void BattlePassService::BuildTowerBattlePass(const LiveFeatureDefinition& event,
                                             const BattlePassConfig& config,
                                             std::shared_ptr<IBattlePassProgressProvider> progress) {
    if (_minorRestrictionService->IsMinor() || !IsSound(config, event)) return;
    const LiveFeatureDefinition feature = PassOf(event);
    const auto save = SaveHandler::GetOrCreateOfferSave<TowerBattlePassSave>(feature);
    if (!save || IsBuilt(TOWER_BP_ID, feature, save)) return;
    Unregister(TOWER_BP_ID);
    const auto saving = Saving<TowerBattlePassSave>(feature);
    auto pass = MakeOwned<TowerModeBattlePass>(save, UsableParts(config), saving, std::move(progress));
    // The flag is set when the event ended and its open rewards were granted. Now that the event
    // goes on, those rewards are marked as claimed, and the pending ones are emptied so that they
    // aren't granted again. Resetting the flag also lets the save terminate at the next end.
    if (std::exchange(save->HasEnded, false)) {
        pass->MarkAsClaimed();
        save->PendingRewards.clear();
        // If the flag stayed set in the stored save, the next build would mark as claimed whatever
        // had been earned since.
        saving();
    }
    Keep(TOWER_BP_ID, std::move(pass), feature, save);
}

// All passes

bool BattlePassService::IsBuilt(const std::string& id, const LiveFeatureDefinition& feature,
                                const std::shared_ptr<LiveFeatureSave>& save) const {
    const auto found = _battlePasses.find(id);
    // The save is compared by pointer: after the records are loaded again, the same feature has
    // another object, and a pass that still wrote to the old one would lose its progress.
    return found != _battlePasses.end() && found->second.Feature == feature && found->second.Save == save;
}

void BattlePassService::Keep(const std::string& id, Owned<ABattlePass> pass,
                             const LiveFeatureDefinition& feature, std::shared_ptr<LiveFeatureSave> save) {
    // The product has to be read first, since `pass` is empty after the move.
    const std::string product = pass->PremiumIapProductId();
    Register(id, std::move(pass));
    Running& running = _battlePasses[id];
    running.Feature = feature;
    running.Save = std::move(save);
    // Deliveries are asked for only once the entry is complete, because `OnPurchaseConcluded`
    // looks for the product among the registered passes.
    Grindle::DeliverUnfinished(product);
    OwedPurchases::TryAgain();
}

void BattlePassService::Register(const std::string& id, Owned<ABattlePass> pass) {
    if (Get(id)) {
        Log::Error("[BattlePassService] A battle pass is already registered for id '" + id +
                   "'. Disposing the existing one.");
        Unregister(id);
    }
    // Only the pass is set here. Without a `Feature`, which `Keep` adds, `OnFeatureTerminated`
    // can't find the entry, and it stays until it is unregistered.
    _battlePasses[id].Pass = std::move(pass);
}

void BattlePassService::Unregister(const std::string& id) {
    const auto found = _battlePasses.find(id);
    if (found == _battlePasses.end()) return;
    // The entry owns the pass, so it is disposed before the erasure. Unlike `End`, this tells no
    // listener.
    found->second.Pass->Dispose();
    _battlePasses.erase(found);
}

// Keeps the pass until all listeners know of its end, because the popup may still claim open rewards.
void BattlePassService::End(const std::string& id) {
    // `at` throws for an unknown ID, so callers make sure of the entry first. Once it is erased,
    // listeners get null from `Get`, while this local keeps the pass alive until they have all
    // run.
    const Running ended = std::move(_battlePasses.at(id));
    _battlePasses.erase(id);
    ended.Pass->Dispose();
    // The tower's open rewards are granted as pending ones, so the popup mustn't give them too.
    // After `Dispose` this mark isn't saved; a later build goes by `HasEnded` instead.
    if (id == TOWER_BP_ID) ended.Pass->MarkAsClaimed();
    OnPhaseChanged.Raise();
}

void BattlePassService::OnFeatureTerminated(LiveFeatureDefinition feature) {
    const auto found = std::ranges::find_if(
        _battlePasses, [&](const auto& running) { return running.second.Feature == feature; });
    if (found == _battlePasses.end()) return;
    // The ID is copied because `End` erases the entry that holds the key.
    const std::string id = found->first;
    // This comes before `End` and `TryBuildMain`: the handle may still show the old season, which
    // would otherwise be built anew.
    if (id == MAIN_BP_ID) _endedSeason = feature;
    End(id);
    if (id == MAIN_BP_ID) TryBuildMain();  // the next season may have begun already
}

// The store may answer after a restart, when no popup is waiting. If no pass accepts the purchase, the store keeps it for
// the next one: a season that is over would swallow it.
void BattlePassService::OnPurchaseConcluded(ProductReceivedInfo product, bool succeeded) {
    for (const auto& [id, running] : _battlePasses) {
        // The product alone isn't enough: a pass that no longer sells its track has no transaction
        // and is passed over.
        if (running.Pass->PremiumIapProductId() != product.ProductId || !running.Pass->GetIAPTransaction())
            continue;
        if (product.IsRestorationPurchase) return;
        running.Pass->OnIapTransactionComplete(succeeded, running.Pass->PremiumTrack()->ID);
        // A failure is reported to the pass as well, but only a success is noted, after the pass
        // has heard of it.
        if (succeeded) GetData<CurrencySave>()->NotePurchase(product.TransactionID, product.ProductId);
        return;
    }
}

Ref<BattlePassService> GetBattlePassService() { return BaseGameContext::Get<BattlePassService>(); }

}  // namespace ombrik
