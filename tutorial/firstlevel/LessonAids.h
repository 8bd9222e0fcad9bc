#pragma once

#include <functional>
#include <string>

#include "common/names/ItemNames.h"
#include "platform/scene/Routine.h"
#include "tutorial/ATutorialStep.h"
#include "tutorial/firstlevel/TutorialHints.h"

namespace ombrik {

enum class GameState;

namespace FTUE {

// What the lessons of the redesigned first level share.

// Somebody says something, and the board waits until the player has confirmed it.
struct TutorialConfirmDialogue {
    static Routine ShowAndWaitForConfirm(Ref<TutorialSystem> system, ItemNames speaker, std::string key,
                                         std::string buttonKey);
};

// Leaves only the reroll button, until it was pressed or the shop has gone.
struct TutorialRerollLesson {
    static Routine Run(Ref<TutorialSystem> system, TutorialFingerHint hint);
};

// Keeps the player from using the board for as long as it lives.
class BoardInputBlock {
public:
    explicit BoardInputBlock(std::string token);
    BoardInputBlock(const BoardInputBlock&) = delete;
    ~BoardInputBlock();

private:
    std::string _token;
};

// Calls `action` at each change of the game's state until it returns true, while the scheduler is there: a
// lesson's step may be over by then.
void OnceStateIs(const Ref<TutorialSystem>& system, std::function<bool(GameState)> action);

Ref<SceneObject> ActiveFightButton();  // null without a shop
void ShowCoins(bool isShown);

}  // namespace FTUE

}  // namespace ombrik
