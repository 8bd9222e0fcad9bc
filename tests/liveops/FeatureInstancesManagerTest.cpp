#include "liveops/FeatureInstancesManager.h"

#include "commerce/offers/LiveFeatureSave.h"
#include "items/currencies/CurrencyService.h"
#include "persistence/session/NakamaManager.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

class SeasonSave : public LiveFeatureSave {
public:
    std::vector<PendingReward> GetPendingRewards() const override { return {{ItemNames::Diamonds, 5, 0}}; }
    TransactionLocation Location() const override { return TransactionLocation::ChapterReward; }
};

using FeatureInstancesManagerTest = GameTest;

TEST_F(FeatureInstancesManagerTest, ForgetsAFeatureThatHasEndedAndPaidWhatItOwed) {
    const auto manager = NakamaManager::Instance()->FeatureInstancesManager();
    const auto& features = manager->GetLiveFeaturesDefinitions();
    manager->FetchActiveLiveFeaturesAsync();
    ASSERT_TRUE(StepUntil([&] { return !features.empty(); }));

    const LiveFeatureDefinition first = features.front();
    const std::size_t count = features.size();
    SaveHandler::TerminateLiveFeature(first);  // nothing was saved of it
    EXPECT_EQ(features.size(), count);
    GetData<LiveOpsSave>()->LiveFeatureSaves[first.DictionaryID].Known = std::make_shared<SeasonSave>();
    SaveHandler::TerminateLiveFeature(first);
    SaveHandler::TerminateLiveFeature(first);
    EXPECT_EQ(GetWallet()->GetAmount(ItemNames::Diamonds), 5);
    EXPECT_EQ(features.size(), count - 1);
}

}  // namespace
}  // namespace ombrik
