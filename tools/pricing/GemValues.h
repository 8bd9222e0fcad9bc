#pragma once

#include "items/rewards/Rewards.h"

namespace ombrik {

class RewardSO;

// The value of things in gems: the price that players of the present level pay for them alone.
namespace GemValues {

// Raises a NotFoundError for things without a known value.
double Of(const Ref<ItemSO>& item, double amount);
double Of(const std::vector<RewardAmountPair>& rewards);
double OfTable(const RewardSO& table);  // of an average result

// The gems that the store sells for that amount of money, calculated with the largest pack that isn't more expensive.
double OfDollars(double price);

}  // namespace GemValues
}  // namespace ombrik
