#pragma once

#include "platform/core/Event.h"

namespace ombrik {

// What happens to quests.
struct QuestEvents {
    static inline Event<> OnQuestUpdate;
    static inline Event<> OnQuestCompleted;  // its reward waits
    static inline Event<> OnQuestClaimed;
};

}  // namespace ombrik
