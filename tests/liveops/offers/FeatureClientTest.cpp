/*
 * Tests how the client turns the server's answer into active and invalid offers, and how a queue
 * shows them one by one. Small helpers assemble JSON answers, Start makes a client from one, and
 * the tests compare the IDs it reports. An answer that can't be read must leave the last good
 * offers in place, with or without a connection. Campaigns and chains keep their progress between
 * clients, so starting another client with a new answer plays the part of a restart after the
 * catalogue has changed.
 */
#include "liveops/offers/FeatureClient.h"

#include <random>

#include "liveops/offers/Campaign.h"
#include "liveops/offers/FeatureQueue.h"
#include "liveops/offers/FeatureSet.h"
#include "liveops/offers/FeaturesConfig.h"
#include "liveops/payments/NonConsumablesHelper.h"
#include "platform/content/Assets.h"
#include "platform/system/Device.h"
#include "tests/liveops/offers/Offers.h"

namespace ombrik::Tesker {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// A bare member without braces, since Answer puts it into the object. It maps the IDs used by
// rewards to the game's item names.
constexpr const char* ItemList =
    R"("items": [{"id": "coins", "name": "BlueCoins"}, {"id": "noads", "name": "NoAds"}])";

// A free offer; `more` contains further members.
std::string FreeOffer(const std::string& id, const std::string& more = R"("triggers": ["MainMenu"])") {
    // The further members stand between two commas, so they can't be empty and need no comma of
    // their own. In Answer it is the other way round: what is added there must begin with a comma.
    return R"({"type": "1PO", "id": ")" + id + R"(", "name": ")" + id + R"(", "price": {"type": "FREE"}, )" +
           more + R"(, "reward": {"hashId": "h", "items": [{"itemId": "coins", "quantity": 5}]}})";
}
std::string Answer(const std::string& offers, const std::string& more = "") {
    return std::string("{") + ItemList + R"(, "offers": [)" + offers + "]" + more + "}";
}

class FeatureClientTest : public OffersTest {};

// Each file is either broken, and then the offers of the answer before it must survive, or odd but
// valid, and then its own offers count.
TEST_F(FeatureClientTest, AnswersThatCantBeReadLeaveTheLastGoodOffers) {
    struct Case {
        std::string File;
        std::string Place;                     // the place that the log names; empty if the answer is valid
        std::vector<std::string> Active = {};  // if the answer is valid
    };
    const std::vector<std::string> last = {"last"};
    const std::vector<Case> cases = {
        {"NoJson", "NoJson.json: "},
        {"NoObject", "NoObject.json: "},
        {"CutOff", "CutOff.json: "},
        {"TooDeep", "TooDeep.json: "},
        {"UnknownPrice", "UnknownPrice.json: offers[1].price.type: Price Type BARTER unexpected."},
        {"UnknownFeature",
         "UnknownFeature.json: offers[0].Features[0].type: Feature Type LOTTERY unexpected."},
        {"NoType", "NoType.json: offers[0]: Missing type property"},
        {"TextForNumber", "TextForNumber.json: offers[0].multiplier: "},
        {"Ids", "", {"../x", "Journal", "TeskerLive_Global"}},
        {"Numbers", "", {"good"}},
        {"Chains", "", {"empty", "nulls", "unknownItem"}},
        {"Dates", "", {"forEver", "never"}},
    };
    // Some IDs in the files look like paths or like the name of this file. The checks at the end
    // make sure that storing such offers neither overwrites it nor creates a file outside their
    // folder.
    Files::Write("Journal.json", "the player's");
    for (const Case& each : cases) {
        SCOPED_TRACE(each.File);
        // Gives each case the same good answer to fall back on, so no case depends on what the one
        // before it left.
        Start(Answer(FreeOffer("last")));
        log.Clear();
        LocalGameServer::OffersFile = Assets::Folder() + "/../tests/liveops/offers/" + each.File + ".json";
        FeatureClient client;
        Finish(client.Initialize());
        const auto& expected = each.Place.empty() ? each.Active : last;
        EXPECT_EQ(Ids(client.GetActiveFeatures()), expected);
        EXPECT_TRUE(each.Place.empty() || log.Contains(LogLevel::Error, each.Place));
        client.Trigger("MainMenu");
        client.RefreshValidity();

        // Without a connection a new client has just the stored answer. It must give the same
        // offers, which shows that a bad answer was not stored over the good one.
        Device::SetInternetReachable(false);
        FeatureClient offline;
        Finish(offline.Initialize());
        EXPECT_EQ(Ids(offline.GetActiveFeatures()), expected);
        Device::SetInternetReachable(true);
    }
    // Ten million open brackets must be refused as unreadable without exhausting the stack. The
    // offers of the last case therefore remain.
    EXPECT_EQ(Ids(Start(std::string(10'000'000, '['))->GetActiveFeatures()), cases.back().Active);
    EXPECT_EQ(Files::Read("Journal.json"), "the player's");
    EXPECT_FALSE(Files::Exists("x.json"));
}

// Collects the value itself and then its parts, depth first. The pointers lead into the tree, so
// they hold until a container in it is changed.
void CollectParts(Json& json, std::vector<Json*>& parts) {
    parts.push_back(&json);
    if (json.IsArray()) {
        for (Json& element : json.AsArray()) CollectParts(element, parts);
    } else if (json.IsObject()) {
        for (auto& [name, member] : json.AsObject()) CollectParts(member, parts);
    }
}

TEST_F(FeatureClientTest, AnswersWithPartsInWrongPlacesDoNoHarm) {
    const Json catalogue = Json::Parse(Assets::ReadText("liveops/Offers.json"), {.AllowComments = true});
    // The fixed seed makes each run spoil the same places, so a failure can be repeated.
    std::mt19937 random(1);
    int readable = 0;
    for (int i = 0; i < 300; ++i) {
        Json answer = catalogue;
        std::vector<Json*> parts;
        CollectParts(answer, parts);
        // A copy, because the place that is overwritten may contain the part it comes from. Every
        // fifth round takes a number instead: 32 random bits shifted by at most 31 still fit into
        // a signed 64-bit integer.
        const Json other =
            i % 5 ? *parts[random() % parts.size()] : Json(std::int64_t(random()) << (random() % 32));
        *parts[random() % parts.size()] = other;
        const auto client = Start(answer.ToText());
        readable += client->HasConfiguration();
        for (const auto& feature : client->GetActiveFeatures()) {
            // The results don't matter here; these calls just have to get through whatever values
            // the damaged offer holds.
            feature->TryTrigger("", true);
            feature->GetContextParameters();
            if (const auto time = feature->GetCondition<TimeConditions>()) time->GetRemainingTime();
        }
        client->RefreshValidity();
        log.Clear();
    }
    // Guards the test itself: if nearly all answers were refused as a whole, the calls in the loop
    // would hardly be reached.
    EXPECT_GT(readable, 20);
}

TEST_F(FeatureClientTest, BeginsWithTheOffersThatComeWithTheGame) {
    Device::SetInternetReachable(false);
    FeatureClient client;
    // Remembered before Initialize, so the check below can tell that the shipped offers count as a
    // new version.
    const int asked = client.Version();
    Finish(client.Initialize());
    EXPECT_NE(client.Version(), asked) << "after a slow answer the old badges would stay, and open nothing";
    // Everything in the catalogue is valid, and gives items that the game has.
    EXPECT_THAT(Ids(client.GetInvalidFeatures()), IsEmpty());
    EXPECT_GE(client.GetActiveFeatures().size(), 12u);
    client.RefreshValidity();
    EXPECT_THAT(log.Messages(LogLevel::Error), IsEmpty());
}

TEST_F(FeatureClientTest, FindsWhatIsWrongWithSingleOffers) {
    // Five offers with different flaws. An unknown member such as isChain just earns a warning; a
    // missing trigger or an unknown campaign makes an offer invalid from the start.
    const auto client = Start(Answer(
        FreeOffer("good", R"("triggers": ["MainMenu"], "isChain": true)") + "," +
            FreeOffer("untriggered", R"("triggers": [])") + "," +
            FreeOffer("lost", R"("triggers": ["a"], "campaign": "Nowhere")") + "," +
            R"({"type": "1PO", "id": "dust", "triggers": ["a"], "price": {"type": "FREE"}, "reward": {"items": [{"itemId": "dust"}]}},
               {"type": "1PO", "id": "unlock", "name": "Unlock", "triggers": ["a"], "price": {"type": "FREE"},
                "reward": {"items": [{"itemId": "noads", "quantity": 1}]}})",
        R"(, "nonConsumableProductToItems": {"android": {"p1": ["NoAds", "Speed"], "p2": ["NoAds"]}})"));
    EXPECT_THAT(Ids(client->GetActiveFeatures()), ElementsAre("good", "dust", "unlock"));
    EXPECT_THAT(Ids(client->GetInvalidFeatures()), ElementsAre("untriggered", "lost"));
    EXPECT_TRUE(log.Contains(LogLevel::Warning, "offers[0].isChain: "));
    EXPECT_TRUE(log.Contains(LogLevel::Warning, "\"untriggered\" is no offer"));
    EXPECT_TRUE(log.Contains(LogLevel::Warning, "TeskerLive: Campaign Nowhere not found for feature lost"));
    EXPECT_THAT(client->GetNonConsumableSkusByItemName("NoAds"), ElementsAre("p1", "p2"));

    bool isOwned = false;
    NonConsumablesHelper::Initialize([&](auto&, int) { return isOwned; });
    // The offer for "dust", an item that the list doesn't contain, drops out at this check and not
    // when the answer is read.
    client->RefreshValidity();
    EXPECT_THAT(Ids(client->GetActiveFeatures()), ElementsAre("good", "unlock"));
    const int version = client->Version();
    isOwned = true;
    client->RefreshValidity();
    // A repeated check must not list an offer twice: untriggered, lost, dust and unlock make 4.
    client->RefreshValidity();
    EXPECT_THAT(Ids(client->GetActiveFeatures()), ElementsAre("good"));
    EXPECT_EQ(client->GetInvalidFeatures().size(), 4u);
    EXPECT_NE(client->Version(), version);

    client->CustomFeatureValidation.Add([](auto) { return false; });
    client->ValidateFeatures();
    EXPECT_THAT(client->GetActiveFeatures(), IsEmpty());
}

TEST_F(FeatureClientTest, ShowsOneOfferAfterTheOther) {
    const auto client = Start(Answer(FreeOffer("a") + "," + FreeOffer("b", R"("triggers": ["MAINMENU"])") +
                                     "," + FreeOffer("c") + "," + FreeOffer("d", R"("triggers": ["Shop"])")));
    std::vector<std::string> shown;
    FeatureQueue queue;
    queue.Initialize(client->GetActiveFeatures(), [&](auto& feature) { shown.push_back(feature->Id); });
    // Triggers match without regard to case, so a, b and c all respond. The first is shown, the
    // others queue, and d waits for its own trigger.
    client->Trigger("mainMenu");
    EXPECT_THAT(shown, ElementsAre("a"));
    EXPECT_EQ(client->GetFeatureById("a")->Status(), FeatureStatus::Shown);
    EXPECT_EQ(client->GetFeatureById("b")->Status(), FeatureStatus::InQueue);

    // An offer that becomes invalid while it waits isn't shown, since its end wouldn't be reported.
    const auto c = client->GetFeatureById("c");
    client->CustomFeatureValidation.Add([](auto feature) { return feature->Id != "b"; });
    // The new rule rejects b while it is waiting, so the queue passes over it and c comes next.
    client->ValidateFeatures();
    EXPECT_THAT(shown, ElementsAre("a", "c"));
    c->SetStatus(FeatureStatus::Closed);
    client->Trigger("Shop");
    EXPECT_THAT(shown, ElementsAre("a", "c", "d"));
}

// The steps have no IDs of their own. They get them from title and position, so the second becomes
// "Step1".
constexpr const char* ChainTemplate =
    R"({"type": "NPO", "id": "%s", "campaign": "Chains", "triggers": ["MainMenu"], "isChained": true,
    "offerConditions": {"cooldownAfterPurchaseInHours": 24, "endDate": "2025-06-10T00:00:00Z"}, "Features": [
    {"type": "1PO", "title": "Step", "price": {"type": "FREE"}, "reward": {"hashId": "h", "items": [{"itemId": "coins", "quantity": 5}]}},
    {"type": "1PO", "title": "Step", "price": {"type": "FREE"}, "reward": {"hashId": "h", "items": [{"itemId": "coins", "quantity": 5}]}}]})";
// Replaces the two characters of the placeholder directly; the template is not used as a format
// string.
std::string Chain(const std::string& id) {
    return std::string(ChainTemplate).replace(std::string(ChainTemplate).find("%s"), 2, id);
}

TEST_F(FeatureClientTest, ACampaignKeepsTheChainThatHasBegun) {
    const auto answer = [](const std::string& id) {
        return Answer(Chain(id),
                      R"(, "campaigns": [{"id": "c", "name": "Chains", "offerIds": [")" + id + R"("]}])");
    };
    auto client = Start(answer("old"));
    auto old = std::dynamic_pointer_cast<NPO>(client->GetFeatureById("old"));
    ASSERT_TRUE(old);
    EXPECT_EQ(old->CampaignId, "c");
    EXPECT_EQ(old->Features[1]->Id, "Step1");
    // One of two steps is done, so the chain has begun. That is what makes the campaign hold on to
    // it when the next answer offers just "new".
    old->SetStatus(FeatureSetStatus::SubFeaturePurchaseSuccess);

    client = Start(answer("new"));
    EXPECT_THAT(Ids(client->GetActiveFeatures()), ElementsAre("old"));
    old = std::dynamic_pointer_cast<NPO>(client->GetFeatureById("old"));
    EXPECT_EQ(old->CurrentStep, 1);

    // The campaign pauses when the offer is complete, even after a restart. Then comes the new offer.
    old->SetStatus(FeatureSetStatus::SubFeaturePurchaseSuccess);
    client = Start(answer("new"));
    EXPECT_THAT(Ids(client->GetActiveFeatures()), ElementsAre("new"));
    EXPECT_FALSE(client->GetCampaigns()[0]->CanUse());
    // The campaign takes its pause of 24 hours from the chain's cooldown after a purchase.
    now = now + TimeSpan::FromHours(24);
    EXPECT_TRUE(client->GetCampaigns()[0]->CanUse());

    // An offer that has ended doesn't block others.
    client->GetFeatureById("new")->SetStatus(FeatureSetStatus::SubFeaturePurchaseSuccess);
    now = now + TimeSpan::FromDays(10);
    EXPECT_THAT(Ids(Start(answer("old"))->GetActiveFeatures()), ElementsAre("old"));
}

TEST_F(FeatureClientTest, ACampaignTakesOneKindOfOffers) {
    // The first listed offer sets the campaign's kind, here a single offer, so the chain is
    // refused with a warning. The third names the campaign, but the campaign's own list doesn't
    // contain it, so it is not active either.
    const auto client =
        Start(Answer(FreeOffer("a", R"("triggers": ["a"], "campaign": "Mixed")") + "," +
                         std::string(Chain("chain")).replace(Chain("chain").find("Chains"), 6, "Mixed") +
                         "," + FreeOffer("unlisted", R"("triggers": ["a"], "campaign": "Mixed")"),
                     R"(, "campaigns": [{"id": "c", "name": "Mixed", "offerIds": ["a", "chain"]}])"));
    EXPECT_THAT(Ids(client->GetActiveFeatures()), ElementsAre("a"));
    EXPECT_THAT(log.Messages(LogLevel::Warning),
                testing::Contains(HasSubstr("For campaign Mixed, it should be ombrik::Tesker::Offer")));
}

}  // namespace
}  // namespace ombrik::Tesker
