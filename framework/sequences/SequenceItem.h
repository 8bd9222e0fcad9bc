#pragma once

#include <string>

#include "framework/IService.h"
#include "platform/core/Cancellation.h"

namespace ombrik {

// One step of a sequence (see SequenceRunner).
class SequenceItem : public IUpdate {
public:
    explicit SequenceItem(std::string name = {}) : _name(std::move(name)) {}

    virtual std::string Name() const { return _name; }  // for the log
    // Pass it to every wait, so that cancelling the sequence ends it. Set by Initialize.
    CancellationToken Cancellation;
    // For items that wait for their own work to be over; nobody else reads it.
    bool IsSequenceFinished = false;

    virtual void Initialize(const CancellationToken& token) { Cancellation = token; }
    virtual Task<> StartAsync() = 0;
    // After the step, however it ended.
    virtual void Dispose() {}
    // Every frame while the step runs.
    void Update(float deltaTime) override {}

private:
    std::string _name;
};

}  // namespace ombrik
