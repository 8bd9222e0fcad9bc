#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

class Text;

// Shows the tower's name, and the floors of the next run.
class TowerModeProgressionPanel : public Component {
    DESCRIBED_CLASS(TowerModeProgressionPanel, Component)

public:
    void Refresh();

private:
    Ref<Text> _chapterText, _floorText;
    std::string _floorLocalizationKey = "I_floor";
    std::string _completedFloorLocalizationKey = "Completed";
};

}  // namespace ombrik
