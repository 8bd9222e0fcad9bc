#pragma once

#include "framework/IService.h"
#include "framework/Inject.h"
#include "lobby/profile/PlayerProfileConfigSO.h"

namespace ombrik {

class GearService;
class NakamaManager;
class NotificationEvent;
class NotificationEventData;
class NotificationService;

// Gives players the avatar of each gear that they get for the first time, and badges for the levels that they have won.
class PlayerProfileService : public Service, public IPostInitialization, public ISceneAwareServiceAsync {
    DESCRIBED_CLASS(PlayerProfileService, Service)

public:
    PlayerProfileService();
    Task<> InitializeAsync() override;
    // Gives badges and, once for each account, the avatars of the gears that it had before there were avatars.
    Task<> PostInitializeAsync() override;
    Task<> OnSceneUnloadedAsync(std::string) override { return Task<>::Completed(); }
    // Each run ends with a new scene.
    Task<> OnBeforeSceneLoadAsync(std::string) override { return PostInitializeAsync(); }

    Ref<PlayerProfileConfigSO> Config;

private:
    void Happened(const NotificationEvent& event, NotificationEventData data);
    void Unlock(int gear, bool isSync) const;
    void GiveBadges() const;

    Inject<GearService> _gearService;
    Inject<NotificationService> _notificationService;
    Inject<NakamaManager> _nakamaManager;
};

Ref<PlayerProfileService> GetPlayerProfileService();

}  // namespace ombrik
