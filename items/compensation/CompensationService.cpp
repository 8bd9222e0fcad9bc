/*
 * Works out a one-time gift of gems from saved packs and gear counts, pays it through the item
 * service and lets the icons fly. The UserCompensated flag in RollbackSave guards it: Compensate
 * sets and saves the flag before it claims, so a second call does nothing.
 */
#include "items/compensation/CompensationService.h"

#include <algorithm>

#include "common/names/ItemNames.h"
#include "framework/screens/UIManager.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/rewards/RewardSystem.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

namespace {

constexpr const char* undeadPackId = "300de2c53d0aa7c479f8e42e747988c5";
constexpr const char* plantPackId = "4dd61bfbc8f7e3243b93e1fab333085f";
constexpr const char* TotalGearsSuffix = "_TotalGears";
constexpr double MostIcons = 25;

}  // namespace

bool CompensationService::CanCompensate() { return !GetData<RollbackSave>()->UserCompensated; }

double CompensationService::GetCompensationAmount() {
    // One unlocked pack and 10 counted gears make 300 + 750 + 10 * 2 = 1070.
    double amount = WelcomeAmount;
    const auto& packs = GetData<PacksSave>()->Packs;
    for (const char* id : {undeadPackId, plantPackId}) {
        const auto pack = packs.find(id);
        // A pack that is missing from the save counts like a locked one.
        if (pack != packs.end() && pack->second.IsUnlocked) amount += PackCompensation;
    }
    for (const auto& [key, count] : GetData<GearData>()->GearInts) {
        // GearInts holds other counters too; only keys that contain the suffix count.
        if (key.find(TotalGearsSuffix) != key.npos) amount += static_cast<double>(count) * GemsPerMiniGear;
    }
    return amount;
}

void CompensationService::Compensate(Ref<SceneObject> target) {
    if (!CanCompensate()) return;
    const auto save = GetData<RollbackSave>();
    save->UserCompensated = true;  // set before listeners are told of the gems
    save->Save();
    // Has to come before Claim changes the amount of gems.
    GetWallet()->PrepareAnimate(ItemNames::Diamonds);
    const auto rewards = GetItemService()->Reward().Claim(ItemNames::Diamonds, GetCompensationAmount(),
                                                          TransactionLocation::VersionConversion);

    const Vec3 origin = target ? target->Position() : UIManager::ScreenCenter;
    for (const RewardData& reward : rewards) {
        // Limits the icons, not the gift: 1070 gems fly as 25 icons, 10 gems as 10.
        const int icons = static_cast<int>(std::min(reward.Amount, MostIcons));
        reward.Item->Animate(icons, Vec2::Of(origin));
    }
}

}  // namespace ombrik
