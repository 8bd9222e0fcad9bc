/*
 * Kills a run at chosen moments and checks that the next start of the game continues it unchanged.
 * Each kind of run gets one account and four lives, which follow one another in the same folder.
 * After each frame Life::Watch describes the open workshop as text. Kill stores the last
 * description in that folder and throws, which unwinds the player's run so that Play can wait for
 * the save and end the process. The next life compares the stored text with its own first view of
 * the workshop, and the last life plays on to the end.
 */
#include "playtest/walks/ResumeWalk.h"

#include <fmt/format.h>

#include <array>
#include <sstream>

#include "actions/perks/PerkService.h"
#include "battlefield/stage/GameStateManager.h"
#include "board/gear/GearController.h"
#include "board/grid/BoardText.h"
#include "board/grid/GearGridController.h"
#include "board/grid/IWorn.h"
#include "board/input/GearDeadzone.h"
#include "board/modules/GearMergeModule.h"
#include "board/modules/GearPurchaseModule.h"
#include "board/production/GearSpawnerController.h"
#include "common/names/ItemNames.h"
#include "items/currencies/CurrencyService.h"
#include "items/definitions/ScriptableGear.h"
#include "items/definitions/ScriptableTroop.h"
#include "lobby/notices/ResumeRunPopup.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Numbers.h"
#include "platform/scene/Scene.h"
#include "platform/system/Files.h"
#include "playtest/PlayedGame.h"
#include "playtest/Processes.h"
#include "playtest/players/Accounts.h"
#include "playtest/players/Player.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/generation/FightDetail.h"
#include "run/rules/GameplayService.h"
#include "run/shop/PurchaseShopController.h"
#include "trials/Lives.h"
#include "trials/TemporaryFolder.h"

namespace ombrik {

namespace {

struct Kind {
    // Names the account's folder as well as the kind in error messages, so it must be unique and
    // fit for a path.
    const char* Name;
    // Also the name of a folder: the account of "campaign" is copied from "campaign/11".
    int Level;  // at which its run is played
    const char* Boss;
    bool IsTower;
};
constexpr std::array Kinds{Kind{"campaign", 11, "", false}, Kind{"second round", 28, "", false},
                           Kind{"boss", 2, "Wolf", false}, Kind{"tower", 1, "", true}};

// The lives of each player: in which phase the app is killed. The last run is played to its end.
enum class Death { Workshop, Fight, SameFight, None };
// Must equal the number of values in Death, because a life's number is cast to that enum.
constexpr int LivesOfEach = 4;

// How good a gear is now, whatever made it so.
std::string StateOf(GearController& gear) {
    // Power is cut to a whole number, so that a tiny difference in its fraction doesn't usually
    // count as a change.
    std::string text = fmt::format("{}*{} of power {}", NameOf(gear.gearName), gear.MergeModule().MergeTier(),
                                   static_cast<int>(gear.Power()));
    if (const auto spawner = Ref(&gear).As<GearSpawnerController>()) {
        text += fmt::format(", releases {:.2f}", spawner->RoundedDisplayValue());
        // Progress is left out for spawners that start each fight anew. For the others a launch
        // that is pending counts as full, 1000 ‰, whatever has been gathered; otherwise 0.25 gives
        // 250 ‰.
        if (!spawner->ResetProgressBetweenFights)
            text += fmt::format(", {} ‰ full",
                                RoundToInt(1000 * (spawner->PendingLaunch() ? 1 : spawner->Gathered01())));
    }
    for (const auto& thing : gear.Owner()->GetComponentsInChildren<IWorn>(true))
        text += fmt::format(", worn by {}", thing->Wear());
    return text + '\n';
}

// What the player of a run sees and has in its shop, a line for each thing.
std::string WhatThereIs() {
    // Needs an open shop, since the offers are read from it below. Watch calls this only once the
    // store is fully open.
    const auto& board = *GearGridController::Instance();
    const auto stats = GameWorldStatsManager::Instance();
    const auto progress = GameProgressManager::Instance();
    std::string text = "board:\n" + BoardText::Write(board);
    board.ForEachGear([&](GearController& gear) { text += StateOf(gear); });
    for (const auto& gear : Scenes::FindFirst<GearDeadzone>()->Gears())
        text += "put aside: " + StateOf(*gear);
    text += fmt::format("coins: {}\nhearts: {}/{}\nfight: {} of {}\ndefeats: {}\n", stats->Coins(),
                        stats->CurrentHealth(), stats->MaxHealth(), progress->FightIndex() + 1,
                        progress->FightCount(), progress->FailCount());
    for (const auto id : {ItemNames::Diamonds, ItemNames::BossModeTicket, ItemNames::TowerModeTicket})
        text += fmt::format("{}: {}\n", NameOf(id), GetWallet()->GetAmount(id));
    for (const auto& fight : progress->AllFights()) {
        // Fights that are already over are left out, so a difference in them isn't reported. The
        // current one is still listed.
        if (fight->FightIndex() < progress->FightIndex()) continue;
        text += fmt::format("enemies: {}", fight->HasStructure() ? fight->Structure->Name() + " " : "");
        for (const auto& enemy : fight->Enemies) text += enemy.Character->Name() + " ";
        text += fmt::format("of power {}, structures of {:.2f} times their health\n",
                            static_cast<int>(fight->FightGearPower), fight->StructureHealthMultiplier());
    }
    if (const auto perks = CurrentMode()->TryGetModuleOfType<IPerkModeModule>()) {
        for (const auto& perk : perks->PerkService().Perks())
            text += fmt::format("perk: {} {}\n", NameOf(perk->Id()), perk->Level());
    }
    const auto shop = PurchaseShopController::OpenShop();
    for (const auto& gear : shop->GetCurrentGearsInSlots()) {
        // An empty slot still gets a line, which keeps the offers after it on the same lines in
        // both texts.
        text += gear ? fmt::format("offer: {}*{} for {}{}\n", NameOf(gear->gearName),
                                   gear->MergeModule().MergeTier(), gear->PurchaseModule().CurrentCost(),
                                   gear->PurchaseModule().RewardedADButtonForPurchase ? " or a video" : "")
                     : "offer: none\n";
    }
    return text + fmt::format("all at once: {}\nreroll: {}, {} free\n", shop->OffersAll(),
                              shop->RerollPrice(), shop->FreeRerolls());
}

void Compare(const std::string& before, const std::string& after, const std::string& when) {
    if (before == after) return;
    std::istringstream old(before), now(after);
    std::string problems;
    // The comma operator reads a line from both texts in each round, and the loop goes on while
    // either still has one. If the old text has a line more, it is reported as: was "reroll", is
    // "". A line missing in the middle shifts those below it, so they can show up as differences
    // too.
    for (std::string a, b; std::getline(old, a), std::getline(now, b), old || now;) {
        if (a != b) problems += fmt::format("  was \"{}\", is \"{}\"\n", a, b);
        // A stream that has run out may leave its string untouched, and the last line would then
        // be compared again.
        a.clear(), b.clear();
    }
    throw Error(fmt::format("{}: a run that goes on isn't as it was:\n{}", when, problems));
}

class Life {
public:
    Life(const std::filesystem::path& home, const Kind& kind, int number, const PlaytestOptions& options)
        : _kind(kind),
          _death(static_cast<Death>(number)),
          _memory(home / "WhatThereWas"),
          _game(home, options.Seed, options.ForGame()),
          _player(Player::Create(PlayerSkill::plain, _game.Hand, options.Seed)) {
        _player->Boss = kind.Boss;
        _player->ClimbsTower = kind.IsTower;
        // The handler keeps `this`, so a Life must stay where it was made while its game runs.
        _game.AfterFrame = [this] { Watch(); };
    }

    void Play() {
        _game.Play([&] {
            try {
                // Watch runs within the frames of this call, so what Kill throws comes out here. A
                // return without it means that the run ended by itself, which is right for the
                // last life alone.
                _player->PlayRun();
            } catch (const Killed&) {
                WaitForDisk();
                Die();
            }
            if (_death != Death::None) throw Error("The run ended too early.");
            Die();
        });
    }

private:
    // Has no base class, so that a handler for std::exception on the way up doesn't swallow it.
    struct Killed {};

    // Frames are much faster here than for players, and the disk isn't.
    void WaitForDisk() {
        // Must come first: waiting runs more frames, and Watch could throw Killed again from
        // within the handler that is dealing with it.
        _game.AfterFrame = nullptr;
        while (!NakamaManager::Instance()->SavePendingDataNow()) _game.Hand.Wait(Hand::Frame);
    }

    void Watch() {
        const auto states = GameStateManager::Instance();
        if (!states) return;
        // Asked in each frame before any early return, because the popup is gone by the time the
        // workshop can be compared.
        if (Popup::TryGetActive<ResumeRunPopup>()) _hasBeenAsked = true;
        const GameState state = states->CurrentGameState();
        if (state == GameState::Combat) return WatchFight();
        // Outside of combat the count returns to 0, so the frames of several short fights don't
        // add up.
        _framesOfFight = 0;
        if (!PurchaseShopController::IsStoreFullyOpen()) return;
        // Happens once in a life, at the first fully open workshop, before the player's later
        // purchases could change what is compared.
        if (!std::exchange(_hasLooked, true)) LookBack();
        // Not reached during combat, so `_shop` then still holds the workshop as it was before the
        // fight. That is the state to which a life killed in a fight is expected to return.
        _shop = WhatThereIs();
        // Some fights and purchases later, once nothing has changed for a while.
        constexpr int settled = 40, someFights = 2;
        // exchange gives the description of the frame before and stores the new one. Any change
        // sets the count to 0, so a kill in the workshop needs 41 frames in a row without one.
        _calmFrames = std::exchange(_lastShop, _shop) == _shop ? _calmFrames + 1 : 0;
        // FightIndex starts at 0, so 2 means that two fights lie behind the player.
        const bool hasPlayed =
            GameProgressManager::Instance()->FightIndex() >= someFights && !Player::TopPopup();
        if (_death == Death::Workshop && hasPlayed && _calmFrames > settled) Kill();
    }

    void WatchFight() {
        constexpr int longEnough = 200;
        // Kills in the 201st frame of a fight. The other two deaths let the fight pass.
        if (++_framesOfFight > longEnough && (_death == Death::Fight || _death == Death::SameFight)) Kill();
    }

    // The first life has nothing to look back to.
    void LookBack() const {
        const auto before = Files::Read(_memory);
        const std::string when = fmt::format("{}, life {}", _kind.Name, static_cast<int>(_death) + 1);
        if (!before) return;
        // Checked before the comparison, so a run that is continued without a question fails even
        // if nothing in it has changed.
        if (!_hasBeenAsked) throw Error(when + ": nobody asks whether the run goes on.");
        Compare(*before, WhatThereIs(), when);
    }

    void Kill() {
        Files::Write(_memory, _shop);
        throw Killed();
    }

    const Kind& _kind;
    const Death _death;
    // Lies in the account's own folder, which is how the text reaches the next life in another
    // process.
    const std::string _memory;
    // Declared before the player, which uses its Hand: members are made in this order and
    // destroyed in reverse.
    PlayedGame _game;
    std::unique_ptr<Player> _player;
    bool _hasBeenAsked = false, _hasLooked = false;
    std::string _shop, _lastShop;
    int _calmFrames = 0, _framesOfFight = 0;
};

void MakeAccount(const std::filesystem::path& folder, const Kind& kind, PlaytestOptions options) {
    options.Boss = kind.Boss;
    options.IsTower = kind.IsTower;
    options.Levels = {kind.Level};
    if (!RunInProcess([&] { MakeAccounts(folder, PlayerSkill::plain, 1, options); }))
        throw Error("No account could be made.");
}

}  // namespace

int WalkThroughInterruptedRuns(const PlaytestOptions& options) {
    const TemporaryFolder accounts;
    for (const Kind& kind : Kinds) MakeAccount(accounts / kind.Name, kind, options);
    return PlayLives(
        LivesOfEach * static_cast<int>(Kinds.size()), 0,
        [&](const std::filesystem::path& home, int seed, const LifeReport&) {
            // Seed 9 gives 9 / 4 = 2, the boss, and 9 % 4 = 1, the death in a fight.
            const Kind& kind = Kinds.at(static_cast<std::size_t>(seed / LivesOfEach));
            // Only the first life of a kind copies the account. A later one must find the folder
            // as the killed game left it, or there would be no run to continue.
            if (!std::filesystem::exists(home))
                std::filesystem::copy(accounts / kind.Name / std::to_string(kind.Level), home,
                                      std::filesystem::copy_options::recursive);
            Life(home, kind, seed % LivesOfEach, options).Play();
        },
        LivesOfEach);
}

}  // namespace ombrik
