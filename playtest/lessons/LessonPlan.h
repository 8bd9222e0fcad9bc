#pragma once

#include <string>
#include <vector>

#include "common/names/TutorialId.h"

namespace ombrik {

// Which lessons players get after how many won levels.
namespace LessonPlan {

int LevelOf(TutorialId id);  // very high for lessons that don't depend on the level
std::vector<TutorialId>
WithLevel();  // those that depend on it, also those of variants; needs no running game
// The lessons that every player gets with the present remote values, in their order.
std::vector<TutorialId> OfNewPlayer();
// The lessons that are left for a player who has won so many levels without any lesson.
std::vector<TutorialId> OfUntaught(int level);
std::vector<TutorialId> Named(const std::vector<std::string>& names);  // raises an Error for an unknown name
bool HasLearnt(TutorialId id);
bool IsListed(TutorialId id);  // whether it is one of the lessons that players get
// Marks all lessons up to that level as learnt, except for `missing`.
void MarkAsLearnt(int level, const std::vector<TutorialId>& missing = {});

}  // namespace LessonPlan

}  // namespace ombrik
