#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/data/Enumeration.h"

namespace ombrik::Tesker {

class IBlackboard;
class IFeature;

// What a condition belongs to.
DESCRIBED_ENUM(EntityType, Unknown = -1, Feature = 0, Campaign = 1, ShopEntry = 2)

// Bits, so that several kinds can be ignored or reset at once.
DESCRIBED_ENUM(ConditionFlags, None = 0, Frequency = 2, Purchase = 4, Time = 8, Custom = 16, Spin = 32,
               NonConsumable = 64)
constexpr ConditionFlags operator|(ConditionFlags a, ConditionFlags b) {
    return static_cast<ConditionFlags>(static_cast<int>(a) | static_cast<int>(b));
}
constexpr bool Contains(ConditionFlags all, ConditionFlags flag) {
    return (static_cast<int>(all) & static_cast<int>(flag)) == static_cast<int>(flag);
}

// Decides whether an offer, a campaign or a product can be used now. Its state is stored in the preferences.
class ICondition {
public:
    virtual ~ICondition() = default;
    virtual ombrik::Tesker::EntityType EntityType() const = 0;
    virtual ConditionFlags GetFlag() const = 0;
    virtual bool CanUse() = 0;
    virtual const std::string& ErrorMessage() const = 0;  // why `CanUse` last returned false
    // Called once before the first check: loads the state that is stored for the owner with this id.
    virtual void LinkToId(const std::string& id) = 0;
    virtual void Reset() = 0;
    // `feature` is null for products of a shop.
    virtual void OnStatusChanged(const std::string& status, const std::shared_ptr<IFeature>& feature) = 0;
};

// A check that a tag such as "Frequency(3,5)" asks for. It reads what it needs from its owner's blackboard.
class IOperator {
public:
    virtual ~IOperator() = default;
    virtual std::string_view Key() const = 0;
    virtual bool IsValid() const = 0;  // an invalid operator is ignored
    virtual bool Evaluate(const IBlackboard* blackboard) = 0;
    virtual const std::string& ErrorMessage() const = 0;
};

}  // namespace ombrik::Tesker
