#pragma once

#include <string>

#include "platform/content/Asset.h"
#include "platform/core/Event.h"
#include "platform/data/Enumeration.h"
#include "platform/draw/Sprite.h"

namespace ombrik {

DESCRIBED_ENUM(SkillID, CharacterHealth, Coins, Damage, Dodge, FIRSTGEARSET, FreeReroll, Income, Luck,
               PlayerHealth)

// A stat of the skill tree. Its value is only in memory: the tree sets it from what the player has bought.
class ScriptableSkill : public Asset {
    DESCRIBED_CLASS(ScriptableSkill, Asset)

public:
    void SetValue(double value);
    void IncrementValue(double increment) { SetValue(Value + increment); }
    void ResetSkill() { SetValue(0); }
    std::string GetLocalizedName() const;
    std::string GetLocalizedDescription() const;

    SkillID ThisSkillID{};
    std::string ID;
    bool IsTracked = false;  // the statistics of a run report its value
    Ref<ombrik::Sprite> Sprite;
    Ref<ombrik::Sprite> IconBackground;
    std::string analyticsTrackingID;
    double Value = 0;
    Event<double> ValueChanged;

private:
    std::string _nameLocKey;
    std::string _descriptionLocKey;
};

}  // namespace ombrik
