#pragma once

#include "battlefield/actions/runtime/Action.h"
#include "framework/sequences/SequenceRunner.h"

namespace ombrik {

// Runs a list of actions one after another, in logic steps of a thirtieth of a second, whatever the frames.
class ActionSequenceRunner : public SequenceRunner {
public:
    static constexpr float CLOCK_TICK = 0.033333335f;

    // An action that can't be made, for example for lack of a stat of its performer, is logged and left out.
    ActionSequenceRunner(const ActionDataList& datas, const LiveContext& context, const std::string& name,
                         std::function<void()> onSequenceFinished = nullptr);
    ActionSequenceRunner(const ActionList& actions, std::string name,
                         std::function<void()> onSequenceFinished = nullptr)
        : SequenceRunner({actions.begin(), actions.end()}, std::move(name), std::move(onSequenceFinished)) {}

    float StepLength() const override { return CLOCK_TICK; }
    // Undoes the lasting effects of all actions; those of a running one as soon as it has ended.
    void Cleanup();
    // The same, also for actions that failed.
    void CleanupAll();

protected:
    void PostAction() override;
    void DisposeCurrentItem() override;

private:
    ActionList _executedActions, _failedActions;
    std::shared_ptr<AActionBase> _toCleanAtItsEnd;
};

}  // namespace ombrik
