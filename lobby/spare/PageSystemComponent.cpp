/*
 * Leafs through a fixed list of pages. All movement ends in OpenPage, which shows one page and
 * brings the text and both buttons into line with it.
 */
#include "lobby/spare/PageSystemComponent.h"

#include <algorithm>

#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(PageComponent)
DESCRIBE(GearUnlockSmallButtonController)
DESCRIBE(PageSystemComponent, _pages, _previousButton, _nextButton, _pageIndexText)

void PageSystemComponent::OnFirstFrame() {
    _previousButton->Clicked.Add(this, &PageSystemComponent::Previous);
    _nextButton->Clicked.Add(this, &PageSystemComponent::Next);
    OpenPage(0);
}

// Expects an index from 0 to count - 1; outside it no page is shown. With 3 pages, index 0 gives
// "1 / 3" and only the next button, index 1 both buttons, and index 2 only the previous one.
void PageSystemComponent::OpenPage(int pageIndex) {
    _currentPageIndex = pageIndex;
    const int count = static_cast<int>(_pages.size());
    for (int i = 0; i < count; ++i) _pages[i]->Owner()->SetActive(i == pageIndex);
    _pageIndexText->SetText(Format("{0} / {1}", pageIndex + 1, count));
    _nextButton->Owner()->SetActive(pageIndex < count - 1);
    _previousButton->Owner()->SetActive(pageIndex > 0);
}

void PageSystemComponent::Next() {
    // Stops at the end: on the last of 3 pages, min(3, 2) opens page 2 again.
    OpenPage(std::min(_currentPageIndex + 1, static_cast<int>(_pages.size()) - 1));
}
void PageSystemComponent::Previous() { OpenPage(std::max(_currentPageIndex - 1, 0)); }

}  // namespace ombrik
