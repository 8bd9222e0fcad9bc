#pragma once

#include "battlefield/stage/GameStateManager.h"
#include "board/grid/BoardText.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/pieces/PassingHint.h"
#include "platform/draw/WorldText.h"
#include "platform/ui/EventSystem.h"
#include "tests/Game.h"

namespace ombrik {

// The sentence between board and shop, or an empty text.
inline std::string SaidOnBoard() {
    for (const auto& hint : Scenes::FindAll<PassingHint>())
        if (hint->Owner()->IsActiveInHierarchy())
            return hint->Owner()->GetComponentInChildren<WorldText>()->GetText();
    return "";
}

// An empty board of six by four in the shop's phase, with all services.
class BoardTest : public testing::Test {
protected:
    BoardTest() {
        Engine::Reset();
        Scenes::Load("Workshop");
        if (!StepUntil([] { return GearGridController::Instance() != nullptr; }))
            throw Error("No board comes.");
        StepUntil([] { return !EventSystem::IsPointerOverUI(); });  // until the loading screen has gone
    }
    ~BoardTest() override { Engine::Reset(); }

    static void Wait(double seconds) {
        for (double passed = 0; passed < seconds - 0.01; passed += 1.0 / 60) Engine::Step(1.0 / 60);
    }
    static GearGridController& Board() { return *GearGridController::Instance(); }
    static void Place(std::string_view drawing) {
        BoardText::Place(Board(), drawing);
        Wait(0.1);
    }
    static Ref<GearController> GearAt(int x, int y) { return Board().AllPegs[{x, y}]->GearDisplay(); }

    LogCapture log;
};

}  // namespace ombrik
