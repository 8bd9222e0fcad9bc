// Errands with gears, skills, abilities and summons.

#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "actions/perks/gear/GearPerkService.h"
#include "collection/reveal/SummonScreen.h"
#include "collection/skilltree/SkillButtonController.h"
#include "collection/summon/BannerSO.h"
#include "collection/summon/SummonManager.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/names/ItemNames.h"
#include "framework/screens/UIManager.h"
#include "items/ItemService.h"
#include "items/gears/GearService.h"
#include "items/prices/CurrencyTransactions.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/scene/SceneObject.h"
#include "tools/shoppers/Shopper.h"

namespace ombrik {

namespace {

// Draws evenly from the whole inventory, dummies and gears in the deck included. Two calls may
// return the same gear, and the inventory mustn't be empty.
std::shared_ptr<Gear> AnyGear(Shopper& shopper) {
    const auto& gears = GetGearService()->Inventory();
    return gears[shopper.Below(gears.Count())];
}

// Players need more gears than fit into a deck: if some are missing, the next start of the game gives new ones.
bool HasGearsToSpare() {
    // Dummies don't count. With 8 real gears the answer is no, with 9 it is yes, so Feed and Break
    // can use up one gear and still leave a full deck of eight.
    return std::ranges::count_if(GetGearService()->Inventory(),
                                 [](const auto& gear) { return !gear->IsDummy(); }) > 8;
}

// Both gears are drawn before the check, so the errand takes the same random numbers whether or
// not it goes on to feed.
void Feed(Shopper& shopper) {
    shopper.Begin("feeding a gear");
    auto& upgrades = GetGearService()->UpgradeSystem();
    const auto gear = AnyGear(shopper), other = AnyGear(shopper);
    if (!HasGearsToSpare()) return;
    // The price depends on the experience that the other gear would give, so it is computed while
    // that gear still exists. The deed itself is handed over as a function.
    shopper.Press(upgrades.GetLevelupTransaction(*gear, upgrades.GetSacrificeExp(*gear, *other)),
                  [&] { upgrades.FeedGear(gear, {other}); });
}

// The same amount goes into the price and into the deed. If only one of them is changed, the
// shopper is charged for another step than the one made.
void LevelUp(Shopper& shopper) {
    shopper.Begin("a level");
    auto& upgrades = GetGearService()->UpgradeSystem();
    const auto gear = AnyGear(shopper);
    if (upgrades.CanLevelUp(*gear))
        shopper.Press(upgrades.GetLevelupTransaction(*gear, 1), [&] { upgrades.LevelUpGear(*gear, 1); });
}

void RankUp(Shopper& shopper) {
    shopper.Begin("a rank");
    auto& upgrades = GetGearService()->UpgradeSystem();
    const auto gear = AnyGear(shopper);
    if (upgrades.HasRankUpConditions(*gear))
        shopper.Press(upgrades.GetRankupTransaction(*gear), [&] { upgrades.RankUpGear(*gear); });
}

// Breaking has no price, so it is called directly and not through Press.
void Break(Shopper& shopper) {
    shopper.Begin("breaking a gear");
    const auto gear = AnyGear(shopper);
    if (HasGearsToSpare()) GetGearService()->UpgradeSystem().Break(gear, TransactionLocation::BreakingCard);
}

void ChangeDeck(Shopper& shopper) {
    shopper.Begin("a change of the deck");
    const auto gear = AnyGear(shopper);
    auto& deck = GetGearService()->Deckbuilding();
    // A negative index means that the gear isn't in the deck. The new place is one of 0 to 7; a
    // gear found at 3, say, stays where it is.
    if (deck.FindEquipedIndexById(gear->Id()) < 0) deck.Swap(gear, shopper.Below(8));  // one of each kind
}

// Builds the skill page for this one errand, presses the button of one skill and destroys the page
// again. The errand gets its name only after the page is ready.
void LearnSkill(Shopper& shopper) {
    const auto page =
        Instantiate(Assets::Load<SceneObject>("collection/SkillTreePage"), UIManager::Instance()->Owner());
    page->SetActive(true);
    Shopper::Wait(1);  // until its rows are there
    auto skills = page->GetComponentsInChildren<SkillButtonController>();
    // Only skills with the status Current stay in the list. None may be left, hence the check
    // before one is picked.
    std::erase_if(skills, [](const auto& skill) {
        return skill->ButtonStatus() != SkillButtonController::Status::Current;
    });
    shopper.Begin("a skill");
    if (!skills.empty()) Shopper::Press(*shopper.Any(skills)->Owner()->GetComponent<PurchaseButton>());
    Destroy(page);
}

void MoveAbility(Shopper& shopper) {
    shopper.Begin("moving an ability");
    const auto ability = shopper.Any(GetItemService()->GetAll<GearPerkSO>());
    // The ability is claimed before it is put on a gear, so the player owns at least one when
    // EquipPerkOnGear looks for it. The slot is one of 0 to 2.
    GetItemService()->Reward().Claim(ability, 1, TransactionLocation::None);
    GetGearPerkService()->EquipPerkOnGear(AnyGear(shopper), shopper.Below(3), ability->Id);
}

// Summons on the banner's page, without waiting for the animation.
void Summon(Shopper& shopper) {
    // The page is made from the banner's own screen and must be initialized before its buttons are
    // looked up. Each banner's page needs an object under each of the three names; one that is
    // inactive is passed over.
    const auto banner = shopper.Any(SummonManager::Instance()->GetCurrentBanners());
    const auto button = shopper.Any<std::string>({"SummonX1Button", "SummonX10Button", "Video"});
    const auto page = Instantiate(banner->Screen, UIManager::Instance()->Owner()).As<SummonScreen>();
    page->Initialize(banner);
    shopper.Begin(fmt::format("{} of {}", button, banner->ID));
    if (const auto control = page->Owner()->FindBelow(button); control->IsActive())
        Shopper::Press(*control->GetComponent<PurchaseButton>());
    Destroy(page->Owner());
}

// Claims the first completed feature and stops there, so several completed ones take several
// errands.
void ClaimPity(Shopper& shopper) {
    shopper.Begin("the summon after many");
    for (const auto& banner : SummonManager::Instance()->GetCurrentBanners()) {
        for (const auto& feature : banner->Features()) {
            if (feature->IsCompleted()) return feature->ClaimReward();
        }
    }
}

}  // namespace

// Summon stands three times among eleven entries: an even draw picks it in 3 of 11 cases.
const std::vector<Errand> GearErrands{Feed,        LevelUp, RankUp, Break,  ChangeDeck, LearnSkill,
                                      MoveAbility, Summon,  Summon, Summon, ClaimPity};

// Throws at the first saved ability whose place is impossible. With 5 gears, a GearIndex of 5
// fails even without a slot. A slot without a gear fails too, and so does the second ability at
// gear 2, slot 1, because the set already holds that pair. A negative slot means that the ability
// isn't placed, and such abilities never enter the set.
void CheckAbilities() {
    const auto save = GetData<GearData>();
    std::set<std::pair<int, int>> taken;
    for (const GearPerkSerializer& ability : save->Perks) {
        if (ability.GearIndex >= std::ssize(save->Gears) || (ability.Slot >= 0 && ability.GearIndex < 0) ||
            (ability.Slot >= 0 && !taken.emplace(ability.GearIndex, ability.Slot).second))
            throw Error(NameOf(ability.Id) + " is in a slot that isn't its own.");
    }
}

}  // namespace ombrik
