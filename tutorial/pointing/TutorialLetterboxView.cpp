#include "tutorial/pointing/TutorialLetterboxView.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(TutorialLetterboxView)

bool TutorialLetterboxView::IsVisible() const { return false; }
Tween TutorialLetterboxView::SetVisible(bool isVisible, float barFraction, float slideSeconds) {
    return Tween();
}
void TutorialLetterboxView::HideImmediate() {}

}  // namespace ombrik
