/*
 * Follows the live features, ends those that are over or gone, and gives the steps of offer
 * chains. Update looks about once a second, and when something has changed it renews
 * _currentOffers, terminates what FindEnded returns and raises OnLiveFeatureUpdate. For a step
 * sold by the store, NoteStoreStep must have recorded it before the purchase concludes;
 * OnPurchaseConcluded then finds it by product and passes it to GiveStep, which claims the goods
 * and moves the save on. GiveLostStep handles purchases for which no save holds such a step.
 */
#include "commerce/chains/LiveOpsManager.h"

#include <algorithm>

#include "commerce/chains/ChainedOfferPopup.h"
#include "commerce/chains/ChainedOfferUtility.h"
#include "commerce/chains/TLDataBridge.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/Realtime.h"
#include "items/ItemService.h"
#include "items/prices/IAPPurchaseHandler.h"
#include "items/prices/TransactionSO.h"
#include "items/rewards/RewardSystem.h"
#include "items/views/RewardPopup.h"
#include "liveops/FeatureInstancesManager.h"
#include "liveops/offers/FeatureClient.h"
#include "liveops/package/TeskerLive.h"
#include "persistence/OwedPurchases.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/OfferSaves.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/TimerManager.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "sdk_bridge/GrindleHelper.h"

namespace ombrik {

DESCRIBE(LiveOpsManager, _nakamaManager)

LiveOpsManager::LiveOpsManager() : _dataBridge(Assets::Load<TLDataBridge>("liveops/DataBridge")) {}

Task<> LiveOpsManager::InitializeAsync() {
    SaveHandler::OnLiveFeatureAdded().Add(this, &LiveOpsManager::Follow);
    IAPPurchaseHandler::OnPurchaseConcluded().Add(this, &LiveOpsManager::OnPurchaseConcluded);
    return Service::InitializeAsync();
}

Task<> LiveOpsManager::ShutdownAsync() {
    SaveHandler::OnLiveFeatureAdded().Remove(this, &LiveOpsManager::Follow);
    return Task<>::Completed();
}

// Enters the feature as not listed, so that its absence from the active features doesn't end it;
// just its own end date can. An entry that already exists is left as it is.
void LiveOpsManager::Follow(LiveFeatureDefinition feature) {
    _currentOffers.try_emplace(feature.DictionaryID, Current{feature, false});
}

// The end of a feature may show rewards, so this waits for the popups. It also waits for the network's time:
// with a wrong clock all features might seem to be over.
void LiveOpsManager::Update(float) {
    if (NakamaManager::ReloadingGame()) _isCleanedUp = false;  // the next account has other saves
    // Looks at every 60th frame, and skips the round until popups, the save and the timers are
    // ready.
    if (Clock::FrameCount() % 60 != 0 || !PopupSystem::Current() || !GetData<LiveOpsSave>() ||
        !TimerManager::MayEnd())
        return;
    try {
        CleanUp();
        RefreshCurrentLiveFeatures();
    } catch (const std::exception& error) {
        Log::Error(Format("Failed to refresh live features: {0}", error.what()));
    }
}

void LiveOpsManager::CleanUp() {
    // While the time is unconfirmed or the chain's popup is open, the flag stays false and a later
    // round tries again.
    if (_isCleanedUp || !Realtime::IsConfirmed() || Popup::TryGetActive<ChainedOfferPopup>()) return;
    // Set before the attempt, so a cleanup that throws is logged once and not repeated each round.
    // The catch also lets the refresh that follows go ahead.
    _isCleanedUp = true;
    try {
        SaveHandler::CleanupSave();
    } catch (const std::exception& error) {
        Log::Error(Format("Failed to setup live features: {0}", error.what()));
    }
}

// Joins the offers of the client with the features of the game server. The same ID may occur
// twice; RefreshCurrentLiveFeatures drops the repetition.
std::vector<LiveFeatureDefinition> LiveOpsManager::ActiveDefinitions() {
    std::vector<LiveFeatureDefinition> active;
    if (const auto client = Tesker::TeskerLive::FeatureClient()) {
        for (const auto& feature : client->GetActiveFeatures()) active.emplace_back(*feature);
    }
    const auto& instances =
        NakamaManager::Instance()->FeatureInstancesManager()->GetLiveFeaturesDefinitions();
    active.insert(active.end(), instances.begin(), instances.end());
    return active;
}

void LiveOpsManager::RefreshCurrentLiveFeatures() {
    const auto client = Tesker::TeskerLive::FeatureClient();
    const auto& instances = _nakamaManager->FeatureInstancesManager()->GetLiveFeaturesDefinitions();
    // The minute is part of the view because an end date can pass without any list changing. From
    // 12:00:59 to 12:01:00 the view differs and the work below runs; within one minute, with the
    // same lists, it is skipped.
    View view{
        client ? client->Version() : 0, Realtime::UtcNow().Ticks() / TimeSpan::FromMinutes(1).Ticks(), {}};
    for (const auto& each : instances) view.Instances.push_back(each.DictionaryID);
    if (view == _seen) return;
    bool hasChanged = view.Client != _seen.Client;  // a reload replaces all offers, even if they are the same
    // Tied to a new client version, so that the warnings don't come back every minute.
    if (hasChanged && client)
        for (const auto& feature : client->GetActiveFeatures()) ChainedOfferUtility::NameMistakes(*feature);
    // Must come before FindEnded, which may empty _seen to ask for another look. Stored
    // afterwards, the view would wipe out that request.
    _seen = std::move(view);
    for (const auto& each : instances) {  // one may have ended while the game was closed
        if (each.IsOver() && SaveHandler::TryGetSave<LiveFeatureSave>(each)) Follow(each);
    }

    std::unordered_set<std::string> active;
    for (const auto& feature : ActiveDefinitions()) {
        // Features that are over stay out of the active set, so FindEnded can pick them up if they
        // are followed. The insert fails for an ID that was already met, which skips duplicates.
        if (feature.IsOver() || !active.insert(feature.DictionaryID).second) continue;
        const Current current{feature, true};
        // An entry made by Follow isn't new here, but the assignment below turns it into a listed
        // one, which from now on can also end by going missing.
        const auto [entry, isNew] = _currentOffers.try_emplace(feature.DictionaryID, current);
        if (!isNew) entry->second = current;  // its end date may have changed
        hasChanged = hasChanged || isNew;
    }
    // The result holds copies, so entries can be erased from _currentOffers during this loop.
    for (const auto& feature : FindEnded(active, client && client->HasConfiguration())) {
        _currentOffers.erase(feature.DictionaryID);
        // If this throws, the feature is already off the list, and the other ended features still
        // get their turn.
        Guarded("The end of " + feature.ID, [&] { SaveHandler::TerminateLiveFeature(feature); });
        hasChanged = true;
    }
    if (hasChanged) OnLiveFeatureUpdate.Raise();
}

// `knowsOffers` tells whether the offers' service has answered: until then, missing offers haven't ended. By a wrong clock
// they only seem to have ended, while the game server tells how long its own features last.
std::vector<LiveFeatureDefinition> LiveOpsManager::FindEnded(const std::unordered_set<std::string>& active,
                                                             bool knowsOffers) {
    std::vector<LiveFeatureDefinition> ended;
    const auto popup = Popup::TryGetActive<ChainedOfferPopup>();
    for (const auto& [key, current] : _currentOffers) {
        const LiveFeatureDefinition& feature = current.Feature;
        // A feature without a start date is treated as an offer of the client, one with a start
        // date as a feature of the game server.
        const bool isOffer = !feature.StartDate;
        // An offer that was listed and is now absent ends before its date, but not while
        // knowsOffers is false. One known just from Follow isn't listed and so is never missing. A
        // server feature that was listed ends as soon as it is absent, whatever knowsOffers says.
        const bool isMissing = current.IsListed && !active.contains(key) && (!isOffer || knowsOffers);
        if ((!feature.IsOver() && !isMissing) || (isOffer && !Realtime::IsConfirmed())) continue;
        // The feature isn't returned, so it stays in _currentOffers. The emptied _seen differs
        // from the next view, and the next round checks it again instead of waiting for a new
        // minute.
        if (popup && popup->IsAbout(feature))
            _seen = {};  // looks again when the popup has closed
        else
            ended.push_back(feature);
    }
    return ended;
}

void LiveOpsManager::CompleteLiveFeature(const LiveFeatureDefinition& feature) {
    // Saved before the event is raised, so that listeners already read the offer as completed.
    SaveHandler::UpdateLiveSave<OfferSave>(feature, [](OfferSave& save) { save.IsCompleted = true; });
    OnLiveFeatureUpdate.Raise();
}

void LiveOpsManager::SetTrackingEventSource(std::string sourceType, std::string sourceValue) {
    // The first source wins: while one is held, later calls change nothing.
    if (!_trackingSource) _trackingSource = {std::move(sourceType), std::move(sourceValue)};
}

namespace {

std::vector<RewardData> ClaimGoods(const ChainStep& step) {
    const std::vector<IReward> goods(step.Rewards.begin(), step.Rewards.end());
    return GetItemService()->Reward().Claim(goods, TransactionLocation::ChainedOffer);
}

// The step that the store sells as this product, in whatever chain.
std::optional<std::pair<LiveFeatureDefinition, ChainStep>> FindStep(const std::string& productId) {
    const auto client = Tesker::TeskerLive::FeatureClient();
    if (!client) return std::nullopt;
    for (const auto& feature : client->GetActiveFeatures()) {
        const auto chain = std::dynamic_pointer_cast<Tesker::NPO>(feature);
        for (int index = 0; chain && index < chain->TotalChainSteps(); ++index) {
            ChainStep step = ChainedOfferUtility::ToStep(*chain, index);
            // If several steps sell this product, the first one in the order of features and steps
            // counts.
            if (step.ProductId == productId) return std::pair(LiveFeatureDefinition(*chain), std::move(step));
        }
    }
    return std::nullopt;
}

// Puts all rewards into a single day and stores items by name; ToPending turns the names back into
// ids.
PurchasedGoods GoodsOf(const ChainStep& step) {
    PurchasedGoods goods;
    auto& day = goods.Days.emplace_back();
    for (const PendingReward& reward : step.Rewards) day.push_back({NameOf(reward.Id), reward.Amount});
    return goods;
}

void NoteStep(const ProductReceivedInfo& product, const ChainStep& step) {
    GetData<CurrencySave>()->NotePurchase(product.TransactionID, product.ProductId, GoodsOf(step));
}

// Goods of all days end up in one list and are thus given at once. A name that the game doesn't
// know is left out.
std::vector<PendingReward> ToPending(const PurchasedGoods& goods) {
    std::vector<PendingReward> rewards;
    for (const auto& day : goods.Days) {
        for (const OfferRewardData& reward : day) {
            if (const auto id = EnumFromName<ItemNames>(reward.Item))
                rewards.push_back({*id, reward.Amount, static_cast<int>(TransactionLocation::ChainedOffer)});
        }
    }
    return rewards;
}

}  // namespace

void LiveOpsManager::GiveStep(const LiveFeatureDefinition& feature, const ChainStep& step) {
    const auto rewards = ClaimGoods(step);
    // During a video another device's copy may have come, which has no save or one that isn't as far.
    SaveHandler::GetOrCreateOfferSave<ChainedOfferSave>(feature);
    SaveHandler::UpdateLiveSave<ChainedOfferSave>(feature, [&](ChainedOfferSave& save) {
        // A step ahead of the player's position is remembered instead of moving the index. At
        // index 2, giving step 4 leaves 2 and notes 4; giving step 2 makes it 3, and giving step 3
        // makes it 4, where the loop finds the noted 4 and goes on to 5. A step that lies behind
        // can't move the index back. The last step isn't noted but moves the index past itself.
        if (save.CurrentStepIndex < step.Index && !step.IsLast)
            save.PaidSteps.push_back(step.Index);
        else
            save.CurrentStepIndex = std::max(save.CurrentStepIndex, step.Index + 1);
        while (std::erase(save.PaidSteps, save.CurrentStepIndex) > 0) ++save.CurrentStepIndex;
        // Cleared in the same update that moves the index, so this save no longer matches a later
        // report of the product.
        save.StoreStep.reset();
    });
    // Raises OnLiveFeatureUpdate for a completed chain before OnStepGiven tells of the step.
    if (step.IsLast) CompleteLiveFeature(feature);
    OnStepGiven.Raise(feature, step, rewards);
}

bool LiveOpsManager::NoteStoreStep(const LiveFeatureDefinition& feature, const ChainStep& step) {
    // The step is recorded twice: here in the chain's save, where OnPurchaseConcluded looks for
    // it, and as an order, which GiveLostStep can use if that save is gone. A chain holds one such
    // step, so a new one replaces the old.
    SaveHandler::UpdateLiveSave<ChainedOfferSave>(feature, [&](auto& save) { save.StoreStep = step; });
    OwedPurchases::NoteOrder(step.ProductId, GoodsOf(step));
    return _nakamaManager->SavePendingDataNow();
}

void LiveOpsManager::OnPurchaseConcluded(ProductReceivedInfo product, bool succeeded) {
    const auto record = GetData<LiveOpsSave>();
    if (!record || product.IsRestorationPurchase) return;
    // Ends at the first chain that waits for this product. The return also keeps the loop from
    // going on over saves that GiveStep may have changed.
    for (const auto& [key, each] : record->LiveFeatureSaves) {
        const auto save = std::dynamic_pointer_cast<ChainedOfferSave>(each.Known);
        if (!save || !save->StoreStep || save->StoreStep->ProductId != product.ProductId) continue;
        const LiveFeatureDefinition feature = *LiveFeatureDefinition::FromKey(key);
        if (succeeded) {
            // A copy, because GiveStep clears StoreStep while it still works with the step, and
            // NoteStep needs it afterwards.
            const ChainStep step(*save->StoreStep);
            GiveStep(feature, step);
            NoteStep(product, step);
        } else if (!GrindleHelper::IsPurchaseWaiting(product.ProductId)) {  // and no other one is pending
            SaveHandler::UpdateLiveSave<ChainedOfferSave>(feature, [](auto& its) { its.StoreStep.reset(); });
        }
        _isCleanedUp = false;  // a feature that has ended meanwhile was kept for this purchase
        return;
    }
    if (succeeded) GiveLostStep(product);
}

// The save that has asked the store is gone, with another device's copy. The goods are paid all the same.
void LiveOpsManager::GiveLostStep(const ProductReceivedInfo& product) {
    const auto wallet = GetData<CurrencySave>();
    // Stops if this transaction was already noted, or if the product belongs to a TransactionSO
    // rather than to a chain's step.
    if (wallet->HasPurchase(product.TransactionID) || TransactionSO::OfProduct(product.ProductId)) return;
    const auto sold = FindStep(product.ProductId);
    // Goods recorded for this very transaction come first, then those ordered under the product.
    // Without either, the step as the chain sells it now decides.
    auto owed = wallet->OwedGoods(product.TransactionID);
    if (!owed) owed = OwedPurchases::OrderedGoods(product.ProductId);
    if (!sold && !owed) return;
    ChainStep step = sold ? sold->second : ChainStep();
    // What was recorded replaces the step's present rewards, so a chain that has changed since
    // doesn't alter what was bought.
    if (owed) step.Rewards = ToPending(*owed);
    const auto save = sold ? SaveHandler::GetOrCreateOfferSave<ChainedOfferSave>(sold->first) : nullptr;
    std::vector<RewardData> rewards;
    // With the save at index 3, step 3 goes the normal way through GiveStep. Step 5 gives its
    // goods now and is noted as paid, so the player's index later skips it. Step 1 gives just its
    // goods. If no chain sells the product any more, the goods are claimed without touching a
    // save.
    if (save && save->CurrentStepIndex == step.Index) {
        GiveStep(sold->first, step);
    } else {
        rewards = ClaimGoods(step);
        if (save && save->CurrentStepIndex < step.Index && !step.IsLast) {
            save->PaidSteps.push_back(step.Index);
            GetData<LiveOpsSave>()->Save();
        }
    }
    // Noted on both paths, so that the check at the top turns away a second report of the same
    // transaction.
    NoteStep(product, step);
    // The list is empty after GiveStep, which has already handed its rewards to the listeners of
    // OnStepGiven.
    if (!rewards.empty()) RewardPopup::PresentInLobby(std::move(rewards));
}

Ref<LiveOpsManager> GetLiveOpsManager() { return BaseGameContext::TryGet<LiveOpsManager>(); }

}  // namespace ombrik
