#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "liveops/conditions/ICondition.h"
#include "platform/core/Event.h"

namespace ombrik::Tesker {

// Something that can be used only at certain times: an offer, a campaign, a product of the shop.
class IConditionnal {
public:
    virtual ~IConditionnal() = default;

    std::vector<std::string> Tags;
    std::vector<std::shared_ptr<ICondition>> Conditions;
    std::vector<std::shared_ptr<IOperator>> Operators;

    // Checks all conditions except those of the ignored kinds.
    virtual bool CanUse(ConditionFlags ignored = ConditionFlags::None) = 0;
    virtual const std::string& ErrorMessage() const = 0;  // why `CanUse` last returned false
    // Each class of conditions can be there once for each key. Returns false for a second one, which isn't added.
    virtual bool AddCondition(std::shared_ptr<ICondition> condition) = 0;
    virtual bool AddOperator(std::shared_ptr<IOperator> added) = 0;
    virtual void RemoveCondition(const std::shared_ptr<ICondition>& condition) = 0;
    virtual void RemoveOperator(const std::shared_ptr<IOperator>& removed) = 0;
    // The values that are stored for it. They are read from the disk at the first use.
    virtual IBlackboard& Blackboard() = 0;

    // The first condition of that class, or null.
    template <class Condition>
    std::shared_ptr<Condition> GetCondition() const {
        for (const auto& condition : Conditions) {
            if (auto found = std::dynamic_pointer_cast<Condition>(condition)) return found;
        }
        return nullptr;
    }
};

// When a condition is added, it is linked to the owner's id, which must be set by then, and gets its statuses from then on.
class Conditionnal : public virtual IConditionnal {
public:
    bool CanUse(ConditionFlags ignored = ConditionFlags::None) override;
    const std::string& ErrorMessage() const override { return _errorMessage; }
    bool AddCondition(std::shared_ptr<ICondition> condition) override;
    bool AddOperator(std::shared_ptr<IOperator> added) override;
    void RemoveCondition(const std::shared_ptr<ICondition>& condition) override;
    void RemoveOperator(const std::shared_ptr<IOperator>& removed) override;
    IBlackboard& Blackboard() override;
    void ResetConditions(ConditionFlags flags);

protected:
    using Statuses = Event<std::string, std::shared_ptr<IFeature>>;
    virtual const std::string& OwnId() const = 0;
    virtual Statuses& StatusesForConditions() = 0;

    std::string _errorMessage;

private:
    std::map<const ICondition*, ScopedConnection> _connections;
    std::shared_ptr<IBlackboard> _blackboard;
};

}  // namespace ombrik::Tesker
