/*
 * Stamps the date of the last connection and gives a one-time present of diamonds. The date is set
 * when the service starts and again before scene loads, so it follows the player through a
 * session. The present depends on a claimed flag and the chapter, both kept in the saved game
 * parameters.
 */
#include "items/ContextVariables.h"

#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/screens/UIManager.h"
#include "items/ItemService.h"
#include "items/flight/FlyingCurrencyService.h"
#include "items/rewards/RewardSystem.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "platform/scene/Engine.h"

namespace ombrik {

DESCRIBE(ContextVariables, _itemService, _nakamaManager)

Task<> ContextVariables::InitializeAsync() {
    if (_isInitialized) return Task<>::Completed();
    GetData<LastConnectionSave>()->SetLastConnectionDate();
    return Service::InitializeAsync();
}

Task<> ContextVariables::OnBeforeSceneLoadAsync(std::string sceneName) {
    // During shutdown the save is left as it is.
    if (!Engine::IsQuitting()) GetData<LastConnectionSave>()->SetLastConnectionDate();
    return Task<>::Completed();
}

bool ContextVariables::ApplyDiscordRewards(std::function<void()> onBurstEnded) {
    const auto params = GetData<GameParams>();
    if (params->DiscordFreeCurrencyClaimed || params->Chapter() < 2) return false;
    constexpr int gems = 10;
    // The flag is set before the claim, so a second call returns false even if it comes while the
    // claim is still running.
    params->DiscordFreeCurrencyClaimed = true;
    params->Save();
    _itemService->Reward().Claim(ItemNames::Diamonds, gems, TransactionLocation::Freebies);
    // The diamonds are granted by now and the flight only shows them. Without a flight service the
    // result is still true, but onBurstEnded isn't called here.
    if (const auto flight = FlyingCurrencyService::Instance()) {
        flight->BurstCurrency(gems, Vec2::Of(UIManager::ScreenCenter), ItemNames::Diamonds, {},
                              std::move(onBurstEnded));
    }
    return true;
}

Ref<ContextVariables> GetContextVariables() { return BaseGameContext::Get<ContextVariables>(); }

}  // namespace ombrik
