#pragma once

#include "items/rewards/Rewards.h"

namespace ombrik {

class RewardSO;

// What things are worth, in gems: what players pay for them where the game sells them alone, at their present level.
namespace GemValues {

// Raises a NotFoundError for what nobody can weigh.
double Of(const Ref<ItemSO>& item, double amount);
double Of(const std::vector<RewardAmountPair>& rewards);
double OfTable(const RewardSO& table);  // of an average roll

// The gems that the store sells for so much money, by the largest pack that isn't dearer.
double OfDollars(double price);

}  // namespace GemValues
}  // namespace ombrik
