/*
 * Checks that a view filled many times looks the same as a new one filled once, so that nothing of
 * an earlier item stays visible. Each test list goes through ExpectNoRemains, which compares the
 * LookOf of both views after every item. The lists are built so that neighbouring items differ,
 * because a leftover shows only when the next item doesn't overwrite it. A view that gains a new
 * element is covered as soon as some item sets it and a later one doesn't.
 */
#include <numeric>

#include "actions/perks/PerkView.h"
#include "actions/perks/gear/GearPerkService.h"
#include "collection/gears/GearView.h"
#include "collection/skilltree/SkillTreeRow.h"
#include "collection/skilltree/SkillTreeViewController.h"
#include "framework/BaseGameContext.h"
#include "framework/screens/UIManager.h"
#include "items/ItemService.h"
#include "items/gears/GearNotifTags.h"
#include "lobby/profile/LeaderboardPopup.h"
#include "platform/content/Assets.h"
#include "tests/Game.h"
#include "tests/LookOf.h"

namespace ombrik {
namespace {

class ReusedViewsTest : public GameTest {
protected:
    template <class View>
    static Ref<View> Show(const char* path) {
        return Instantiate(Assets::Load<SceneObject>(path), UIManager::Instance()->Owner())
            ->template GetComponent<View>();
    }
    // Long lists hand a view on from item to item.
    template <class View, class Items>
    static void ExpectNoRemains(const char* path, const Items& items, auto&& fill) {
        // Kept for the whole list, so that each item meets whatever the items before it left
        // behind.
        const auto reused = Show<View>(path);
        for (const auto& item : items) {
            const auto fresh = Show<View>(path);
            fill(*reused, item);
            fill(*fresh, item);
            // Lets pending work of the frame happen without time passing, so that animations can't
            // set the two views apart.
            Engine::Step(0);
            // A failed ASSERT leaves this helper but not the test: the rest of this list is
            // skipped and the next view is still tried.
            ASSERT_EQ(LookOf(*reused->Owner()), LookOf(*fresh->Owner()));
            DestroyNow(fresh->Owner());
        }
        DestroyNow(reused->Owner());
    }
};

TEST_F(ReusedViewsTest, ShowEachItemAsFreshOnesWould) {
    std::vector<std::shared_ptr<Gear>> gears;
    for (const auto& definition : GetItemService()->GetAll<ScriptableGear>()) {
        if (!definition->IsCollected() && !definition->IsDummy()) continue;
        const int count = static_cast<int>(gears.size());
        // The periods 7, 2 and 5 share no factor, so a combination returns only after 70 gears.
        // The gear at count 8, for example, gets 2, 1 and tag 3.
        gears.push_back(definition->AsGear(1 + count % 7, 1 + count % 2));
        gears.back()->NotifTag = static_cast<GearNotifTag>(count % 5);
    }
    const auto showGear = [](GearView& card, const std::shared_ptr<Gear>& gear) { card.Initialize(gear); };
    for (const char* card : {"ui/GearCard", "ui/FigureCard", "collection/GearPanel"})
        ExpectNoRemains<GearView>(card, gears, showGear);

    const auto page = Show<SkillTreeViewController>("collection/SkillTreePage");
    std::vector<int> rows(40);
    std::iota(rows.begin(), rows.end(), 0);
    // The status goes through three values by position, so that a row handed on has to change its
    // buttons: Index 4 and Column 1 give 5 % 3 = 2.
    ExpectNoRemains<SkillTreeRow>("collection/SkillRow", rows, [&](SkillTreeRow& row, int index) {
        row.Initialize(index, page, [](SkillButtonController::SkillButtonCoords place) {
            return static_cast<SkillButtonController::Status>((place.Index + place.Column) % 3);
        });
    });

    ExpectNoRemains<PerkSelectionView>(
        "collection/AbilityCard", BaseGameContext::Get<GearPerkService>()->GetAllPerks(),
        [](PerkSelectionView& card, const std::shared_ptr<IPerk>& perk) { card.Initialize(perk, nullptr); });

    // Only players 0 and 3 are filled. The empty ones after them reveal a name, picture or flag
    // that the line fails to clear.
    std::vector<PlayerData> players(6);
    players[0] = {.DisplayName = "Ann",
                  .AvatarID = "avatar_gearviking",
                  .Points = 9,
                  .PositionInRanking = 1,
                  .CountryCode = "FR"};
    players[3] = players[0];
    ExpectNoRemains<LeaderboardLineEntry>(
        "profile/LeaderboardLine", players, [&](LeaderboardLineEntry& line, const PlayerData& player) {
            // The index comes from the address of the player, which works only while
            // ExpectNoRemains passes on references into this vector and not copies.
            line.Initialize(player, {}, static_cast<int>(&player - &players[0]));
        });
}

}  // namespace
}  // namespace ombrik
