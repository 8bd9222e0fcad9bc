#pragma once

#include <vector>

#include "common/names/TutorialId.h"

namespace ombrik {

// What screens ask about lessons. An id stands for its group: the summon's lessons belong to those of the deck. Whoever plays
// without lessons has completed them all.
namespace TutorialHelpers {

constexpr int LEVEL_REQUIRED_TO_COMPLETE_MAINTUTORIAL = 4;

std::vector<TutorialId> GetTutorialsFromId(TutorialId id);
std::vector<TutorialId> GetSummonTutorials();
bool AreTutorialsCompleted(const std::vector<TutorialId>& ids);
bool AreTutorialsCompleted(TutorialId id);  // all of its group
bool IsTutorialCompleted(TutorialId id);    // that one alone; false before there is a scheduler
// Whether one of them waits or runs while the player is here.
bool IsInTutorial(const std::vector<TutorialId>& ids);
bool IsInTutorial(TutorialId id);
bool IsTutorialSystemInitialized();
// What every player has to learn first. Until then no badges distract them.
bool AreMainTutorialsCompleted();

}  // namespace TutorialHelpers

}  // namespace ombrik
