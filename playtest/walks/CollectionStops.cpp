/*
 * Lists the stops for the deck, summon and skill pages, together with their popups. Each stop has
 * a name and a function that opens it, and plain pages and windows come from shared makers. The
 * helpers here supply sample gears, banners and upgrade reports, and build the kinds that need
 * more steps. The samples are fetched when a stop opens and not when the list is made, so the game
 * must be in the lobby with a filled inventory only by then.
 */
#include "playtest/walks/LobbyStops.h"

#include <algorithm>

#include "collection/deck/DeckBuildingScreen.h"
#include "collection/deck/UpgradeTooltipPopups.h"
#include "collection/gears/CardPopUp.h"
#include "collection/reveal/BannerFeatureViews.h"
#include "collection/reveal/DropRatesPopup.h"
#include "collection/reveal/RewardsPopup.h"
#include "collection/reveal/SummonAnimationPopup.h"
#include "collection/reveal/SummonScreen.h"
#include "collection/skilltree/SkillButtonController.h"
#include "collection/skilltree/SkillTreePopups.h"
#include "collection/summon/BannerSO.h"
#include "collection/summon/SummonManager.h"
#include "collection/upgrade/AbilitiesModule.h"
#include "collection/upgrade/GearQuestions.h"
#include "collection/upgrade/GearScreens.h"
#include "collection/upgrade/UpgradeScreen.h"
#include "collection/upgrade/popups/BreakGearPopup.h"
#include "collection/upgrade/popups/GearPopups.h"
#include "collection/upgrade/popups/GearUpgradePopup.h"
#include "collection/upgrade/popups/UpgradeAnimationPopups.h"
#include "collection/upgrade/popups/UpgradeResultPopups.h"
#include "common/localization/Localization.h"
#include "items/gears/GearService.h"
#include "items/rewards/RewardSO.h"
#include "platform/content/Assets.h"
#include "platform/scene/Scene.h"
#include "playtest/walks/MakeStops.h"

namespace ombrik {

namespace {

// Gives the first gear, so repeated calls within one stop mean the same gear as long as the
// inventory stays as it is. The inventory mustn't be empty.
std::shared_ptr<Gear> AnyGear() { return GetGearService()->Inventory()[0]; }
// Among equals the first wins: of the orders 1, 3 and 3 it takes the second gear. The result is
// dereferenced at once, so there must be a gear.
std::shared_ptr<Gear> RarestGear() {
    return *std::ranges::max_element(GetGearService()->Inventory(), {},
                                     [](const auto& gear) { return gear->Rarity()->Order; });
}
// Needs a SummonManager in the scene, with at least one banner.
Ref<BannerSO> AnyBanner() { return Scenes::FindFirst<SummonManager>()->GetAllBanners().front(); }
std::shared_ptr<AdditionalSummon> AnyPity() {
    for (const auto& feature : AnyBanner()->Features())
        if (auto pity = std::dynamic_pointer_cast<AdditionalSummon>(feature)) return pity;
    throw Error("The first banner has no pity.");
}
UpgradeReport SomeUpgrade() {
    const auto gear = AnyGear();
    // The list is kept in a variable, so that both iterators below belong to the same one. At
    // least eight gears must be unequipped, because the first eight become the food. This only
    // describes an upgrade for the popups to show.
    const auto food = GetGearService()->Unequipped();
    return {gear,
            GetGearService()->UpgradeSystem().CreateGearSerializerWithExp(*gear, 0),
            100,
            {food.begin(), food.begin() + 8}};
}

template <class T>
LobbyStop Upgrade() {
    // These popups play an animation, so the stop is marked as being in motion, which the plain
    // windows made from the same report are not.
    auto stop = Window<T>([](T& popup) { popup.Initialize(SomeUpgrade()); }, 1.1);
    stop.IsInMotion = true;
    return stop;
}
// Prefers a gear that the account has, which changes nothing. Only without one is a random
// legendary claimed, and at(0) throws if the claim gives nothing.
RewardData LegendaryGear() {
    for (const auto& gear : GetGearService()->Inventory())
        if (gear->Rarity()->Id == "legendary_rarity") return {gear, 1, {}};
    const std::vector<IReward> one{{ItemNames::GearLegendaryRandom, 1, {}, {}}};
    return GetItemService()->Reward().Claim(one, TransactionLocation::Freebies).at(0);
}
// Summons through the portal on the summon page, and turns over all cards.
LobbyStop Summoned(const char* name, int amount, double settlesAfter) {
    return {name,
            [amount] {
                // The page must be open first, since the visuals are played by its SummonScreen.
                GetOpenMainMenu()->SimulateClickOnTab(TabId::Gacha, true);
                SummonResult result = SummonManager::Instance()->Summon(*AnyBanner(), amount);
                // The summon is random, so its first reward is replaced to have a legendary among
                // the cards every time.
                result.Rewards.front() = LegendaryGear();
                Scenes::FindFirst<SummonScreen>()->PlayVisuals(result);
                // The cards turn after 4.5 seconds, which is why the stops differ only in time and
                // amount: at 0.5 the portal is seen, at 4 the card is still hidden, and at 7 the
                // cards are open.
                Tween::DelayedCall(4.5f, [] {
                    for (const auto& card : Scenes::FindAll<SummonView>()) card->Reveal();
                }).SetRealTime();
            },
            settlesAfter};
}

template <class T>
LobbyStop DeckPageWith() {
    // The screen lies within the deck page, so the tab is chosen first and the page's own screen
    // system opens it. The callback leads back to the deck.
    return {std::string(ShortName<T>()), [] {
                GetOpenMainMenu()->SimulateClickOnTab(TabId::Deck, true);
                const auto page = Scenes::FindFirst<DeckBuildingScreen>();
                page->ScreenSystem()->Open<T>()->Initialize(AnyGear(), [page] { page->OpenDeck(); });
            }};
}

}  // namespace

// Building the list opens nothing. Some stops share a tab and differ only in their names.
std::vector<LobbyStop> CollectionStops() {
    return {
        Page("DeckBuildingScreen", TabId::Deck),
        Page("DeckScreen", TabId::Deck),
        Page("GachaScreen", TabId::Gacha),
        Page("SummonScreen", TabId::Gacha),
        Page("SkillTreeViewController", TabId::Skill),
        Card<CardPopUp>([] {
            const auto data = std::make_shared<CardPopUpViewData>();
            data->AssociatedGear = AnyGear();
            data->ScriptableGear = AnyGear()->GearSettings;
            return data;
        }),
        {"FinishedCard",
         [] {
             GetOpenMainMenu()->SimulateClickOnTab(TabId::Deck, true);
             const auto data = std::make_shared<CardPopUpViewData>();
             data->ScriptableGear = AnyGear()->GearSettings;
             // A new gear is made from the settings, so that raising it to the limits leaves the
             // player's own gear alone.
             data->AssociatedGear = data->ScriptableGear->AsGear(1, 1);
             auto& record = *data->AssociatedGear->Data;
             const auto& upgrades = GetGearService()->UpgradeSystem();
             record.Rank = static_cast<std::int16_t>(upgrades.GetMaxRank(*data->AssociatedGear));
             // Asked after the rank is set, so a limit that depends on the rank is that of the
             // highest.
             record.Level = static_cast<std::int16_t>(upgrades.GetMaxLevel(*data->AssociatedGear));
             data->AddCard = data->LevelUp = data->RankUp = true;
             GetUIService()->ShowPopUp<CardPopUp>(data).Forget();
         }},
        Window<DropRatesPopup>([](auto& popup) { popup.Initialize(*AnyBanner()); }),
        Window<RewardsPopup>([](auto& popup) { popup.Initialize(SomeRewards()); }),
        Window<DuplicateInfoPopup>(),
        Window<SummonAnimationPopup>([](auto& popup) {
            // Makes a real summon of ten each time the popup opens.
            popup.Initialize(SummonManager::Instance()->Summon(*AnyBanner(), 10), {}, {});
        }),
        Summoned("SummonPortal", 10, 0.5),
        Summoned("SummonedCard", 1, 4),
        Summoned("SummonedCards", 10, 7),
        Window<SummonPopup>([](auto& popup) { popup.Initialize(AnyPity()); }),
        DeckPageWith<UpgradeScreen>(),
        {"RankupModule",
         [] {
             // Reuses the other stop to bring up the screen, which must exist before its module
             // can be switched.
             DeckPageWith<UpgradeScreen>().Open();
             Scenes::FindFirst<UpgradeScreen>()->ActivateRankUpModule();
         }},
        {"AbilitiesModule",
         [] {
             using enum ItemNames;
             // The abilities are claimed first, so that there is one to put on the gear and others
             // for the module to list.
             for (const ItemNames id :
                  {AbilityPowerBoost, AbilityRicochet, AbilityDamageIncreaseLeftRight, AbilityLifesteal})
                 GetItemService()->Reward().Claim(id, 1, TransactionLocation::None);
             GetGearPerkService()->EquipPerkOnGear(RarestGear(), 0, AbilityRicochet);
             DeckPageWith<UpgradeScreen>().Open();
             const auto screen = Scenes::FindFirst<UpgradeScreen>();
             // The stop above shows AnyGear, so the screen is initialised again with the gear that
             // carries the ability.
             screen->Initialize(RarestGear(), [] {});
             screen->Modules()->ActivateModule(screen->Modules()->GetModule<AbilitiesModule>());
         }},
        DeckPageWith<GearLevelupScreen>(),
        DeckPageWith<GearRankupScreen>(),
        Window<GearUpgradePopup>([](auto& popup) { popup.Initialize(AnyGear(), {}, {}); }),
        {"RankupWithCards",
         [] {
             Popup::New<GearUpgradePopup>().OnOpen([](auto& popup) {
                 popup.Initialize(AnyGear(), {}, {});
                 // The module is switched only after the popup has received its gear.
                 popup.ActivateRankUpModule();
             });
         }},
        Window<GearPopup>([](auto& popup) {
            popup.Initialize(AnyGear(), GearPopup::CloseButton | GearPopup::Rankup | GearPopup::Levelup);
        }),
        Window<GxpPopup>(
            [](auto& popup) { popup.Initialize(*Assets::Load<RewardSO>("items/GxpCards/Common")); }),
        Upgrade<GearLevelupAnimationPopup>(),
        Upgrade<GearGxpLevelupAnimationPopup>(),
        Upgrade<GearRankupAnimationPopup>(),
        Window<GearLevelupPopup>([](auto& popup) { popup.Initialize(SomeUpgrade()); }),
        Window<GearRankupPopup>([](auto& popup) { popup.Initialize(SomeUpgrade()); }),
        Window<BreakGearPopup>([](auto& popup) { popup.Initialize(AnyGear(), {}); }),
        Window<SacrificePopup>([](auto& popup) {
            popup.SetMessage(Localization::GetTranslation("l_high_rank_gear_description"), {}, {});
        }),
        Window<CannotSacrificePopup>(),
        {"SkillPopup",
         [] {
             // The popup takes a skill button from the scene, so the skill page has to be open
             // before it.
             GetOpenMainMenu()->SimulateClickOnTab(TabId::Skill, true);
             Popup::New<SkillPopup>().OnOpen(
                 [](auto& popup) { popup.Initialize(*Scenes::FindFirst<SkillButtonController>(), {}); });
         }},
        Window<SkillTreeStatsTooltipPopup>(),
        Window<SkillTreeStatsTooltipPopupAlt>(),
        Window<UpgradeTooltipPopup>(),
        Window<UpgradeTooltipPopupGxp>(),
        Window<SkillTreeUpdatePopup>(),
    };
}

}  // namespace ombrik
