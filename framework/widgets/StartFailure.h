#pragma once

#include <string>

#include "platform/scene/Component.h"

namespace ombrik {

class Text;

// Part of the loading screen: when the game can't start, says why, so that players don't wait for ever.
class StartFailure : public Component {
    DESCRIBED_CLASS(StartFailure, Component)

public:
    static void Show(const std::string& reason);
    static bool HasHappened();

private:
    Ref<SceneObject> _window;
    Ref<Text> _reasonText;
};

}  // namespace ombrik
