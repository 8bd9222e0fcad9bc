/*
 * Answers questions about lessons by widening an id to its group where needed and asking the
 * TutorialSystem. The cheat that switches lessons off is tested before the scheduler is looked up,
 * so its answer holds even without one.
 */
#include "tutorial/TutorialHelpers.h"

#include <algorithm>

#include "common/config/FirstTimeExperience.h"
#include "framework/RemoteConfigService.h"
#include "persistence/PlayerLevel.h"
#include "sdk_bridge/CheatSettings.h"
#include "tutorial/TutorialSystem.h"

namespace ombrik::TutorialHelpers {

std::vector<TutorialId> GetTutorialsFromId(TutorialId id) {
    switch (id) {
        case TutorialId::Summon:
            return GetSummonTutorials();
        case TutorialId::Deck:
            return {TutorialId::Deck, TutorialId::LevelUp};
        default:
            return {id};
    }
}

std::vector<TutorialId> GetSummonTutorials() {
    // With this test active, the deck's lesson no longer counts towards the summon.
    if (GetRemoteConfiguration<ABTestingFTUE>()->Activate) return {TutorialId::Summon};
    return {TutorialId::Summon, TutorialId::Deck};
}

bool AreTutorialsCompleted(const std::vector<TutorialId>& ids) {
    // An empty list counts as completed.
    return std::ranges::all_of(ids, [](TutorialId id) { return IsTutorialCompleted(id); });
}

bool AreTutorialsCompleted(TutorialId id) { return AreTutorialsCompleted(GetTutorialsFromId(id)); }

bool IsTutorialCompleted(TutorialId id) {
    if (CheatSettings::IsFtueDisabled()) return true;
    const auto system = TutorialSystem::Instance();
    return system && system->IsTutorialCompleted(id);
}

bool IsInTutorial(const std::vector<TutorialId>& ids) {
    const auto system = TutorialSystem::Instance();
    if (!system) return false;
    // These ids belong to all copies that still exist, so a lesson that only waits for its handler
    // counts too.
    return std::ranges::any_of(system->GetCurrentTutorialsIds(),
                               [&](TutorialId id) { return std::ranges::find(ids, id) != ids.end(); });
}

bool IsInTutorial(TutorialId id) { return IsInTutorial(GetTutorialsFromId(id)); }

bool IsTutorialSystemInitialized() {
    if (CheatSettings::IsFtueDisabled()) return true;
    const auto system = TutorialSystem::Instance();
    return system && system->IsInitialized();
}

// Judged by the player's level alone, from 4 on, whatever the lessons' own records say.
bool AreMainTutorialsCompleted() { return PlayerLevel() >= LEVEL_REQUIRED_TO_COMPLETE_MAINTUTORIAL; }

}  // namespace ombrik::TutorialHelpers
