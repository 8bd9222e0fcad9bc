#pragma once

#include <memory>
#include <vector>

#include "battlefield/units/TroopHelper.h"
#include "platform/scene/AuthoredEvent.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Status;

struct BlizzardData {
    float SlowFactor = 1;
    float Size = 0;  // its whole width
    float Duration = 0;
    TroopSide AffectedSides{};  // as the player sees them
    double DamagePerSecond = 0;
};

// Slows and hurts everybody within its width. It goes by itself, at the latest with the combat.
class Blizzard : public Component {
    DESCRIBED_CLASS(Blizzard, Component)

public:
    void Initialize(const BlizzardData& data);

    void OnDestroyed() override { ReleaseAll(); }

private:
    Routine Blow();
    void Treat(TroopController& troop);
    void SetSlow(TroopController& troop, bool isSlow);
    void ReleaseAll();

    float _initDuration = 0, _endAnimationDuration = 0;
    AuthoredEvent<> _initEvent, _startEvent, _endEvent;
    BlizzardData _data;
    std::vector<Ref<TroopController>> _slowedTroops;
    std::shared_ptr<Status> _slowStatus;
};

}  // namespace ombrik
