#pragma once

#include <string>

#include "platform/scene/Component.h"

namespace ombrik {

// Shows a developers' tool at its place in the game, while there is access and the tool's switch on the
// menu's settings page is
//
//     "CheatEnabler": {"featureDisplayName": "Clock", "tool": "debug/Clock"}
class CheatEnabler : public Component {
    DESCRIBED_CLASS(CheatEnabler, Component)

public:
    const std::string& FeatureName() const { return _featureDisplayName; }
    bool ShouldBeVisible() const;
    void RefreshVisibility();
    void Hide();

    void OnEnabled() override;
    void OnDisabled() override;

private:
    std::string _featureDisplayName;
    std::string _tool;
    Ref<SceneObject> _root;
};

}  // namespace ombrik
