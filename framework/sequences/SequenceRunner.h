#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "framework/sequences/SequenceItem.h"

namespace ombrik {

// Runs a list of steps one after another. Used for one run, which SequenceService starts. A step that fails
// is logged, and the next one follows; only cancelling ends the run early.
class SequenceRunner : public IUpdate, public std::enable_shared_from_this<SequenceRunner> {
public:
    // `onSequenceFinished` is called once when the run ends, however it ends.
    SequenceRunner(std::vector<std::shared_ptr<SequenceItem>> items, std::string name,
                   std::function<void()> onSequenceFinished = nullptr);

    const std::string& Name() const { return _name; }
    const std::shared_ptr<SequenceItem>& CurrentActiveItem() const { return _currentActiveItem; }

    virtual Task<> StartSequenceAsync(std::function<void(SequenceRunner&)> cleanFinishedRunner,
                                      CancellationToken token);
    void Update(float deltaTime) override;
    // The length of its steps in seconds, independent of the frame rate; 0: one step per frame.
    virtual float StepLength() const { return 0; }

protected:
    // Around each step; the second only when it did not fail.
    virtual void PreAction() {}
    virtual void PostAction() {}
    virtual void DisposeCurrentItem();

private:
    std::vector<std::shared_ptr<SequenceItem>> _sequenceItems;
    std::string _name;
    std::function<void()> _onSequenceFinished;
    std::shared_ptr<SequenceItem> _currentActiveItem;
};

}  // namespace ombrik
