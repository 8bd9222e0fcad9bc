#pragma once

#include <map>
#include <string>
#include <vector>

#include "items/rewards/RewardSO.h"

namespace ombrik {

class ItemService;
class RewardsSave;

// Grants the items of one kind.
class IItemSystem {
public:
    virtual ~IItemSystem() = default;
    virtual Types Type() const = 0;
    // Calls `onGranted` for each object that the player has received.
    virtual void Claim(const Ref<ItemSO>& definition, double amount, const RewardOptionList& options,
                       const RegisterRewardData& onGranted) = 0;
};

// Everything that players receive is granted here.
//
// A claim first rolls all tables and finds the system that grants each item, and only then grants: so it gives
// everything, or raises a NotFoundError and gives nothing. It saves what it changes. Take a price in the same
// call, without waiting for anything in between, so that a killed game has paid and received, or neither.
class RewardSystem {
public:
    explicit RewardSystem(ItemService& itemService) : _itemService(itemService) {}

    void RegisterClaimProcessor(Ref<IItemSystem> processor);  // the last one that takes a kind is used

    std::vector<RewardData> Claim(const Ref<ItemSO>& definition, double amount, TransactionLocation location,
                                  const RewardOptionList& options = {});
    std::vector<RewardData> Claim(ItemNames id, double amount, TransactionLocation location,
                                  const RewardOptionList& options = {});
    std::vector<RewardData> Claim(const IReward& reward, TransactionLocation location);
    std::vector<RewardData> Claim(const std::vector<IReward>& rewards, TransactionLocation location,
                                  const std::string& subPlacement = {});
    // Raises the error that a claim would raise before it grants anything. Call it before a price is taken.
    void CheckClaim(const Ref<ItemSO>& definition) const;

    // Rewards of a run wait until the player is back in the lobby.
    void AddPending(const Ref<ItemSO>& definition, double amount, TransactionLocation location);
    void AddPending(ItemNames id, double amount, TransactionLocation location);
    // With `instant` false, the counters keep their numbers until the icons have arrived. Rewards that nobody
    // can grant stay in the list, for a version of the game that knows them.
    std::vector<RewardData> ClaimPendingRewards(bool instant);
    // Adds that many times the pending rewards: 1 doubles them.
    void MultiplyPendingRewards(double multiplier, TransactionLocation location);
    void ClearPendingRewards() { SetPendingRewards({}); }
    void SetPendingRewards(std::vector<PendingReward> rewards);
    void ClearPendingRewards(const std::vector<ItemNames>& ids);
    bool HasPendingRewards() const;
    const std::vector<PendingReward>& GetPendingRewards() const;

private:
    struct Grant {
        Ref<ItemSO> Definition;
        double Amount;
        RewardOptionList Options;
    };
    void Expand(const Ref<ItemSO>& definition, double amount, const RewardOptionList& options,
                std::vector<Grant>& grants) const;
    std::vector<RewardData> GiveAll(const std::vector<Grant>& grants) const;
    Ref<IItemSystem> SystemOf(const ItemSO& definition) const;
    RewardsSave& Save() const;

    ItemService& _itemService;
    std::map<Types, Ref<IItemSystem>> _systems;
};

}  // namespace ombrik
