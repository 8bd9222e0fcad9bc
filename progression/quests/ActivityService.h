#pragma once

#include "framework/IService.h"

namespace ombrik {

// Quests by day and by week.
class ActivityService : public Service {
    DESCRIBED_CLASS(ActivityService, Service)

public:
    bool HasPendingQuestsToClaim() const { return false; }
};

}  // namespace ombrik
