/*
 * Checks that the fire pit mirrors the current deck: one animated puppet for each gear with an
 * associated character and one displayed spell for each other gear. Both tests destroy an older
 * pit, instantiate the prefab and step a frame before they count. The counters are lambdas that
 * search the scene again at each call, so a change of the deck can be compared with what stands at
 * the fire afterwards.
 */
#include "battlefield/stage/CharacterManagerContainer.h"
#include "battlefield/units/TroopController.h"
#include "common/names/ItemNames.h"
#include "framework/screens/UIManager.h"
#include "items/ItemService.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/GearService.h"
#include "items/rewards/RewardSystem.h"
#include "lobby/PreGameFirePitCharacterManager.h"
#include "platform/content/Assets.h"
#include "platform/draw/Renderer.h"
#include "platform/motion/Animator.h"
#include "platform/ui/RectTransform.h"
#include "tests/Game.h"

namespace ombrik {

using FirePitTest = GameTest;

TEST_F(FirePitTest, ShowsTheDeckAsPuppetsThatNoSideKnows) {
    auto& deck = GetGearService()->Deckbuilding();
    // The old pit goes at once, so that Instance() means the one made below.
    if (const auto old = PreGameFirePitCharacterManager::Instance()) DestroyNow(old->Owner());
    const auto fire = Instantiate(Assets::Load<SceneObject>("lobby/FirePit"));
    // Steps a frame before it counts, which lets the pit follow the last change of the deck.
    const auto puppets = [&] {
        Engine::Step(1.0 / 60);
        return std::ranges::count_if(fire->GetComponentsInChildren<Animator>(), [](const auto& animator) {
            return bool(animator->Owner()->template GetComponent<SortingGroup>());
        });
    };
    const auto units = [&] {
        return std::ranges::count_if(deck.CurrentDeck()->GetDeck(), [](const auto& gear) {
            return bool(gear->GearSettings->AssociatedCharacter());
        });
    };
    // Counts inactive spells too, unlike shown() in the next test.
    const auto spells = [&] {
        return std::ssize(fire->GetComponentsInChildren<PreGameFirePitDisplaySpell>(true));
    };
    // Called for its frame alone; the pit has to start before the deck changes.
    puppets();
    for (const auto& gear : GetGearService()->Unequipped()) {
        if (!gear->IsDummy()) deck.Equip(gear);
    }
    // Without units the next comparison would hold as 0 == 0.
    EXPECT_GT(units(), 0);
    EXPECT_EQ(puppets(), units());
    EXPECT_TRUE(fire->GetComponentsInChildren<TroopController>(true).empty());
    EXPECT_TRUE(CharacterManagerContainer::Instance()->AllyManager->AllCharacters().empty());
    const auto spell = std::dynamic_pointer_cast<Gear>(
        GetItemService()->Reward().Claim(ItemNames::GearFire, 1, TransactionLocation::Packs).at(0).Item);
    // The spell replaces slot 0, so one unit fewer requires a unit in that slot.
    const auto before = units();
    deck.Swap(spell, 0);
    EXPECT_EQ(units(), before - 1);
    EXPECT_EQ(puppets(), units());
    deck.Unequip(deck.CurrentDeck()->GetDeck().back());
    EXPECT_EQ(puppets(), units());
    EXPECT_EQ(spells(), std::ssize(deck.CurrentDeck()->GetDeck()) - units());
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

TEST_F(FirePitTest, SpellsMakeRoomForWhatStandsBeforeThem) {
    if (const auto old = PreGameFirePitCharacterManager::Instance()) DestroyNow(old->Owner());
    const auto fire = Instantiate(Assets::Load<SceneObject>("lobby/FirePit"));
    const auto shown = [&] {
        return std::ssize(fire->GetComponentsInChildren<PreGameFirePitDisplaySpell>());
    };
    Engine::Step(1.0 / 60);
    const auto all = shown();
    ASSERT_GT(all, 0);
    // The rectangle of the UI's root covers the whole screen, and thus each spell.
    PreGameFirePitCharacterManager::Instance()->HideSpellsBehind(
        {RectTransform::Of(*UIManager::Instance()->Owner())});
    EXPECT_EQ(shown(), 0);
    PreGameFirePitCharacterManager::Instance()->HideSpellsBehind({});
    EXPECT_EQ(shown(), all);
}

}  // namespace ombrik
