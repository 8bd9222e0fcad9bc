#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "battlefield/actions/runtime/Live.h"
#include "framework/sequences/SequenceItem.h"
#include "platform/motion/Tween.h"

namespace ombrik {

class AActionBase;
using ActionList = std::vector<std::shared_ptr<AActionBase>>;

// An action as content writes it.
class IActionData : public AuthoredData<AActionBase> {
    DESCRIBED_CLASS(IActionData, Described)
};
class AActionData : public IActionData {
    DESCRIBED_CLASS(AActionData, IActionData)
};

// A step of an effect. It is made, run once, and cleaned up by whoever ran it; a repetition runs a copy.
class AActionBase : public SequenceItem, public LiveObject, public std::enable_shared_from_this<AActionBase> {
public:
    Task<> StartAsync() override;
    void Update(float step) override;  // a logic step, while it is the current one
    std::string Name() const override { return _kind->LogName; }

    // A new action for another run, on that blackboard.
    std::shared_ptr<AActionBase> Copy(const std::shared_ptr<ParametersContainer>& parameters) const;
    // Undoes the lasting effects of the action, in reverse order.
    virtual void Cleanup();

    // What ACTION_CLASS writes down about each class.
    struct Kind {
        const char* LogName;
        std::shared_ptr<AActionBase> (*Clone)(const AActionBase&);
    };
    template <class C>
    static std::shared_ptr<AActionBase> OfKind(const char* logName, std::shared_ptr<C> action) {
        static const Kind kind{logName, [](const AActionBase& original) -> std::shared_ptr<AActionBase> {
                                   return std::make_shared<C>(static_cast<const C&>(original));
                               }};
        static_cast<AActionBase&>(*action)._kind = &kind;
        return action;
    }

protected:
    explicit AActionBase(const LiveContext& context) : LiveObject(context) {}
    AActionBase(const AActionBase& original);

    // An instant action overrides Act; one that lasts overrides Execute, and ends when it is cancelled.
    virtual Task<> Execute();
    virtual void Act() {}
    // A copy has got its blackboard. Members that belong to a single run are reset here.
    virtual void OnCopied() {}

    ActionList CreateActions(const ActionDataList& datas) const;
    // Calls `step` in each logic step until it returns true.
    Task<> Steps(std::function<bool(float seconds)> step);
    Task<> Wait(float seconds);       // in logic steps
    Task<> Wait(const Tween& tween);  // however it ends; when the action is cancelled, the tween is killed
    // Call this where something lasting is done, with what undoes it.
    void OnCleanup(std::function<void()> undo) { _undo.push_back(std::move(undo)); }

private:
    Task<> Finish(Task<> execution);

    const Kind* _kind = nullptr;
    std::vector<std::function<void()>> _undo;
    std::function<bool(float)> _step;
    std::optional<TaskSource<>> _steps;
    CancellationToken::Registration _cancelled;
};

// An action with others inside, which run one after another within its own step.
class CompositeActionBase : public AActionBase {
public:
    void Update(float step) override;
    void Cleanup() override;  // first cleans up its children, in the order in which they ran

protected:
    // A list of actions that is made with this one, and copied and cleaned up with it.
    enum class Children {};

    using AActionBase::AActionBase;
    CompositeActionBase(const CompositeActionBase& original)
        : AActionBase(original), _children(original._children) {}
    Children CreateChildren(const ActionDataList& datas);
    const ActionList& ListOf(Children children) const {
        return _children[static_cast<std::size_t>(children)];
    }
    Task<> ExecuteActionsAsync(Children children) { return ExecuteActionsAsync(ListOf(children)); }
    Task<> ExecuteActionsAsync(const ActionList& actions);
    Task<> ExecuteActionAsync(std::shared_ptr<AActionBase> action) {
        return ExecuteActionsAsync(ActionList{std::move(action)});
    }
    void OnCopied() override;

private:
    Task<> GoOnAfter(Task<> execution, ActionList rest);

    std::vector<ActionList> _children;
    std::shared_ptr<AActionBase> _currentAction;
    ActionList _executedActions;
};

template <class TData>
using AAction = Live<AActionBase, TData>;
template <class TData>
using ACompositeAction = Live<CompositeActionBase, TData>;

// In place of DESCRIBE; the second argument is how the log calls it.
#define ACTION_CLASS(Class, LogName, Data, ...)                                                          \
    DESCRIBE(Data __VA_OPT__(, ) __VA_ARGS__)                                                            \
    std::shared_ptr<AActionBase> Data::Create(const LiveContext& context) const {                        \
        static const KindInUse isInUse(StaticType());                                                    \
        return AActionBase::OfKind(                                                                      \
            LogName,                                                                                     \
            std::make_shared<Class>(std::static_pointer_cast<const Data>(shared_from_this()), context)); \
    }

namespace ActionExtensions {
ActionList CreateActions(const ActionDataList& datas, const LiveContext& context);
ActionList Copy(const ActionList& actions, const std::shared_ptr<ParametersContainer>& parameters);
}  // namespace ActionExtensions

}  // namespace ombrik
