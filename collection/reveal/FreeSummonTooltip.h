#pragma once

#include "framework/tabs/TabsController.h"
#include "platform/scene/Component.h"

namespace ombrik {

class FeatureLocker;

// The bubble over the summon tab that says that a summon is free.
class FreeSummonTooltip : public Component {
    DESCRIBED_CLASS(FreeSummonTooltip, Component)

public:
    void Initialize();  // call it once the lobby has been set up
    void Refresh();

    void Update() override;

private:
    void TabClicked(TabId tab);
    void Unlocked(bool isUnlocked);

    Ref<FeatureLocker> _gachaFeatureLocker;
    Ref<SceneObject> _bubble;
    bool _isInitialized = false;
};

}  // namespace ombrik
