#pragma once

#include <string>
#include <vector>

#include "framework/screens/Screen.h"
#include "platform/data/Enumeration.h"

namespace ombrik {

class AccessControlButton;
class Animator;
class CanvasGroup;
class ScreenSystem;

DESCRIBED_ENUM(TabId, Root, Skill, Team, Boss, TrickleGear, CustomGears, IAPShop, Blessings = 8, Gacha, Deck,
               TowerMode)

// A button of the lobby's tray, and the screen that it opens.
class Tab : public Component {
    DESCRIBED_CLASS(Tab, Component)

public:
    // Instant: without a movement.
    void SetActiveStatus(bool isActive, bool isInstant);
    void AddToParentTabController();  // for one that comes later

    TabId Id{};
    Ref<ombrik::Screen> Screen;
    Ref<AccessControlButton> Button;
    Event<> onTabOpened;
    Event<> onTabClosed;

private:
    Ref<Animator> _animator;  // may be null
};

// Shows the screen of one tab at a time. A tab whose button has no access stays closed.
class TabsController : public Component {
    DESCRIBED_CLASS(TabsController, Component)

public:
    Ref<Tab> Current() const { return Find(_currentTabId); }  // null before the first frame
    TabId CurrentId() const { return _currentTabId; }
    bool IsTabUnlocked(TabId id) const;
    // Opens it as if it were tapped; `force` passes its lock. False when it stays closed.
    bool AccessTab(TabId id, bool force);
    void GoBack();  // to the page from which this one was opened, or else to the default one
    void UnlockTab(TabId id);
    void AddTab(Ref<Tab> tab);
    void RemoveTab(const Ref<Tab>& tab);
    // The tab with which the next lobby begins.
    static void SetDefaultTabOverride(TabId id);

    void FadeIn(bool handleEnabling) { FadeBottomTray(1, handleEnabling); }
    void FadeOut(bool handleEnabling) { FadeBottomTray(0, handleEnabling); }
    // `handleEnabling`: it takes input only while it can be seen.
    void FadeBottomTray(float alpha, bool handleEnabling);
    bool TakesInput() const;

    Event<TabId> onTabClicked;

    void OnCreated() override;
    void OnFirstFrame() override;

private:
    Ref<Tab> Find(TabId id) const;
    void Select(const Ref<Tab>& tab, bool isInstant);

    std::vector<Ref<Tab>> _tabs;
    Ref<ScreenSystem> _screenSystem;
    TabId _defaultTab{};
    Ref<CanvasGroup> _canvasGroup;
    float _fadeDuration = 0.1f;
    TabId _currentTabId{};
    std::vector<TabId> _way;  // the pages from which each other were opened, down to the current one
};

}  // namespace ombrik
