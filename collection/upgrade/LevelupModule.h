#pragma once

#include "collection/upgrade/UpgradeModule.h"

namespace ombrik {

class Button;
class FeedPanel;
class GearPreview;
class GearView;

// Levels for other gears.
class LevelupModule : public UpgradeModule {
    DESCRIBED_CLASS(LevelupModule, UpgradeModule)

public:
    void Initialize(const std::shared_ptr<Gear>& gear) override;
    void Activate() override;
    void Deactivate() override;
    void OnClose() override;
    const Ref<FeedPanel>& Feed() const { return _feed; }

    void OnCreated() override;

private:
    void ShowMaxLevel() const;
    void ExplainLock(const GearView& card) const;

    Ref<GearPreview> _preview;
    Ref<FeedPanel> _feed;
    Ref<SceneObject> _rootSelectAmount;  // asks the player to select something
    Ref<Button> _autoSelect;
    std::vector<Ref<SceneObject>> _activateOnMaxLevel, _deactivateOnMaxLevel, _canLevelup, _cantLevelup;
};

}  // namespace ombrik
