/*
 * Follows a running game from outside, gathers the numbers of the run and throws an Error as soon
 * as something is wrong. Watch empties the log first, then brings the run's report up to date, and
 * looks less often for a standstill and at the lesson on the screen. Most steps compare the
 * present value with the one kept from the last call, so they need a call after each frame and
 * depend on their order within it. Progress of quests comes by another way, through the event
 * QuestReports::Counted.
 */
#include "playtest/Witness.h"

#include <algorithm>

#include "battlefield/stage/AllyManager.h"
#include "battlefield/stage/CharacterManagerContainer.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/units/TroopController.h"
#include "common/config/MainBattlePassRemoteConfig.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "framework/popups/Popup.h"
#include "framework/popups/PopupSystem.h"
#include "items/ItemService.h"
#include "items/definitions/ScriptableTroop.h"
#include "items/rewards/RewardSystem.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/draw/Display.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Text.h"
#include "playtest/lessons/LessonClaims.h"
#include "playtest/lessons/LessonSight.h"
#include "playtest/players/Player.h"
#include "progression/quests/QuestEvents.h"
#include "progression/quests/QuestSO.h"
#include "run/bookkeeping/BattlePassXPCalculator.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/flow/EnemyManager.h"
#include "run/generation/FightDetail.h"
#include "run/shop/PurchaseShopController.h"

namespace ombrik {

DESCRIBE(RunReport::Crossing, Kind, Fight)
DESCRIBE(RunReport::Finale, Fight, Seconds, Came, Deserted)
DESCRIBE(RunReport, Level, EnemyPower, Deck, IsWon, Minutes, CoinsIn, CoinsOut, CoinsLeft, Rerolls, Health,
         Fights, FightCount, FightSeconds, LongestGap, Shops, ShopsWithPurchases, BlueCoins, GreenCoins, Gems,
         SeasonXP, Crossings, Finales, Cards, Quests, Problem)
DESCRIBE(Witness)

namespace {

// Both in seconds. The message in WatchForHang spells out "three minutes", so it has to change
// along with the first.
constexpr double LongestStandstill = 3 * 60, LongestFight = 5 * 60;

std::string NamesOf(const CharacterManager& side) {
    std::string names;
    for (const auto& unit : side.AllCharacters()) {
        // Each name brings its own leading space, which is why the message in WatchForHang has
        // none before {1} and {2}. A side without living units gives an empty string.
        if (unit && unit->IsAlive()) names += " " + unit->Troop->Asset::Name();
    }
    return names;
}

// Numbers of which at least one changes as long as a run goes on.
std::array<double, 6> TraceOf(GameState state) {
    const auto purse = GameWorldStatsManager::Instance();
    double enemies = 0, health = 0;
    // Without the container both numbers stay 0, and the trace rests on the phase, the fight, the
    // coins and the castle's health.
    if (const auto sides = CharacterManagerContainer::Instance()) {
        enemies = sides->EnemyManager->NumSpawnsRemaining();
        const auto count = [&](const CharacterManager& side) {
            // Both sides go into one sum, so damage shows in the trace even while nobody falls and
            // no coin moves.
            for (const auto& unit : side.AllCharacters())
                if (unit && unit->IsAlive()) health += unit->HealthController->Health();
        };
        count(*sides->EnemyManager);
        count(*sides->AllyManager);  // includes siege towers, whose health falls slowly
    }
    return {static_cast<double>(state),
            static_cast<double>(GameProgressManager::Instance()->FightIndex()),
            static_cast<double>(purse->Coins()),
            static_cast<double>(purse->CurrentHealth()),
            enemies,
            health};
}

// The enemy nearest to the player's castle; null if there is none.
Ref<TroopController> NearestEnemy() {
    Ref<TroopController> nearest;
    for (const auto& enemy : CharacterManagerContainer::Instance()->EnemyManager->AllCharacters()) {
        // The castle lies towards small X. The comparison is strict, so of two enemies at the same
        // X the first in the list stays. Nobody is asked here whether he is still alive.
        if (enemy && (!nearest || enemy->Owner()->Position().X < nearest->Owner()->Position().X))
            nearest = enemy;
    }
    return nearest;
}

// The names of the objects in the middle of the screen with their parents, such as "Icon of PlayButton of Home of ..."
std::string WhatLiesInTheMiddle() {
    std::string names;
    const auto hits = EventSystem::RaycastAll(Display::Size() * 0.5f);
    // Only the first hit is followed, from the object itself up to the root of its scene tree.
    for (auto each = hits.empty() ? nullptr : hits.front(); each; each = each->Parent())
        names += (names.empty() ? "" : " of ") + each->Name();
    return names.empty() ? "nothing" : names;
}

}  // namespace

// Counting starts with the construction and doesn't ask whether a run has begun. ExpectRun clears
// the sums along with the rest of the report.
Witness::Witness() { QuestReports::Counted.Add(this, &Witness::NoteForQuests); }

void Witness::NoteForQuests(QuestGoalTypeTag goal, int amount, int subType) {
    if (_quests.empty()) _quests = Assets::LoadAll<QuestSO>("quests");
    for (const auto& quest : _quests) {
        // Adds the share of the goal that this event fulfils. With a goal of 20, an amount of 5
        // adds 0.25; a quest that should be validated adds 1 / 20 instead, whatever the amount.
        // The 1.0 makes the dividend a double, so nothing is cut off. The sum isn't capped at 1.
        if (quest->Counts(goal, subType) && quest->Validate(amount))
            _report.Quests[quest->ID] += (quest->ShouldBeValidated() ? 1.0 : amount) / quest->GoalAmount;
    }
}

void Witness::Watch() {
    WatchLog();
    const auto phase = GameStateManager::Instance();
    if (!phase || !GameWorldStatsManager::Instance()) return;  // while a scene is being loaded
    const GameState state = phase->CurrentGameState();
    // After the end the report stays as it is until ExpectRun; the looks for a hang and at lessons
    // go on.
    if (!_hasEnded) WatchRun(state);
    // The limits are in seconds, so looking only at every 60th frame can delay the alarm but
    // doesn't change what is measured.
    if (Clock::FrameCount() % 60 == 0) WatchForHang(state);
    // A finger that is wrong is watched in each frame: it may point right and be sent elsewhere between two looks.
    if (Clock::FrameCount() % 30 == 0 || _isFingerWrong) WatchLesson(state);
}

void Witness::WatchLog() {
    const std::vector<LogEntry> entries = _log.Entries();
    // Cleared before the entries are judged: the throw below leaves at the first error, and the
    // next call would otherwise raise the same one again.
    _log.Clear();
    for (const LogEntry& entry : entries) {
        // Every message starts with an empty string, so without the first test an empty
        // ExpectedError would excuse all errors.
        if (!ExpectedError.empty() && entry.Message.starts_with(ExpectedError)) continue;
        // Without its remote texts the game would use its defaults, and the results would be useless.
        if (entry.Level >= LogLevel::Error || entry.Message.starts_with("The remote text"))
            throw Error(entry.Context.empty() ? entry.Message : entry.Context + ": " + entry.Message);
    }
}

void Witness::WatchRun(GameState state) {
    const auto purse = GameWorldStatsManager::Instance();
    const bool isOver = GameStateManager::IsLevelEnd(state);
    if (!_hasBegun) {
        // A run counts from the first frame in the shop. Until then neither coins nor health are
        // compared.
        if (state != GameState::Store) return;
        _hasBegun = true;
        _start = Clock::Time();
        // Without this starting value the comparison below could take a difference from an earlier
        // run for a crossing.
        _health = purse->CurrentHealth();
        GetNotificationService()->Subscribe(NotificationGameplay::ShopReRolled, this, &Witness::NoteReroll);
    }
    // The net change since the last frame: from 40 coins to 25, earned is -15 and CoinsOut grows
    // by 15. Coins won and spent within one frame show only as their difference.
    const int earned = purse->Coins() - std::exchange(_coins, purse->Coins());
    (earned > 0 ? _report.CoinsIn : _report.CoinsOut) += std::abs(earned);
    WatchField(state);
    // True only in the frame in which the shop becomes fully open: the exchange yields the old
    // value, and the right side already reads the new one. What the player can afford is therefore
    // judged at the opening, before he buys.
    if (!std::exchange(_isShopOpen, PurchaseShopController::IsStoreFullyOpen()) && _isShopOpen) {
        ++_report.Shops;
        _report.ShopsWithPurchases += !Player::Affordable().empty();
    }
    // Has to stand before the next line, because NoteCrossing needs the nearest enemy of the frame
    // before. A loss of several points in one frame makes one crossing.
    if (std::exchange(_health, purse->CurrentHealth()) > purse->CurrentHealth()) NoteCrossing();
    // With an empty field the last name is kept.
    if (const auto nearest = NearestEnemy()) _nearest = nearest->Troop->Asset::Name();
    // Comes last, so that NoteEnd finds the coins, the health and a final crossing of this very
    // frame.
    if (isOver) NoteEnd(state == GameState::WinGame);
}

void Witness::WatchField(GameState state) {
    const auto enemies = CharacterManagerContainer::Instance()->EnemyManager;
    // Looks at the number of enemies to come, because one may fall in the frame in which he appears.
    const int remaining = enemies->NumSpawnsRemaining();
    const bool hasSomebodyCome = std::exchange(_remaining, remaining) != remaining;
    const bool isWaiting = state == GameState::Combat && remaining > 0 && !hasSomebodyCome &&
                           std::ranges::none_of(enemies->AllCharacters(),
                                                [](const auto& each) { return each && each->IsAlive(); });
    // Only an unbroken wait counts: an enemy who appears or lives, or the end of the fight, sets
    // it back to 0.
    _gap = isWaiting ? _gap + Clock::DeltaTime() : 0;
    _report.LongestGap = std::max(_report.LongestGap, _gap);
    if (state == GameState::Combat) {
        _combat += Clock::DeltaTime();
        if (enemies->NumAttackers() == 0) _deserted += Clock::DeltaTime();
        // Kept for NoteFinale, which runs only once the phase has left Combat.
        _fight = GameProgressManager::Instance()->FightIndex();
        const auto fight = static_cast<std::size_t>(_fight);
        // Grows the list up to this fight and never shortens it. If the first one seen has index
        // 2, the size becomes 3, and the two before it read 0 seconds.
        _report.FightSeconds.resize(std::max(_report.FightSeconds.size(), fight + 1));
        _report.FightSeconds[fight] += Clock::DeltaTime();
    } else if (_combat > 0) {
        // _combat is above 0 only in the first frame after a fight, as the next line clears it. A
        // lost fight gets no finale, but its times are cleared all the same.
        if (state != GameState::FailGame) NoteFinale();
        _combat = _deserted = 0;
    }
}

void Witness::NoteFinale() {
    const auto& fights = GameProgressManager::Instance()->AllFights();
    const FightDetail& fight = *fights.at(static_cast<std::size_t>(_fight));
    // Only fights with a structure and the last fight of the run have a finale.
    if (!fight.HasStructure() && _fight + 1 < std::ssize(fights)) return;
    const auto enemies = static_cast<double>(fight.Enemies.size());
    // An endless fight has no total to divide by, and an empty one would divide by zero; both are
    // noted as 1.
    const bool isCounted = !fight.IsEndless && enemies > 0;
    // The share of the enemies who came: with 20 in the fight and 5 still to appear it is 1 - 5 /
    // 20 = 0.75. Fights are numbered from 1 in the report.
    _report.Finales.push_back({_fight + 1, _combat, isCounted ? 1 - _remaining / enemies : 1, _deserted});
}

// An enemy has reached the castle: the one that had come furthest a frame ago, since he may be gone by now.
void Witness::NoteCrossing() {
    // The name is empty as long as no enemy has been seen.
    if (!_nearest.empty())
        _report.Crossings.push_back({_nearest, GameProgressManager::Instance()->FightIndex() + 1});
}

void Witness::NoteEnd(bool isWon) {
    // Stops WatchRun, so the sums below are added only once for each report.
    _hasEnded = true;
    _report.IsWon = isWon;
    _report.Minutes = (Clock::Time() - _start) / 60;
    _report.CoinsLeft = _coins;
    _report.Health = _health;
    _report.Fights = GameProgressManager::Instance()->FightIndex() + 1;
    _report.FightCount = GameProgressManager::Instance()->FightCount();
    _report.SeasonXP = BattlePassXPCalculator::ComputeXP(
        GameProgressManager::Instance()->AllFights(), _report.Fights - 1, isWon ? 1 : 0,
        *GetRemoteConfiguration<MainBattlePassRemoteConfig>());
    for (const PendingReward& reward : GetItemService()->Reward().GetPendingRewards()) {
        if (reward.Id == ItemNames::BlueCoins) _report.BlueCoins += reward.Amount;
        if (reward.Id == ItemNames::GreenCoins) _report.GreenCoins += reward.Amount;
        if (reward.Id == ItemNames::Diamonds) _report.Gems += reward.Amount;
    }
}

void Witness::WatchLesson(GameState state) {
    constexpr double longestMove = 1.5;
    const double now = Clock::UnscaledTime();
    const LessonSight sight = LessonSight::Now();
    // before a run coins may still be flying to their counters
    const double longestDeadEnd = state == GameState::Pregame ? 5 : 10;
    const std::string lesson = sight.Name();
    const bool hasPopup = PopupSystem::Current() && !PopupSystem::Current()->IsEmpty();
    const bool isNewPhase = std::exchange(_phaseOfLesson, state) != state;
    // Each of these starts the count anew, so only an unbroken dead end adds up. One of 7 seconds
    // raises the error before a run, but not in the shop.
    if (isNewPhase || state == GameState::Combat || hasPopup || !sight.IsDeadEnd()) _lastWayOut = now;
    if (now - _lastWayOut > longestDeadEnd)
        throw Error(Format("The screen is blocked, and nothing can be touched. Lesson: {0}, phase: {1}",
                           lesson, NameOf(state)));
    // A sentence is tested when it appears, not while it stays: doing what it asks may make it
    // untrue.
    if (std::exchange(_sentence, sight.Text) != sight.Text) {
        const std::string missing = LessonClaims::MissingFor(sight.Text);
        if (!missing.empty())
            throw Error(
                Format("{0} says \"{1}\", but there is no sign of {2}.", lesson, sight.Text, missing));
    }
    const std::string fault = sight.FaultOfFinger();
    _isFingerWrong = !fault.empty();
    if (!_isFingerWrong) _lastGoodFinger = now;
    // A finger may be wrong for a moment while it moves to its next target. One look without a
    // fault starts the count anew.
    if (now - _lastGoodFinger > longestMove) throw Error(Format("{0}: {1}", lesson, fault));
}

// Restarts both counts of WatchForHang; those of WatchLesson go on.
void Witness::HavePatience() { _lastPeace = _lastChange = Clock::UnscaledTime(); }

void Witness::WatchForHang(GameState state) {
    const double now = Clock::UnscaledTime();
    // Moves along outside of combat, so the difference below is the length of the present fight.
    if (state != GameState::Combat) _lastPeace = now;
    // Has a type of its own, so that a caller can tell it from other errors. A fight in which
    // nothing moves at all fails earlier, by the standstill below.
    if (const auto sides = CharacterManagerContainer::Instance(); sides && now - _lastPeace > LongestFight)
        throw EndlessFight(Format("Fight {0} doesn't end:{1} against{2}",
                                  GameProgressManager::Instance()->FightIndex() + 1,
                                  NamesOf(*sides->AllyManager), NamesOf(*sides->EnemyManager)));
    const auto trace = TraceOf(state);
    // The numbers are compared exactly, so the smallest change of one of them counts as life.
    if (std::exchange(_trace, trace) != trace) _lastChange = now;
    if (now - _lastChange > LongestStandstill) {
        const auto& popups = PopupSystem::Current()->ActivePopups();
        std::string popup = "none";
        if (!popups.empty()) {
            popup = popups.back()->GetType().Name();
            for (const auto& text : popups.back()->Owner()->GetComponentsInChildren<Text>())
                popup += " \"" + text->GetText() + '"';
        }
        throw Error(Format(
            "Nothing has changed for three minutes: fight {0}, {1}, lesson {2}, popup {3}, in the middle {4}",
            GameProgressManager::Instance()->FightIndex() + 1, NameOf(state), LessonSight::Now().Name(),
            popup, WhatLiesInTheMiddle()));
    }
}

}  // namespace ombrik
