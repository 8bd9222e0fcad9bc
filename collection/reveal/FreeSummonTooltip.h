#pragma once

#include "framework/tabs/TabsController.h"
#include "platform/scene/Component.h"

namespace ombrik {

class FeatureLocker;

// The bubble over the tab of summons: there is a free one.
class FreeSummonTooltip : public Component {
    DESCRIBED_CLASS(FreeSummonTooltip, Component)

public:
    void Initialize();  // once the lobby stands
    void Refresh();

    void OnDestroyed() override;

private:
    void TabClicked(TabId tab);
    void Unlocked(bool isUnlocked);

    Ref<FeatureLocker> _gachaFeatureLocker;
    Ref<SceneObject> _bubble;
    bool _isInitialized = false;
};

}  // namespace ombrik
