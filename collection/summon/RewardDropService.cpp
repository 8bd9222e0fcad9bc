#include "collection/summon/RewardDropService.h"

#include "framework/BaseGameContext.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(RewardDropService)

Task<> RewardDropService::InitializeAsync() {
    if (_isInitialized) co_return;
    // Loads all in one frame: with a frame for each, this would take a tenth of the game's start.
    const auto load = [](const char* rarity) {
        const std::string path = std::string("Features/Summon/6.0Drops") + rarity;
        return Assets::Exists(path) ? Assets::Load<RewardSO>(path) : nullptr;
    };
    CommonDrop = load("Common");
    UncommonDrop = load("Uncommon");
    RareDrop = load("Rare");
    EpicDrop = load("Epic");
    LegendaryDrop = load("Legendary");
    _isInitialized = true;
}

Ref<RewardDropService> GetRewardDropService() { return BaseGameContext::Get<RewardDropService>(); }

}  // namespace ombrik
