/*
 * Unlocks avatars and badges in the profile save. A notification of a new gear unlocks its avatar
 * at once. PostInitializeAsync checks the badges on each run and goes through the gears the player
 * already has until that sync is marked complete. Both ways to an avatar meet in Unlock.
 */
#include "lobby/profile/PlayerProfileService.h"

#include "framework/BaseGameContext.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "items/gears/GearService.h"
#include "persistence/PlayerLevel.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(PlayerProfileService, _gearService, _notificationService, _nakamaManager)

PlayerProfileService::PlayerProfileService()
    : Config(Assets::Load<PlayerProfileConfigSO>("profile/Config")) {}

Task<> PlayerProfileService::InitializeAsync() {
    // The exchange returns the old value, so a second call doesn't subscribe again.
    if (!std::exchange(_isInitialized, true)) {
        _notificationService->SubscribeGlobal(this, &PlayerProfileService::Happened);
    }
    return Task<>::Completed();
}

void PlayerProfileService::Happened(const NotificationEvent& event, NotificationEventData data) {
    if (&event == &NotificationMeta::NewGearUnlocked) Unlock(data.GetValue<int>("gearId"), false);
}

Task<> PlayerProfileService::PostInitializeAsync() {
    GiveBadges();
    const auto save = GetData<PlayerProfileSave>();
    const auto summons = GetData<SummonSave>();
    // Badges are given before this, as they need neither the sync nor the summons.
    if (!save || save->hasCompletedInitialSync || !summons) co_return;
    for (const int gear : summons->AlreadyClaimedItems) Unlock(gear, true);
    for (const auto& gear : _gearService->Inventory()) Unlock(static_cast<int>(gear->Id()), true);
    save->MarkInitialSyncComplete();
}

void PlayerProfileService::GiveBadges() const {
    const auto save = GetData<PlayerProfileSave>();
    if (!save) return;
    for (const auto& badge : Config->Badges) {
        // A badge with 0 wins is never given here. One with 10 comes when PlayerLevel() is 10 or
        // more.
        const bool isWon = badge->Wins > 0 && PlayerLevel() >= badge->Wins;
        if (isWon && !save->IsItemUnlocked(badge->GetId(), badge->Type))
            save->UnlockItem(badge->GetId(), badge->Type);
    }
}

void PlayerProfileService::Unlock(int gear, bool isSync) const {
    const auto save = GetData<PlayerProfileSave>();
    const auto avatar = Config->GetAvatarById(PlayerProfileItemSO::AvatarIdOf(static_cast<ItemNames>(gear)));
    // A gear without an avatar is passed over.
    if (!save || !avatar) return;
    save->UnlockItem(avatar->GetId(), avatar->Type);
    // Avatars that everybody has are no news, so the sync doesn't leave them marked as unseen.
    if (isSync && avatar->UnlockedByDefault) save->MarkAsSeen(avatar->GetId(), avatar->Type);
}

Ref<PlayerProfileService> GetPlayerProfileService() { return BaseGameContext::Get<PlayerProfileService>(); }

}  // namespace ombrik
