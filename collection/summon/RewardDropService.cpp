#include "collection/summon/RewardDropService.h"

#include "framework/BaseGameContext.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(RewardDropService)

Task<> RewardDropService::InitializeAsync() {
    if (_isInitialized) co_return;
    const auto load = [](const char* rarity) {
        return Assets::LoadAsync<RewardSO>(std::string("Features/Summon/6.0Drops") + rarity);
    };
    CommonDrop = co_await load("Common");
    UncommonDrop = co_await load("Uncommon");
    RareDrop = co_await load("Rare");
    EpicDrop = co_await load("Epic");
    LegendaryDrop = co_await load("Legendary");
    _isInitialized = true;
}

Ref<RewardDropService> GetRewardDropService() { return BaseGameContext::Get<RewardDropService>(); }

}  // namespace ombrik
