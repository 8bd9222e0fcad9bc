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
#include "tools/Options.h"

namespace ombrik {
namespace {

constexpr int livesOfAPlayer = 20;

struct Options {
    int Lives = 200;
    int Seed = 1;
};

// What a game tells before it dies, one line each: a word, the gems, and the rest.
//     loaded 80 BlueCoins=12 ...     what it found
//     begins 0 buying coins
//     owns 70 BlueCoins=99 ...       after it
//     pays 80                        for gems in the store; maybe it dies before the store knows
//     charged 80                     now the store knows
//     saved 0                        all that was owned last is on the disk
struct Line {
    std::string Word;
    double Gems = 0;
    std::string Rest;
};

[[noreturn]] void Die() {
    kill(getpid(), SIGKILL);
    _exit(1);
}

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
    Shopper(Random random, int reports) : _random(random), _reports(reports) {}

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
            if (NakamaManager::Instance()->SavePendingDataNow()) Write("saved", 0, "");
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
        Write("pays", gems, "");
        _button->Purchase();
        if (Grindle::Backend().UnfinishedPurchases().empty()) throw Error("The store knows of no purchase.");
        Write("charged", gems, "");
        while (!Grindle::Backend().UnfinishedPurchases().empty()) Step();
        Tell("owns");
    }

    void Begin(const std::string& purchase) { Write("begins", 0, purchase); }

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
        Write(word, GetWallet()->GetAmount(ItemNames::Diamonds), owned);
    }

    void Write(const char* word, double gems, const std::string& rest) const {
        const std::string line = fmt::format("{} {} {}\n", word, gems, rest);
        if (write(_reports, line.data(), line.size()) != static_cast<ssize_t>(line.size())) _exit(2);
    }

    Random _random;
    const int _reports;
    const Ref<PurchaseButton> _button = Instantiate(Assets::Load<PurchaseButton>("ui/PurchaseButton"));
    ItemService& _items = *GetItemService();
    GearService& _gears = *GetGearService();
    GearUpgradeSystem& _upgrades = _gears.UpgradeSystem();
};

[[noreturn]] void Live(const Files::Path& folder, int seed, int reports) {
    alarm(120);  // for one that hangs
    Random random(seed);
    const auto writesLeft = std::make_shared<std::atomic<int>>(1 + random.Below(150));
    Files::Observe([writesLeft](const Files::Path&) {
        if (--*writesLeft == 0) Die();
    });
    try {
        StartGame(folder);
        Shopper(random, reports).Live();
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        _exit(1);
    }
    Die();
}

// What may be on the disk: everything that was owned between two purchases since it was saved for certain.
class Ledger {
public:
    // Raises an Error that names the purchase when the game found anything else.
    void Read(const std::vector<Line>& lines) {
        double paying = 0;
        for (const Line& line : lines) {
            if (line.Word == "loaded") {
                if (!_possible.empty() && std::ranges::none_of(_possible, [&](const State& state) {
                        return state.Gems == line.Gems && state.Owned == line.Rest;
                    }))
                    throw Error(Explain(line));
                _possible = {{line.Gems, line.Rest, "the start"}};
            } else if (line.Word == "begins") {
                _purchase = line.Rest;
            } else if (line.Word == "owns") {
                _possible.push_back({line.Gems, line.Rest, _purchase});
            } else if (line.Word == "saved") {
                _possible = {_possible.back()};
            } else if (line.Word == "pays") {
                paying = line.Gems;
            } else if (line.Word == "charged") {
                for (State& state : _possible) state.Gems += line.Gems;
                paying = 0;
            }
        }
        if (paying == 0) return;
        for (State state : std::vector(_possible)) {
            state.Gems += paying;
            _possible.push_back(state);
        }
    }

private:
    struct State {
        double Gems;
        std::string Owned;
        std::string Purchase;  // that led to it
    };

    static std::vector<std::string> Words(double gems, const std::string& owned) {
        std::istringstream stream(fmt::format("Diamonds={} {}", gems, owned));
        std::vector<std::string> words(std::istream_iterator<std::string>(stream), {});
        std::ranges::sort(words);
        return words;
    }

    // Compares with the state that is most like it.
    std::string Explain(const Line& found) const {
        const auto now = Words(found.Gems, found.Rest);
        std::string closest;
        std::size_t fewest = std::string::npos;
        for (std::size_t i = 0; i < _possible.size(); ++i) {
            const auto then = Words(_possible[i].Gems, _possible[i].Owned);
            std::vector<std::string> missing, added;
            std::ranges::set_difference(then, now, std::back_inserter(missing));
            std::ranges::set_difference(now, then, std::back_inserter(added));
            if (missing.size() + added.size() > fewest) continue;  // of equal ones the last
            fewest = missing.size() + added.size();
            const auto& during = i + 1 < _possible.size() ? _possible[i + 1].Purchase : _purchase;
            closest = fmt::format("{}: {} became {}", during, fmt::join(missing, " "), fmt::join(added, " "));
        }
        return closest;
    }

    std::vector<State> _possible;
    std::string _purchase;
};

std::vector<Line> Play(const Files::Path& folder, int seed) {
    int ends[2];
    if (pipe(ends) != 0) throw Error("No pipe is left.");
    const pid_t id = fork();
    if (id == 0) {
        close(ends[0]);
        Live(folder, seed, ends[1]);
    }
    close(ends[1]);
    std::string text;
    char part[4096];
    for (ssize_t size; (size = read(ends[0], part, sizeof(part))) > 0;) text.append(part, size);
    close(ends[0]);
    int status = 0;
    waitpid(id, &status, 0);
    if (!WIFSIGNALED(status) || WTERMSIG(status) != SIGKILL)
        throw Error(fmt::format("The game ended by itself ({:#x}).", status));
    std::vector<Line> lines;
    std::istringstream stream(text);
    for (Line line; stream >> line.Word >> line.Gems && stream.ignore() && std::getline(stream, line.Rest);)
        lines.push_back(line);
    return lines;
}

// Returns whether nothing was lost.
bool PlayALongTime(const Files::Path& folder, int seed, int lives) {
    Ledger ledger;
    for (int life = 0; life < lives; ++life) {
        try {
            ledger.Read(Play(folder, seed * livesOfAPlayer + life));
        } catch (const std::exception& loss) {
            fmt::print("LOST by player {} in life {}: {}\n", seed, life + 1, loss.what());
            return false;
        }
    }
    return true;
}

int Run(const Options& options) {
    std::string folder = std::filesystem::temp_directory_path() / "ombrik-shopper-XXXXXX";
    if (!mkdtemp(folder.data())) throw Error("There is no place for temporary files.");
    const int players = (options.Lives + livesOfAPlayer - 1) / livesOfAPlayer;
    const int workers = std::min<int>(players, std::max(1u, std::thread::hardware_concurrency()));
    for (int worker = 0; worker < workers; ++worker) {
        if (fork() != 0) continue;
        int lost = 0;
        for (int player = worker; player < players; player += workers) {
            const int lives = std::min(livesOfAPlayer, options.Lives - player * livesOfAPlayer);
            const Files::Path home = Files::Path(folder) / std::to_string(player);
            lost += !PlayALongTime(home, options.Seed + player, lives);
        }
        std::fflush(stdout);
        _exit(std::min(lost, 100));
    }
    int lost = 0;
    for (int status; ::wait(&status) > 0;) lost += WIFEXITED(status) ? WEXITSTATUS(status) : 1;
    std::filesystem::remove_all(folder);
    fmt::print("{} lives, {} players lost something\n", options.Lives, lost);
    return lost > 0 ? 1 : 0;
}

}  // namespace
}  // namespace ombrik

int main(int count, char** values) {
    try {
        ombrik::Options options;
        ombrik::ReadOptions("tools/shopper", count, values,
                            {{"--lives", &options.Lives}, {"--seed", &options.Seed}});
        return ombrik::Run(options);
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 2;
    }
}
