#pragma once

#include <map>
#include <vector>

#include "framework/IService.h"
#include "items/skills/ScriptableSkill.h"

namespace ombrik {

// What the skill tree gives. It has its old name; the wallet is Items::CurrencyService.
class CurrencyService : public Service {
    DESCRIBED_CLASS(CurrencyService, Service)

public:
    CurrencyService() = default;
    explicit CurrencyService(std::vector<Ref<ScriptableSkill>> allSkills) : AllSkills(std::move(allSkills)) {}
    Task<> InitializeAsync() override;

    double GetSkillPower(SkillID skill) const;  // raises a NotFoundError for one that isn't there

    std::vector<Ref<ScriptableSkill>> AllSkills;
    std::map<SkillID, Ref<ScriptableSkill>> SkillIDDictionary;
};

Ref<CurrencyService> GetCurrencyService();

}  // namespace ombrik
