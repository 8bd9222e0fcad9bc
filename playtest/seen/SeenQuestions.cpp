/*
 * Tells what the game asks when it is started again after a run broke off. For each kind of run
 * three processes follow one another on the same folder: one makes the account, one plays until
 * the run is interrupted and saved, and one starts the game again and writes down the popup.
 */
#include "playtest/seen/SeenQuestions.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "framework/popups/Popup.h"
#include "lobby/notices/ResumeRunPopup.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Error.h"
#include "platform/system/Files.h"
#include "playtest/PlayedGame.h"
#include "playtest/Processes.h"
#include "playtest/players/Accounts.h"
#include "playtest/players/Player.h"
#include "playtest/seen/Sight.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/shop/PurchaseShopController.h"
#include "trials/TemporaryFolder.h"

namespace ombrik {

namespace {

struct Interruption {};

// Never returns normally: it ends its process with success once the interrupted run is saved, or
// throws if the run ends first.
void InterruptRun(const std::filesystem::path& account, const PlaytestOptions& options) {
    PlayedGame game(account, 1, {.HasLessons = false});
    const auto player = Player::Create(PlayerSkill::plain, game.Hand, 1);
    player->Boss = options.Boss;
    player->ClimbsTower = options.IsTower;
    // Looked at after each frame; the exception is what gets out of PlayRun in the middle of a
    // run.
    game.AfterFrame = [] {
        if (PurchaseShopController::IsStoreFullyOpen() && GameProgressManager::Instance()->FightIndex() == 1)
            throw Interruption();
    };
    try {
        player->PlayRun();
    } catch (const Interruption&) {
        // Saving may take more frames, and the check would throw again on them.
        game.AfterFrame = nullptr;
        while (!NakamaManager::Instance()->SavePendingDataNow()) game.Hand.Wait(Hand::Frame);
        // Skips all destructors, so nothing that cleans up after the game can touch the saved run.
        _exit(0);
    }
    throw Error("The run ended too early.");
}

std::string TellQuestion(const PlaytestOptions& options) {
    const TemporaryFolder home;
    // The account's folder is named after its levels, such as "12" for {12}.
    const auto account = home / std::to_string(options.Levels.front());
    if (!RunInProcess([&] { MakeAccounts(home / "", PlayerSkill::plain, 1, options); }) ||
        !RunInProcess([&] { InterruptRun(account, options); }))
        throw Error("No run was interrupted.");
    const auto ask = [&] {
        PlayedGame game(account, 1, {.HasLessons = false, .Language = "EN"});
        while (!Popup::TryGetActive<ResumeRunPopup>()) game.Hand.Wait(Hand::Frame);
        game.Hand.Wait(1);
        const auto question = Popup::TryGetActive<ResumeRunPopup>()->Owner();
        Files::Write(home / "question", fmt::format("{}\n", fmt::join(WhatIsSeen(*question), "\n")));
    };
    if (!RunInProcess(ask)) throw Error("Nobody asks.");
    return Files::Read(home / "question").value();
}

}  // namespace

std::string TellQuestions() {
    std::string text;
    for (const PlaytestOptions& options :
         {PlaytestOptions{.Levels = {12}}, {.Levels = {2}, .Boss = "Wolf"}, {.Levels = {1}, .IsTower = true}})
        text += TellQuestion(options) + "\n";
    return text;
}

}  // namespace ombrik
