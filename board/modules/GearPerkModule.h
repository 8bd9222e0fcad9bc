#pragma once

#include <memory>
#include <vector>

#include "board/gear/AGearModule.h"

namespace ombrik {

class ActionSequenceRunner;

// Runs the abilities of a gear that the player has unlocked.
class GearPerkModule : public AGearModule, public IModuleInitialize, public IModuleDestroy {
public:
    explicit GearPerkModule(GearController& gear) : AGearModule(gear) {}

    void OnInitialize() override;
    void OnModuleDestroy() override;

private:
    std::vector<std::shared_ptr<ActionSequenceRunner>> _sequences;
};

}  // namespace ombrik
