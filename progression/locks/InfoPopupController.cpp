/*
 * Opens a popup without a backdrop, fills in its text once it is open, and moves the bubble beside
 * a given height; for a locked level the text names either a chapter or the levels left.
 */
#include "progression/locks/InfoPopupController.h"

#include "common/localization/Localization.h"
#include "persistence/PlayerLevel.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/motion/Animator.h"
#include "platform/ui/Text.h"
#include "run/generation/ChaptersProgressionSettings.h"
#include "run/generation/ProgressService.h"

namespace ombrik {

DESCRIBE(InfoPopupController, _displayText, _rootRect, _anim, _offsetValue)

void InfoPopupController::Say(const std::string& text, Vec3 position) {
    Popup::New<InfoPopupController>()
        .OnOpen([=](InfoPopupController& popup) { popup.Activate(text, position); })
        .SetBackdrop(BackdropUsage::None);
}

void InfoPopupController::Activate(const std::string& text, Vec3 position) {
    _displayText->SetText(text);
    const Vec3 center = Owner()->Position();
    const float scale = Owner()->Scale().Y;  // the offset is in units of the canvas
    // Above the centre the offset is subtracted, otherwise it is added, so the bubble shifts from
    // the element towards the middle of the screen. At a scale of 2 the default 150 becomes 300.
    const float offset = (position.Y > center.Y ? -_offsetValue : _offsetValue) * scale;
    _rootRect->SetPosition({center.X, position.Y + offset, 0});
    _anim->Play("Intro");
}

Vec3 InfoPopupController::DefaultPosition() const {
    return Owner()->Position() + Vec3{0, 600 * Owner()->Scale().Y, 0};
}

std::string InfoPopupController::ComputeLevelString(int level) {
    constexpr int near = 6;
    const auto campaign = CurrentChaptersProgression();
    const int reached = PlayerLevel();
    const int chapter = campaign->GetWorldIndexForLevel(level), left = level - reached;
    // Both conditions must hold. With level 20 and 12 reached, 8 are left, but inside the same
    // chapter the text still counts levels; with 5 left it counts them even if a new chapter lies
    // between.
    if (left >= near && chapter != campaign->GetWorldIndexForLevel(reached))
        return Format("{0} {1}", Localization::GetTranslation("unlockChap"), chapter + 1);
    return Format("{0} {1} <uppercase>{2}</uppercase>", Localization::GetTranslation("unlockIn"), left,
                  Localization::GetTranslation(left > 1 ? "l_levels" : "l_level"));
}

}  // namespace ombrik
