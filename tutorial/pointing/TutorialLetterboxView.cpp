/*
 * Slides two bars in and out by animating one fraction, from which the anchors of both follow. At
 * 0.1, the top bar spans 0.9 to 1 of the height and the bottom bar 0 to 0.1.
 */
#include "tutorial/pointing/TutorialLetterboxView.h"

#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

DESCRIBE(TutorialLetterboxView, _root, _topBar, _bottomBar)

bool TutorialLetterboxView::IsVisible() const { return _root->IsActive(); }

void TutorialLetterboxView::SetBarFraction(float fraction) {
    _barFraction = fraction;
    _topBar->SetAnchors({0, 1 - fraction}, {1, 1});
    _bottomBar->SetAnchors({0, 0}, {1, fraction});
}

Tween TutorialLetterboxView::SetVisible(bool isVisible, float barFraction, float slideSeconds) {
    // Two slides must not move the bars at once. The new one starts from the current fraction, so
    // turning back halfway doesn't jump.
    _slide.Kill();
    _root->SetActive(true);
    _slide = Tween::To(
        Ref(this), [](const TutorialLetterboxView& view) { return view.BarFraction(); },
        [](TutorialLetterboxView& view, float fraction) { view.SetBarFraction(fraction); },
        isVisible ? barFraction : 0, slideSeconds);
    _slide.SetRealTime();
    // The root stays active until the bars have slid out, or the movement wouldn't be seen.
    if (!isVisible) _slide.OnComplete([root = _root] { root->SetActive(false); });
    return _slide;
}

void TutorialLetterboxView::HideImmediate() {
    _slide.Kill();
    SetBarFraction(0);
    _root->SetActive(false);
}

}  // namespace ombrik
