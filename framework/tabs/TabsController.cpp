/*
 * Runs a row of tabs of which one is current. OnCreated hooks up the buttons and OnFirstFrame
 * opens the first tab; after that, taps, AccessTab and GoBack all end in Select, which closes the
 * others, records the way back and opens the screen. Tabs are looked up by id, so ids have to be
 * unique within _tabs. The first tab can be chosen ahead of time through a static override, which
 * the next OnFirstFrame uses up.
 */
#include "framework/tabs/TabsController.h"

#include <algorithm>
#include <optional>

#include "framework/screens/ScreenSystem.h"
#include "framework/widgets/AccessControlButton.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/motion/Animator.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/CanvasGroup.h"

namespace ombrik {

DESCRIBE(Tab, Id, (Screen, Optional), Button, (_animator, Optional))
DESCRIBE(TabsController, _tabs, _screenSystem, _defaultTab, _canvasGroup, _fadeDuration, GoBack)

namespace {

// Belongs to no controller, so it can be set before the one that will read it exists.
std::optional<TabId> defaultTabOverride;
const ResetHook forgetOverride([] { defaultTabOverride.reset(); });

}  // namespace

void Tab::SetActiveStatus(bool isActive, bool isInstant) {
    (isActive ? onTabOpened : onTabClosed).Raise();
    // The event above is raised even for a tab without an animator.
    if (!_animator) return;
    _animator->SetBool("Active", isActive);
    if (isInstant) _animator->Play("Activate", 1);
}

void TabsController::SetDefaultTabOverride(TabId id) { defaultTabOverride = id; }

Ref<Tab> TabsController::Find(TabId id) const {
    const auto found = std::ranges::find(_tabs, id, [](const Ref<Tab>& tab) { return tab->Id; });
    return found == _tabs.end() ? nullptr : *found;
}

void TabsController::OnCreated() {
    for (const Ref<Tab>& tab : _tabs) {
        const std::string name = NameOf(tab->Id);
        if (!tab->Screen) Log::Error(Format("The tab {0} ({1}) has no screen.", tab->Owner()->Name(), name));
        // Find returns the first tab with an id, so a later one with the same id doesn't get
        // itself back.
        if (Find(tab->Id) != tab)
            Log::Error(Format("The tab {0} has the id {1} of another one.", tab->Owner()->Name(), name));
        tab->Button->Clicked.Add(this, [this, tab](bool hasAccess) {
            if (hasAccess) AccessTab(tab->Id, true);
        });
    }
}

void TabsController::OnFirstFrame() {
    const auto page = Owner()->Parent() ? Owner()->Parent() : Owner();
    for (const auto& tab : page->GetComponentsInChildren<Tab>(true)) {
        if (std::ranges::find(_tabs, tab) == _tabs.end())
            Log::Error(Format("The tab {0} ({1}) does nothing: the \"tabs\" of {2} lack it.",
                              tab->Owner()->Name(), NameOf(tab->Id), Owner()->Name()));
    }
    // Read and cleared in one step: the override is spent even if these tabs lack the wanted one.
    const auto wanted = std::exchange(defaultTabOverride, std::nullopt);
    const auto redirected = wanted ? Find(*wanted) : nullptr;  // null if these tabs don't contain it
    const auto first = redirected ? redirected : Find(_defaultTab);
    if (!first) return;
    // Bypasses AccessTab, so the first tab opens whatever its lock says and onTabClicked is not
    // raised.
    Select(first, true);
    if (const auto screen = first->Screen.As<IRedirectableScreen>(); screen && redirected)
        screen->OnRedirect();
}

void TabsController::Select(const Ref<Tab>& tab, bool isInstant) {
    for (const Ref<Tab>& other : _tabs) {
        if (other != tab) other->SetActiveStatus(false, isInstant);
    }
    _currentTabId = tab->Id;
    const auto before = std::ranges::find(_way, tab->Id);
    // Keeps each id in the way at most once. With Root, Skill, Team, selecting Skill leaves Root,
    // Skill; selecting the default tab clears the way first; a tab not yet in it erases nothing
    // and is added at the end.
    _way.erase(tab->Id == _defaultTab ? _way.begin() : before, _way.end());
    _way.push_back(tab->Id);
    tab->SetActiveStatus(true, isInstant);
    _screenSystem->Open(tab->Screen);
}

bool TabsController::IsTabUnlocked(TabId id) const {
    const auto tab = Find(id);
    return tab && tab->Button->HasAccess();
}

bool TabsController::AccessTab(TabId id, bool force) {
    const auto tab = Find(id);
    if (!tab || !(force || tab->Button->HasAccess())) return false;
    Select(tab, false);
    onTabClicked.Raise(id);
    return true;
}

void TabsController::GoBack() {
    if (AccessControlButton::AreIgnored()) return;
    // The last entry is the current tab, so the one before it is the target. If that is locked or
    // gone, the default tab is tried, also without force.
    const bool hasCome = _way.size() > 1 && AccessTab(_way[_way.size() - 2], false);
    if (!hasCome) AccessTab(_defaultTab, false);
}

void TabsController::UnlockTab(TabId id) {
    if (const auto tab = Find(id)) tab->Button->SetHasAccess(true);
}

void Tab::AddToParentTabController() {
    if (const auto tray = Owner()->GetComponentInParent<TabsController>()) tray->AddTab(this);
}

void TabsController::AddTab(Ref<Tab> tab) {
    if (std::ranges::find(_tabs, tab) == _tabs.end()) _tabs.push_back(std::move(tab));
}

// The way keeps the id; when GoBack meets it, AccessTab returns false and the default tab is
// tried.
void TabsController::RemoveTab(const Ref<Tab>& tab) { std::erase(_tabs, tab); }

void TabsController::FadeBottomTray(float alpha, bool handleEnabling) {
    // Input changes at once, not at the end of the fade: with alpha 0 the tray stops taking taps
    // while it is still fading.
    if (handleEnabling) {
        _canvasGroup->SetInteractable(alpha > 0);
        _canvasGroup->SetBlocksRaycasts(alpha > 0);
    }
    Tween::Fade(_canvasGroup, alpha, _fadeDuration);
}

bool TabsController::TakesInput() const { return _canvasGroup->IsInteractable(); }

}  // namespace ombrik
