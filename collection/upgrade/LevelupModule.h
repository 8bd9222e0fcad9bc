#pragma once

#include "collection/upgrade/UpgradeModule.h"

namespace ombrik {

class Button;
class FeedPanel;
class GearPreview;
class GearView;
class Text;

// Raises a gear's level by feeding other gears to it.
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
    void ShowWhyNot() const;
    std::string WhyNothingIsSelected() const;  // by "Auto"
    void ExplainLock(const GearView& card) const;

    Ref<GearPreview> _preview;
    Ref<FeedPanel> _feed;
    Ref<SceneObject> _rootSelectAmount;  // shown while nothing is selected
    Ref<Button> _autoSelect;
    std::vector<Ref<SceneObject>> _activateOnMaxLevel, _deactivateOnMaxLevel, _cantLevelup;
    Ref<Text> _whyNot;
};

}  // namespace ombrik
