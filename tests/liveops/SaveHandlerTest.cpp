/*
 * Tests how saves of live features are created, typed, cleaned up and paid out. Saves lie in one
 * dictionary under each definition's DictionaryID. Cleanup removes those whose feature is over,
 * provided the save permits it, and pays what they owe.
 */
#include "liveops/SaveHandler.h"

#include "common/names/ItemNames.h"
#include "framework/Realtime.h"
#include "items/currencies/CurrencyService.h"
#include "liveops/LiveFeatureSave.h"
#include "persistence/session/NakamaManager.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

class OwingSave : public LiveFeatureSave {
public:
    std::vector<PendingReward> GetPendingRewards() const override { return {{ItemNames::Diamonds, 5, 0}}; }
    TransactionLocation Location() const override { return TransactionLocation::ChainedOffer; }
    bool CanTerminate(DateTime) const override { return MayEnd; }

    bool MayEnd = true;
};
// Derived from OwingSave, so a stored OwingSave isn't one of these, and asking for it yields null.
class OtherSave : public OwingSave {};

using SaveHandlerTest = GameTest;

TEST_F(SaveHandlerTest, EndsWhatIsOverAndPaysWhatItOwes) {
    const DateTime day = Realtime::UtcNow().Date();
    const LiveFeatureDefinition over("a|b", day - TimeSpan::FromDays(1) + TimeSpan::FromSeconds(30));
    const LiveFeatureDefinition next("a|b", day + TimeSpan::FromDays(2));
    const LiveFeatureDefinition waiting("waiting", day - TimeSpan::FromDays(2));
    EXPECT_EQ(over, LiveFeatureDefinition("a|b", day - TimeSpan::FromDays(1)));  // whole minutes
    GetData<LiveOpsSave>()->LiveFeatureSaves[next.DictionaryID] = {};            // a damaged one begins anew
    for (const auto& feature : {over, next, waiting})
        ASSERT_TRUE(SaveHandler::GetOrCreateOfferSave<OwingSave>(feature));
    EXPECT_FALSE(SaveHandler::GetOrCreateOfferSave<OtherSave>(next));
    // This feature ended two days ago, but its save now refuses to end, so cleanup must neither
    // remove nor pay it.
    SaveHandler::UpdateLiveSave<OwingSave>(waiting, [](OwingSave& save) { save.MayEnd = false; });
    auto& saves = GetData<LiveOpsSave>()->LiveFeatureSaves;
    for (const auto* key : {"season-1", "broken|key"}) saves[key].Known = std::make_shared<OwingSave>();

    const double before = GetWallet()->GetAmount(ItemNames::Diamonds);
    SaveHandler::CleanupSave();
    // The second run must not pay again: of the three features just "over" may end, hence 5
    // diamonds in total.
    SaveHandler::CleanupSave();
    EXPECT_EQ(GetWallet()->GetAmount(ItemNames::Diamonds), before + 5);
    std::vector<std::string> left;
    // The keys come in order of insertion; "next" leads because it was entered before the loop.
    for (const auto& [key, save] : saves) left.push_back(key);
    EXPECT_EQ(left,
              (std::vector<std::string>{next.DictionaryID, waiting.DictionaryID, "season-1", "broken|key"}));
    EXPECT_TRUE(log.Contains(LogLevel::Error, "\"broken|key\", which has no date"));

    // The save is gone, so the missing callback is not reached.
    SaveHandler::UpdateLiveSave<OwingSave>(over, nullptr);
    EXPECT_TRUE(log.Contains(LogLevel::Error,
                             "Trying to update a save for " + over.DictionaryID + " that doesn't exist."));
}

}  // namespace
}  // namespace ombrik
