/*
 * Ties the skip button to Skip, which is virtual, so a subclass may replace the plain closing.
 */
#include "framework/popups/SkippableAnimationPopup.h"

#include "platform/data/Describe.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(SkippableAnimationPopup, _skip)

void SkippableAnimationPopup::OnCreated() {
    Popup::OnCreated();
    _skip->Clicked.Add(this, &SkippableAnimationPopup::Skip);
}

}  // namespace ombrik
