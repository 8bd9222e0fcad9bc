#pragma once

#include <vector>

#include "common/names/TutorialId.h"

namespace ombrik {

// When players get their lessons, by the number of levels that they have won.
namespace LessonPlan {

int LevelOf(TutorialId id);  // a high one for a lesson that nobody gets by his level
// Those that everybody gets who plays with the present remote values, in their order.
std::vector<TutorialId> OfNewPlayer();
// Those that are left for somebody who has won so many levels without a lesson.
std::vector<TutorialId> OfUntaught(int level);
bool HasLearnt(TutorialId id);
bool IsListed(TutorialId id);  // among the lessons that players get
// Writes down that the player has had all lessons up to that level, but for these.
void MarkAsLearnt(int level, const std::vector<TutorialId>& missing = {});

}  // namespace LessonPlan

}  // namespace ombrik
