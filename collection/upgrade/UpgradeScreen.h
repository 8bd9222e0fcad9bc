#pragma once

#include <functional>
#include <memory>

#include "framework/screens/Screen.h"

namespace ombrik {

class Gear;

// Where a gear is fed and ranked up.
class UpgradeScreen : public Screen {
    DESCRIBED_CLASS(UpgradeScreen, Screen)

public:
    void Initialize(const std::shared_ptr<Gear>& gear, std::function<void()> onClose);
    void ActivateRankUpModule();
};

}  // namespace ombrik
