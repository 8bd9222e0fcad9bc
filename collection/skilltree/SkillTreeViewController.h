#pragma once

#include "framework/screens/Screen.h"

namespace ombrik {

// The lobby's page of skills: a tree that grows upwards.
class SkillTreeViewController : public Screen {
    DESCRIBED_CLASS(SkillTreeViewController, Screen)
};

}  // namespace ombrik
