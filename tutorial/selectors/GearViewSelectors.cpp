/*
 * Chooses one card of the deck page, or one filled deck slot, for a tutorial step to use. The
 * selectors with a position pass an ordered list of tests to Choose, which copies the page's
 * cards, turns them around for the last position and falls back from one test to the next. The
 * selector for the best gear instead reads the current deck from the gear service and returns the
 * view of the matching slot on the screen. All of them start with DeckOrWarning, so the deck
 * screen must exist before a step asks for a card.
 */
#include "tutorial/selectors/GearViewSelectors.h"

#include <algorithm>

#include "collection/deck/DeckBuildingScreen.h"
#include "collection/deck/DeckScreen.h"
#include "collection/gears/GearSlotView.h"
#include "collection/gears/GearView.h"
#include "common/config/FirstTimeExperience.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/gears/GearService.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"

namespace ombrik::FTUE {

DESCRIBE(IGearViewSelector)
DESCRIBE(GearViewSelector, _position)
DESCRIBE(OldGearViewSelector)
DESCRIBE(NewGearViewSelector)
DESCRIBE(BestGearInDeckSelector)

namespace {

constexpr ItemNames OlderGears[] = {
    ItemNames::GearCaveman,      ItemNames::GearMinotaur,    ItemNames::GearCactus,
    ItemNames::GearStone,        ItemNames::GearRock,        ItemNames::GearCannon,
    ItemNames::GearGrenade,      ItemNames::GearPoison,      ItemNames::GearTargeting,
    ItemNames::GearUZI,          ItemNames::GearViking,      ItemNames::GearWaterExplosion,
    ItemNames::GearBoneArcher,   ItemNames::GearTribe,       ItemNames::GearZombieBrute,
    ItemNames::GearMrD,          ItemNames::GearMummy,       ItemNames::GearZapper,
    ItemNames::GearTNT,          ItemNames::GearVolcano,     ItemNames::GearTheClaw,
    ItemNames::GearSword,        ItemNames::GearSunflower,   ItemNames::GearSnake,
    ItemNames::GearShuriken,     ItemNames::GearShotgun,     ItemNames::GearScythe,
    ItemNames::GearSavageBite,   ItemNames::GearRollingRock, ItemNames::GearKnife,
    ItemNames::GearFrost,        ItemNames::GearFlyingAxe,   ItemNames::GearTorch,
    ItemNames::GearFlamingArrow, ItemNames::GearFire,        ItemNames::GearBoomerang,
    ItemNames::GearBeeGrenade,   ItemNames::GearAsteroid,    ItemNames::GearAnubis};

// The missile is not in the list because its answer depends on the remote configuration: it counts
// as older only while that is not enabled.
bool IsOlder(const Gear& gear) {
    return std::ranges::find(OlderGears, gear.Id()) != std::end(OlderGears) ||
           (gear.Id() == ItemNames::GearMissile &&
            !GetRemoteConfiguration<ABFirstTimeUserExperience>()->IsEnabled);
}

bool IsNew(const Gear& gear) { return Has(gear.NotifTag, GearNotifTag::New); }

// The first or last card whose gear passes a test and is no dummy. A later test is only used if no gear
// passes those before it.
template <class... Tests>
Ref<GearView> Choose(Position position, Tests... tests) {
    const auto deck = DeckOrWarning();
    if (!deck) return nullptr;
    auto cards = deck->GetViews();
    if (position == Position::Last) std::ranges::reverse(cards);
    Ref<GearView> chosen;
    // Runs one test over the cards and reports success, so the fold below stops at the first test
    // that finds something. With a new gear A before a seen gear B, the tests for an old gear
    // choose B; if only A is there, IsAny chooses A.
    const auto choose = [&](const auto& test) {
        const auto found = std::ranges::find_if(cards, [&](const auto& card) {
            const auto& gear = card->AssociatedGear();
            return gear && !gear->IsDummy() && test(*gear);
        });
        if (found != cards.end()) chosen = *found;
        return bool(chosen);
    };
    (choose(tests) || ...);
    return chosen;
}

bool IsAny(const Gear&) { return true; }

}  // namespace

Ref<DeckScreen> FindDeckScreen() {
    const auto page = GetMainMenuSubScreen<DeckBuildingScreen>();
    return page && page->ScreenSystem() ? page->ScreenSystem()->GetScreen<DeckScreen>() : nullptr;
}

Ref<DeckScreen> DeckOrWarning() {
    const auto deck = FindDeckScreen();
    if (!deck) Log::Warning("DeckScreen not found. Make sure the screen is initialized.");
    return deck;
}

Ref<GearView> GearViewSelector::GetGearView() const { return Choose(_position, IsAny); }

Ref<GearView> OldGearViewSelector::GetGearView() const {
    return Choose(
        _position, [](const Gear& gear) { return !IsNew(gear); }, IsAny);
}

Ref<GearView> NewGearViewSelector::GetGearView() const {
    // From best to worst: flagged new and of a later kind, of a later kind, flagged new, and
    // finally anything.
    return Choose(
        _position, [](const Gear& gear) { return IsNew(gear) && !IsOlder(gear); },
        [](const Gear& gear) { return !IsOlder(gear); }, IsNew, IsAny);
}

Ref<GearView> BestGearInDeckSelector::GetGearView() const {
    const auto screen = DeckOrWarning();
    if (!screen) return nullptr;
    const auto* deck = GetGearService()->Deckbuilding().CurrentDeck();
    int best = -1;
    // Slots of the deck and of the screen are matched by index, so the shorter of the two sets the
    // limit.
    for (int slot = 0; slot < std::min<int>(deck->Count(), std::ssize(screen->Slots())); ++slot) {
        const auto& gear = (*deck)[slot].Content();
        // Only a greater power replaces the best, so the first of equals wins: powers 5, 9, 9 give
        // slot 1.
        if (gear && (best < 0 || gear->Power > (*deck)[best].Content()->Power)) best = slot;
    }
    if (best >= 0) return screen->Slots()[static_cast<std::size_t>(best)]->View;
    Log::Warning("No gear found in the deck.");
    return nullptr;
}

}  // namespace ombrik::FTUE
