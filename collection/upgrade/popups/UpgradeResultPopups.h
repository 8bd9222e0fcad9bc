#pragma once

#include "collection/upgrade/UpgradeReport.h"

namespace ombrik {

class AudioSource;
class GearView;
class ParticleSystem;
class Text;

// The gear after an upgrade, and what has improved.
class UpgradedGearPopup : public Popup {
    DESCRIBED_CLASS(UpgradedGearPopup, Popup)

public:
    virtual void Initialize(const UpgradeReport& report);
    const Ref<GearView>& View() const { return _view; }

protected:
    Ref<GearView> _view;

private:
    Ref<AudioSource> _fanfare;
};

class GearLevelupPopup : public UpgradedGearPopup {
    DESCRIBED_CLASS(GearLevelupPopup, UpgradedGearPopup)

public:
    void Initialize(const UpgradeReport& report) override;

private:
    Ref<SceneObject> _maxLevelNotif;
};

// "20/30": a level, and the last one of the rank.
class MaxLevelView : public Component {
    DESCRIBED_CLASS(MaxLevelView, Component)

public:
    void Initialize(int currentLevel, int maxLevel);

private:
    std::string _currentLevelFormat = "{0}";
    Ref<Text> _currentLevel, _maxLevel;
};

class GearRankupPopup : public UpgradedGearPopup {
    DESCRIBED_CLASS(GearRankupPopup, UpgradedGearPopup)

public:
    void Initialize(const UpgradeReport& report) override;

private:
    void DropStar(int rank);

    Ref<MaxLevelView> _currentLevel;
    Ref<Text> _opened;  // the slots and abilities that the new rank has opened
    Ref<ParticleSystem> _starImpactVFX;
    Ref<AudioSource> _starImpact;
};

}  // namespace ombrik
