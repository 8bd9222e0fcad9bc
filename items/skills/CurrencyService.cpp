/*
 * Loads the skill assets on construction and indexes them by id in InitializeAsync. GetSkillPower
 * reads that index, so it finds no skill before the initialization.
 */
#include "items/skills/CurrencyService.h"

#include "framework/BaseGameContext.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(CurrencyService)

CurrencyService::CurrencyService() : AllSkills(Assets::LoadAll<ScriptableSkill>("balancing/Skills")) {}

Task<> CurrencyService::InitializeAsync() {
    // Without this return, a second run would find each id already in the map and throw.
    if (_isInitialized) return Task<>::Completed();
    for (const auto& skill : AllSkills) {
        if (!SkillIDDictionary.emplace(skill->ThisSkillID, skill).second) {
            throw InvalidArgumentError(skill->Path() + ": another one is the skill " +
                                       NameOf(skill->ThisSkillID) + " already");
        }
    }
    return Service::InitializeAsync();
}

double CurrencyService::GetSkillPower(SkillID skill) const {
    const auto found = SkillIDDictionary.find(skill);
    if (found == SkillIDDictionary.end()) throw NotFoundError("There is no skill " + NameOf(skill) + ".");
    // The lookup comes first, so an unknown skill raises its error even where skills don't count.
    return ShouldUseSkills && !ShouldUseSkills() ? 0 : found->second->Value;
}

Ref<CurrencyService> GetCurrencyService() { return BaseGameContext::Get<CurrencyService>(); }

}  // namespace ombrik
