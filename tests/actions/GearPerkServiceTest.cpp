/*
 * Tests how gear abilities are claimed, put into slots and kept in the save. Each test claims
 * items through the item service and acts through the perk service. Many then read the outcome
 * from the saved records, which Where() turns into short texts. The fixture changes the shared
 * Viking definition and empties the saved abilities, then reloads the service so that it starts
 * from this state. The destructor puts the old definition back for the tests that follow.
 */
#include "actions/perks/gear/GearPerkService.h"

#include "actions/perks/gear/UnlockConditions.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/config/RunSettings.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/session/NakamaManager.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using enum ItemNames;

// Vikings bring two abilities of their own: one that is in their first slot, and one for the third rank.
class GearPerkServiceTest : public GameTest {
protected:
    // The Viking gets its list before a test claims one, because its own abilities come into the
    // save with the gear. Reload() follows the clearing, so that the service drops what it knew
    // from older records. The gear count is taken for Where(), which tells the gears of the test
    // from those that were in the inventory before.
    GearPerkServiceTest() {
        GetRemoteConfiguration<GearPerkConfig>()->Enable = true;
        const auto rank = std::make_shared<UnlockByRankData>();
        rank->Rank = 3;
        viking->SpecificGearPerks = {{Kind(AbilityDeadeye), 0, nullptr}, {Kind(AbilityLifesteal), -1, rank}};
        save->Perks.clear();
        Reload();
        first = GetGearService()->Inventory().Count();
    }
    ~GearPerkServiceTest() override { viking->SpecificGearPerks = before; }

    static Ref<ItemSO> Kind(ItemNames id) { return GetItemService()->Get(id); }
    static std::vector<RewardData> Claim(ItemNames id, double amount, const RewardOptionList& options = {}) {
        return GetItemService()->Reward().Claim(id, amount, TransactionLocation::Packs, options);
    }
    // Throws from at(0) if nothing was claimed, and returns null if the item is no gear. Tests
    // that leave out the rarity get 4 and depend on what the configuration grants to it.
    static std::shared_ptr<Gear> ClaimGear(ItemNames id, int rank, int rarity = 4) {
        RewardOptionList options = RewardOptions::Rank(rank);
        for (const auto& option : RewardOptions::Rarity(rarity)) options.push_back(option);
        return std::dynamic_pointer_cast<Gear>(Claim(id, 1, options).at(0).Item);
    }
    // Tests look at the service straight after this call, so they rely on the load being finished
    // when Forget() returns.
    void Reload() const { service->OnBeforeSceneLoadAsync("MainScene").Forget(); }
    // The places of the abilities as gear/slot. Gears are numbered in the order in which the test has claimed them.
    std::vector<std::string> Where() const {
        std::vector<std::string> places;
        for (const GearPerkSerializer& perk : save->Perks) {
            // Older gears are left out, but a negative index, which means no gear, is kept. With
            // first = 3, GearIndex 4 and slot 0 give "1/0", or "own 1/0" if the ability is not
            // shared. An ability without a place gives "-/-1".
            if (perk.GearIndex >= 0 && perk.GearIndex < first) continue;
            const std::string gear = perk.GearIndex < 0 ? "-" : std::to_string(perk.GearIndex - first);
            places.push_back((perk.IsShared ? "" : "own ") + gear + "/" + std::to_string(perk.Slot));
        }
        return places;
    }

    const Ref<GearPerkService> service = GetGearPerkService();
    const Ref<GearData> save = GetData<GearData>();
    const Ref<ScriptableGear> viking = GetItemService()->Get<ScriptableGear>(GearViking);
    // Must be declared after viking, from which it is initialized. That happens before the
    // constructor body replaces the list, so this is the original one.
    const std::vector<SpecificGearPerk> before = viking->SpecificGearPerks;
    int first = 0;
};

TEST_F(GearPerkServiceTest, SlotsGrowWithRarityAndRank) {
    GetRemoteConfiguration<GearPerkConfig>()->SlotAmountByRarity = {0, 0, 1, 2, 3};
    struct Case {
        int Rarity, Rank, Slots, Unlocked;
    };
    // The rarity is the index into the table above and gives the number of slots, while the rank
    // limits how many are open. Rarity 4 gives 3 slots, of which rank 2 opens 2 and rank 5 opens
    // 3, not 5.
    for (const auto& [rarity, rank, slots, unlocked] :
         {Case{1, 5, 0, 0}, {2, 0, 1, 0}, {2, 1, 1, 1}, {4, 2, 3, 2}, {4, 5, 3, 3}}) {
        const auto gear = ClaimGear(GearCaveman, rank, rarity);
        EXPECT_EQ(service->GetMaxSlots(*gear), slots);
        EXPECT_EQ(service->GetUnlockedSlotAmount(*gear), unlocked);
    }
    // The gear has rarity 4, which lies beyond this table, and gets the last entry, 2. An empty
    // table gives no slots.
    GetRemoteConfiguration<GearPerkConfig>()->SlotAmountByRarity = {0, 2};
    EXPECT_EQ(service->GetMaxSlots(*ClaimGear(GearCaveman, 1)), 2);
    GetRemoteConfiguration<GearPerkConfig>()->SlotAmountByRarity.clear();
    EXPECT_EQ(service->GetMaxSlots(*ClaimGear(GearCaveman, 1)), 0);
}

TEST_F(GearPerkServiceTest, TheFirstOfAKindIsAnAbilityAndTheRestItsShards) {
    const auto& definition = *Kind(AbilityGoodFortune).As<GearPerkSO>();
    const auto shards = definition.UpgradeShard->Id;
    const double had = GetWallet()->GetAmount(shards);
    // One of the three becomes the ability and two become shards, hence two rewards. The second
    // claim turns all three into shards, so the wallet grows by 2 + 3 = 5.
    const auto rewards = Claim(AbilityGoodFortune, 3);
    ASSERT_EQ(rewards.size(), 2u);
    EXPECT_EQ(rewards[0].Item->Id(), AbilityGoodFortune);
    const auto& perk = service->GetAllPerks().at(0);
    EXPECT_TRUE(Has(perk->NotifTag, GearPerkNotifTag::NEW));
    EXPECT_TRUE(Has(perk->NotifTag, GearPerkNotifTag::CAN_UPGRADE));
    Claim(AbilityGoodFortune, 3);
    EXPECT_EQ(GetWallet()->GetAmount(shards), had + 5);
    EXPECT_EQ(service->GetAllPerks().size(), 1u);
}

TEST_F(GearPerkServiceTest, AnAbilityIsInOneSlotOfOneGear) {
    const auto caveman = ClaimGear(GearCaveman, 5), tribe = ClaimGear(GearTribe, 5);
    Claim(AbilityGoodFortune, 1);
    Claim(AbilityPowerBoost, 1);
    service->EquipPerkOnGear(caveman, 0, AbilityGoodFortune);
    service->EquipPerkOnGear(caveman, 1, AbilityPowerBoost);
    EXPECT_THAT(Where(), ElementsAre("0/0", "0/1"));
    EXPECT_EQ(service->GetEmptySlot(*caveman), 2);
    // An ability can be moved without taking it out first: its record gets the new place, and slot
    // 0 of the caveman is free again. The records stay in the order of the claims, so the first
    // text still belongs to AbilityGoodFortune.
    service->EquipPerkOnGear(tribe, 0, AbilityGoodFortune);
    EXPECT_THAT(Where(), ElementsAre("1/0", "0/1"));
    EXPECT_EQ(service->GetEmptySlot(*caveman), 0);

    std::string heard;
    service->onSwapPerk.Add([&](GearPerkEvent removed, GearPerkEvent added) {
        heard = NameOf(removed.Perk->Id()) + ">" + NameOf(added.Perk->Id());
    });
    // This slot is taken, so the call is a swap: AbilityGoodFortune ends up in no gear, and
    // AbilityPowerBoost leaves slot 1 of the caveman.
    service->EquipPerkOnGear(tribe, 0, AbilityPowerBoost);
    EXPECT_EQ(heard, "AbilityGoodFortune>AbilityPowerBoost");
    EXPECT_THAT(Where(), ElementsAre("-/-1", "1/0"));
    Reload();
    ASSERT_EQ(service->GetEquipedPerks(*tribe).size(), 1u);
    EXPECT_EQ(service->GetEquipedPerks(*tribe)[0]->Id(), AbilityPowerBoost);
    EXPECT_THAT(service->GetEquipedPerks(*caveman), IsEmpty());
    int saves = 0;
    // The second removal finds an empty slot and must not save again. Of the two equips after it,
    // the latter also pushes out the former, yet each saves once, which makes 1 + 2 = 3.
    save->OnSave = [&](ServerBaseData&) { ++saves; };
    service->UnequipPerkFromGear(tribe, 0);
    service->UnequipPerkFromGear(tribe, 0);
    EXPECT_THAT(Where(), ElementsAre("-/-1", "-/-1"));
    EXPECT_EQ(saves, 1);
    for (const ItemNames id : {AbilityPowerBoost, AbilityGoodFortune}) service->EquipPerkOnGear(tribe, 0, id);
    EXPECT_EQ(saves, 3);
}

// Spells were offered stronger troops, and healers more damage.
TEST_F(GearPerkServiceTest, NoGearIsOfferedWhatDoesNothingForIt) {
    for (const ItemNames id : {AbilityPowerBoost, AbilityGoodFortune}) Claim(id, 1);
    const auto offered = [&](ItemNames gear) {
        std::vector<ItemNames> abilities;
        for (const auto& perk : service->ChoiceFor(*ClaimGear(gear, 1))) abilities.push_back(perk->Id());
        return abilities;
    };
    EXPECT_THAT(offered(GearCaveman), testing::ElementsAre(AbilityPowerBoost, AbilityGoodFortune));
    for (const ItemNames gear : {GearVolcano, GearFirefly})
        EXPECT_THAT(offered(gear), testing::ElementsAre(AbilityGoodFortune)) << NameOf(gear);
}

TEST_F(GearPerkServiceTest, OwnAbilitiesComeAndGoWithTheirGear) {
    Claim(AbilityLifesteal, 1);
    const auto sold = ClaimGear(GearViking, 1), caveman = ClaimGear(GearCaveman, 5),
               kept = ClaimGear(GearViking, 1);
    // The gears are 0, 1 and 2. Behind the free AbilityLifesteal, each Viking has added two
    // records: one ability in slot 0 and one that is in no slot yet.
    EXPECT_THAT(Where(), ElementsAre("-/-1", "own 0/0", "own 0/-1", "own 2/0", "own 2/-1"));
    service->EquipPerkOnGear(caveman, 0, AbilityLifesteal);
    service->EquipPerkOnGear(kept, 1, AbilityLifesteal);
    EXPECT_THAT(Where(), ElementsAre("1/0", "own 0/0", "own 0/-1", "own 2/0", "own 2/1")) << "each its own";
    // AbilityDeadeye exists here only as the Vikings' own, and no other gear can borrow it.
    EXPECT_THROW(service->EquipPerkOnGear(caveman, 1, AbilityDeadeye), NotFoundError);
    // Removing a gear deletes its own abilities and moves later gears down by one, so the saved
    // indices must follow: the caveman goes from 1 to 0, the kept Viking from 2 to 1. A shared
    // ability outlives its gear and merely loses its place.
    GetGearService()->Remove(sold);
    EXPECT_THAT(Where(), ElementsAre("0/0", "own 1/0", "own 1/1"));
    GetGearService()->Remove(caveman);
    EXPECT_THAT(Where(), ElementsAre("-/-1", "own 0/0", "own 0/1"));
}

// The list showed both, and a tap on either took the one that was locked.
TEST_F(GearPerkServiceTest, AFreeAbilityStandsInForAnOwnOneThatIsLocked) {
    const auto gear = ClaimGear(GearViking, 2);
    Claim(AbilityLifesteal, 1);
    const auto offered = [&] {
        const auto choice = service->ChoiceFor(*gear);
        EXPECT_EQ(choice.size(), 2u);
        return choice.at(1);
    };
    const auto free = offered();
    EXPECT_TRUE(service->IsPerkUnlocked(free));
    service->EquipPerkOnGear(gear, 1, free);
    EXPECT_EQ(service->TryGetPerkAtSlot(*gear, 1), free);
    // Rank 3 opens the own ability, but the free one sits in this gear and has to stay in the
    // list.
    GetGearService()->UpgradeSystem().RankUpGear(*gear);
    EXPECT_EQ(offered(), free) << "it can be taken out";
    service->UnequipPerkFromGear(gear, 1);
    EXPECT_NE(offered(), free) << "the own one costs no other gear anything";
    service->EquipPerkOnGear(ClaimGear(GearCaveman, 5), 0, free);
    EXPECT_NE(offered(), free) << "nor is another gear's taken away";
}

TEST_F(GearPerkServiceTest, AnOwnAbilityWaitsForItsRankAlsoInASlotAndAfterAReload) {
    const auto gear = ClaimGear(GearViking, 2);
    service->EquipPerkOnGear(gear, 1, AbilityLifesteal);
    Reload();
    // Fetched after the reload, because the handler below compares pointers with the instance that
    // the service holds now.
    const auto perk = service->TryGetPerkAtSlot(*gear, 1);
    int unlocked = 0;
    service->onPerkUnlocked.Add([&](std::shared_ptr<GearPerk> which) { unlocked += which == perk; });
    EXPECT_FALSE(service->IsPerkUnlocked(perk));
    EXPECT_TRUE(service->IsPerkUnlocked(service->TryGetPerkAtSlot(*gear, 0)));
    // Goes from rank 2 over 3 to 4. The event belongs to rank 3 and must not come again at 4.
    for (int i = 0; i < 2; ++i) GetGearService()->UpgradeSystem().RankUpGear(*gear);
    EXPECT_TRUE(service->IsPerkUnlocked(perk));
    EXPECT_TRUE(Has(perk->NotifTag, GearPerkNotifTag::UNLOCKED));
    EXPECT_EQ(unlocked, 1);
}

TEST_F(GearPerkServiceTest, LevelsEndWithTheLastOne) {
    Claim(AbilityGoodFortune, 1);
    const auto perk = service->GetAllPerks().at(0);
    bool isSaved = false;
    save->OnSave = [&](ServerBaseData&) { isSaved = true; };
    while (service->CanUpgradeAndPayPerk(*perk)) service->UpgradePerk(perk);
    service->UpgradePerk(perk);
    EXPECT_TRUE(isSaved);
    // Saved levels count from 0, so a maximum of 5 would be stored as 4. The extra call above must
    // not go beyond it.
    EXPECT_EQ(save->Perks[0].Level + 1, service->GetMaxLevel(*perk));
}

TEST_F(GearPerkServiceTest, DamagedPlacesCountAsNone) {
    Claim(AbilityGoodFortune, 1);
    // A shared ability with an impossible place keeps its record and returns to no gear. Of the
    // own one that is inserted before it, Where() must show nothing.
    save->Perks[0].GearIndex = save->Perks[0].Slot = 1000;
    save->Perks.insert(save->Perks.begin(), {AbilityDeadeye, 0, false, 0, 1000});
    Reload();
    EXPECT_THAT(Where(), ElementsAre("-/-1"));
}

}  // namespace
}  // namespace ombrik
