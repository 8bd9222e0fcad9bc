#pragma once

#include <memory>

#include "platform/motion/Ease.h"
#include "platform/scene/AuthoredEvent.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Gear;
class GearSerializer;
class GearView;

// Lets the star that the gear gets at this rank pulse, without end.
void PulseStar(const GearView& card, int rank);

// Shows on a card what its gear would become. The bar of experience runs through all levels between what it showed and
// what it shows next.
class GearPreview : public Component {
    DESCRIBED_CLASS(GearPreview, Component)

public:
    void Initialize(const std::shared_ptr<Gear>& gear);
    void PreviewLevelup(double totalExp);  // on top of what the gear has
    void PreviewLevels(int levels);
    void PreviewRankup(bool isMaxRank);
    void ResetPreview();  // to the gear as it is

    AuthoredEvent<> onLevelup, onLeveldown;  // for each level that the bar passes

private:
    using Record = std::shared_ptr<GearSerializer>;
    Routine AnimateFromTo(Record from, Record to);
    Routine DOFillXP(float from, float to, float need);
    Routine Pulse(float growth, float seconds, Easing ease);
    void Show(const GearSerializer& record);
    void ShowPending(double experience);
    void ShowMaxLevel();

    Ref<GearView> _gearView;
    float _fillDuration = 1;  // for the whole bar
    Easing _punchMotionCurveLevelUp = Ease::OutBack, _punchMotionCurveLevelDown = Ease::OutQuad;

    std::shared_ptr<Gear> _gear;
    int _maxLevel = 0;
    double _totalExp = 0;
    double _currentPendingExp = 0;  // what the bar has shown of it
};

}  // namespace ombrik
