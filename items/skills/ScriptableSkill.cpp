/*
 * Sets a skill's value, tells the listeners, and translates its name and description.
 */
#include "items/skills/ScriptableSkill.h"

#include "common/localization/Localization.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ScriptableSkill, (ThisSkillID, "skill"), (ID, "id"), IsTracked, Sprite, IconBackground,
         analyticsTrackingID, _nameLocKey, _descriptionLocKey)

void ScriptableSkill::SetValue(double value) {
    // Stored before the event, so that a listener that reads Value gets the new one. Setting an
    // equal value raises the event too.
    Value = value;
    ValueChanged.Raise(value);
}

std::string ScriptableSkill::GetLocalizedName() const { return Localization::GetTranslation(_nameLocKey); }
std::string ScriptableSkill::GetLocalizedDescription() const {
    return Localization::GetTranslation(_descriptionLocKey);
}

}  // namespace ombrik
