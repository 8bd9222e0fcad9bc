/*
 * Adds the debug options for interstitials and RV placements to a table that the caller owns.
 * Building the table changes no setting: the lambdas run later, when an option is shown, changed
 * or pressed, and fetch the services and records at that moment. The switches write to
 * Preferences, while the buttons also change saved records or call the services.
 */
#include "commerce/ads/FullScreenInterstitialService.h"
#include "commerce/ads/RvPlacementService.h"
#include "debug/options/OptionTable.h"
#include "persistence/records/AdSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Format.h"
#include "platform/system/Preferences.h"
#include "sdk_bridge/Analytics.h"

namespace ombrik {

namespace {

constexpr const char* PurchaseCheck = "disable_previous_purchase_check";
constexpr const char* LosesAnswers = "cheat_callback_fail";

void AddInterstitials(OptionTable& table) {
    using Constants = FullScreenInterstitialService::Constants;
    table.In("Interstitial");
    table.Value<double>("InstallAgeHours",
                        [] { return GetFullScreenInterstitialService()->InstallAgeHours(); });
    // Field returns the shared value and not the table, so InSteps needs its own statement. It
    // applies to this field because that is the option added last.
    const auto more = table.Field<int>("IncreaseInstallAgeHours", 0);
    table.InSteps(1);
    table.Button("ApplyIncreasedInstallAgeHours", [more] {
        if (*more < 1) return Log::Warning("IncreaseInstallAgeHours has to be 1 or more.");
        // The age counts from the first launch, so moving that date back adds hours: with 5
        // entered, a launch at 12:00 becomes 07:00. If no date is stored, the hours are taken off
        // the current time.
        const auto launch = AnalyticsStorageHelper::GetFirstAppLaunchDate().value_or(Clock::UtcNow());
        AnalyticsStorageHelper::SaveFirstAppLaunchDate(launch - TimeSpan::FromHours(*more));
    });
    table.Button("ResetInstallAgeHours", [] { AnalyticsStorageHelper::SaveFirstAppLaunchDate(); });

    // Gathers one action per trigger switch. ResetAll copies this list when it is added, so it has
    // to come after the loop that fills it.
    std::vector<std::function<void()>> reset;
    for (const auto& [member, key] : {std::pair("TriggerPreStore", Constants::TRIGGER_PRE_STORE),
                                      {"TriggerPostStore", Constants::TRIGGER_POST_STORE},
                                      {"TriggerEndMatch", Constants::TRIGGER_END_MATCH},
                                      {"TriggerExitGame", Constants::TRIGGER_EXIT_GAME},
                                      {"TriggerQuestClaim", Constants::TRIGGER_QUEST_CLAIM}}) {
        const auto store = [key](bool isOn) {
            Log::Information(Format("{0} is now {1}", key, isOn));
            Preferences::SetInt(key, isOn);
        };
        const auto field = table.Field<bool>(member, true, store);
        // Writing through the pointer doesn't run the field's callback. Without the call to store,
        // the panel would show true while Preferences kept a 0.
        reset.emplace_back([field, store] { store(*field = true); });
    }
    table.Field<bool>("EnableCallbackFail", false,
                      [](bool isOn) { Preferences::SetInt(LosesAnswers, isOn); });

    table.Button("ResetPurchasedNoAdsFlag", [] {
        const auto save = GetData<FullScreenInterstitialSaveData>();
        save->NoAdsPurchased = false;
        save->Save();
    });
    // Despite its name, 1 in this preference switches the check on.
    table.Button("DisableCheckForPreviousPurchases", [] { Preferences::SetInt(PurchaseCheck, 0); });
    table.Button("EnableCheckForPreviousPurchases", [] { Preferences::SetInt(PurchaseCheck, 1); });
    table.Button("ResetAll", [reset] {
        Preferences::Delete(LosesAnswers);
        for (const auto& trigger : reset) trigger();
        Preferences::Delete(PurchaseCheck);
        Preferences::Flush();
    });
    // The flag has the opposite sense of the button: being free of ads is what disables them.
    table.Button("DisableInterstitials", [] { GetFullScreenInterstitialService()->SetAdFree(true); });
    table.Button("EnableInterstitials", [] { GetFullScreenInterstitialService()->SetAdFree(false); });
}

}  // namespace

void AddAdOptions(OptionTable& table) {
    AddInterstitials(table);
    table.In("RV Placement").Button("ResetAllPlacement", [] { GetRvPlacementService()->ResetAllData(); });
    for (const auto& [member, placement] :
         {std::pair("ResetDailyChestPlacement", "chest_upgrade_chip"),
          {"ResetConsecutiveLossPlacement", "consecutive_loss"},
          {"ResetDailyQuestPlacement", "quest_completion_daily"},
          {"ResetWeeklyQuestPlacement", "quest_completion_weekly"},
          {"ResetIapSmallPackBlueCoinsPlacement", "small_pack_blue_coins"},
          {"ResetIapSmallPackGreenCoinsPlacement", "small_pack_green_coins"}})
        table.Button(member, [placement] { GetRvPlacementService()->ResetPlacementData(placement); });
    // Has a button of its own because the freebie timer is reset together with the placement's
    // data.
    table.Button("ResetRotatingDailyPlacement", [] {
        GetRvPlacementService()->ResetPlacementData(RvPlacementService::PLACEMENT_ROTATING_DAILY_KEY);
        GetRvPlacementService()->ResetRandomFreebieTimer();
    });
}

}  // namespace ombrik
