#pragma once

#include <map>

#include "liveops/conditions/Factories.h"

namespace ombrik::Tesker {

// Tags are written "Frequency(3,5)". An argument that begins with $ is read from the blackboard. For an
// unknown tag the result is null.
class OperatorFactory : public IOperatorFactory {
public:
    void Register(Function function) override;
    void Process(const std::vector<std::shared_ptr<IConditionnal>>& conditionals) override;
    void Process(const std::shared_ptr<IConditionnal>& conditional) override;
    std::shared_ptr<IOperator> CreateOperator(const std::string& tag, IBlackboard* blackboard) override;

private:
    std::vector<Function> _registries;
};

class DecoratorFactory : public IDecoratorFactory {
public:
    void Register(const std::string& type, Action action) override;
    void AttachDecorators(const std::shared_ptr<IFeature>& feature) override;
    void AttachDecorators(const std::vector<std::shared_ptr<IFeature>>& features) override;

protected:
    Action _commons;  // for all types

private:
    std::map<std::string, Action> _personas;
};

// What a decorator factory may attach to an offer.
class IFeatureDecorator {
public:
    virtual ~IFeatureDecorator() = default;
    virtual void OnStatusChanged(const std::string& status, const std::shared_ptr<IFeature>& feature) = 0;
    virtual void Reset() = 0;
};

class BaseDecorator : public IFeatureDecorator {
protected:
    explicit BaseDecorator(IBlackboard& blackboard) : _blackboard(blackboard) {}
    IBlackboard& _blackboard;
};

}  // namespace ombrik::Tesker
