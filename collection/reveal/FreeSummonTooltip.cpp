/*
 * Shows a bubble while a free summon is ready, and hides it on other tabs and in certain
 * tutorials. Initialize subscribes to the unlock and to the tabs, and from then on these events
 * and a regular check in Update lead to Refresh, which decides what is seen.
 */
#include "collection/reveal/FreeSummonTooltip.h"

#include <algorithm>
#include <array>

#include "collection/summon/SummonManager.h"
#include "framework/screens/MainMenuScreen.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "progression/locks/FeatureLocker.h"
#include "tutorial/TutorialHelpers.h"

namespace ombrik {

DESCRIBE(FreeSummonTooltip, _gachaFeatureLocker, _bubble)

void FreeSummonTooltip::Initialize() {
    // Initialize may be called again: the handlers are added once, but the bubble is refreshed
    // each time.
    if (!std::exchange(_isInitialized, true)) {
        _gachaFeatureLocker->OnUnlock.Add(this, &FreeSummonTooltip::Unlocked);
        GetMainMenuScreen()->TabsController()->onTabClicked.Add(this, &FreeSummonTooltip::TabClicked);
    }
    Refresh();
}

void FreeSummonTooltip::Refresh() {
    constexpr std::array dontShowOnTutorials{TutorialId::Core,      TutorialId::Summon,
                                             TutorialId::Deck,      TutorialId::LevelUp,
                                             TutorialId::SkillTree, TutorialId::AddDummy};
    // While the feature is locked the bubble is left as it is. Unlocked calls Refresh again when
    // that changes.
    if (!_gachaFeatureLocker->IsUnlock()) return;
    _bubble->SetActive(
        std::ranges::none_of(dontShowOnTutorials,
                             [](TutorialId id) { return TutorialHelpers::IsInTutorial(id); }) &&
        SummonManager::Instance()->HasFreeSummonUp());
}

// The next free summon may be due while the lobby is open, or the phone asleep.
void FreeSummonTooltip::Update() {
    constexpr int framesBetween = 60;
    // Checks once in 60 frames, and not before Initialize or while the game reloads.
    if (!_isInitialized || Clock::FrameCount() % framesBetween != 0 || NakamaManager::ReloadingGame()) return;
    if (GetMainMenuScreen()->CurrentTab() == TabId::Root) Refresh();
}

void FreeSummonTooltip::TabClicked(TabId tab) {
    if (tab == TabId::Root)
        Refresh();
    else
        _bubble->SetActive(false);
}

void FreeSummonTooltip::Unlocked(bool) {
    // The first unlock is enough, so the handler takes itself off the event.
    _gachaFeatureLocker->OnUnlock.Remove(this, &FreeSummonTooltip::Unlocked);
    Refresh();
}

}  // namespace ombrik
