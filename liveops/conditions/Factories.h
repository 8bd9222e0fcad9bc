#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace ombrik::Tesker {

class IBlackboard;
class IConditionnal;
class IFeature;
class IOperator;

// Creates operators from the tags of offers.
class IOperatorFactory {
public:
    // Returns null for an unknown name.
    using Function = std::function<std::shared_ptr<IOperator>(const std::string& name)>;

    virtual ~IOperatorFactory() = default;
    virtual void Register(Function function) = 0;
    virtual void Process(const std::vector<std::shared_ptr<IConditionnal>>& conditionals) = 0;
    virtual void Process(const std::shared_ptr<IConditionnal>& conditional) = 0;
    // Null if no function knows the tag's name, or if its arguments are wrong.
    virtual std::shared_ptr<IOperator> CreateOperator(const std::string& tag, IBlackboard* blackboard) = 0;
};

// Attaches decorators of the game to offers, by the offers' type.
class IDecoratorFactory {
public:
    using Action = std::function<void(const std::shared_ptr<IFeature>& feature)>;

    virtual ~IDecoratorFactory() = default;
    virtual void Register(const std::string& type, Action action) = 0;  // only the first for a type is kept
    virtual void AttachDecorators(const std::shared_ptr<IFeature>& feature) = 0;
    virtual void AttachDecorators(const std::vector<std::shared_ptr<IFeature>>& features) = 0;
};

}  // namespace ombrik::Tesker
