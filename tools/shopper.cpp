// Players who buy, open, feed, rank up, equip, summon, learn and claim at random, and whose game is killed at random moments:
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
#include <map>
#include <set>
#include <sstream>

#include "actions/perks/gear/GearPerkService.h"
#include "collection/reveal/SummonScreen.h"
#include "collection/skilltree/SkillButtonController.h"
#include "collection/summon/BannerSO.h"
#include "collection/summon/SummonManager.h"
#include "commerce/chains/ChainedOfferButton.h"
#include "commerce/chains/OfferTracking.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/utility/MiscUtility.h"
#include "framework/screens/UIManager.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "items/prices/CurrencyTransactions.h"
#include "items/prices/TransactionSO.h"
#include "items/rewards/Chest.h"
#include "items/skills/CurrencyService.h"
#include "liveops/offers/FeatureClient.h"
#include "liveops/offers/Spin.h"
#include "liveops/package/TeskerLive.h"
#include "liveops/payments/InventorySystem.h"
#include "modes/boss/BossSave.h"
#include "modes/boss/BossTicketViews.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/Timer.h"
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
#include "progression/locks/FeatureUnlockerService.h"
#include "progression/quests/ActivityService.h"
#include "progression/quests/QuestSO.h"
#include "sdk_bridge/CheatSettings.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/IGrindleBackend.h"
#include "server_client/local/LocalGameServer.h"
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
    Clock::ReplaceUtc([] { return DateTime::FromUnixSeconds(1'767'960'000); });
    CheatSettings::PlayWithoutLessons();
    Scenes::Load("Boot");
    while (!Scenes::Find("MainScene")) Step();
    for (int frame = 0; frame < 60; ++frame) Step();  // the first gears come
}

// One life, in a game that has started.
class Shopper {
public:
    Shopper(Random random, const LifeReport& report) : _random(random), _report(report) {}

    void Live() {
        GetData<GameParams>()->AnalyticsTracking = 6;  // banners offer videos
        for (const auto& banner : SummonManager::Instance()->GetCurrentBanners()) {
            for (const auto& feature : banner->Features()) feature->SetTargetAmount(pity);
        }
        GetFeatureUnlockerService()->StoreUnlock(ActivityService::MissionsUnlockId);
        _quests.TryToActivateQuestsSystem();
        CheckPackage();
        Tell("loaded");
        CheckAbilities();
        for (int i = 0; i < 60; ++i) Act();
    }

private:
    static constexpr int pity = 4;  // so many summons give another one

    void Act() {
        const int action = _random.Below(26);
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
                return Press(*_button);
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
            case 12:
                Begin("a gift");
                _items.Reward().Claim({{ItemNames::Diamonds, 30, {}, {}},
                                       {ItemNames::Gxp, 500, {}, {}},
                                       {ItemNames::GreenCoins, 2000, {}, {}},
                                       {ItemNames::SpecialSummonToken, 6, {}, {}}},
                                      TransactionLocation::Freebies);
                return;
            case 13:
                return Summon("SummonX1Button");
            case 14:
                return Summon("SummonX10Button");
            case 15:
                return Summon("Video");
            case 16:
                return ClaimPity();
            case 17:
                Begin("the end of a wait");
                for (const char* tag :
                     {"basic_free:anchored", "basic_summon:Visible", "epic_summon:Visible"}) {
                    if (const auto timer = Timer::TryGet(tag)) timer->Complete();
                }
                return;
            case 18:
                return ClaimQuest();
            case 19:
                return ClaimMilestone();
            case 20:
                Begin("midnight");
                return _quests.AdvanceOneDay();
            case 21:
                return BuyBossTickets();
            case 22:
                return BuySkill();
            case 23:
                return MoveAbility();
            case 24:
                return BuyOfPackage();
            default:
                return BuyChainStep();
        }
    }

    // Live operations have a purse of their own, which is on the disk at once. Whatever is bought here keeps its worth: 20
    // gems are 1,000 coins, and each of the wheel's rerolls costs 5 gems.
    void BuyOfPackage() {
        using Tesker::InventorySystem;
        Begin("an offer of the package");
        const auto client = Tesker::TeskerLive::FeatureClient();
        if (InventorySystem::GetItemAmount("Diamonds") < 20) InventorySystem::AddItem("Diamonds", 100);
        if (_random.Below(2) == 0)
            client->GetFeatureById("demoGems")->Purchase();
        else
            std::dynamic_pointer_cast<Tesker::Spin>(client->GetFeatureById("demoWheel"))->Reroll();
        CheckPackage();
    }
    static void CheckPackage() {
        using Tesker::InventorySystem;
        const auto wheel = std::dynamic_pointer_cast<Tesker::Spin>(
            Tesker::TeskerLive::FeatureClient()->GetFeatureById("demoWheel"));
        const int gems = InventorySystem::GetItemAmount("Diamonds") + 5 * wheel->RerollCount();
        const int coins = InventorySystem::GetItemAmount("BlueCoins");
        if ((gems * 50 + coins) % 5000 != 0)
            throw Error(fmt::format("The package's purse has {} gems and {} coins.", gems, coins));
    }

    // One that the store sells is given whenever the store answers: from then on nothing else may be found.
    void BuyChainStep() {
        const auto chain = Any(Chains());
        const LiveFeatureDefinition run(*chain);
        const auto save = SaveHandler::GetOrCreateOfferSave<ChainedOfferSave>(run);
        if (save->CurrentStepIndex == chain->TotalChainSteps()) {
            Begin("the end of " + chain->Id);
            return SaveHandler::TerminateLiveFeature(run);
        }
        const auto step = ChainedOfferUtility::ToStep(*chain, save->CurrentStepIndex);
        const auto view = Instantiate(Assets::Load<ChainedOfferButton>("liveops/chains/Step"),
                                      UIManager::Instance()->Owner());
        view->Initialize(chain, step.Index, run, std::make_shared<ChainedOfferTracking>(chain, save));
        view->SetState(ChainedOfferButton::State::Current);
        Begin(fmt::format("step {} of {}", step.Index + 1, chain->Id));
        const auto button = view->Owner()->GetComponentInChildren<PurchaseButton>();
        if (step.ProductId.empty()) {
            Press(*button);
        } else if (button->IsPurchasable()) {
            Tell("owns", chain.get(), &step);
            button->Purchase();
            if (Grindle::Backend().UnfinishedPurchases().empty())
                throw Error("The store knows of no purchase.");
            Tell("sold", chain.get(), &step);
            while (!Grindle::Backend().UnfinishedPurchases().empty()) Step();
        }
        Destroy(view->Owner());
    }
    static std::vector<std::shared_ptr<Tesker::NPO>> Chains() {
        std::vector<std::shared_ptr<Tesker::NPO>> chains;
        for (const char* id : {"welcome", "weekend", "seasonStart"}) {
            chains.push_back(std::dynamic_pointer_cast<Tesker::NPO>(
                Tesker::TeskerLive::FeatureClient()->GetFeatureById(id)));
        }
        return chains;
    }

    // On the banner's own page. Nobody waits for the reveal.
    void Summon(const char* button) {
        const auto banner = Any(SummonManager::Instance()->GetCurrentBanners());
        const auto page = Instantiate(banner->Screen, UIManager::Instance()->Owner()).As<SummonScreen>();
        page->Initialize(banner);
        Begin(fmt::format("{} of {}", button, banner->ID));
        if (const auto control = page->Owner()->FindBelow(button); control->IsActive())
            Press(*control->GetComponent<PurchaseButton>());
        Destroy(page->Owner());
    }

    // So many in a day, which is one of the counts.
    void BuyBossTickets() {
        Begin("boss tickets");
        const auto popup = Popup::New<OutOfBossTicketsPopup>({}, false).Build();
        Press(*Any(popup->Owner()->GetComponentsInChildren<PurchaseButton>()));
        popup->Close();
    }

    void ClaimPity() {
        Begin("the summon after many");
        for (const auto& banner : SummonManager::Instance()->GetCurrentBanners()) {
            for (const auto& feature : banner->Features()) {
                if (feature->IsCompleted()) return feature->ClaimReward();
            }
        }
    }

    void ClaimQuest() {
        Begin("a quest");
        const auto quest = Any(Any(_quests.GetTracks())->ActiveQuestGroup()->Quests);
        if (quest->HasBeenClaimed()) return;
        quest->AddProgression(quest->GoalAmount);
        _quests.ClaimQuestRewards(_button->Owner(), quest);
    }

    void ClaimMilestone() {
        Begin("a milestone");
        const auto track = Any(_quests.GetTracks());
        const auto milestones = track->GetUnclaimedMilestones();
        if (!milestones.empty()) _quests.TryClaimMilestone(track->TrackId(), Any(milestones), {});
    }

    void BuySkill() {
        const auto page = Instantiate(Assets::Load<SceneObject>("collection/SkillTreePage"),
                                      UIManager::Instance()->Owner());
        page->SetActive(true);
        Step();  // its rows come
        auto skills = page->GetComponentsInChildren<SkillButtonController>();
        std::erase_if(skills, [](const auto& skill) {
            return skill->ButtonStatus() != SkillButtonController::Status::Current;
        });
        Begin("a skill");
        if (!skills.empty()) Press(*Any(skills)->Owner()->GetComponent<PurchaseButton>());
        Destroy(page);
    }

    void MoveAbility() {
        Begin("moving an ability");
        const auto ability = Any(_items.GetAll<GearPerkSO>());
        _items.Reward().Claim(ability, 1, TransactionLocation::None);
        GetGearPerkService()->EquipPerkOnGear(AnyGear(), _random.Below(3), ability->Id);
    }
    // Each is in one slot of one gear, or in none, whatever became of the gears.
    static void CheckAbilities() {
        const auto save = GetData<GearData>();
        std::set<std::pair<int, int>> taken;
        for (const GearPerkSerializer& ability : save->Perks) {
            if (ability.GearIndex >= std::ssize(save->Gears) ||
                (ability.Slot >= 0 && ability.GearIndex < 0) ||
                (ability.Slot >= 0 && !taken.emplace(ability.GearIndex, ability.Slot).second))
                throw Error(NameOf(ability.Id) + " is in a slot that isn't its own.");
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
        Press(*_button);
    }
    static void Press(PurchaseButton& button) {
        if (!button.IsPurchasable()) return;
        bool isDone = false;
        const ScopedConnection answer = button.RegisterOnComplete([&](bool) { isDone = true; });
        button.Purchase();
        while (!isDone) Step();  // none, unless somebody lets time pass between the price and the goods
    }

    template <class T>
    T Any(const std::vector<T>& all) {
        return MiscUtility::GetRandom(all, _random);
    }
    // The next start would replace what is missing to a full deck.
    bool HasGearsToSpare() {
        return std::ranges::count_if(_gears.Inventory(), [](const auto& gear) { return !gear->IsDummy(); }) >
               8;
    }
    std::shared_ptr<Gear> AnyGear() { return _gears.Inventory()[_random.Below(_gears.Inventory().Count())]; }

    // With a step of a chain: what it will be then.
    void Tell(const char* word, const Tesker::NPO* chain = nullptr, const ChainStep* step = nullptr) {
        std::map<ItemNames, double> currencies;
        for (const auto& currency : GetWallet()->Currencies)
            currencies[currency->Id] = GetWallet()->GetAmount(currency->Id);
        // The lobby pays them out whenever the player comes home.
        for (const PendingReward& reward : _items.Reward().GetPendingRewards())
            currencies[reward.Id] += reward.Amount;
        if (step) {
            for (const PendingReward& reward : step->Rewards) currencies[reward.Id] += reward.Amount;
        }
        std::string owned;
        for (const auto& [currency, amount] : currencies) {
            if (currency != ItemNames::Diamonds) owned += fmt::format("{}={} ", NameOf(currency), amount);
        }
        for (int i = 0; i < _gears.Inventory().Count(); ++i) {
            const auto gear = _gears.Inventory()[i];
            owned +=
                fmt::format("{}:{}/{}/{}/{:g}@{} ", NameOf(gear->Id()), gear->Rarity()->Order, gear->Rank(),
                            gear->Level(), gear->Exp(), _gears.Deckbuilding().FindEquipedIndex(gear));
        }
        for (const auto& skill : GetCurrencyService()->AllSkills)
            owned += fmt::format("{}={} ", NameOf(skill->ThisSkillID), skill->Value);
        owned += fmt::format("tickets={} ", GetData<BossSave>()->TicketsBoughtToday);
        const auto tree = GetData<SkillTreeSave>();
        owned += fmt::format("nodes={} bundles={} ", fmt::join(tree->UpgradeBought, "/"),
                             tree->BundlesClaimed.size());
        for (const auto& banner : SummonManager::Instance()->GetCurrentBanners()) {
            banner->TimeLimitedRV().RefreshStatus();  // as the page does all the time
            owned += fmt::format("{}:free={},video={}", banner->ID, banner->HasFreeSummonPurchasable(),
                                 banner->TimeLimitedRV().IsAvailable());
            for (const auto& feature : banner->Features())
                owned += fmt::format(",summons={}", feature->GetSummonsAmount());
            owned += " ";
        }
        for (const auto& track : _quests.GetTracks()) {
            owned += fmt::format("{}:{}:{}XP,unclaimed={} ", track->TrackId(), track->GetCurrentPoolIndex(),
                                 track->CurrentXP(), fmt::join(track->GetUnclaimedMilestones(), "/"));
            for (const auto& quest : track->GetCurrentPoolGroup()->Quests)
                owned += fmt::format("{}={}{} ", quest->ID, quest->GetProgression(),
                                     quest->HasBeenClaimed() ? "!" : "");
        }
        for (const auto& each : Chains()) {
            const auto save = SaveHandler::TryGetSave<ChainedOfferSave>(LiveFeatureDefinition(*each));
            owned += fmt::format("{}={} ", each->Id,
                                 each.get() == chain ? step->Index + 1
                                 : save              ? save->CurrentStepIndex
                                                     : 0);
        }
        _report.Write(word, currencies[ItemNames::Diamonds], owned);
    }

    Random _random;
    const LifeReport& _report;
    const Ref<PurchaseButton> _button = Instantiate(Assets::Load<PurchaseButton>("ui/PurchaseButton"));
    ItemService& _items = *GetItemService();
    GearService& _gears = *GetGearService();
    GearUpgradeSystem& _upgrades = _gears.UpgradeSystem();
    ActivityService& _quests = *GetActivityService();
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
                            {{"--lives", &options.Lives}, {"--seed", &options.Seed}},
                            {{"--offers", &ombrik::LocalGameServer::OffersFile}});
        return ombrik::PlayLives(options.Lives, options.Seed, ombrik::Live);
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 2;
    }
}
