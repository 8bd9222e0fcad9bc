/*
 * Plays the lobby with prepared accounts and returns as text what is seen there. Accounts are made
 * in a temporary folder by a process of their own, then a Lobby starts the game on one of them and
 * brings the player home. Helpers such as MakeEven, DoWhatPays and Finish change the running
 * game's services directly, and the Explorer or a Sketch turns the result into text. Where a state
 * has to carry over into another game, it is saved and loaded again from the account's folder;
 * text made in a child process comes back through a file.
 */
#include "playtest/seen/SeenPages.h"

#include <fmt/format.h>

#include <sstream>

#include "collection/gears/CardPopUp.h"
#include "collection/reveal/SummonScreen.h"
#include "collection/reveal/SummonView.h"
#include "collection/skilltree/SkillTreeManager.h"
#include "collection/summon/BannerLinkedFeature.h"
#include "collection/summon/BannerSO.h"
#include "collection/summon/SummonManager.h"
#include "common/names/ItemNames.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/views/UIService.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencySO.h"
#include "items/currencies/CurrencyService.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/GearService.h"
#include "items/rewards/RewardSystem.h"
#include "modes/boss/BossModeService.h"
#include "modes/boss/BossSave.h"
#include "modes/tower/TowerModeSave.h"
#include "modes/tower/TowerModeService.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/data/Random.h"
#include "platform/data/Split.h"
#include "platform/draw/Display.h"
#include "platform/scene/Scene.h"
#include "platform/system/Files.h"
#include "playtest/Processes.h"
#include "playtest/players/Accounts.h"
#include "playtest/seen/Explorer.h"
#include "playtest/seen/Sketch.h"
#include "playtest/walks/LobbyStops.h"
#include "playtest/walks/Photographer.h"
#include "progression/battlepass/BattlePassService.h"
#include "progression/chests/DailyChestService.h"
#include "progression/quests/ActivityService.h"
#include "progression/quests/QuestSO.h"
#include "sdk_bridge/LocalGrindleBackend.h"
#include "sdk_bridge/age/GdprApiClient.h"
#include "trials/TemporaryFolder.h"

namespace ombrik {

namespace {

// Makes his purse and his gears such that a changed reward doesn't change all that follows.
void MakeEven(double blueCoins, double greenCoins, double gems) {
    using enum ItemNames;
    for (const auto& [id, amount] :
         {std::pair(BlueCoins, blueCoins), {GreenCoins, greenCoins}, {Diamonds, gems}}) {
        // Takes the whole amount before adding, so the purse ends at the given sum whatever it
        // held: 250 coins with a target of 3000 go to 0, then to 3000.
        GetWallet()->GetCurrency(id).Consume(GetWallet()->GetAmount(id));
        GetWallet()->Add(id, amount);
    }
    const auto gears = GetGearService();
    for (int i = 0; i < gears->Inventory().Count(); ++i) {
        const auto gear = gears->Inventory()[i];
        constexpr int usual = 4;
        // A gear at level 1 stays there and any higher one goes to 4, so gears at 2 and at 30 end
        // alike. Whoever wants a gear at another level has to set it after MakeEven.
        if (gear->Level() > 1) gear->Data->Level = usual;
        gear->Data->Exp = 0;
        // The stats depend on the level just written, so they are worked out again for each gear
        // before the one save at the end.
        gears->UpgradeSystem().UpdateGearStats(*gear);
    }
    GetData<GearData>()->Save();
}

// Asks for the row that follows the nodes already bought: with two bought, the index passed is 2,
// which counts from zero and so means the third. An empty result means that the column has nothing
// left.
std::optional<int> NextSkill(int column) {
    return SkillTreeManager::Instance()->TryGetRowIndex(column, SkillTreeManager::NodesBought(column));
}
void BuySkillsBelowNextStep() {
    const auto tree = SkillTreeManager::Instance();
    for (int column = 0; column < SkillTreeManager::NB_LINES; ++column) {
        // NextSkill is asked anew after each purchase, because buying moves it on. The loop relies
        // on that: it ends at the first row of another type or at the end of the column.
        while (NextSkill(column) && tree->TypeOfRow(*NextSkill(column)) == RowType::Normal)
            tree->PurchaseLastSkillInColumn(column, RowType::Normal);
    }
}
// Alternates between the normal skills of all columns and one step, which is bought through column
// 0. That column alone decides when the tree is finished; the second check is needed because the
// normal skills may have been its last rows.
void BuyAllSkills() {
    while (NextSkill(0)) {
        BuySkillsBelowNextStep();
        if (NextSkill(0)) SkillTreeManager::Instance()->PurchaseLastSkillInColumn(0, RowType::Step);
    }
}

// Gives a player nearly all that can be reached.
void Finish() {
    for (const auto& gear : GetItemService()->GetAll<ScriptableGear>())
        if (gear->IsCollected())
            GetItemService()->Reward().Claim(Ref<ItemSO>(gear), 1, TransactionLocation::Freebies);
    // Comes after the claims, so that what they paid is evened out too, and before the loop below,
    // whose highest levels it would put back to 4.
    MakeEven(3000, 3000, 120);
    const auto gears = GetGearService();
    for (int i = 0; i < gears->Inventory().Count(); ++i) {
        const auto gear = gears->Inventory()[i];
        gear->Data->Rank = static_cast<std::int16_t>(gears->UpgradeSystem().GetMaxRank(*gear));
        gear->Data->Level = static_cast<std::int16_t>(gears->UpgradeSystem().GetMaxLevel(*gear));
    }
    BuyAllSkills();
    const auto bosses = GetData<BossSave>();
    for (const BossInfo& boss : GetBossModeService()->Config().BossInfo) {
        // Sets both values for every configured boss: the highest hard mode, and within it as much
        // progress as one mode has levels.
        bosses->BossHardModeLevel[boss.Name] = GetBossModeService()->Config().MaxHardModeLevel;
        bosses->BossProgress[boss.Name] = boss.NbLevelsPerHardcoreMode;
    }
    bosses->Save();
    GetBattlePassService()->AddMainProgress(20'000);
}

// Leaves something to claim wherever he can claim something.
void DoWhatPays() {
    GetDailyChestService()->EnsureHasChest();
    for (const auto& track : GetActivityService()->GetTracks())
        for (std::size_t quest = 0; quest < 3; ++quest) {
            // Takes the first three quests of the track's active group; at() throws if a group has
            // fewer.
            QuestSO& done = *track->ActiveQuestGroup()->Quests.at(quest);
            // Adds the whole goal and not just what is missing, so the quest reaches it from any
            // earlier progress. The summon counters of the banners below are filled in the same
            // way.
            done.AddProgression(done.GoalAmount);
        }
    for (const auto& banner : SummonManager::Instance()->GetCurrentBanners())
        for (const auto& counted : banner->Features())
            counted->IncrementSummonsAmount(counted->GetTargetAmount());
    // Only the first gear of the current deck is raised to its highest level, so the deck must not
    // be empty.
    const auto gear = GetGearService()->Deckbuilding().CurrentDeck()->GetDeck().front();
    const auto& upgrades = GetGearService()->UpgradeSystem();
    gear->Data->Level = static_cast<std::int16_t>(upgrades.GetMaxLevel(*gear));
    upgrades.UpdateGearStats(*gear);
}

// Changes made to objects in memory by the callback end with its process. What the caller needs
// afterwards has to be in a file, and a failed process becomes an Error here instead of an empty
// result.
void InNewProcess(const std::function<void()>& run) {
    if (!RunInProcess(run)) throw Error("There is no account.");
}
void MakeAccount(const std::filesystem::path& folder, const std::string& kind) {
    InNewProcess([&] { LeaveAccount(folder, kind, PlaytestOptions()); });
}

// A player who comes home on that day, counted from the first one.
struct Lobby {
    explicit Lobby(const std::filesystem::path& account, int day = 0, bool hasClock = false)
        : Game(account, 1,
               {.Now =
                    [day, hasClock] {
                        // Without a clock the time stands still at the chosen day, so the length
                        // of a visit can't alter countdowns in the text. With one, the seconds
                        // played are added. Day 1 begins 86400 seconds after day 0.
                        const double time = hasClock ? Clock::UnscaledTime() : 0;
                        return DateTime::FromUnixSeconds(1'773'144'000 + day * 86400) +
                               TimeSpan::FromSeconds(time);
                    },
                .HasLessons = false,
                .Language = "EN"}),
          Explorer(Game),
          Presented(Explorer.ComeHome()) {}

    // The order of these members matters: they are initialised as declared, the Explorer needs the
    // Game, and Presented is what the Explorer returns from coming home. A constructed Lobby has
    // therefore already dealt with the popups at the start.
    PlayedGame Game;
    ombrik::Explorer Explorer;
    std::string Presented;  // the popups that met him
};

}  // namespace

std::string TellPage(const std::string& account, TabId page) {
    // Declared before the lobby and so destroyed after it, which keeps the folder there for as
    // long as the game runs on it.
    const TemporaryFolder home;
    MakeAccount(home / account, account);
    Lobby lobby(home / account);
    if (account == "rich") {
        // Has to precede DoWhatPays, or the deck's gear raised there would fall back to level 4.
        MakeEven(100'000, 100'000, 100'000);
        DoWhatPays();
        BuySkillsBelowNextStep();
    } else {
        MakeEven(3000, 25, 120);
    }
    GetOpenMainMenu()->SimulateClickOnTab(TabId::Deck, true);  // home shows the new power when it opens
    return lobby.Explorer.TellPage(page, true);
}

std::string TellPoorPlayer(const std::string& account, const std::vector<TabId>& pages) {
    const TemporaryFolder home;
    MakeAccount(home / account, account);
    Lobby lobby(home / account);
    MakeEven(0, 0, 0);
    Assets::Load<LocalSdkSettings>("sdk/LocalSdk")->Store.Next.assign(9, "UserCancelled");
    GearDeckbuilding& decks = GetGearService()->Deckbuilding();
    // Frees a place in the deck by taking out its last gear.
    decks.Unequip(decks.CurrentDeck()->GetDeck().back());
    GetDailyChestService()->EnsureHasChest();
    std::string text;
    // All pages are explored in the same running game, in the order given, so what a touch changes
    // on one can show on a later one.
    for (const TabId page : pages) text += NameOf(page) + "\n" + lobby.Explorer.TellPage(page, true) + "\n";
    return text;
}

std::string TellMinor() {
    const TemporaryFolder home;
    MakeAccount(home / "12", "12");
    // The answers about age are set before the Lobby is built, since its constructor already
    // starts the game and brings the player home. An upper bound of 17 keeps him below 18.
    const auto ages = Assets::Load<AgeGateSettings>("sdk/AgeGate");
    ages->ConsentAnswer = Json::Parse(R"({"country_code": "BR"})");
    ages->AgeSignalsAnswer = Json::Parse(R"({"isSuccess": true, "hasUpperBound": true, "upperBound": 17})");
    Lobby lobby(home / "12");
    Assets::Load<LocalSdkSettings>("sdk/LocalSdk")->Store.Next.assign(9, "Deferred");  // his parents decide
    MakeEven(3000, 25, 1000);
    std::string text;
    // Home is only described, while the shop and the summons are also touched.
    for (const TabId page : {TabId::Root, TabId::IAPShop, TabId::Gacha})
        text += NameOf(page) + "\n" + lobby.Explorer.TellPage(page, page != TabId::Root) + "\n";
    return text;
}

std::string TellClosedStore() {
    const TemporaryFolder home;
    MakeAccount(home / "12", "12");
    // The first day is played and saved in a process of its own, with the store still full. The
    // game below then finds an account that was already home once, one day later.
    InNewProcess([&] {
        const Lobby lobby(home / "12");
        NakamaManager::Instance()->SavePendingDataNow();
    });
    // Emptied before the second Lobby starts, so that this game finds no products from its first
    // moment.
    Assets::Load<LocalSdkSettings>("sdk/LocalSdk")->Products.clear();
    Lobby lobby(home / "12", 1);  // when an offer would open by itself
    MakeEven(3000, 25, 120);
    return "Meets" + lobby.Presented + "\n" + lobby.Explorer.TellPage(TabId::Root, false) + "\n" +
           lobby.Explorer.TellPage(TabId::IAPShop, true);
}

std::string TellFinishedGame() {
    const TemporaryFolder home;
    MakeAccount(home / "100", "100");
    // Progress is made and saved in a process that ends. The game described below thus starts from
    // the saved account, not from objects that were changed while it was open.
    InNewProcess([&] {
        const Lobby lobby(home / "100");
        Finish();
        NakamaManager::Instance()->SavePendingDataNow();
    });
    Lobby lobby(home / "100");
    std::string text;
    // The second value tells whether the page is touched as well as described.
    for (const auto& [page, touches] : {std::pair(TabId::Root, false),
                                        {TabId::IAPShop, false},
                                        {TabId::Deck, true},
                                        {TabId::Gacha, false},
                                        {TabId::Skill, true},
                                        {TabId::Boss, true},
                                        {TabId::TowerMode, false}})
        text += NameOf(page) + "\n" + lobby.Explorer.TellPage(page, touches) + "\n";
    return text;
}

std::string TellHalfWay() {
    const TemporaryFolder home;
    MakeAccount(home / "12", "12");
    Lobby lobby(home / "12");
    MakeEven(3000, 25, 120);
    auto& climb = GetTowerModeService()->Save();
    climb.CurrentFloor = climb.BestFloorReached = 9;
    climb.IsFirstOpening = true;
    climb.Save();
    // The lobby is already open when the save is changed, so those who listen have to be told that
    // the climb has moved on.
    GetTowerModeService()->OnProgressChanged.Raise();
    const auto bosses = GetData<BossSave>();
    for (const BossInfo& boss : GetBossModeService()->Config().BossInfo) bosses->BossProgress[boss.Name] = 4;
    bosses->Save();
    std::string text;
    for (const TabId page : {TabId::TowerMode, TabId::Boss})
        text += NameOf(page) + "\n" + lobby.Explorer.TellPage(page, true) + "\n";
    return text;
}

std::string TellWaits() {
    const TemporaryFolder home;
    MakeAccount(home / "12", "12");
    // The clock has to run here; with the usual fixed time no countdown would move during the
    // waits.
    Lobby lobby(home / "12", 0, true);
    DoWhatPays();
    GetOpenMainMenu()->SimulateClickOnTab(TabId::IAPShop, true);
    // TapAll works on what is open, hence the change to the shop just before.
    lobby.Explorer.TapAll("[Free]");
    std::string text;
    // Both are in hours: 25 is one more than a full day, and 17 * 24 + 18 = 426 is 17 days and 18
    // hours.
    constexpr double day = 25, season = 17 * 24 + 18;  // in its last days
    for (const TabId page : {TabId::Root, TabId::IAPShop, TabId::Gacha, TabId::Boss, TabId::TowerMode})
        text += lobby.Explorer.TellWait(page, day);
    return text + "\nThe season\n" + lobby.Explorer.TellWait(TabId::Root, season);
}

std::string TellPictures() {
    const TemporaryFolder home;
    MakeAccount(home / "rich", "rich");
    // The sketches are taken from the screen, so a display is opened before the game starts and
    // before its size is read.
    Photographer::OpenDisplay();
    Lobby lobby(home / "rich");
    std::string text, names;
    Sketch strip;
    constexpr int inStrip = 4, width = 24;
    // One character stands for 24 pixels across. The height is halved when sketching because
    // characters are taller than wide: a display of 1080 by 1920 gives 45 by 80, and so 45 columns
    // and 40 rows.
    const Vec2 size = Display::Size() / width;
    const auto stops = LobbyStops();
    for (int i = 0; i < std::ssize(stops); ++i) {
        const LobbyStop& stop = stops[static_cast<std::size_t>(i)];
        // Both generators start afresh at every stop, so a picture doesn't depend on how many
        // numbers the stops before it drew.
        Random::Shared().Seed(1);
        Random::Looks().Seed(1);
        GetOpenMainMenu()->SimulateClickOnTab(TabId::Root, true);
        GetOpenMainMenu()->TabsController()->FadeIn(true);
        lobby.Game.Witness.HavePatience();
        lobby.Game.Hand.Wait(0.3);
        stop.Open();
        // Each stop names its own time to settle; sketching earlier would catch it while it still
        // moves.
        lobby.Game.Hand.Wait(stop.SettlesAfter);
        AddToList(names, stop.Name, ", ");
        strip.Add(
            Sketch::OfScreen({}, static_cast<int>(size.X), static_cast<int>(size.Y / 2), width, {0, 0, 0}));
        // Leave is optional. Popups are closed in either case, so that none covers the next stop.
        if (stop.Leave) stop.Leave();
        CloseAllPopups(lobby.Game);
        // Writes out a strip after every fourth stop and after the last: ten stops give strips
        // after the fourth, eighth and tenth. The exchange also empties names and strip for the
        // next round.
        if ((i + 1) % inStrip == 0 || i + 1 == std::ssize(stops))
            text += std::exchange(names, {}) + "\n" + std::exchange(strip, {}).ToText();
    }
    return text;
}

std::string TellRarities() {
    const TemporaryFolder home;
    MakeAccount(home / "rich", "rich");
    Photographer::OpenDisplay();
    Lobby lobby(home / "rich");
    constexpr int width = 24;
    const Vec2 size = Display::Size() / width;
    std::string text;
    for (const auto& rarity : GetItemService()->Settings()->Rarities) {
        // Seeded for each rarity, so its gear and effects don't change when another rarity is
        // added before it.
        Random::Shared().Seed(1);
        Random::Looks().Seed(1);
        const RewardData reward =
            SummonManager::Instance()->GetRandomGearOfRarity(rarity, TransactionLocation::Freebies);
        Sketch strip;
        // Lets the game go on for some seconds and then adds one picture to the strip of this
        // rarity, which gets five in all.
        const auto look = [&](double seconds) {
            lobby.Game.Witness.HavePatience();
            lobby.Game.Hand.Wait(seconds);
            strip.Add(Sketch::OfScreen({}, static_cast<int>(size.X), static_cast<int>(size.Y / 2), width,
                                       {0, 0, 0}));
        };
        const auto card = std::make_shared<CardPopUpViewData>();
        // The reward has to be a Gear, as the next line reads its settings through the cast
        // pointer.
        card->AssociatedGear = std::dynamic_pointer_cast<Gear>(reward.Item);
        card->ScriptableGear = card->AssociatedGear->GearSettings;
        GetUIService()->ShowPopUp<CardPopUp>(card).Forget();
        look(2);
        CloseAllPopups(lobby.Game);
        GetOpenMainMenu()->SimulateClickOnTab(TabId::Gacha, true);
        lobby.Game.Hand.Wait(1);
        // The same reward is passed twice, which gives two cards to compare with each other.
        Scenes::FindFirst<SummonScreen>()->PlayVisuals({{reward, reward}, {}, {}});
        look(1);
        look(3);  // they lie face down
        // Turns the cards over directly, without a touch. The next two pictures show them 0.7 and
        // 2.7 seconds later.
        for (const auto& summoned : Scenes::FindAll<SummonView>()) summoned->Reveal();
        look(0.7);
        look(2);
        CloseAllPopups(lobby.Game);
        text += rarity->Id + "\n" + strip.ToText();
    }
    return text;
}

std::string TellGrowth() {
    const TemporaryFolder home;
    std::string text;
    for (const char* levels : {"1", "3", "6", "9", "12", "20", "40", "80"}) {
        InNewProcess([&] {
            // Each count of levels gets a new account, so 40 doesn't continue from 20.
            // LeaveAccount is called inside this process because the services read below still
            // hold the account it made.
            LeaveAccount(home / levels, levels, PlaytestOptions());
            std::string has = fmt::format("{} gears, {:.0f} power", GetGearService()->Inventory().Count(),
                                          GetGearService()->GetTotalPower());
            for (const auto& currency : GetWallet()->Currencies)
                if (currency->Amount() > 0)
                    has += fmt::format(", {} {:g}", NameOf(currency->Id), currency->Amount());
            Files::Write(home / "has", has);
        });
        text += fmt::format("After {} levels: {}\n", levels, Files::Read(home / "has").value());
    }
    return text;
}

std::string TellDays() {
    const TemporaryFolder home;
    MakeAccount(home / "12", "12");
    std::string text, before;
    // One account goes through all these days, each in its own process that loads what the one
    // before saved. Days that aren't listed are not played.
    for (const int day : {0, 1, 2, 3, 4, 5, 6, 10, 17, 18, 25}) {
        InNewProcess([&] {
            Lobby lobby(home / "12", day);
            const std::string pages =
                lobby.Explorer.TellPage(TabId::Root, false) + lobby.Explorer.TellPage(TabId::IAPShop, false);
            // What met him goes on the first line, which is read back separately below, so
            // Presented must not contain a line break.
            Files::Write(home / "day", lobby.Presented + "\n" + pages);
            // On the next day there has to be something again.
            lobby.Explorer.TapAll("[Free]");
            SpendPayOf(3, false);
            // Evens out what the day earned and spent, so that the next one starts with the same
            // purse.
            MakeEven(3000, 25, 120);
            NakamaManager::Instance()->SavePendingDataNow();
        });
        std::istringstream lines(Files::Read(home / "day").value());
        std::string now, line;
        std::getline(lines, line);
        text += fmt::format("Day {}:{}\n", day + 1, line);
        while (std::getline(lines, line)) {
            now += "\n" + line + "\n";
            // Keeps only lines that the listed day before didn't have; on the first day all are
            // new. The line breaks around each line make whole lines match, so "Gems 1" isn't
            // found in "Gems 10". Lines that vanish aren't told.
            if (before.find("\n" + line + "\n") == std::string::npos) text += "    " + line + "\n";
        }
        before = now;
    }
    return text;
}

}  // namespace ombrik
