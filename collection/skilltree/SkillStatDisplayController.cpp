/*
 * Shows a stat's value and how much of it has been bought. The value follows the skill's own
 * event, while the progress bar follows SkillLevelIncreased, because a purchase raises the value
 * before it updates the level counts.
 */
#include "collection/skilltree/SkillStatDisplayController.h"

#include <algorithm>

#include "collection/skilltree/SkillTreeManager.h"
#include "framework/widgets/UIProgressBar.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/motion/Animator.h"
#include "platform/motion/Particles.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(SkillStatDisplayController, _skill, _valueDisplay, (_particleBurst, Optional),
         (_attractor, Optional), (_anim, Optional), (_progressBar, Optional), (_progressText, Optional))

std::map<std::string, Vec3> SkillStatDisplayController::activationPosition;

namespace {
const ResetHook forgetPositions([] { SkillStatDisplayController::activationPosition.clear(); });
}  // namespace

void SkillStatDisplayController::OnFirstFrame() {
    if (_attractor) _attractor->AddParticleSystem(_particleBurst);
    _skill->ValueChanged.Add(this, &SkillStatDisplayController::ValueChanged);
    // Called while _hasInitialized is still false, so the number appears without sparks or
    // animation.
    ValueChanged(_skill->Value);
    SkillTreeManager::Instance()->SkillLevelIncreased.Add(
        this, [this](const Ref<ScriptableSkill>&, double) { UpdateProgressBar(); });
    // Keeps a position that an earlier purchase stored, and adds a default one for a new stat.
    activationPosition.try_emplace(_skill->ID);
    _hasInitialized = true;
}

void SkillStatDisplayController::ValueChanged(double value) {
    constexpr int mostSparks = 35;
    _valueDisplay->SetText(NumberToText(value));
    if (!_hasInitialized) return;
    if (_particleBurst) {
        _particleBurst->Owner()->SetPosition(activationPosition[_skill->ID]);
        // One spark for each point of the whole value, up to the limit: 12 gives 12 sparks, 80
        // gives 35.
        _particleBurst->Emit(std::min(ToInt(value), mostSparks));
    }
    if (_anim) _anim->SetTrigger("Increment");
}

// Also runs whenever the object is enabled, which catches up on levels gained while it was hidden.
// The percentage is rounded up, so 1 of 300 shows 1% and not 0%.
void SkillStatDisplayController::UpdateProgressBar() {
    const auto tree = SkillTreeManager::Instance();
    const auto most = tree->MaxLevelPerSkills.find(_skill->ThisSkillID);
    // The tree has no node for this skill, so there is nothing to divide by and the bar stays as
    // it is.
    if (most == tree->MaxLevelPerSkills.end()) return;
    const auto now = tree->CurrentLevelPerSkills.find(_skill->ThisSkillID);
    // A skill has no entry until its first node is bought, which counts as level 0.
    const double level = now == tree->CurrentLevelPerSkills.end() ? 0 : now->second;
    if (_progressBar)
        _progressBar->AnimateFillTo(_progressBar->Progress(), static_cast<float>(level / most->second));
    // Multiplied first: 14 of 25 levels are 56 %, and not a little more.
    if (_progressText) _progressText->SetText(Format("{0}%", CeilToInt(100 * level / most->second)));
}

}  // namespace ombrik
