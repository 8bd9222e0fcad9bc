#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "liveops/conditions/ICondition.h"
#include "platform/core/Event.h"

namespace ombrik::Tesker {

// Whatever can be used at some times only: an offer, a campaign, a product of the shop.
class IConditionnal {
public:
    virtual ~IConditionnal() = default;

    std::vector<std::string> Tags;
    std::vector<std::shared_ptr<ICondition>> Conditions;
    std::vector<std::shared_ptr<IOperator>> Operators;

    // Asks all conditions but those of the kinds that are ignored.
    virtual bool CanUse(ConditionFlags ignored = ConditionFlags::None) = 0;
    virtual const std::string& ErrorMessage() const = 0;  // why `CanUse` said no the last time
    // One of each class, and of each key: false for a second one, which isn't added.
    virtual bool AddCondition(std::shared_ptr<ICondition> condition) = 0;
    virtual bool AddOperator(std::shared_ptr<IOperator> added) = 0;
    virtual void RemoveCondition(const std::shared_ptr<ICondition>& condition) = 0;
    virtual void RemoveOperator(const std::shared_ptr<IOperator>& removed) = 0;
    // The values kept for it; read from the disk when somebody asks for them first.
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

// A condition that is added is linked to the owner's id, which has to be there by then, and hears its statuses.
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
