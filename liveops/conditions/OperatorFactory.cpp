/*
 * Makes operators from the tags of entities and attaches a game's decorators to features.
 * Registered functions are asked in order for an operator by its name, which is then mounted with
 * the tag's arguments and the entity's blackboard. Decorator actions are looked up by the
 * feature's type.
 */
#include "liveops/conditions/OperatorFactory.h"

#include <algorithm>
#include <cctype>

#include "liveops/conditions/Conditionnal.h"
#include "liveops/conditions/Operators.h"
#include "liveops/offers/IFeature.h"
#include "platform/core/Log.h"
#include "platform/data/Split.h"

namespace ombrik::Tesker {

void OperatorFactory::Register(Function function) {
    if (function)
        _registries.push_back(std::move(function));
    else
        Log::Error("Parameter 'factory' cannot be null");
}

void OperatorFactory::Process(const std::vector<std::shared_ptr<IConditionnal>>& conditionals) {
    for (const auto& conditional : conditionals) Process(conditional);
}

void OperatorFactory::Process(const std::shared_ptr<IConditionnal>& conditional) {
    if (!conditional) return;
    for (const std::string& tag : conditional->Tags) {
        // Checked first, because asking for the blackboard reads a file.
        if (!tag.ends_with(')')) continue;
        if (auto made = CreateOperator(tag, &conditional->Blackboard()))
            conditional->Operators.push_back(std::move(made));
    }
}

// "Frequency(3, 5)" loses its space and becomes the name "Frequency" with the arguments "3" and
// "5"; "Name()" has none. A tag without a name, with a second opening bracket or with anything
// after the closing one gives null.
std::shared_ptr<IOperator> OperatorFactory::CreateOperator(const std::string& tag, IBlackboard* blackboard) {
    std::string text = tag;
    if (!text.ends_with(')')) return nullptr;
    std::erase_if(text, [](unsigned char c) { return std::isspace(c); });
    const std::size_t open = text.find('(');
    if (open == 0 || open == text.npos || text.find('(', open + 1) != text.npos) return nullptr;
    const std::string name = text.substr(0, open);
    std::string list = text.substr(open + 1);
    list.erase(list.find_last_not_of(')') + 1);
    std::vector<std::string> arguments;
    if (!list.empty()) {
        for (const auto& argument : Split(list, ',')) arguments.emplace_back(argument);
    }

    for (const Function& make : _registries) {
        const auto made = make(name);
        if (!made) continue;
        if (auto* mounted = dynamic_cast<BaseOperator*>(made.get())) mounted->Mount(arguments, blackboard);
        // The first function that knows the name decides. If its operator is invalid, later
        // functions aren't asked.
        return made->IsValid() ? made : nullptr;
    }
    return nullptr;
}

void DecoratorFactory::Register(const std::string& type, Action action) {
    if (action) _personas.try_emplace(type, std::move(action));
}

// The action for all types runs before the one for the feature's own type.
void DecoratorFactory::AttachDecorators(const std::shared_ptr<IFeature>& feature) {
    if (!feature) return;
    if (_commons) _commons(feature);
    if (const auto found = _personas.find(feature->Type); found != _personas.end()) found->second(feature);
}

void DecoratorFactory::AttachDecorators(const std::vector<std::shared_ptr<IFeature>>& features) {
    // The copy keeps the loop valid if an action changes the caller's list.
    const auto all = features;
    for (const auto& feature : all) AttachDecorators(feature);
}

}  // namespace ombrik::Tesker
