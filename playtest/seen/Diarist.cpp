/*
 * Plays runs and writes a diary of them as text. Two paths meet here: Trade acts in the shop, step
 * by step through Try, while Watch runs after each frame, also during such a step, and notes
 * phases, sounds, moves, forecasts and popups. Watch also seeds chance and fells the enemies. What
 * was seen last is kept in members, and screens and popups are told by what differs from that.
 */
#include "playtest/seen/Diarist.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <cmath>
#include <regex>

#include "battlefield/stage/GameStateManager.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "board/gear/GearController.h"
#include "board/grid/BoardText.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/input/GearDeadzone.h"
#include "board/input/GearPlacementModule.h"
#include "board/modules/GearLockModule.h"
#include "board/modules/GearMergeModule.h"
#include "board/pieces/CoinBlockerController.h"
#include "board/pieces/PassingHint.h"
#include "board/pieces/PurchaseableGemGearController.h"
#include "board/production/GearSpawnerController.h"
#include "commerce/CurrencyTransactionButton.h"
#include "commerce/prices/GemTransactionHelper.h"
#include "common/names/ItemNames.h"
#include "framework/popups/PopupSystem.h"
#include "framework/screens/GameplayScreen.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/screens/UIManager.h"
#include "items/currencies/CurrencySO.h"
#include "items/currencies/CurrencyService.h"
#include "items/definitions/ScriptableTroop.h"
#include "persistence/PlayerLevel.h"
#include "platform/data/Random.h"
#include "platform/data/Split.h"
#include "platform/draw/Camera.h"
#include "platform/input/Input.h"
#include "platform/scene/Scene.h"
#include "platform/sound/AudioClip.h"
#include "platform/sound/AudioOutput.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/ElementFrame.h"
#include "playtest/players/Outlook.h"
#include "playtest/seen/Belongings.h"
#include "playtest/seen/BoardWords.h"
#include "playtest/seen/Rounded.h"
#include "playtest/seen/Sight.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/shop/GearStoreSlot.h"
#include "run/shop/PurchaseShopController.h"

namespace ombrik {

namespace {

constexpr int FightsWithMoves = 3;
constexpr double UntilHelpComes = 6;  // seconds of a fight

int FightIndex() { return GameProgressManager::Instance()->FightIndex(); }

std::map<std::string, double> Purse() {
    std::map<std::string, double> amounts;
    for (const auto& currency : GetWallet()->Currencies) amounts[NameOf(currency->Id)] = currency->Amount();
    return amounts;
}
std::string Difference(const std::map<std::string, double>& before,
                       const std::map<std::string, double>& now) {
    std::string text;
    for (const auto& [name, amount] : now)
        if (const double gain = amount - before.at(name); gain != 0)
            AddToList(text, fmt::format("{} {:+}", name, gain), ", ");
    return text;
}

std::string NameOfGear(const GearController& gear) {
    const int tier = gear.MergeModule().MergeTier();
    // A gear of tier 1 goes without a number, one of tier 3 ends in "*3".
    return WordFor(gear.gearName) + (tier > 1 ? fmt::format("*{}", tier) : "");
}

// Also whether it looks as if the player could pay it.
std::string PriceOf(const Component& goods) {
    const auto refusal = goods.Owner()->FindBelow("NoAffordParent");
    return TextsInWorld(*goods.Owner()) + (refusal && refusal->IsActiveInHierarchy() ? " (gray)" : "");
}

std::string Offers() {
    std::string text;
    for (const auto& slot : PurchaseShopController::OpenShop()->Slots())
        if (const auto& gear = slot->GearDisplay())
            AddToList(text, fmt::format("{} {}", NameOfGear(*gear), PriceOf(*slot)), ", ");
    return std::regex_replace(text, std::regex("\\(Coin\\) "), "");
}

// What the board releases each second, as its gears show it.
float Production() {
    float sum = 0;
    GearGridController::Instance()->ForEachGear([&](GearController& gear) {
        const auto spawner = gear.As<GearSpawnerController>();
        if (spawner && spawner->IsActiveProducer()) sum += spawner->RoundedDisplayValue();
    });
    return sum;
}

// Needs a gear that is on a peg, since the peg is asked too: a locked one holds a gear that could
// move by itself.
bool IsMovable(const GearController& gear) {
    return gear.LockModule().Moveable() && !gear.LockModule().Static() && !gear.LockModule().IsFrozen() &&
           !gear.CurrentPeg()->Locked();
}

Vec2 PlaceOf(const SceneObject& object) { return Vec2::Of(object.Position()); }

}  // namespace

Diarist::Diarist(PlayedGame& game, Interest interest)
    : Player(game.Hand, 1), _hand(game.Hand), _interest(interest) {
    // Both callbacks hold this object, so it has to live as long as they may be called.
    game.AfterFrame = [this] { Watch(); };
    AudioOutput::TakeOver([this](const AudioClip& clip) { _heard.insert(clip.Name()); });
}

void Diarist::PlayAndTell(const std::string& title) {
    Write(title);
    // Parts seen in an earlier run would count as moved if they now begin with another scale or
    // alpha.
    _poses.clear();
    const auto purse = Purse();
    do PlayRun();
    while (!IsInLobby());  // who is revived is in a shop again
    Settle();
    // Cleared only after the run, because the fight after a revival has to be lost as well.
    _isLosing = false;
    Write("Altogether: " + Difference(purse, Purse()));
}

void Diarist::TellHome(const std::string& deed) {
    Write(deed);
    TellScreen(_home);
    for (const std::string& value : ReadUnsaved()) Write("  doesn't save " + value);
}

void Diarist::WriteOfRun(const std::string& line) {
    // With Interest::Popups the shops are still played through, but their lines end here.
    if (_interest != Interest::Popups) Write(line);
}

// In the shop

void Diarist::Trade() {
    // The index counts from 0: the first shop buys, the second moves and sells, the third pays for
    // what is closed. Later ones get just the heading.
    const int fight = FightIndex();
    WriteOfRun(fmt::format("Fight {} of {}: {} coins for {}", fight + 1,
                           GameProgressManager::Instance()->FightCount(), Coins(), Offers()));
    if (TellsAll()) TellScreen(_screen);
    if (fight == 0) {
        TellBoard();
        BuyAll();
    } else if (fight == 1) {
        MoveAround();
    } else if (fight == 2) {
        PayForAll();
    }
}

bool Diarist::TellsAll() const {
    // With Interest::Screen this holds for the indices 0 to 2, with Interest::Board for 0 alone,
    // with Interest::Popups for none.
    return _interest != Interest::Popups &&
           FightIndex() < (_interest == Interest::Screen ? FightsWithMoves : 1);
}

void Diarist::TellScreen(std::vector<std::string>& before) {
    std::vector<std::string> lines;
    for (const auto& part : UIManager::Instance()->Owner()->Children())
        for (const std::string& line : WhatIsSeen(*part)) lines.push_back(line);
    for (const std::string& line : lines)
        if (std::ranges::find(before, line) == before.end()) Write("  " + line);
    // Keeps the whole screen and not just the new lines, so a line that goes away and comes back
    // later is told again.
    before = std::move(lines);
}

void Diarist::TellNews() {
    static const std::regex number("[0-9.]+");
    for (const auto& part : UIManager::Instance()->Owner()->Children()) {
        if (part->GetComponent<PopupSystem>()) continue;
        // A line is new by its words: "12.5 s" and "8 s" both become "0 s", so a running clock is
        // told once.
        for (const std::string& line : WhatIsSeen(*part))
            if (_known.insert(std::regex_replace(line, number, "0")).second) Write("  shows " + line);
    }
}

void Diarist::TellBoard() {
    for (const std::string& row : Split(BoardText::Write(Board()), '\n'))
        if (!row.empty()) WriteOfRun("    " + row);
    std::string numbers;
    for (const auto& gear : Board().GetAllGearsOnBoard())
        if (const std::string texts = TextsInWorld(*gear->Owner()); !texts.empty())
            AddToList(numbers, fmt::format("{} {}", NameOfGear(*gear), texts), ", ");
    for (const auto& barrier : Scenes::FindAll<CoinBlockerController>())
        AddToList(numbers, "a gate " + PriceOf(*barrier), ", ");
    WriteOfRun("  shows " + numbers);
}

void Diarist::Try(const std::string& what, const std::function<void()>& act) {
    const int coins = Coins();
    const auto purse = Purse();
    const float production = Production();
    // Emptied first, so that a forecast left from an earlier step isn't told; WatchBoard fills it
    // while the act goes on.
    _forecast.clear();
    std::string text = "  " + what;
    // A step that fails is noted with its reason and the run goes on; what it has cost until then
    // is still told below.
    try {
        act();
    } catch (const std::exception& error) {
        text += fmt::format(" ({})", error.what());
    }
    if (Coins() != coins) text += fmt::format(", coins {:+}", Coins() - coins);
    if (const std::string paid = Difference(purse, Purse()); !paid.empty()) text += ", " + paid;
    if (!_forecast.empty()) text += ", forecast " + _forecast;
    // Summing floats leaves tiny rests, and a change of 0.003 would be printed as +0.00.
    constexpr float hardly = 0.004f;
    if (const float change = Production() - production; std::abs(change) > hardly)
        text += fmt::format(", board {:+.2f}/s", change);
    WriteOfRun(text);
}

// Each gear goes to an equal one, or else to the place that helps most.
void Diarist::BuyAll() {
    while (true) {
        const auto offers = Affordable();
        const auto pegs = FreePegs();
        if (offers.empty() || pegs.empty()) return;
        const auto gear = offers.front();
        const auto gears = Board().GetAllGearsOnBoard();
        // Takes the first gear on the board that this one can merge with; a free peg is chosen
        // only if there is none.
        const auto equal = std::ranges::find_if(
            gears, [&](const Gear& other) { return gear->MergeModule().EvaluateMerge(other); });
        if (equal != gears.end()) {
            Try(fmt::format("merges {} with another", NameOfGear(*gear)), [&] { MergeInto(gear, *equal); });
        } else {
            const auto peg = *std::ranges::max_element(
                pegs, {}, [&](const auto& each) { return OutlookOf(*gear, *each); });
            Try(fmt::format("buys {} for {}, {}", NameOfGear(*gear), peg->Cell.X, peg->Cell.Y),
                [&] { PutOn(gear, *peg); });
        }
        // A gear that still has no peg after the try would be offered again, and the loop would
        // not end.
        if (gear && !gear->CurrentPeg()) return;  // it is refused
    }
}

void Diarist::MoveAround() {
    auto gears = Board().GetAllGearsOnBoard();
    std::erase_if(gears, [](const Gear& gear) { return !IsMovable(*gear); });
    // One gear is moved and another sold, so the list has to hold two; with one, first and last
    // would be the same.
    if (gears.size() < 2) return;
    const auto gear = gears.front(), last = gears.back();
    // Remembered while the gear is on it, since it leaves the peg when it is put aside.
    const auto peg = gear->CurrentPeg();
    const auto shelf = Scenes::FindFirst<GearDeadzone>();
    Try(fmt::format("puts {} aside", NameOfGear(*gear)),
        [&] { _hand.Carry(PlaceOf(*gear->Owner()), PlaceOf(*shelf->Owner())); });
    Try("puts it back", [&] { PutOn(gear, *peg); });
    Try(fmt::format("sells {}", NameOfGear(*last)), [&] { Sell(last); });
}

void Diarist::PayForAll() {
    // Whatever the shops before have left, the payments begin with the same number of coins.
    GameWorldStatsManager::Instance()->SetCoins(200);
    for (const auto& barrier : Scenes::FindAll<CoinBlockerController>())
        if (barrier->Cost() > 0)
            Try(fmt::format("pays {} for a gate", barrier->Cost()), [&] { Pay(*barrier); });
    for (const auto& cage : Scenes::FindAll<PurchaseableGemGearController>())
        Try("pays for a cage", [&] {
            // The price stands in the world, but a tap needs a place on the screen, so the camera
            // converts it.
            const auto price = cage->Owner()->FindBelow("Price");
            _hand.TapAt(Vec2::Of(Camera::Main()->WorldToScreen(price->Position())));
            _hand.Wait(0.5);
        });
    Try("rerolls", [&] { Reroll(); });
    WriteOfRun("  offers " + Offers());
    BuyAll();
}

// At any time

void Diarist::Watch() {
    const auto phase = GameStateManager::Instance();
    if (!phase) return;
    if (std::exchange(_phase, phase->CurrentGameState()) != phase->CurrentGameState()) BeginPhase();
    // The time before this frame and after it. A moment is passed in the one frame where "before"
    // has not gone beyond it and _seconds has; the checks below use this to act once in a phase.
    const double before = std::exchange(_seconds, _seconds + Hand::Frame);
    // What chance has done meanwhile changes nothing: neither the chests of this fight nor the next offers.
    const bool isLeftToChance =
        _phase == GameState::Store || (_phase == GameState::Combat && _seconds <= UntilHelpComes);
    // Seeds in the first frame of each phase, and in every frame of phases that aren't left to
    // chance. Level 3 and fight index 2 give the seed 62; levels stay apart as long as the index
    // is below 20.
    if (before == 0 || !isLeftToChance)
        Random::Shared().Seed(static_cast<std::uint64_t>(PlayerLevel() * 20 + FightIndex()));
    constexpr double untilAllIsSeen = 1;
    const bool isFighting = _phase == GameState::Combat || _phase == GameState::Transition;
    if (isFighting && before <= untilAllIsSeen && _seconds > untilAllIsSeen && TellsAll())
        TellScreen(_screen);
    // From 3.98 to 4.01 the whole seconds differ, so the news is read about once a second.
    if (_interest == Interest::Popups && !GetOpenMainMenu() && std::floor(before) != std::floor(_seconds))
        TellNews();
    if (_phase == GameState::Combat) WatchFight(before);
    WatchBoard();
    WatchPopups();
    if (_interest != Interest::Screen) return;
    if (const auto screen = Scenes::FindFirst<GameplayScreen>()) WatchMoves(*screen->Owner(), "");
    if (const auto shop = PurchaseShopController::OpenShop()) WatchMoves(*shop->Owner()->Find("Buttons"), "");
}

void Diarist::BeginPhase() {
    // _phase is already the new one when this is called, but the sounds and moves written here
    // belong to the phase that has ended.
    _seconds = 0;
    const auto heard = std::exchange(_heard, {});
    const auto moved = std::exchange(_moved, {});
    if (!heard.empty() && TellsAll()) WriteOfRun(fmt::format("  hears {}", fmt::join(heard, ", ")));
    if (!moved.empty()) WriteOfRun(fmt::format("  moves {}", fmt::join(moved, ", ")));
    _releases.clear();
    if (_phase != GameState::Combat) return;
    Board().ForEachGear([&](GearController& gear) {
        if (const auto spawner = gear.As<GearSpawnerController>())
            _releases.emplace_back(spawner, spawner->NumberOfReleases());
    });
}

void Diarist::WatchFight(double secondsBefore) {
    const bool isLast = FightIndex() + 1 == GameProgressManager::Instance()->FightCount();
    if (_seconds <= UntilHelpComes) return;
    // Told in the frame that passes the sixth second, before the enemies are felled below, since
    // TellArmies looks for one that is alive.
    if (secondsBefore <= UntilHelpComes && (FightIndex() < FightsWithMoves || isLast)) TellArmies();
    const auto stats = GameWorldStatsManager::Instance();
    // Damage as high as the health that is left loses the second fight, also when it is fought
    // again after a revival.
    if (_isLosing && FightIndex() == 1) stats->TakeDamage(stats->CurrentHealth());
    // Goes through a copy, since a death may change the list. This happens in each later frame of
    // the fight too, so enemies that come later fall as well.
    for (const auto& enemy : std::vector(TroopHelper::GetAllyTroops(false)))
        if (enemy && enemy->IsAlive()) enemy->HealthController->KillThis();
}

void Diarist::TellArmies() {
    std::string text;
    // 7 releases now and 4 when the fight began give 3; a spawner that is gone counts as 0.
    for (const auto& [spawner, before] : _releases)
        if (const int number = spawner ? spawner->NumberOfReleases() - before : 0; number > 0)
            AddToList(text, fmt::format("{} {}", number, NameOfGear(*spawner)), ", ");
    WriteOfRun("  releases " + (text.empty() ? "nothing" : text));
    const auto& enemies = TroopHelper::GetAllyTroops(false);
    const auto enemy =
        std::ranges::find_if(enemies, [](const auto& each) { return each && each->IsAlive(); });
    if (enemy != enemies.end())
        WriteOfRun(fmt::format("  meets {} with health {}", (*enemy)->Troop->Asset::Name(),
                               Rounded((*enemy)->HealthController->MaxHealth())));
}

void Diarist::WatchBoard() {
    for (const auto& hint : Scenes::FindAll<PassingHint>()) {
        const std::string text = TextsInWorld(*hint->Owner());
        if (std::exchange(_hint, text) != text) WriteOfRun("  says: " + text);
    }
    if (_phase != GameState::Store) return;
    for (const auto& gear : Scenes::FindAll<GearController>()) {
        if (!gear->IsInitialized() || !gear->PlacementModule().Selected()) continue;
        const auto label = gear->Owner()->FindBelow("ForecastText");
        // Overwritten in each frame while a gear is held, so Try gets the last one shown.
        if (label && label->IsActiveInHierarchy()) _forecast = TextsInWorld(*label);
    }
}

void Diarist::WatchMoves(const SceneObject& object, const std::string& above) {
    const auto group = object.GetComponent<CanvasGroup>();
    const float alpha = group ? group->Alpha() : 1;
    // A part that is switched off counts as alpha 0, so coming and going is a change like fading.
    const auto pose = std::pair(object.LocalScale(), object.IsActive() ? alpha : 0);
    const std::string path = above + "/" + object.Name();
    const auto [before, isNew] = _poses.try_emplace(path, pose);
    // The first sight of a part is only kept, since there is nothing to compare it with.
    if (!isNew && std::exchange(before->second, pose) != pose) _moved.insert(object.Name());
    if (!object.IsActive()) return;
    for (const auto& child : object.Children()) WatchMoves(*child, path);
}

void Diarist::PayForRevive(const SceneObject& popup) {
    Ref<Component> price = popup.GetComponentInChildren<CurrencyTransactionButton>();
    if (!price) price = popup.GetComponentInChildren<GemTransactionHelper>();
    // The permission is used up only if there is a price to tap, so one call of Lose pays for at
    // most one revival.
    if (price && std::exchange(_canRevive, false)) Input::Tap(ElementFrame::MiddleOnScreen(*price->Owner()));
}

void Diarist::WatchPopups() {
    constexpr double untilItStands = 2;
    const auto popup = TopPopup();
    // Another popup on top starts the clock again, so one that leaves within two seconds isn't
    // told.
    if (popup != std::exchange(_popup, popup)) _popupSeconds = 0;
    const double before = std::exchange(_popupSeconds, _popupSeconds + Hand::Frame);
    // Lets a popup through once, in the frame after which it has stood for two seconds.
    if (!popup || before > untilItStands || _popupSeconds <= untilItStands) return;
    if (_phase == GameState::FailGame) PayForRevive(*popup);
    auto lines = WhatIsSeen(*popup);
    constexpr int onWheels = 8;  // pictures that roll past
    std::erase_if(lines, [](const std::string& line) { return std::ranges::count(line, '(') >= onWheels; });
    // Keeps the full lines under the popup's name before the known ones are taken out, so the next
    // opening is compared with all of this one.
    const auto told = std::exchange(_told[popup->Name()], lines);
    if (told == lines) return Write(fmt::format("  opens {} again", popup->Name()));
    std::erase_if(lines,
                  [&](const std::string& line) { return std::ranges::find(told, line) != told.end(); });
    const std::string all = fmt::format("{}", fmt::join(lines, " "));
    constexpr std::size_t longest = 110;
    // Up to 110 bytes share the line with the name; a longer text gets its lines one by one.
    if (all.size() <= longest) return Write(fmt::format("  opens {}: {}", popup->Name(), all));
    Write("  opens " + popup->Name());
    for (const std::string& line : lines) Write("    " + line);
}

}  // namespace ombrik
