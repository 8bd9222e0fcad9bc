// Players who buy, open, feed, rank up, equip and claim at random, and whose game is killed at random moments:
//     tools/shopper [--lives N] [--seed N]
// What they own after the next start is always what they had between two purchases.

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <filesystem>
#include <iterator>
#include <sstream>
#include <thread>

#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "items/prices/CurrencyTransactions.h"
#include "items/prices/TransactionSO.h"
#include "items/rewards/Chest.h"
#include "items/views/PurchaseButton.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/scene/SceneObject.h"
#include "platform/system/Files.h"
#include "platform/system/MainThread.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/IGrindleBackend.h"
#include "tools/Lives.h"
#include "tools/Options.h"

namespace ombrik {
namespace {

struct Options {
    int Lives = 200;
    int Seed = 1;
};

void Step() {
    MainThread::WaitForPending(std::chrono::milliseconds(1));
    Engine::Step(1.0 / 60);
}

void StartGame(const Files::Path& folder) {
    Log::SetPrintedLevel(LogLevel::Exception);
    Files::SetDataFolder(folder);
    Clock::ReplaceUtc([] { return DateTime::FromUnixSeconds(1'700'000'000); });
    Scenes::Load("Boot");
    while (!Scenes::Find("MainScene")) Step();
    for (int frame = 0; frame < 60; ++frame) Step();  // the first gears come
}

// One life, in a game that has started.
class Shopper {
public:
    Shopper(Random random, const LifeReport& report) : _random(random), _report(report) {}

    void Live() {
        Tell("loaded");
        for (int i = 0; i < 60; ++i) Act();
    }

private:
    void Act() {
        const int action = _random.Below(13);
        if (action == 0) return BuyGems();
        if (action == 1) {
            for (int frame = _random.Below(150); frame > 0; --frame) Step();
        } else if (action == 2) {
            if (NakamaManager::Instance()->SavePendingDataNow()) _report.Write("saved", 0, "");
        } else {
            Buy(action);
            Tell("owns");
        }
    }

    void Buy(int action) {
        const auto gear = AnyGear(), other = AnyGear();
        switch (action) {
            case 3:
                Begin("buying coins");
                _button->Initialize(Any(Assets::LoadAll<TransactionSO>("shop/CoinPacks")));
                return Press();
            case 4:
                return OpenChest();
            case 5:
                Begin("feeding a gear");
                if (!HasGearsToSpare()) return;
                return Press(_upgrades.GetLevelupTransaction(*gear, _upgrades.GetSacrificeExp(*gear, *other)),
                             [&] { _upgrades.FeedGear(gear, {other}); });
            case 6:
                Begin("a level");
                if (!_upgrades.CanLevelUp(*gear)) return;
                return Press(_upgrades.GetLevelupTransaction(*gear, 1),
                             [&] { _upgrades.LevelUpGear(*gear, 1); });
            case 7:
                Begin("a rank");
                if (!_upgrades.HasRankUpConditions(*gear)) return;
                return Press(_upgrades.GetRankupTransaction(*gear), [&] { _upgrades.RankUpGear(*gear); });
            case 8:
                Begin("breaking a gear");
                if (HasGearsToSpare()) _upgrades.Break(gear, TransactionLocation::BreakingCard);
                return;
            case 9:
                Begin("a change of the deck");
                if (_gears.Deckbuilding().FindEquipedIndexById(gear->Id()) < 0)  // one of each kind
                    _gears.Deckbuilding().Swap(gear, _random.Below(8));
                return;
            case 10:
                Begin("earning rewards");
                _items.Reward().AddPending(ItemNames::GreenCoins, 10,
                                           TransactionLocation::LevelWinningRewards);
                _items.Reward().AddPending(ItemNames::RankToken, 3, TransactionLocation::LevelWinningRewards);
                return;
            case 11:
                Begin("claiming rewards");
                _items.Reward().ClaimPendingRewards(true);
                return;
            default:
                Begin("a gift");
                _items.Reward().Claim({{ItemNames::Diamonds, 30, {}, {}}, {ItemNames::Gxp, 500, {}, {}}},
                                      TransactionLocation::Freebies);
        }
    }

    void OpenChest() {
        static const auto table = CSVChestProvider::Load();
        const auto settings = Any(_items.GetAll<ChestSO>());
        const Chest chest(settings, table.at(settings->Id).ToDrops(20));
        Begin("opening " + settings->Path());
        Press(std::make_unique<CurrencyTransaction>(GetWallet()->Get(ItemNames::Diamonds), 20),
              [&] { _items.Reward().Claim(chest.Content(), 1, TransactionLocation::DailyChestOpen); });
    }

    void BuyGems() {
        const auto pack = Any(Assets::LoadAll<TransactionSO>("shop/GemPacks"));
        const int gems = std::dynamic_pointer_cast<ClaimReward>(pack->Result)->Amount();
        _button->Initialize(pack);
        if (!_button->IsPurchasable()) return;
        Begin("buying gems");
        _report.Write("pays", gems, "");
        _button->Purchase();
        if (Grindle::Backend().UnfinishedPurchases().empty()) throw Error("The store knows of no purchase.");
        _report.Write("charged", gems, "");
        while (!Grindle::Backend().UnfinishedPurchases().empty()) Step();
        Tell("owns");
    }

    void Begin(const std::string& purchase) { _report.Write("begins", 0, purchase); }

    template <class Price>
    void Press(std::unique_ptr<Price> price, std::function<void()> give) {
        _button->Initialize(std::shared_ptr<ITransaction>(std::move(price)), [give](bool paid) {
            if (paid) give();
        });
        Press();
    }
    void Press() {
        if (!_button->IsPurchasable()) return;
        bool isDone = false;
        const ScopedConnection answer = _button->RegisterOnComplete([&](bool) { isDone = true; });
        _button->Purchase();
        while (!isDone) Step();  // none, unless somebody lets time pass between the price and the goods
    }

    template <class T>
    T Any(const std::vector<T>& all) {
        return all.at(static_cast<std::size_t>(_random.Below(static_cast<int>(all.size()))));
    }
    // The next start would replace what is missing to a full deck.
    bool HasGearsToSpare() {
        return std::ranges::count_if(_gears.Inventory(), [](const auto& gear) { return !gear->IsDummy(); }) >
               8;
    }
    std::shared_ptr<Gear> AnyGear() { return _gears.Inventory()[_random.Below(_gears.Inventory().Count())]; }

    void Tell(const char* word) {
        std::string owned;
        for (const auto& currency : GetWallet()->Currencies) {
            if (currency->Id != ItemNames::Diamonds)
                owned += fmt::format("{}={} ", NameOf(currency->Id), GetWallet()->GetAmount(currency->Id));
        }
        for (const PendingReward& reward : _items.Reward().GetPendingRewards())
            owned += fmt::format("pending:{}={} ", NameOf(reward.Id), reward.Amount);
        for (int i = 0; i < _gears.Inventory().Count(); ++i) {
            const auto gear = _gears.Inventory()[i];
            owned +=
                fmt::format("{}:{}/{}/{}/{:g}@{} ", NameOf(gear->Id()), gear->Rarity()->Order, gear->Rank(),
                            gear->Level(), gear->Exp(), _gears.Deckbuilding().FindEquipedIndex(gear));
        }
        _report.Write(word, GetWallet()->GetAmount(ItemNames::Diamonds), owned);
    }

    Random _random;
    const LifeReport& _report;
    const Ref<PurchaseButton> _button = Instantiate(Assets::Load<PurchaseButton>("ui/PurchaseButton"));
    ItemService& _items = *GetItemService();
    GearService& _gears = *GetGearService();
    GearUpgradeSystem& _upgrades = _gears.UpgradeSystem();
};

void Live(const Files::Path& folder, int seed, const LifeReport& report) {
    Random random(static_cast<std::uint64_t>(seed));
    std::atomic<int> writesLeft = 1 + random.Below(150);
    Files::Observe([&writesLeft](const Files::Path&) {
        if (--writesLeft == 0) Die();
    });
    StartGame(folder);
    Shopper(random, report).Live();
    Die();
}

}  // namespace
}  // namespace ombrik

int main(int count, char** values) {
    try {
        ombrik::Options options;
        ombrik::ReadOptions("tools/shopper", count, values,
                            {{"--lives", &options.Lives}, {"--seed", &options.Seed}});
        return ombrik::PlayLives(options.Lives, options.Seed, ombrik::Live);
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 2;
    }
}
