/*
 * Keeps the battle phase in one variable shared by all callers, which a reset returns to Pregame.
 */
#include "common/GameState.h"

#include "platform/scene/Engine.h"

namespace ombrik {

namespace {

GameState current = GameState::Pregame;
const ResetHook reset([] { current = GameState::Pregame; });

}  // namespace

GameState GamePhase::Current() { return current; }
void GamePhase::Set(GameState state) { current = state; }

}  // namespace ombrik
