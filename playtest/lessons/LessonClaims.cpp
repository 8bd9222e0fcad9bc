/*
 * Tells whether what a lesson's sentence speaks of is there at this moment. A table ties the key
 * of each sentence to the thing it names and to a test that asks the game's services. MissingFor
 * finds the row by its translated text and runs only that row's test. Witness puts the result
 * behind "there is no sign of", so each Thing has to read as a noun with its article or the like.
 */
#include "playtest/lessons/LessonClaims.h"

#include <algorithm>

#include "actions/blessings/BlessingsService.h"
#include "collection/reveal/SummonAnimationPopup.h"
#include "collection/skilltree/SkillTreeManager.h"
#include "collection/summon/BannerSO.h"
#include "collection/summon/SummonManager.h"
#include "common/GameState.h"
#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "lobby/TabBadges.h"
#include "modes/boss/BossModeService.h"
#include "persistence/records/BlessingData.h"
#include "progression/chests/DailyChestService.h"
#include "progression/quests/ActivityService.h"

namespace ombrik {

namespace {

template <class Condition>
bool OwnsGear(const Condition& condition) {
    // An empty inventory gives false.
    return std::ranges::any_of(GetGearService()->Inventory(), condition);
}
bool OwnsDummy() {
    return OwnsGear([](const auto& gear) { return gear->IsDummy(); });
}
bool OwnsViking() {
    return OwnsGear([](const auto& gear) { return gear->Id() == ItemNames::GearViking; });
}
bool HasRoomInDeck() { return GetGearService()->Deckbuilding().IsDeckNotCompleted(); }
bool HasFullDeck() { return !HasRoomInDeck(); }
bool CanGrowChest() {
    const auto chests = GetDailyChestService();
    // A negative slot means that there is no chest, so it has to be ruled out before the slot is
    // asked about.
    return chests->GetFirstChest() >= 0 && chests->CanUpgradeChestAtSlot(chests->GetFirstChest());
}
bool CanSummonFrom(const char* banner) {
    // The banner is used without a test, so the id has to be one the SummonManager knows.
    return SummonManager::Instance()->GetBannerByID(banner)->HasSummonPurchasable();
}
// The type is a template parameter, not an argument, so that IsBlessed<...> fits the plain pointer
// IsThere in the table.
template <BlessingType Type>
bool IsBlessed() {
    return GetBlessingsService()->GetBlessingData(Type).IsActive();
}
bool IsInRun() { return GamePhase::Current() != GameState::Pregame; }

// The tests are plain function pointers, so a lambda here can't capture anything. Each new
// sentence of a lesson needs a row, or MissingFor reports it.
const struct {
    const char* Key;
    const char* Thing;
    bool (*IsThere)();
} Claims[] = {
    {"l_lesson_deck_shop", "a free place in the deck, and a gear for it", HasRoomInDeck},
    {"l_lesson_deck_more", "a free place in the deck, and a gear for it", HasRoomInDeck},
    {"l_lesson_deck", "a full deck", HasFullDeck},
    {"l_lesson_summon", "somebody new", [] { return !OwnsViking(); }},
    {"l_lesson_summoned", "the new Viking",
     [] { return OwnsViking() && bool(Popup::TryGetActive<SummonAnimationPopup>()); }},
    {"l_lesson_level_up", "a dummy", OwnsDummy},
    {"l_lesson_dummy", "a dummy", OwnsDummy},
    {"l_tip_gxp", "gear experience", [] { return GetWallet()->GetAmount(ItemNames::Gxp) > 0; }},
    {"l_lesson_skills", "a skill that can be paid",
     [] { return SkillTreeManager::Instance()->HasAvailableUpgrade(); }},
    {"l_lesson_shop", "a free gift", ShopTabController::DoesHaveFreebie},
    {"l_lesson_quests", "quests", [] { return !GetActivityService()->GetTracks().empty(); }},
    {"l_lesson_quest_reward", "a reward", [] { return GetActivityService()->HasPendingQuestsToClaim(); }},
    {"l_lesson_chest", "a chest that can be improved", CanGrowChest},
    {"l_lesson_bosses", "a boss whom the player can beat",
     [] { return GetBossModeService()->ShouldDisplayNotif(); }},
    {"l_lesson_special_summon", "a summon that can be paid", [] { return CanSummonFrom("epic_summon"); }},
    {"l_lesson_blessings", "a blessing that isn't at work yet",
     [] {
         // One blessing that isn't active is enough: with Speed and Health at work and Currency
         // not, the sentence holds; with all three it doesn't.
         return !(IsBlessed<BlessingType::Speed>() && IsBlessed<BlessingType::Health>() &&
                  IsBlessed<BlessingType::Currency>());
     }},
    {"l_lesson_blessing_speed", "that blessing", IsBlessed<BlessingType::Speed>},
    {"l_lesson_blessing_health", "that blessing", IsBlessed<BlessingType::Health>},
    {"l_lesson_blessing_currency", "that blessing", IsBlessed<BlessingType::Currency>},
    {"l_lesson_redesign_intro", "a run", IsInRun},
    {"l_lesson_redesign_rearrange", "a run", IsInRun},
    {"l_lesson_core_merge", "a run", IsInRun},
};

}  // namespace

std::string LessonClaims::MissingFor(const std::string& text) {
    if (text.empty()) return "";
    const auto claim = std::ranges::find_if(
        Claims, [&](const auto& each) { return Localization::GetTranslation(each.Key) == text; });
    if (claim == std::end(Claims))
        return "a row for this sentence in playtest/lessons/LessonClaims.cpp, with what it speaks of";
    return claim->IsThere() ? "" : claim->Thing;
}

}  // namespace ombrik
