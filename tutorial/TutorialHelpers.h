#pragma once

#include <vector>

#include "common/names/TutorialId.h"

namespace ombrik {

// Questions about lessons that screens ask. An id stands for a group of lessons: that of the summon, for
// example, has the deck's as well. If lessons are switched off, all count as completed.
namespace TutorialHelpers {

constexpr int LEVEL_REQUIRED_TO_COMPLETE_MAINTUTORIAL = 4;

std::vector<TutorialId> GetTutorialsFromId(TutorialId id);
std::vector<TutorialId> GetSummonTutorials();
bool AreTutorialsCompleted(const std::vector<TutorialId>& ids);
bool AreTutorialsCompleted(TutorialId id);  // all lessons of its group
bool IsTutorialCompleted(TutorialId id);    // only this lesson; false if there is no scheduler
// Whether one of these lessons runs, or may still begin before the next run.
bool IsInTutorial(const std::vector<TutorialId>& ids);
bool IsInTutorial(TutorialId id);
bool IsTutorialSystemInitialized();
// The lessons that come first for every player. No badges are shown before they are completed.
bool AreMainTutorialsCompleted();

}  // namespace TutorialHelpers

}  // namespace ombrik
