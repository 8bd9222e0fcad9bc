#pragma once

#include <vector>

#include "platform/scene/Component.h"

namespace ombrik {

class Button;
class Text;

// Marks a page of a PageSystemComponent.
class PageComponent : public Component {
    DESCRIBED_CLASS(PageComponent, Component)
};

// Marks the small button of a gear that can be unlocked.
class GearUnlockSmallButtonController : public Component {
    DESCRIBED_CLASS(GearUnlockSmallButtonController, Component)
};

// Pages to leaf through.
class PageSystemComponent : public Component {
    DESCRIBED_CLASS(PageSystemComponent, Component)

public:
    void OpenPage(int pageIndex);  // from 0
    void Next();
    void Previous();

    void OnFirstFrame() override;

private:
    std::vector<Ref<PageComponent>> _pages;
    Ref<Button> _previousButton, _nextButton;
    Ref<Text> _pageIndexText;
    int _currentPageIndex = 0;
};

}  // namespace ombrik
