#pragma once

#include "common/names/TutorialId.h"
#include "playtest/PlaytestOptions.h"

namespace ombrik {

// Plays with a new account, runs and lobby in turn, by following what the lessons show, until every lesson has come.
// Then it tries what no lesson leads to. Prints how long each lesson took and what was wrong on the screen, in six
// shapes and several languages. With `Stops` only those lessons are played, each alone. Returns the program's exit
// code.
int PlayNewcomer(const PlaytestOptions& options);

// Plays a running game until these lessons have come, or all. Raises an Error if one never comes. `lessonShows`, which may be
// empty, is called before the player follows what one shows.
void Learn(PlayedGame& game, int seed, std::vector<TutorialId> lessons, std::function<void()> lessonShows);
void LearnEverything(PlayedGame& game, int seed, std::function<void()> lessonShows = {});

}  // namespace ombrik
