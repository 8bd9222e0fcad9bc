#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "framework/IService.h"
#include "framework/sequences/SequenceRunner.h"

namespace ombrik {

// Starts sequences, ticks them and can cancel each. When the application quits, all are cancelled.
class SequenceService : public Service, public IUpdate, public IShutdown {
    DESCRIBED_CLASS(SequenceService, Service)

public:
    // The first step starts inside the call; a sequence of instant steps is over when it returns. Null is
    // ignored.
    void StartNewSequence(const std::shared_ptr<SequenceRunner>& runner);
    // Ends the current step's wait at once. Harmless for a runner that does not run.
    void CancelSequence(const std::shared_ptr<SequenceRunner>& runner);
    bool HasRunningSequences() const;

    void Update(float deltaTime) override;
    Task<> ShutdownAsync() override;

private:
    struct Running {
        std::int64_t Number;
        std::shared_ptr<SequenceRunner> Runner;  // null once it has ended, until the next update
        CancellationSource Source;
        float StepLength;
        float RemainingTime = 0;  // since its last step
    };
    void Step(std::size_t place, float seconds);
    std::vector<Running>::iterator Find(const SequenceRunner& runner);
    void CleanFinishedRunner(std::int64_t number);

    std::vector<Running> _running;  // by their numbers, in the order of their start
    std::int64_t _lastNumber = 0;
};

Ref<SequenceService> GetSequenceService();
// StartNewSequence and CancelSequence of the current context's
// service. At the game's end there may be nothing left to cancel.
void Run(const std::shared_ptr<SequenceRunner>& runner);
void Cancel(const std::shared_ptr<SequenceRunner>& runner);

}  // namespace ombrik
