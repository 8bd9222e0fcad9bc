#pragma once

#include <memory>
#include <string>

#include "framework/popups/Popup.h"
#include "platform/data/Geometry.h"
#include "platform/motion/Tween.h"

namespace ombrik {

class Gear;
class GearController;
class GearView;
class Animator;
class CanvasGroup;
class ScriptableGear;
class SkillView;
class StatView;
class Text;
enum class GameState;
enum class StatNames;

// Explains the gear in the player's hand. It opens and closes with that.
class GearInfoPopup : public Popup {
    DESCRIBED_CLASS(GearInfoPopup, Popup)

public:
    void Initialize(const GearController& held);
    void Initialize(const std::shared_ptr<Gear>& gear);
    void FadeAndClose(float seconds);
    Rect Area() const;  // of its card, in the world
    float Opacity() const;

protected:
    void OnOpen() override;
    void OnClose() override;
    void ResetState() override;

private:
    bool ShowStats(const Gear& gear);  // these return whether there is something to show
    bool ShowSkills(const Gear& gear);
    void AddStat(StatNames stat, double value, bool isPerSecond = false);
    void ShowMerged(const GearController& held);
    // `why` is empty if nothing holds it.
    void ShowHold(const std::string& why, const ScriptableGear& definition);
    void StateChanged(GameState state);

    Ref<GearView> _gearView;
    Ref<SceneObject> _statsContainer, _skillsContainer, _statsAndSkillsParent;
    Ref<Text> _number;  // for flywheels: the number that they show on the board
    Ref<Text> _purpose;
    Ref<Text> _lore;  // for spells, since they have no skills
    Ref<StatView> _statInfoPrefab;
    Ref<SkillView> _skillViewPrefab;
    Ref<CanvasGroup> _content;
    Ref<Animator> _contentAnimation;  // plays when it opens
    Tween _fadeSequence;
    float _contentOriginalY = 0;
    ScopedConnection _thaw;
};

}  // namespace ombrik
