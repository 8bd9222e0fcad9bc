#pragma once

#include <memory>
#include <string>

#include "platform/core/Event.h"
#include "platform/data/Described.h"

namespace ombrik {

class Timer;

// The state of one blessing.
class BlessingData : public Described {
    DESCRIBED_CLASS(BlessingData, Described)

public:
    int SubLevel() const { return _subLevel; }
    void SetSubLevel(int subLevel);

    int Level = 0;
    std::string TimerId;
    std::shared_ptr<ombrik::Timer> Timer;  // null when it isn't active; saved by the TimerSave
    bool IsActive() const;
    Event<int> SubLevelChanged;

private:
    int _subLevel = 0;
};

}  // namespace ombrik
