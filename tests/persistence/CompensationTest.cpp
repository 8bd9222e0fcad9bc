/*
 * Gives a player packs and gears, opens the compensation popup on them and claims from it
 * repeatedly. The service and the popup work on the same saves, so the balance of gems at the end
 * shows what was really paid.
 */
#include "common/names/ItemNames.h"
#include "items/compensation/CompensationPopup.h"
#include "items/compensation/CompensationService.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Text.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

using CompensationTest = GameTest;

TEST_F(CompensationTest, GivesGemsOnceForWhatPlayersHadBefore) {
    EXPECT_EQ(CompensationService::GetCompensationAmount(), 300);
    const auto packs = GetData<PacksSave>();
    packs->GetOrCreatePackData("300de2c53d0aa7c479f8e42e747988c5").IsUnlocked = true;
    packs->GetOrCreatePackData("4dd61bfbc8f7e3243b93e1fab333085f");  // a locked pack
    packs->Save();
    GetData<GearData>()->GearInts = {{"Rock_TotalGears", 10}, {"Fire_TotalGears_2", 4}, {"Fire", 9}};

    const double before = GetData<CurrencySave>()->GetOrCreateData(ItemNames::Diamonds).Amount;
    Ref<CompensationPopup> popup;
    Popup::New<CompensationPopup>().OnOpen([&](CompensationPopup& opened) { popup = &opened; });
    ASSERT_TRUE(StepUntil([&] { return bool(popup); }));
    EXPECT_EQ(popup->Owner()->FindBelow("CurrencyText")->GetComponent<Text>()->GetText(), "1K");
    // Two clicks and a direct call ask for the payment, yet the balance may rise by 1078 only
    // once: the 300 counted before the setup, and 778 more for the packs and gears added since.
    popup->OnClaimClicked();
    popup->OnClaimClicked();
    CompensationService::Compensate();
    EXPECT_EQ(GetData<CurrencySave>()->GetOrCreateData(ItemNames::Diamonds).Amount, before + 1078);
    EXPECT_FALSE(CompensationService::CanCompensate());
}

}  // namespace
}  // namespace ombrik
