#pragma once

#include <cstdint>
#include <string>

#include "persistence/ServerBaseData.h"
#include "platform/data/DateTime.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

struct SerializedTimer {
    DESCRIBED_RECORD(SerializedTimer)
    std::int64_t EndTime = 0;   // UTC, in the binary form of dates
    std::int64_t Duration = 0;  // in ticks; 0 in older versions
};

class TimerSave : public ServerBaseData {
    DESCRIBED_CLASS(TimerSave, ServerBaseData)

public:
    bool CountsAsPlaying() const override { return false; }
    DateTime LastConfirmedTime;
    OrderedMap<std::string, std::string> AllTimers;  // of older versions
    OrderedMap<std::string, SerializedTimer> NewTimers;
};

}  // namespace ombrik
