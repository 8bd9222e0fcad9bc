#pragma once

#include <functional>
#include <map>
#include <vector>

#include "framework/IService.h"
#include "items/skills/ScriptableSkill.h"

namespace ombrik {

// The bonuses of the skill tree. Its name is historical: the wallet is Items::CurrencyService.
class CurrencyService : public Service {
    DESCRIBED_CLASS(CurrencyService, Service)

public:
    CurrencyService();
    Task<> InitializeAsync() override;

    // 0 in modes without skills. Raises a NotFoundError for an unknown skill.
    double GetSkillPower(SkillID skill) const;
    std::function<bool()> ShouldUseSkills;  // set by whoever knows the mode; without it they count

    std::vector<Ref<ScriptableSkill>> AllSkills;
    std::map<SkillID, Ref<ScriptableSkill>> SkillIDDictionary;
};

Ref<CurrencyService> GetCurrencyService();

}  // namespace ombrik
