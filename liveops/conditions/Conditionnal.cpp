/*
 * Decides whether something can be used by asking its conditions, then its operators, and stops at
 * the first that fails, whose message it keeps. Conditions also receive statuses through
 * connections that live exactly as long as their membership.
 */
#include "liveops/conditions/Conditionnal.h"

#include <algorithm>
#include <typeinfo>

#include "liveops/package/PersistentData.h"

namespace ombrik::Tesker {

bool Conditionnal::CanUse(ConditionFlags ignored) {
    _errorMessage.clear();
    for (const auto& condition : Conditions) {
        // A condition with the flag None can't be ignored.
        if (condition->GetFlag() != ConditionFlags::None && Contains(ignored, condition->GetFlag())) continue;
        if (condition->CanUse()) continue;
        _errorMessage = condition->ErrorMessage();
        return false;
    }
    for (const auto& check : Operators) {
        // An operator that isn't valid is skipped and so doesn't block the use.
        if (!check->IsValid() || check->Evaluate(&Blackboard())) continue;
        _errorMessage = std::string(check->Key()) + " did not pass with message:\n" + check->ErrorMessage();
        return false;
    }
    return true;
}

bool Conditionnal::AddCondition(std::shared_ptr<ICondition> condition) {
    // Through references typeid gives the actual class; applied to the pointers it would give the
    // same type for all.
    const ICondition& added = *condition;
    const auto isOfThatClass = [&](const std::shared_ptr<ICondition>& each) {
        const ICondition& other = *each;
        return typeid(other) == typeid(added);
    };
    if (std::ranges::any_of(Conditions, isOfThatClass)) return false;
    condition->LinkToId(OwnId());
    // The listener holds a plain pointer, so the connection must be cut before the condition can
    // go.
    _connections[condition.get()] =
        StatusesForConditions().Add([condition = condition.get()](auto status, auto feature) {
            condition->OnStatusChanged(status, feature);
        });
    Conditions.push_back(std::move(condition));
    return true;
}

void Conditionnal::RemoveCondition(const std::shared_ptr<ICondition>& condition) {
    _connections.erase(condition.get());
    // The argument may refer to an element of this very vector, which changes during the erasing;
    // the copy keeps the value to compare with.
    std::erase(Conditions, std::shared_ptr(condition));
}

bool Conditionnal::AddOperator(std::shared_ptr<IOperator> added) {
    const auto hasKey = [&](const auto& each) { return each->Key() == added->Key(); };
    if (std::ranges::any_of(Operators, hasKey)) return false;
    Operators.push_back(std::move(added));
    return true;
}

void Conditionnal::RemoveOperator(const std::shared_ptr<IOperator>& removed) {
    std::erase(Operators, std::shared_ptr(removed));
}

IBlackboard& Conditionnal::Blackboard() {
    // The file name is fixed at the first use, so the id must be set by then.
    if (!_blackboard) _blackboard = std::make_shared<PersistentData>(FileNameOf(OwnId()));
    return *_blackboard;
}

void Conditionnal::ResetConditions(ConditionFlags flags) {
    for (const auto& condition : Conditions) {
        if (Contains(flags, condition->GetFlag())) condition->Reset();
    }
}

}  // namespace ombrik::Tesker
