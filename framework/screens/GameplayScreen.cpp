/*
 * Shows and hides two counters according to who needs them, and opens the settings menu. Each
 * counter has a list of requesters: the first to enter switches its animator on, and the last to
 * leave switches it off. Callers must therefore pass the same object to the Remove method as to
 * the Add method.
 */
#include "framework/screens/GameplayScreen.h"

#include <algorithm>

#include "framework/popups/Popup.h"
#include "framework/screens/ISettingsMenu.h"
#include "framework/screens/UIManager.h"
#include "platform/data/Describe.h"
#include "platform/motion/Animator.h"

namespace ombrik {

DESCRIBE(GameplayScreen, _simpleDiamondDisplayElementAnimator, _simpleSkipTicketDisplayElementAnimator,
         OnSettingsButtonClicked)

namespace {

void Add(std::vector<Ref<Object>>& requesters, const Ref<Object>& requester, Animator& counter) {
    // A requester counts once however often it is added, so a single Remove takes it out again.
    if (std::ranges::find(requesters, requester) != requesters.end()) return;
    requesters.push_back(requester);
    counter.SetBool("Active", true);
}

void Remove(std::vector<Ref<Object>>& requesters, const Ref<Object>& requester, Animator& counter) {
    // With two requesters, the first removal leaves one and the counter stays; the second empties
    // the list and hides it. Removing a stranger erases nothing and leaves the animator alone.
    if (std::erase(requesters, requester) > 0 && requesters.empty()) counter.SetBool("Active", false);
}

}  // namespace

Ref<GameplayScreen> GameplayScreen::Current() {
    const auto ui = UIManager::Instance();
    return ui ? ui->ScreenSystem()->TryGetScreen<GameplayScreen>() : nullptr;
}

void GameplayScreen::OnCreated() {
    // The flag may be set while this screen is closed and its object inactive; it has to last
    // until the screen opens.
    _simpleDiamondDisplayElementAnimator->SetKeepsStateWhileInactive(true);
    _simpleSkipTicketDisplayElementAnimator->SetKeepsStateWhileInactive(true);
}

void GameplayScreen::OnOpen() {
    _simpleDiamondDisplayElementAnimator->SetBool("Active", !_allDiamondDisplayEnforcers.empty());
}

void GameplayScreen::OnSettingsButtonClicked() {
    // Requested by class name, because only the interface is known here.
    PopupBuilder<ISettingsMenu>(
        PopupSystem::Current()->Request(nullptr, "UISettingsMenuController", {}, true))
        .OnOpen([](ISettingsMenu& menu) { menu.Activate(true); });
}

void GameplayScreen::AddDiamondDisplayEnforcer(const Ref<Object>& requester) {
    Add(_allDiamondDisplayEnforcers, requester, *_simpleDiamondDisplayElementAnimator);
}
void GameplayScreen::RemoveDiamondDisplayEnforcer(const Ref<Object>& requester) {
    Remove(_allDiamondDisplayEnforcers, requester, *_simpleDiamondDisplayElementAnimator);
}
void GameplayScreen::AddSkipTicketDisplayEnforcer(const Ref<Object>& requester) {
    Add(_allSkipTicketDisplayEnforcers, requester, *_simpleSkipTicketDisplayElementAnimator);
}
void GameplayScreen::RemoveSkipTicketDisplayEnforcer(const Ref<Object>& requester) {
    Remove(_allSkipTicketDisplayEnforcers, requester, *_simpleSkipTicketDisplayElementAnimator);
}

}  // namespace ombrik
