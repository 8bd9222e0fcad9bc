#pragma once

#include <functional>
#include <string>

#include "common/names/ItemId.h"
#include "platform/scene/Routine.h"
#include "tutorial/ATutorialStep.h"
#include "tutorial/firstlevel/TutorialHints.h"

namespace ombrik {

enum class GameState;

namespace FTUE {

// Parts that the lessons of the redesigned first level share.

// A character says something, and the board is blocked until the player has confirmed it.
struct TutorialConfirmDialogue {
    static Routine ShowAndWaitForConfirm(Ref<TutorialSystem> system, ItemNames speaker, std::string key,
                                         std::string buttonKey);
};

// Locks everything but the reroll button, until that is pressed or the shop closes.
struct TutorialRerollLesson {
    static Routine Run(Ref<TutorialSystem> system, TutorialFingerHint hint);
};

// Blocks the player's input on the board as long as this object exists.
class BoardInputBlock {
public:
    explicit BoardInputBlock(std::string token);
    BoardInputBlock(const BoardInputBlock&) = delete;
    ~BoardInputBlock();

private:
    std::string _token;
};

// Calls `action` at each change of the game's state, until it returns true. This goes on after the end of the
// lesson's step, as long as the scheduler exists.
void OnceStateIs(const Ref<TutorialSystem>& system, std::function<bool(GameState)> action);

Ref<SceneObject> ActiveFightButton();  // null without a shop
void ShowCoins(bool isShown);

}  // namespace FTUE

}  // namespace ombrik
