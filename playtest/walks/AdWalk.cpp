/*
 * Visits the places where the game offers a video or shows an ad, each in a process of its own
 * with a copy of one prepared account. Places() describes them as data: how a Viewer arrives,
 * which control to press, and how to see the outcome. Visit sends a place with GoesOn to
 * SitThroughAd, which checks that the game is blocked during the ad and given back after it. The
 * others go to WatchVideos, which checks that a number grows. With a silent network the
 * expectations turn round: no ad may come and nothing may be paid.
 */
#include "playtest/walks/AdWalk.h"

#include <fmt/format.h>

#include <functional>

#include "battlefield/stage/GameStateManager.h"
#include "battlefield/structures/SiegeTowerService.h"
#include "battlefield/units/TroopHealthController.h"
#include "board/gear/GearController.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "collection/reveal/SummonScreen.h"
#include "commerce/CurrencyFreebieController.h"
#include "commerce/ads/InterstitialPopUps.h"
#include "commerce/ads/RvPlacementService.h"
#include "commerce/ads/RvSmallPack.h"
#include "commerce/chains/ChainedOfferPopup.h"
#include "commerce/chains/LiveOpsManager.h"
#include "common/localization/Localization.h"
#include "framework/BaseGameContext.h"
#include "framework/popups/Popup.h"
#include "framework/screens/GameplayScreen.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/views/UIService.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/definitions/ScriptableGlobalGameplayBoostData.h"
#include "items/gears/GearService.h"
#include "items/rewards/RewardSystem.h"
#include "liveops/offers/FeatureClient.h"
#include "liveops/package/TeskerLive.h"
#include "lobby/boosts/TimedBoostView.h"
#include "lobby/notices/RvConsecutiveLoss.h"
#include "persistence/records/AdSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/scene/Scene.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "playtest/Processes.h"
#include "playtest/players/Accounts.h"
#include "playtest/players/Player.h"
#include "playtest/walks/ChosenStops.h"
#include "progression/chests/DailyChestPopup.h"
#include "progression/chests/DailyChestService.h"
#include "progression/chests/RvDailyChest.h"
#include "progression/quests/ActivityService.h"
#include "progression/quests/QuestSO.h"
#include "progression/quests/views/QuestItem.h"
#include "progression/quests/views/QuestPopup.h"
#include "run/flow/Gameplay.h"
#include "run/hud/FailGameCanvasController.h"
#include "run/hud/InGamePausePopUp.h"
#include "run/hud/WinGameCanvasController.h"
#include "run/shop/GearStoreSlot.h"
#include "run/shop/PurchaseShopController.h"
#include "sdk_bridge/AccessProcess.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/LocalGrindleBackend.h"
#include "trials/TemporaryFolder.h"

namespace ombrik {

namespace {

using Control = Ref<SceneObject>;

// A player who watches every video.
class Viewer {
public:
    // Comes home before the wallet is touched, and takes away the pause between ads, which matters
    // where two videos are watched in a row.
    Viewer(PlayedGame& game, int seed)
        : _hand(game.Hand), _player(Player::Create(PlayerSkill::plain, game.Hand, seed)) {
        _player->ComeHome();
        Network().SecondsBetweenAds = 0;
        // Skip tickets would replace the videos.
        GetWallet()->Consume(ItemNames::SkipTicket, GetWallet()->GetAmount(ItemNames::SkipTicket));
    }

    // The cast to a reference throws if the backend isn't the local one. The settings are returned
    // by reference, so what a caller writes reaches the network itself.
    static LocalAdSettings& Network() {
        return dynamic_cast<LocalGrindleBackend&>(Grindle::Backend()).AdNetwork().Settings;
    }

    void Wait(double seconds) { _hand.Wait(seconds); }
    // Asks again every 0.05 seconds of waiting, and once more at the end. So the condition is
    // asked at least once, even if the time is zero or negative, as it can be in SitThroughAd. The
    // condition may also act, for instance press a button.
    bool Sees(double seconds, const std::function<bool()>& what) {
        for (const double end = Clock::UnscaledTime() + seconds; Clock::UnscaledTime() < end; Wait(0.05))
            if (what()) return true;
        return what();
    }
    // Gives up with an error after 60 seconds, so a place that hangs ends as a fault.
    void WaitFor(const char* what, const std::function<bool()>& hasHappened) {
        if (!Sees(60, hasHappened)) throw Error(fmt::format("{} never comes.", what));
    }
    // Presses a control. Gears of the shop are dragged onto the board instead.
    void Press(const Control& control) {
        if (control->GetComponent<GearController>()) return Place(*control);
        // The control may be a mere frame around its button. Then the button is tapped, and
        // otherwise the control itself.
        const auto button = control->GetComponentInChildren<Button>();
        const SceneObject& target = button ? *button->Owner() : *control;
        _hand.BringIntoView(target);
        _hand.Tap(target);
    }
    // The button with that text.
    static Control Find(const char* key) {
        // Compares what the buttons show with the translation of the key, so it works in whatever
        // language is set. Only the first text below each button counts, and it must match
        // entirely.
        const std::string label = Localization::GetTranslation(key);
        for (const auto& button : Scenes::FindAll<Button>()) {
            const auto text = button->Owner()->GetComponentInChildren<Text>();
            if (text && text->GetText() == label) return button->Owner();
        }
        throw Error(fmt::format("There is no button \"{}\".", label));
    }

    void ComeHome() { _player->ComeHome(); }
    // Plays until the first shop of a run, for the campaign or against that boss.
    void BeginRun(const char* boss = "") {
        // The exception leaves PlayRun from within its callback, so the run stays open at its
        // first shop. It doesn't derive from std::exception, so a handler for those on the way
        // wouldn't swallow it.
        struct HasBegun {};
        _player->Boss = boss;
        _player->RunBegins = [] { throw HasBegun(); };
        try {
            _player->PlayRun();
        } catch (const HasBegun&) {
            return;
        }
    }
    // Needs an open shop, as after BeginRun. Returns only when combat has begun, so callers can
    // act on the fight at once.
    void Fight() {
        Wait(1);
        Press(PurchaseShopController::OpenShop()->ActiveFightButton()->Owner());
        WaitFor("A fight",
                [] { return GameStateManager::Instance()->CurrentGameState() == GameState::Combat; });
    }
    // Decides the fight by a cheat instead of playing it out, so that the outcome doesn't depend
    // on the player's skill or the seed.
    void EndRun(bool isWon) {
        AccessProcess::Trust();
        const auto run = Scenes::FindFirst<Gameplay>();
        isWon ? run->CheatWinFight() : run->CheatLoseFight();
    }

private:
    // Drags the gear to the first peg that is neither locked nor taken. If there is none, nothing
    // moves, GearsOnBoard doesn't grow, and the place is reported as paying nothing.
    void Place(const SceneObject& gear) {
        for (const auto& peg : GearGridController::Instance()->GetAllPegs())
            if (!peg->Locked() && !peg->GearDisplay())
                return _hand.Carry(Vec2::Of(gear.Position()), Vec2::Of(peg->Owner()->Position()));
    }

    Hand& _hand;
    std::unique_ptr<Player> _player;
};

// A place where the game offers a video or shows an ad.
struct Place {
    std::string Name;
    std::function<void(Viewer&)> Arrive;
    std::function<Control()> Button;    // the offer of the video; null while there is none
    std::function<double()> Paid;       // a number that grows when the video is paid
    std::function<bool()> GoesOn = {};  // instead of Paid, for ads without pay: the game goes on
    std::string Remote = {};            // remote values that switch the place on
    // So many videos are watched in turn before Paid is compared with its value before the first
    // one. A silent network gets only one try.
    int Videos = 1;
};

// The first visible object of that name below a component of that class.
template <class T>
std::function<Control()> Below(const char* name) {
    // Searches anew at each call, so a page that was rebuilt after a video yields its present
    // control. The name is kept as a pointer, which is enough for the literals passed here.
    return [name]() -> Control {
        for (const auto& each : Scenes::FindAll<T>()) {
            const auto found = each->Owner()->FindBelow(name);
            if (found && found->IsActiveInHierarchy()) return found;
        }
        return nullptr;
    };
}
std::function<void(Viewer&)> OnPage(TabId tab) {
    return [tab](Viewer& you) {
        GetOpenMainMenu()->SimulateClickOnTab(tab, true);
        you.Wait(1);
    };
}

// The sum of all gears and currencies.
double Goods() {
    double goods = GetGearService()->Inventory().Count();
    for (const auto& currency : GetWallet()->Currencies) goods += GetWallet()->GetAmount(currency->Id);
    for (const PendingReward& reward : GetItemService()->Reward().GetPendingRewards()) goods += reward.Amount;
    return goods;
}
double GearsOnBoard() {
    // Counts pegs that hold a gear, so a gear bought with a video shows only once it lies on the
    // board.
    const auto pegs = GearGridController::Instance()->GetAllPegs();
    return static_cast<double>(
        std::ranges::count_if(pegs, [](const auto& peg) { return bool(peg->GearDisplay()); }));
}
double TowerHealth() { return GetSiegeTowerService()->PlayerTower()->HealthController->Health(); }
// The tries that are left to improve the first chest.
double TriesToRaiseIt() {
    const auto chests = GetDailyChestService();
    // Needs a chest, which OpenChest provides: at() throws if there is no slot of that number.
    const auto& slot = GetData<DailyChestSave>()->Slots.at(static_cast<std::size_t>(chests->GetFirstChest()));
    return static_cast<double>(std::ranges::count_if(
        slot.UpgradeStatuses, [](const auto status) { return status != ChestUpgradeStatus{}; }));
}

Control SurpriseOfTheShop() {
    // Gives null when there is no gift or it can't be claimed, which WatchVideos reports as a
    // missing offer.
    const auto gift = Scenes::FindFirst<RandomFreebieController>();
    return gift && gift->IsClaimable() ? gift->Claim()->Owner() : nullptr;
}
// Gives the gear and not the button of its slot, because Press drags a gear onto the board.
Control GearForAVideo() {
    for (const auto& slot : Scenes::FindAll<GearStoreSlot>())
        if (slot->GearDisplay() && slot->Payment() == PaymentMode::RewardedVideo)
            return slot->GearDisplay()->Owner();
    return nullptr;
}

// A video is only offered after the free summon was used.
void UseFreeSummon(Viewer& you) {
    OnPage(TabId::Gacha)(you);
    you.Press(Below<SummonScreen>("SummonX1Button")());
    you.Wait(3);
    // Going home leaves whatever the summon has opened. Then the page is entered again to look for
    // the offer.
    you.ComeHome();
    OnPage(TabId::Gacha)(you);
}
void OpenChest(Viewer& you) {
    // The chest must exist before the popup opens, since the popup asks for the first one as it is
    // initialised.
    GetWallet()->Consume(ItemNames::BossGem, GetWallet()->GetAmount(ItemNames::BossGem));
    GetDailyChestService()->EnsureHasChest();
    Popup::New<DailyChestPopup>().OnOpen(
        [](auto& popup) { popup.Initialize(GetDailyChestService()->GetFirstChest()); });
    you.Wait(1);
}
void OpenChestsOfLosers(Viewer& you) {
    GetUIService()->ShowPopUp<RvConsecutiveLossPopUp>().Forget();
    you.Wait(1);
}
const auto& QuestsOfTheDay() {
    return GetActivityService()->GetActiveQuestGroupNoRefresh(QuestGroupType::Daily)->Quests;
}
void OpenQuests(Viewer& you) {
    Popup::New<QuestPopup>().Build()->OpenQuestScreen(QuestGroupType::Daily);
    you.Wait(1);
}
double ExperienceOfTheDay() { return GetActivityService()->GetTrack(QuestGroupType::Daily)->CurrentXP(); }
Control NextStepOfChain() {
    // The popup must be open already. The state of each step is asked by the button's position, so
    // the order of the buttons has to be that of the offers.
    const auto popup = Scenes::FindFirst<ChainedOfferPopup>();
    const auto steps = popup->Owner()->GetComponentsInChildren<ChainedOfferButton>();
    for (int i = 0; i < std::ssize(steps); ++i)
        if (popup->GetStateForIndex(i) == ChainedOfferButton::State::Current)
            return steps[i]->PurchaseButtonComponent()->Owner();
    return nullptr;
}
void ComeToVideoOfChain(Viewer& you) {
    GetLiveOpsManager()->SetTrackingEventSource("badge", "main_menu");
    Tesker::TeskerLive::FeatureClient()->GetFeatureById("welcome")->TryTrigger("", true);
    you.Wait(2);
    // Afterwards the step with the video is the current one, so the same function finds it as the
    // button of this place.
    you.Press(NextStepOfChain());  // the step before the video is free
    you.Wait(3);
}

// Needs a run that has begun, unlike Pause, which begins one itself. The last wait leaves time for
// the buttons of the defeat screen.
void Lose(Viewer& you) {
    you.Fight();
    you.EndRun(false);
    you.WaitFor("Defeat",
                [] { return GameStateManager::Instance()->CurrentGameState() == GameState::FailGame; });
    you.Wait(5);
}
void Pause(Viewer& you) {
    you.BeginRun();
    you.Fight();
    you.Press(Scenes::FindFirst<PauseButton>()->Owner());
    you.Wait(1);
}

bool IsHome() { return bool(GetOpenMainMenu()); }
bool IsFighting() { return GameStateManager::Instance()->CurrentGameState() == GameState::Combat; }

// Puts the search off until the button is needed, when the player has arrived. A missing label
// throws here instead of giving null.
std::function<Control()> Labelled(const char* key) {
    return [key] { return Viewer::Find(key); };
}

// First come the places with a paid video, then those with an ad. The position in the list is the
// number of the job and the name of its account folder, and the names are what the options choose
// from.
std::vector<Place> Places() {
    return {
        {"Surprise", OnPage(TabId::IAPShop), SurpriseOfTheShop, Goods},
        {"SmallPack", OnPage(TabId::IAPShop), Below<RvSmallPack>("Video"), Goods},
        {"Summon", UseFreeSummon, Below<SummonScreen>("Video"), Goods},
        {"Boost", OnPage(TabId::Root), Below<TimedBoostView>("Watch"),
         [] {
             // Counts the boosts whose \"Watch\" is hidden, since a paid boost hides it: with one
             // of three running the number goes from 1 to 2.
             const auto boosts = Scenes::FindAll<TimedBoostView>();
             return static_cast<double>(std::ranges::count_if(
                 boosts, [](const auto& boost) { return !boost->Owner()->FindBelow("Watch")->IsActive(); }));
         }},
        {"BetterChest", OpenChest, Below<RvDailyChest>("WatchVideo"), TriesToRaiseIt},
        {.Name = "ChestAfterLosses",
         .Arrive = OpenChestsOfLosers,
         .Button = Below<RvConsecutiveLossPopUp>("WoodChest"),
         .Paid = Goods,
         .Videos = 2},
        {"Quest",
         [](Viewer& you) {
             const auto& quest = QuestsOfTheDay().front();
             // The offer to complete a quest needs one that is begun but not finished. A goal of 5
             // gets 3. A goal of 1 gets 1 and is finished, so the second quest is begun instead,
             // with 4 of 6 for example.
             quest->AddProgression((quest->GoalAmount + 1) / 2);
             if (quest->IsCompleted())
                 QuestsOfTheDay().at(1)->AddProgression(QuestsOfTheDay()[1]->GoalAmount * 2 / 3);
             OpenQuests(you);
         },
         Below<QuestItem>("CompleteNow"), ExperienceOfTheDay},
        {"Chain", ComeToVideoOfChain, NextStepOfChain, Goods},

        {.Name = "Gear",
         .Arrive = [](Viewer& you) { you.BeginRun(); },
         .Button = GearForAVideo,
         .Paid = GearsOnBoard,
         .Remote =
             R"({"ABTestingGetBestGearRVConfig": {"baselinePercentChance": 100, "minTurnToShow": 0, "minFightsBetweenShowing": 0}})"},
        {.Name = "AllGears",
         .Arrive =
             [](Viewer& you) {
                 you.BeginRun();
                 you.Wait(1);  // the button ignores presses in its first moment
             },
         .Button = Below<PurchaseShopController>("ClaimAllRewardedADButton"),
         .Paid = GearsOnBoard,
         .Remote =
             R"({"InGameShopConfig": {"EnableShopTypeSystem": true, "ShopTypeByWaveJson": "[\"CLAIM_ALL\"]"}})"},
        {.Name = "Tower",
         .Arrive =
             [](Viewer& you) {
                 you.BeginRun();
                 you.Fight();
                 const auto tower = GetSiegeTowerService()->PlayerTower()->HealthController;
                 // Takes four fifths of the health, 80 of 100, so that the tower has something to
                 // heal and its health can grow by the video.
                 tower->IncrementHealth(-0.8 * tower->Health());
                 you.Wait(0.5);
             },
         .Button = Below<GameplayScreen>("RvVariant"),
         .Paid = TowerHealth,
         .Remote =
             R"({"ABTestingHeroBuildingConfig": {"Enable": true}, "SiegeTowerHealConfig": {"Enabled": true, "MinLevel": 0}})"},
        {"DoublePay",
         [](Viewer& you) {
             you.BeginRun();
             you.Fight();
             you.EndRun(true);
             // The pay is measured only after the arrival, so what the victory itself has brought
             // by then isn't mistaken for the video's reward.
             you.WaitFor("Victory", [] { return bool(Below<WinGameCanvasController>("CollectX2Button")()); });
             you.Wait(3);
         },
         Below<WinGameCanvasController>("CollectX2Button"), Goods},
        {.Name = "Revive",
         .Arrive =
             [](Viewer& you) {
                 // The remote value below concerns the boss mode, so this run is against a boss.
                 // Paid goes from 0 to 1 when the game leaves the state of defeat.
                 you.BeginRun("Wolf");
                 Lose(you);
             },
         .Button = Below<FailGameCanvasController>("ReviveRVObject"),
         .Paid =
             [] { return double(GameStateManager::Instance()->CurrentGameState() != GameState::FailGame); },
         .Remote = R"({"BossModeReviveConfig": {"ReviveOption": 1}})"},

        {.Name = "Defeat",
         .Arrive =
             [](Viewer& you) {
                 you.BeginRun();
                 Lose(you);
             },
         .Button = Below<FailGameCanvasController>("Continue"),
         .GoesOn = IsHome},
        {.Name = "EndOfRun",
         .Arrive =
             [](Viewer& you) {
                 Pause(you);
                 // Opens the question whether to end the run. Its button has the same label, and
                 // pressing that one is left to the check, as it should bring the ad.
                 you.Press(Viewer::Find("l_end_run"));
                 you.Wait(1);
             },
         .Button = Labelled("l_end_run"),
         .GoesOn = IsHome},
        {.Name = "EndInSettings",
         .Arrive =
             [](Viewer& you) {
                 Pause(you);
                 you.Press(Viewer::Find("l_settings"));
                 you.Wait(1);
                 you.Press(Viewer::Find("l_end_run"));  // leads back to the pause, which asks
                 you.Wait(1);
             },
         .Button = Labelled("l_end_run"),
         .GoesOn = IsHome},
        {.Name = "AfterShop",
         .Arrive = [](Viewer& you) { you.BeginRun(); },
         .Button = [] { return PurchaseShopController::OpenShop()->ActiveFightButton()->Owner(); },
         .GoesOn = IsFighting,
         .Remote = R"({"FullScreenInterstitialRemoteConfig": {"triggerPostStore": true}})"},
        {.Name = "ClaimedQuest",
         .Arrive =
             [](Viewer& you) {
                 // Fills the whole goal, so that the quest can be claimed when the popup opens.
                 QuestsOfTheDay().front()->AddProgression(QuestsOfTheDay().front()->GoalAmount);
                 OpenQuests(you);
             },
         .Button = Below<QuestItem>("ClaimButton"),
         .GoesOn = IsHome,
         .Remote = R"({"FullScreenInterstitialRemoteConfig": {"triggerQuestClaim": true}})"},
    };
}

bool IsAdShown() { return bool(Scenes::FindFirst<LocalAdvert>()); }

void WatchVideos(Viewer& you, const Place& place, bool isSilent) {
    const double before = place.Paid();
    // Without an answer from the network a second video would show nothing new.
    for (int video = 0; video < (isSilent ? 1 : place.Videos); ++video) {
        const Control button = place.Button();
        if (!button && !isSilent) throw Error("no video is offered");
        // A silent network may hide the offer altogether. That is fine, and the checks below still
        // make sure that nothing is shown or paid.
        if (button) you.Press(button);
        const bool isShown = you.Sees(2, IsAdShown);
        // Equal values are wrong in both cases: a video in spite of silence, or none although the
        // network answers. The check of the pay below works the same way.
        if (isShown == isSilent)
            throw Error(isShown ? "a silent network shows a video" : "it answers \"none\"");
        // Waits at most 10 seconds for the video to end, and then gives the reward 3 more to
        // arrive.
        you.Sees(10, [] { return !IsAdShown(); });
        you.Wait(3);
    }
    const bool isPaid = place.Paid() > before;
    if (isPaid == isSilent) throw Error(isPaid ? "it pays without a video" : "its video pays nothing");
}

void SitThroughAd(Viewer& you, const Place& place, bool isSilent) {
    constexpr double patience = 6;
    // The ad lasts longer than the patience, so a game that frees its input by a timer of its own
    // is caught while the ad is still up.
    Viewer::Network().InterstitialSeconds = 15;
    you.WaitFor("An ad", &Grindle::IsInterstitialAvailable);
    // This must come after the wait for an ad, because a network that is silent from the start
    // would never load one.
    if (isSilent) Viewer::Network().NeverAnswers = 1;  // the ad itself is loaded already
    double since = Clock::UnscaledTime();
    you.Press(place.Button());
    // The condition also answers the popup that may come first. The time starts again with that
    // press, so reading the question isn't counted as delay.
    const bool isShown = you.Sees(4, [&] {
        if (Scenes::FindFirst<PreFsPopUp>()) {  // a popup that asks first, once a day
            you.Wait(1);
            since = Clock::UnscaledTime();
            you.Press(Viewer::Find("l_continue"));
        }
        return IsAdShown();
    });
    if (isShown == isSilent) throw Error(isShown ? "a silent network shows an ad" : "no ad comes");
    const auto isFree = [] { return BaseGameContext::Instance()->IsInputFree(); };
    // While the ad is up, the start of the patience moves along with the clock, so afterwards it
    // is the moment when the ad ended.
    for (; IsAdShown(); since = Clock::UnscaledTime()) {
        if (isFree()) throw Error("the game goes on below the ad");
        you.Wait(0.1);
    }
    // After an ad nearly the full 6 seconds are left. When none came, the 4 seconds of looking for
    // it are already spent, so about 2 remain.
    if (!you.Sees(since + patience - Clock::UnscaledTime(), isFree)) throw Error("the game isn't given back");
    you.WaitFor("What comes after it", place.GoesOn);
}

// Any chance above zero counts as silent, so {\"ads\": {\"neverAnswers\": 0.5}} does too. Without
// these settings the network answers.
bool IsSilent(const std::string& sdk) {
    const Json settings = sdk.empty() ? Json::Members() : Json::Parse(sdk, {.AllowComments = true});
    const Json* ads = settings.Find("ads");
    const Json* chance = ads ? ads->Find("neverAnswers") : nullptr;
    return chance && chance->AsDouble() > 0;
}

void Visit(const Place& place, PlayedGame& game, int seed, bool isSilent) {
    Viewer you(game, seed);
    place.Arrive(you);
    if (place.GoesOn)
        SitThroughAd(you, place, isSilent);
    else
        WatchVideos(you, place, isSilent);
    // Reached only when no check has thrown, so a printed line means that the place has passed.
    fmt::print("{}: {}\n", place.Name,
               isSilent       ? "nothing comes, and the game goes on"
               : place.GoesOn ? "an ad, and the game goes on"
                              : "watched and paid");
}

}  // namespace

int WalkThroughAds(const PlaytestOptions& options) {
    auto places = Places();
    // An unknown name throws here, before any process is started.
    KeepChosen(places, options.Stops);
    const TemporaryFolder home;
    // The account is made once and copied for each place. Without it there is nothing to visit, so
    // a failure ends the walk.
    if (!RunInProcess([&] { LeaveAccount(home / "rich", "rich", options); })) return 1;
    int faults = 0;
    const auto note = [&](int, bool hasSucceeded) {
        // A failed place adds one, and the others are still visited.
        faults += !hasSucceeded;
        return true;
    };
    const auto visit = [&](int job) {
        const Place& place = places.at(static_cast<std::size_t>(job));
        const auto account = home / std::to_string(job);
        // What one place spends or wins stays in its own copy and can't change what another one
        // finds.
        std::filesystem::copy(home / "rich", account, std::filesystem::copy_options::recursive);
        auto settings = options.ForGame();
        settings.HasLessons = false;
        // An ad network that never answers has no ads. To test whether the game gets stuck in an ad, the network stops
        // answering only after the ad was loaded.
        const bool isSilent = IsSilent(settings.Sdk);
        // Silence is read before the settings are cleared. The ad can then load, and SitThroughAd
        // silences the network itself.
        if (isSilent && place.GoesOn) settings.Sdk.clear();
        if (!place.Remote.empty()) settings.RemoteItems = place.Remote;
        // players get no ads on their first day
        constexpr std::int64_t twoDaysLater = 1'773'144'000 + 2 * 86400;
        // The clock given to the game stands at one moment, 1'773'316'800, and doesn't advance.
        // The lambda needs no capture, as the value is a constant expression.
        settings.Now = [] { return DateTime::FromUnixSeconds(twoDaysLater); };
        if (!options.Pictures.empty()) settings.Photographer.emplace(options.Pictures, place.Name);
        const auto boost = Assets::Load<ScriptableGlobalGameplayBoostData>("lobby/boosts/Boosts/Fury");
        boost->IsOffered = true;  // new players aren't offered any
        PlayedGame game(account, options.Seed, std::move(settings));
        try {
            game.Play([&] { Visit(place, game, options.Seed, isSilent); });
        } catch (const std::exception& error) {
            // The checks don't know where they are, so the name of the place is added here.
            throw Error(fmt::format("{}: {}", place.Name, error.what()));
        }
    };
    RunInProcesses(static_cast<int>(places.size()), visit, note);
    return faults > 0 ? 1 : 0;
}

}  // namespace ombrik
