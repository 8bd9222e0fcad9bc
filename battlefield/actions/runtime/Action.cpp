/*
 * Runs actions, alone or in sequence, as tasks driven by Update. StartAsync calls Execute, and an
 * action that lasts obtains its task from Steps or Wait, which a later Update or a cancellation
 * completes. A composite starts its children one by one, forwards Update to the current one and
 * keeps those it started for Cleanup. Copy gives an action its own blackboard and must run before
 * the start.
 */
#include "battlefield/actions/runtime/Action.h"

#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(IActionData)
DESCRIBE(AActionData)

std::vector<const Type*>& KindInUse::All() {
    // Created at the first call, so it is ready even for static objects that are initialized
    // earlier than this file.
    static std::vector<const Type*> all;
    return all;
}

// Takes over the kind and the live context, but no running state: steps, undos and the
// cancellation of the original stay behind.
AActionBase::AActionBase(const AActionBase& original)
    : SequenceItem(),
      LiveObject(original),
      std::enable_shared_from_this<AActionBase>(),
      _kind(original._kind) {}

namespace {

// A finished task that most actions share, since they end at once.
Task<> Over() {
    static const Task<> over = Task<>::Completed();
    return over;
}

}  // namespace

Task<> AActionBase::Execute() {
    Act();
    return Over();
}

// Instant actions need no coroutine.
Task<> AActionBase::StartAsync() {
    Task<> execution = Execute();
    // A failed task is done as well, but it doesn't count as a finished sequence.
    IsSequenceFinished = execution.IsDone() && !execution.IsFailed();
    return execution.IsDone() ? execution : Finish(std::move(execution));
}

Task<> AActionBase::Finish(Task<> execution) {
    // Keeps the action alive while the coroutine is suspended, even if its owner lets go of it.
    const auto self = shared_from_this();
    co_await execution;
    IsSequenceFinished = true;
}

std::shared_ptr<AActionBase> AActionBase::Copy(const std::shared_ptr<ParametersContainer>& parameters) const {
    const auto copy = _kind->Clone(*this);
    // Has to precede OnCopied, where a composite passes this blackboard on to its children.
    copy->_parameters = parameters;
    copy->OnCopied();
    return copy;
}

ActionList AActionBase::CreateActions(const ActionDataList& datas) const {
    return ActionExtensions::CreateActions(datas, {_references, _parameters});
}

Task<> AActionBase::Steps(std::function<bool(float)> step) {
    _step = std::move(step);
    _steps.emplace();
    _cancelled = Cancellation.Register([this] {
        // Without a step, Update does nothing more after a cancellation.
        _step = nullptr;
        _steps->TrySetCancelled();
    });
    return _steps->Task();
}

Task<> AActionBase::Wait(float seconds) {
    if (seconds <= 0) return Over();
    // Waiting 0.5 with steps of 0.2 leaves 0.3, 0.1 and then less than 0, so the third update ends
    // it.
    return Steps([left = seconds](float step) mutable { return (left -= step) <= 0; });
}

Task<> AActionBase::Wait(const Tween& tween) {
    _cancelled = Cancellation.Register([tween] { tween.Kill(); });
    return tween.Done();
}

void AActionBase::Update(float step) {
    if (!_step) return;
    try {
        if (!_step(step)) return;
        _steps->TrySetResult();
    } catch (...) {
        _steps->TrySetError(std::current_exception());  // the action fails, but not the code that counts them
    }
    _step = nullptr;
}

void AActionBase::Cleanup() {
    // Undoes in reverse order, the latest first. The list is emptied beforehand, so a second
    // Cleanup doesn't undo anything twice.
    for (auto undos = std::exchange(_undo, {}); !undos.empty(); undos.pop_back()) undos.back()();
}

CompositeActionBase::Children CompositeActionBase::CreateChildren(const ActionDataList& datas) {
    _children.push_back(CreateActions(datas));
    // An index, unlike a pointer, stays valid when the list grows and means the same children in a
    // copy.
    return static_cast<Children>(_children.size() - 1);
}

void CompositeActionBase::OnCopied() {
    for (ActionList& children : _children) {
        // Replaces the children shared with the original, so that both can run independently.
        for (auto& child : children) child = child->Copy(_parameters);
    }
}

// Most actions are instant: only one that lasts needs a coroutine, which goes on with the rest.
Task<> CompositeActionBase::ExecuteActionsAsync(const ActionList& actions) {
    for (auto next = actions.begin(); next != actions.end();) {
        if (Cancellation.IsCancelled()) break;
        const auto action = *next++;
        // Noted before the start, so that Cleanup also reaches an action that fails or is
        // cancelled.
        _executedActions.push_back(action);
        _currentAction = action;
        action->Initialize(Cancellation);
        Task<> execution = action->StartAsync();
        if (!execution.IsDone()) return GoOnAfter(std::move(execution), {next, actions.end()});
        if (execution.IsFailed()) return execution;
        _currentAction = nullptr;
    }
    return Over();
}

// Takes the rest by value, because the coroutine can outlive the caller's list.
Task<> CompositeActionBase::GoOnAfter(Task<> execution, ActionList rest) {
    co_await std::move(execution);
    _currentAction = nullptr;
    co_await ExecuteActionsAsync(rest);
}

void CompositeActionBase::Update(float step) {
    AActionBase::Update(step);
    // The local reference keeps the child alive if its update ends it and _currentAction moves on.
    if (const auto current = _currentAction) current->Update(step);
}

void CompositeActionBase::Cleanup() {
    for (const auto& action : _executedActions) action->Cleanup();
    AActionBase::Cleanup();
}

ActionList ActionExtensions::CreateActions(const ActionDataList& datas, const LiveContext& context) {
    ActionList actions;
    actions.reserve(datas.size());
    for (const auto& data : datas) {
        if (data) actions.push_back(data->Create(context));
    }
    return actions;
}

ActionList ActionExtensions::Copy(const ActionList& actions,
                                  const std::shared_ptr<ParametersContainer>& parameters) {
    ActionList copies;
    copies.reserve(actions.size());
    for (const auto& action : actions) copies.push_back(action->Copy(parameters));
    return copies;
}

}  // namespace ombrik
