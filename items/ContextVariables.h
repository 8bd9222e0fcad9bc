#pragma once

#include <functional>
#include <set>

#include "common/names/OfferType.h"
#include "framework/IService.h"
#include "framework/Inject.h"
#include "framework/notifications/NotificationEvent.h"

namespace ombrik {

class ItemService;
class NakamaManager;

// Values that live as long as the program runs.
class ContextVariables : public Service, public ISceneAwareServiceAsync {
    DESCRIBED_CLASS(ContextVariables, Service)

public:
    static constexpr float OFFSET_PER_FIGHT = 15;  // between the structures of two fights
    static inline const NotificationEvent MAIN_MENU_SEQUENCE_COMPLETED{"MainMenuSequenceCompleted"};
    static inline const NotificationEvent DISCORD_BUTTON_CLICKED{"DiscordButtonClicked"};
    static inline const NotificationEvent MAIN_MENU_FIGHT_BUTTON_CLICKED{"MainMenuFightButtonClicked"};

    Task<> InitializeAsync() override;
    Task<> OnSceneUnloadedAsync(std::string sceneName) override { return Task<>::Completed(); }
    Task<> OnBeforeSceneLoadAsync(std::string sceneName) override;

    // Gives the reward for visiting the community, only once. False if there is none, or if it was given already.
    bool ApplyDiscordRewards(std::function<void()> onBurstEnded);

    std::set<OfferType> ShownOffers;
    bool HasOfferOpenedByItself = false;

private:
    Inject<ItemService> _itemService;
    Inject<NakamaManager> _nakamaManager;
};

Ref<ContextVariables> GetContextVariables();

}  // namespace ombrik
