/*
 * Buys through the package's own bridge, inventory and store manager and checks what the player
 * owns, also after a simulated restart. A price in gems is paid and rewarded within Start, while a
 * store price stays pending in the receipts file until OnPurchaseComplete names the product and
 * the store's transaction id. The tests centre on one rule: a paid price brings its goods once,
 * wherever the game is interrupted and however often the store repeats itself.
 */
#include <gmock/gmock.h>

#include <filesystem>

#include "liveops/payments/InventorySystem.h"
#include "liveops/payments/TeskerLiveBridge.h"
#include "liveops/payments/TeskerLivePurchaseManager.h"
#include "liveops/payments/TransactionRegistry.h"
#include "platform/core/Log.h"
#include "platform/scene/Engine.h"
#include "platform/system/Files.h"
#include "platform/system/Preferences.h"

namespace ombrik::Tesker {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

constexpr const char* Receipts = "liveops/teskerlive_local_transactions.json";

Reward Goods(const std::string& name, int quantity) {
    const auto item = std::make_shared<Item>();
    item->Id = item->Name = name;
    Reward reward;
    reward.Items = {{.ItemId = name, .Quantity = quantity, .Item = item}};
    return reward;
}

std::shared_ptr<IPrice> Store(const std::string& product) {
    const auto price = std::make_shared<RealCurrencyPrice>();
    price->ProductId = product;
    return price;
}

std::shared_ptr<IPrice> Gems(int amount) {
    const auto price = std::make_shared<VirtualCurrencyPrice>();
    price->CurrencyType = "gems";
    price->Amount = amount;
    return price;
}

// Pays with the package's own inventory.
class TransactionTest : public testing::Test {
protected:
    TransactionTest() { Restart(); }
    ~TransactionTest() override { Engine::Reset(); }

    // As if the game was killed and started again.
    void Restart() {
        Engine::Reset();
        // Takes the preferences from the data folder again, which also lets a test switch to
        // another folder before it restarts.
        Preferences::Reload();
        PurchaseFactory::CurrencyAvailability = [this](auto& name, int amount) {
            return bridge.HasItemQuantity(name, amount);
        };
        PurchaseFactory::CurrencyDebit = [this](auto& name, int amount) {
            bridge.CurrencyDebit(name, amount);
        };
        Link();
        store = std::make_unique<TeskerLivePurchaseManager>();
    }
    // Kept apart from Restart so that a test can set up the registry again while the rest stays in
    // memory. The second callback decides whether goods can be given at all, before a price is
    // taken.
    void Link() {
        TransactionRegistry::Initialize(
            [this](auto& transaction) { return bridge.RewardingMethod(transaction); },
            [this](auto& transaction) { return bridge.CanReward(transaction); });
    }
    // The result is that of the moment after Start: for a store price false means that it is still
    // pending, not that it failed.
    static bool Buy(std::shared_ptr<IPrice> price, const Reward& reward) {
        const auto transaction = std::make_shared<Transaction>("offer", std::move(price), reward);
        TransactionRegistry::Start(transaction);
        return transaction->IsSuccess();
    }
    bool StoreSells(const std::string& product, const std::string& id) {
        ProductReceivedInfo info;
        info.ProductId = product;
        info.TransactionID = id;
        return store->OnPurchaseComplete(info);
    }

    TeskerLiveBridge bridge;
    std::unique_ptr<TeskerLivePurchaseManager> store;
    LogCapture log;
};

TEST_F(TransactionTest, WhatIsPaidIsGivenInTheSameCall) {
    InventorySystem::AddItem("gems", 10);
    EXPECT_TRUE(Buy(Gems(4), Goods("coins", 100)));
    // 6 gems are left of 10, so a price of 7 is refused and the later amounts show the first
    // purchase alone.
    EXPECT_FALSE(Buy(Gems(7), Goods("coins", 100)));
    Restart();
    EXPECT_EQ(InventorySystem::GetItemAmount("gems"), 6);
    EXPECT_EQ(InventorySystem::GetItemAmount("coins"), 100);
    // A finished transaction can't be found any more, but its receipt with the price stays in the
    // file.
    EXPECT_EQ(TransactionRegistry::GetTransactionByPurchaseId("offer"), nullptr);
    EXPECT_THAT(*Files::Read(Receipts),
                HasSubstr(R"("price":{"currencyType":"gems","amount":4,"type":"VIRTUAL_CURRENCY"})"));
}

TEST_F(TransactionTest, NothingIsTakenForWhatCannotBeGiven) {
    InventorySystem::AddItem("gems", 10);
    Preferences::SetText("Language", "EN");
    // Amounts are kept in Preferences under the name of the item. "Language" would overwrite a
    // setting, "InventoryKeys" the list of items itself, and the comma in "a,b" separates the
    // names in that list.
    for (const char* name : {"Language", "a,b", "InventoryKeys"})
        EXPECT_FALSE(Buy(Gems(4), Goods(name, 1))) << name;
    Reward unknown;
    // No Item is attached to the id, so there is nothing the goods could be booked under.
    unknown.Items = {{.ItemId = "ghost", .Quantity = 1}};
    EXPECT_FALSE(Buy(Gems(4), unknown));
    EXPECT_TRUE(log.Contains(LogLevel::Error, "Invalid or unnamed item ghost"));
    EXPECT_EQ(InventorySystem::GetItemAmount("gems"), 10);
    EXPECT_EQ(Preferences::GetText("Language"), "EN");
}

TEST_F(TransactionTest, AStorePurchaseIsGivenOnceWheneverTheStoreAnswers) {
    EXPECT_FALSE(Buy(Store("pack"), Goods("coins", 100)));
    // The receipts as they were while the purchase was pending, to be put back further down.
    const std::string pending = *Files::Read(Receipts);
    Restart();
    EXPECT_TRUE(StoreSells("pack", "T1"));
    EXPECT_EQ(InventorySystem::GetItemAmount("coins"), 100);
    // A repeated id is confirmed but adds nothing; a second gift would show in the amount at the
    // end.
    EXPECT_TRUE(StoreSells("pack", "T1"));

    // As if the game was killed after the goods were saved, but before the receipt was archived: the store
    // repeats the purchase.
    Files::Write(Receipts, pending);
    // Of the first delivery just the uuid in the list of rewarded transactions is left. That must
    // be enough to confirm the purchase without giving the coins again.
    Preferences::SetText("TeskerLive.HandledPurchases", "");
    const auto receipt = Json::Parse(pending).At("pendingTransactions").AsArray().at(0).At("uuid").AsString();
    Preferences::SetText("TeskerLive.RewardedTransactions", receipt);
    // Restart reads the preferences from the disk, so these changes have to be written first.
    Preferences::Flush();
    Restart();
    EXPECT_TRUE(StoreSells("pack", "T1"));
    EXPECT_EQ(InventorySystem::GetItemAmount("coins"), 100);
    // A new id is a new purchase, and no pending transaction is left for it.
    EXPECT_FALSE(StoreSells("pack", "T2"));
}

// Keeps the state of the disk before each write of a call, for a game that is killed at that moment.
class Moments {
public:
    Moments(const std::string& name, const std::function<void()>& call) {
        Files::Observe([=, this](const Files::Path&) {
            // The name is appended to the folder's own path, so copies lie beside it. Inside it,
            // the next recursive copy would take them along.
            const Files::Path copy = _home.string() + name + std::to_string(_copies.size());
            std::filesystem::copy(_home, copy, std::filesystem::copy_options::recursive);
            _copies.push_back(copy);
        });
        call();
        // Ends the watch before the test restarts from the copies, whose own writes are not to be
        // recorded.
        Files::Observe(nullptr);
    }
    ~Moments() {
        // The test leaves the data folder set to one of the copies, so it is put back before they
        // are deleted.
        Files::SetDataFolder(_home);
        for (const auto& copy : _copies) std::filesystem::remove_all(copy);
    }
    const std::vector<Files::Path>& Copies() const { return _copies; }

private:
    const Files::Path _home = Files::DataFolder();
    std::vector<Files::Path> _copies;
};

TEST_F(TransactionTest, KilledAtAnyMomentThePlayerHasThePriceOrTheGoods) {
    InventorySystem::AddItem("gems", 10);
    Buy(Store("pack"), Goods("coins", 100));
    // 4 gems buy 4 ranks, so the sum is 10 before the purchase (10 + 0) and after it (6 + 4). A
    // lost price would give 6, goods without payment 14.
    const Moments forGems("-gems", [&] { Buy(Gems(4), Goods("ranks", 4)); });
    const Moments forMoney("-money", [&] { StoreSells("pack", "T1"); });
    // Without copies the loops below would pass without checking anything.
    EXPECT_GT(forGems.Copies().size() + forMoney.Copies().size(), 5u);
    for (const auto& moment : forGems.Copies()) {
        Files::SetDataFolder(moment);
        Restart();
        EXPECT_EQ(InventorySystem::GetItemAmount("gems") + InventorySystem::GetItemAmount("ranks"), 10)
            << moment;
    }
    for (const auto& moment : forMoney.Copies()) {
        Files::SetDataFolder(moment);
        // The restart has to settle an unfinished gem purchase by itself, as no store will report
        // it again.
        Restart();
        EXPECT_TRUE(StoreSells("pack", "T1")) << moment;  // the store doesn't know yet that it is finished
        EXPECT_EQ(InventorySystem::GetItemAmount("coins"), 100) << moment;
    }
}

TEST_F(TransactionTest, AnAbandonedPurchaseDoesNotTakeTheNextOne) {
    Buy(Store("pack"), Goods("coins", 1));
    Restart();
    Link();  // as after a reload
    Buy(Store("pack"), Goods("coins", 20));
    // Two transactions wait for the same product. The first answer goes to the newer one with 20
    // coins, the second to the abandoned one with 1, which makes 21; a third finds nothing.
    EXPECT_TRUE(StoreSells("pack", "T1"));
    EXPECT_EQ(InventorySystem::GetItemAmount("coins"), 20);
    EXPECT_TRUE(StoreSells("pack", "T2"));
    EXPECT_EQ(InventorySystem::GetItemAmount("coins"), 21);
    EXPECT_FALSE(StoreSells("pack", "T3"));
}

TEST_F(TransactionTest, OfDamagedReceiptsTheReadableOnesStay) {
    Buy(Store("pack"), Goods("coins", 1));
    std::string text = *Files::Read(Receipts);
    // Puts two unreadable entries, an unknown price type and a null, ahead of the good one, so
    // reading must go on after a fault to find it.
    Files::Write(Receipts, text.insert(text.find('[') + 1, R"({"price": {"type": "BARTER"}}, null,)"));
    Restart();
    EXPECT_TRUE(log.Contains(LogLevel::Error,
                             "Error deserializing transaction receipts: pendingTransactions[0].price.type"));
    EXPECT_TRUE(TransactionRegistry::GetTransactionBySKU("pack"));
    EXPECT_EQ(Files::List("liveops").size(), 2u);  // the damaged file is kept
}

TEST(TransactionReceiptTest, NamesItsRewards) {
    TransactionReceipt receipt;
    EXPECT_EQ(receipt.GetRewardSha256Hash(), "");
    receipt.PurchaseId = "offer";
    receipt.Price = Gems(5);
    // A quantity of 0 is left out of the analytics name, which has plain "gems", but is written as
    // x0 in the text.
    receipt.Rewards = {Goods("coins", 100).Items[0], Goods("gems", 0).Items[0]};
    EXPECT_EQ(receipt.GetAnalyticsName(), "coins-100_gems");
    EXPECT_EQ(receipt.ToText(),
              "PurchaseId: offer, Price: VirtualCurrency: gems 5, UUID: , Rewards: coins x100, gems x0, ");
}

TEST(InventorySystemTest, KeepsAmountsByName) {
    std::vector<std::string> updates;
    InventorySystem::OnItemUpdated.Add(
        [&](const std::string& name, int amount) { updates.push_back(name + std::to_string(amount)); });
    InventorySystem::AddItem("gems", 5);
    // Names differ by case, so this is a second item with its own key.
    InventorySystem::AddItem("Gems", 1);
    EXPECT_EQ(Preferences::GetText("InventoryKeys"), "gems,Gems");
    // Removing more than there is changes nothing and tells no update.
    EXPECT_FALSE(InventorySystem::RemoveItem("gems", 6));
    EXPECT_TRUE(InventorySystem::RemoveItem("gems", 5));
    // At 0 the key is deleted rather than stored as 0.
    EXPECT_FALSE(Preferences::Has("gems"));
    // The item is new again and joins the list behind "Gems", which is why clearing reports Gems0
    // before gems0.
    EXPECT_TRUE(InventorySystem::AddItem("gems", 2));
    InventorySystem::ClearInventory();
    EXPECT_FALSE(InventorySystem::ContainsItem("gems") || Preferences::Has("gems") ||
                 Preferences::Has("Gems"));
    EXPECT_THAT(updates, ElementsAre("gems5", "Gems1", "gems0", "gems2", "Gems0", "gems0"));
}

}  // namespace
}  // namespace ombrik::Tesker
