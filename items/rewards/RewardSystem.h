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
    // Tells `onGranted` of every object that the player has now.
    virtual void Claim(const Ref<ItemSO>& definition, double amount, const RewardOptionList& options,
                       const RegisterRewardData& onGranted) = 0;
};

// The one road by which a player gets anything.
//
// A claim first rolls all tables and finds out who grants each item, and only then grants: it gives everything, or
// raises a NotFoundError and has given nothing. It saves what it changes; whoever takes a price for it does so in the
// same call, without a wait in between, so that a killed game has paid and received, or neither.
class RewardSystem {
public:
    explicit RewardSystem(ItemService& itemService) : _itemService(itemService) {}

    void RegisterClaimProcessor(Ref<IItemSystem> processor);  // the last one of a kind counts

    std::vector<RewardData> Claim(const Ref<ItemSO>& definition, double amount, TransactionLocation location,
                                  const RewardOptionList& options = {});
    std::vector<RewardData> Claim(ItemNames id, double amount, TransactionLocation location,
                                  const RewardOptionList& options = {});
    std::vector<RewardData> Claim(const IReward& reward, TransactionLocation location);
    std::vector<RewardData> Claim(const std::vector<IReward>& rewards, TransactionLocation location,
                                  const std::string& subPlacement = {});
    // Raises what a claim would raise before it grants: ask it before a price is taken.
    void CheckClaim(const Ref<ItemSO>& definition) const;

    // Rewards of a run wait until the player is back in the lobby.
    void AddPending(const Ref<ItemSO>& definition, double amount, TransactionLocation location);
    void AddPending(ItemNames id, double amount, TransactionLocation location);
    // Not `instant`: the counters keep what they show until the icons have flown there. What nobody can grant stays in
    // the list, for a version that knows it.
    std::vector<RewardData> ClaimPendingRewards(bool instant);
    // Adds so many times what is pending: 1 doubles it.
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
