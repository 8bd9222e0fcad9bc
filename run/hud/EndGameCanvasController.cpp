#include "run/hud/EndGameCanvasController.h"

#include <utility>

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(EndGameCanvasController, Continue)
DESCRIBE(WinGameCanvasController)
DESCRIBE(FailGameCanvasController, Revive)

void EndGameCanvasController::Continue() {
    if (const auto onContinue = std::exchange(_onContinue, nullptr)) onContinue();
}

void FailGameCanvasController::Revive() {
    const auto onRevive = std::exchange(_onRevive, nullptr);
    if (!onRevive) return;
    _onContinue = nullptr;
    Close();
    onRevive(false);
}

}  // namespace ombrik
