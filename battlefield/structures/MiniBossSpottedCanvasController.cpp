/*
 * Shows the head it is given in a popup that closes itself: the countdown of _hideDelay seconds
 * starts on the first frame, not when Initialize is called.
 */
#include "battlefield/structures/MiniBossSpottedCanvasController.h"

#include "platform/data/Describe.h"
#include "platform/ui/Image.h"

namespace ombrik {

DESCRIBE(MiniBossSpottedCanvasController, _headImage, _feedbackPlayer, _hideDelay, PlayFeedback)

void MiniBossSpottedCanvasController::Initialize(const Ref<Sprite>& head) { _headImage->SetSprite(head); }

void MiniBossSpottedCanvasController::OnFirstFrame() { StartRoutine(CloseLater()); }

Routine MiniBossSpottedCanvasController::CloseLater() {
    co_await wait::Seconds(_hideDelay);
    Close();
}

}  // namespace ombrik
