/*
 * Decides whether a hint about a weak deck is due, and which one of three marks it shows. Refresh
 * answers tab clicks in the lobby, while RefreshTooltipFromDeckScreen serves the deck screen under
 * other conditions. Both let WayToStrength choose the target and hand it to Show, where null hides
 * everything. _hasBeenShown is read and set by Refresh alone and changes the threshold for its
 * later calls.
 */
#include "collection/deck/UpgradeTooltip.h"

#include <algorithm>

#include "collection/deck/UpgradeTooltipHelpers.h"
#include "collection/skilltree/SkillTreeManager.h"
#include "collection/summon/BannerSO.h"
#include "collection/summon/SummonManager.h"
#include "collection/upgrade/FeedSelection.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/gears/GearService.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "tutorial/TutorialHelpers.h"

namespace ombrik {

DESCRIBE(UpgradeTooltip, _toGears, _toSkills, _toSummon, (_deckTabBadge, Optional),
         RefreshTooltipFromDeckScreen, RefreshFromGearReplacerView)

namespace {

// Whether the player can upgrade a gear, or has a stronger one that isn't in the deck.
bool CanStrengthenDeck() {
    const GearUpgradeSystem& upgrades = GetGearService()->UpgradeSystem();
    const GearDeckbuilding& decks = GetGearService()->Deckbuilding();
    const auto& deck = *decks.CurrentDeck();
    // A gear with a twin in the deck competes with that twin only. With the twin at 80 and another
    // slot at 50, a spare of 70 doesn't count as stronger; without the twin it would.
    const auto isStronger = [&](const std::shared_ptr<Gear>& spare) {
        const auto twin = decks.GetSameGearEquiped(*spare);  // only its place can be taken then
        return !spare->IsDummy() && std::ranges::any_of(deck, [&](const Slot<Gear>& slot) {
            return !slot.IsEmpty() && (!twin || slot.Content() == twin) &&
                   slot.Content()->Power < spare->Power;
        });
    };
    // Empty slots are sorted out first, because the checks after that dereference the content.
    const auto canGrow = [&](const Slot<Gear>& slot) {
        return !slot.IsEmpty() &&
               (upgrades.CanPayRankup(*slot.Content()) || FeedSelection::CanLevelUpNow(slot.Content()));
    };
    return std::ranges::any_of(deck, canGrow) || std::ranges::any_of(upgrades.GetFeedableGear(), isStronger);
}

}  // namespace

void UpgradeTooltip::Initialize() {
    const auto menu = GetMainMenuScreen();
    auto& onTabClicked = menu->TabsController()->onTabClicked;
    // Initialize runs again with each setup of the lobby; without this test Refresh would be added
    // again and run several times per click.
    if (!onTabClicked.Has(this, &UpgradeTooltip::Refresh)) onTabClicked.Add(this, &UpgradeTooltip::Refresh);
    // No click has reported the tab that is already open, so it is handled here.
    Refresh(menu->CurrentTab());
}

void UpgradeTooltip::Refresh(TabId tab) {
    // Only after a defeat, since many win with weaker gears than the level asks for.
    const bool hasLostHere = GetData<GameParams>()->NumFails > 0;
    // Any one of these hides the hint, so a free summon takes precedence over it.
    if (tab != TabId::Root || !hasLostHere || !TutorialHelpers::AreMainTutorialsCompleted() ||
        HasFreePurchaseAvailable())
        return Owner()->SetActive(false);
    if (!UpgradeTooltipHelpers::ShouldShowUpgradeTooltipPopup(_hasBeenShown)) return;
    Show(WayToStrength());
    // Has to come after Show, since CoversDeckBadge looks at what is active now.
    if (_deckTabBadge && CoversDeckBadge()) _deckTabBadge->SetActive(false);
    // Show leaves the owner inactive when there is no way to strength, and that doesn't count as
    // shown. Once true, the flag stays true.
    _hasBeenShown |= Owner()->IsActive();
}

void UpgradeTooltip::RefreshTooltipFromDeckScreen() {
    // Unlike in Refresh, no defeat is needed, but the deck must be full. The threshold is the
    // normal one on every call.
    const bool isDue = TutorialHelpers::AreMainTutorialsCompleted() &&
                       GetGearService()->Deckbuilding().CurrentDeckIsFull() &&
                       UpgradeTooltipHelpers::ShouldShowUpgradeTooltipPopup(false);
    Show(isDue ? WayToStrength() : nullptr);
}

// Tries gears first, then skills, then summons, and returns null if none of them helps. Skills and
// summons count only while their tab is unlocked.
Ref<SceneObject> UpgradeTooltip::WayToStrength() const {
    if (CanStrengthenDeck()) return _toGears;
    const auto menu = GetMainMenuScreen();
    const auto skills = SkillTreeManager::Instance();
    if (skills && skills->HasAvailableUpgrade() && menu->IsTabUnlocked(TabId::Skill)) return _toSkills;
    const auto summons = SummonManager::Instance();
    const bool canSummon = summons && std::ranges::any_of(summons->GetCurrentBanners(), [](const auto& each) {
                               return each->HasSummonPurchasable();
                           });
    return canSummon && menu->IsTabUnlocked(TabId::Gacha) ? _toSummon : nullptr;
}

void UpgradeTooltip::Show(const Ref<SceneObject>& way) {
    // A null way matches none of the marks, so all of them go off together with the owner.
    for (const auto& each : {_toGears, _toSkills, _toSummon}) each->SetActive(each == way);
    Owner()->SetActive(bool(way));
}

// Asks for the whole hierarchy: the mark may be active itself while a parent hides it.
bool UpgradeTooltip::CoversDeckBadge() const { return _toGears->IsActiveInHierarchy(); }

// The hint gives way to the replacer view and is worked out afresh when that closes, as the deck
// may have changed meanwhile.
void UpgradeTooltip::RefreshFromGearReplacerView(bool isShown) {
    if (isShown)
        Owner()->SetActive(false);
    else
        RefreshTooltipFromDeckScreen();
}

bool UpgradeTooltip::HasFreePurchaseAvailable() const {
    const auto summons = SummonManager::Instance();
    return summons && summons->HasFreeSummonUp();
}

}  // namespace ombrik
