#pragma once

#include <vector>

#include "platform/scene/Component.h"

namespace ombrik {

class QuestItem;

// Offers a video on a page of quests. None is offered yet.
class RvPlacementQuestScreen : public Component {
    DESCRIBED_CLASS(RvPlacementQuestScreen, Component)

public:
    void SetQuestItems(const std::vector<Ref<QuestItem>>& questItems) {}
};

}  // namespace ombrik
