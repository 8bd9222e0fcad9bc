/*
 * Plays one game for each pair of a stored record and an extreme value, and counts the games that
 * break. One well-filled account is made first. Each job then copies it, damages a single record
 * in the copy and plays the lobby and two runs on it. The damage passes from Records::PutAt
 * through Damage down to the free PutAt, which walks the JSON tree and swaps the numbers. Because
 * each job has its own copy, one damaged record can't influence the game that tests another.
 */
#include "playtest/walks/RecordEdges.h"

#include <fmt/format.h>

#include <array>
#include <limits>

#include "battlefield/stage/GameStateManager.h"
#include "items/gears/Gear.h"
#include "items/gears/GearService.h"
#include "persistence/JournalFile.h"
#include "persistence/RecordText.h"
#include "persistence/ServerBaseData.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/data/Numbers.h"
#include "platform/scene/Scene.h"
#include "platform/system/Files.h"
#include "playtest/PlayedGame.h"
#include "playtest/Processes.h"
#include "playtest/players/Accounts.h"
#include "playtest/players/Player.h"
#include "playtest/walks/ChosenStops.h"
#include "playtest/walks/LobbyWalk.h"
#include "run/flow/Gameplay.h"
#include "sdk_bridge/AccessProcess.h"
#include "trials/TemporaryFolder.h"

namespace ombrik {

namespace {

// Serves both as the file's path and as a key among those of the journal, so that the preferences
// are damaged and reported like any other record.
constexpr const char* PreferencesFile = "preferences.json";
constexpr const char* AllRecords = "all";  // all records at once

struct Edge {
    const char* Name;
    // Gets the number that it replaces, though only "one more" looks at it. The lambdas capture
    // nothing, so they convert to this plain pointer and the array can be constexpr.
    Json (*Of)(const Json& number);
};
// "one more" rounds down first: 2.7 becomes 3, and 4 becomes 5. NaN is written as a string because
// JSON has no such number, and that makes it the only edge that changes the type of a value.
constexpr std::array Edges{
    Edge{"0", [](const Json&) { return Json(0); }},
    Edge{"-1", [](const Json&) { return Json(-1); }},
    Edge{"one more", [](const Json& number) { return Json(std::floor(number.AsDouble()) + 1); }},
    Edge{"1000", [](const Json&) { return Json(1000); }},
    Edge{"the smallest", [](const Json&) { return Json(std::numeric_limits<int>::min()); }},
    Edge{"the largest", [](const Json&) { return Json(std::numeric_limits<int>::max()); }},
    Edge{"NaN", [](const Json&) { return Json("NaN"); }},
};

// Gives null if no type has that key or if the type isn't a ServerBaseData. Damage takes null as
// the sign of a record that it must edit as bare JSON.
std::unique_ptr<ServerBaseData> NewRecord(const std::string& key) {
    const Type* type = Type::Find(key);
    std::unique_ptr<Described> made = type ? type->Create() : nullptr;
    return std::unique_ptr<ServerBaseData>(dynamic_cast<ServerBaseData*>(made.release()));
}

// Replaces all numbers by that one, unless the record couldn't be read with it.
void PutAt(Json& json, const Edge& edge, const std::function<bool()>& isReadable) {
    if (json.IsArray()) {
        for (Json& element : json.AsArray()) PutAt(element, edge, isReadable);
    } else if (json.IsObject()) {
        for (auto& [name, value] : json.AsObject()) PutAt(value, edge, isReadable);
    } else if (json.IsNumber()) {
        // The element is changed within the whole tree before the test, because isReadable reads
        // the complete record and not this value alone.
        const Json before = std::exchange(json, edge.Of(json));
        // Only the string is tested, place by place, and taken back where the record refuses it.
        // Numeric edges stay without a test.
        if (json.IsString() && !isReadable()) json = before;
    }
}

std::string Damage(const std::string& key, const std::optional<std::string>& text, const Edge& edge) {
    const auto record = NewRecord(key);
    Json json = text ? Json::Parse(*text) : Json::Members();
    if (!record) {  // records that stay on the device have all their members already
        // The answer is always no, so the NaN edge puts every number back and leaves such a record
        // with its old values. The numeric edges don't ask and do take effect.
        PutAt(json, edge, [] { return false; });
        return json.ToText();
    }
    // Reading the text into a fresh record and writing that out again adds the members that the
    // text lacks, so their numbers are damaged too. Without a text the record starts from its
    // defaults.
    ReadRecord(*record, json.ToText());
    // Enums are written as numbers here, which lets PutAt find and replace them as well.
    json = JsonWriter({.EnumsAsNames = false}).Write(*record);
    // Each test reads into a new record, so that nothing left by an earlier attempt can influence
    // the answer. The lambda holds `json` by reference and therefore sees each replacement as it
    // is made.
    PutAt(json, edge, [&] { return ReadRecord(*NewRecord(key), json.ToText()).empty(); });
    return json.ToText();
}

// The stored records of an account.
class Records {
public:
    explicit Records(const std::filesystem::path& account) {
        // This setting belongs to the process, not to the object: PutAt later reads and writes the
        // preferences by their bare name and relies on it.
        Files::SetDataFolder(account);
        _file.emplace(JournalFile::FindDevice().value());
        _journal = _file->Read().value();
    }
    std::vector<std::string> Keys() const {
        std::vector<std::string> keys{PreferencesFile};
        for (const auto& [key, entry] : _journal.Records) keys.push_back(key);
        return keys;
    }
    void PutAt(const std::string& key, const Edge& edge) {
        if (key == AllRecords) {
            // Goes down one level only, since Keys() gives the single records and doesn't add
            // "all" itself.
            for (const std::string& each : Keys()) PutAt(each, edge);
            return;
        }
        if (key == PreferencesFile)
            return Files::Write(PreferencesFile, Damage(key, Files::Read(PreferencesFile), edge));
        JournalEntry& entry = _journal.Records.at(key);
        entry.Text = Damage(key, entry.Text, edge);
        entry.Hash.clear();
        entry.IsNew = false;
        // The whole journal is handed over with the one key that changed. When all records are
        // damaged, `_journal` gathers the changes, so each write also contains the earlier ones.
        _file->Write({.Number = 1, .Content = _journal, .Keys = {key}});
    }

private:
    std::optional<JournalFile> _file;
    Journal _journal;
};

// Makes an account with live features, offers, passes and abilities, so that many records contain numbers.
void MakeAccount(const std::filesystem::path& folder, const PlaytestOptions& options) {
    const auto live = [&] {
        auto settings = options.ForGame();
        settings.HasLessons = false;
        PlayedGame game(folder, options.Seed, std::move(settings));
        Player::Create(PlayerSkill::plain, game.Hand, options.Seed)->ComeHome();
        HurryThroughLobby(game);
        NakamaManager::Instance()->SavePendingDataNow();
        game.Hand.Wait(3);
    };
    // The second step needs the account left by the first, and `||` skips it if the first fails.
    // An account that breaks without damage would make every later result meaningless, hence the
    // error.
    if (!RunInProcess([&] { LeaveAccount(folder, "rich", options); }) || !RunInProcess(live))
        throw Error("Already the undamaged account breaks.");
}

// Fills the deck with the best gears that the damage has left.
void FillDeck() {
    auto& deck = GetGearService()->Deckbuilding();
    for (const auto& gear : GetGearService()->Unequipped()) {
        // A negative index means that the deck has no gear with this id. Of two gears with the
        // same id, the second is passed over once the first is equipped.
        if (!gear->IsDummy() && deck.FindEquipedIndexById(gear->Id()) < 0) deck.Equip(gear);
    }
}

// Wins a run and loses the next one, after some seconds of each fight.
void PlayTwice(PlayedGame& game, Player& player) {
    constexpr double longEnough = 8;
    double fought = 0;
    bool isWon = true;
    game.AfterFrame = [&] {
        const auto phase = GameStateManager::Instance();
        if (!phase || phase->CurrentGameState() != GameState::Combat) return;
        // Only time in combat counts. After 8 seconds the fight is decided and the sum starts
        // again at 0, so the next fight gets its full time too.
        fought += Clock::DeltaTime();
        if (fought < longEnough) return;
        fought = 0;
        AccessProcess::Trust();
        const auto run = Scenes::FindFirst<Gameplay>();
        isWon ? run->CheatWinFight() : run->CheatLoseFight();
    };
    player.PlayRun();
    // The handler holds `isWon` by reference, so this line alone makes it lose the fights of the
    // second run.
    isWon = false;
    game.Witness.ExpectRun();
    player.PlayRun();
}

void LookAtEverything(PlayedGame& game, int seed) {
    const auto player = Player::Create(PlayerSkill::hasty, game.Hand, seed);
    if (!Scenes::FindFirst<Gameplay>()->IsActive()) {  // new players are in a run at once
        player->ComeHome();
        HurryThroughLobby(game);
        FillDeck();
    }
    PlayTwice(game, *player);
}

}  // namespace

int PlayEdges(const PlaytestOptions& options) {
    const TemporaryFolder home;
    MakeAccount(home / "rich", options);
    std::vector<std::string> keys = Records(home / "rich").Keys();
    if (!options.Stops.empty()) {
        // "all" can be asked for by name but isn't part of a full walk, which takes the records
        // one at a time.
        keys.push_back(AllRecords);
        RequireKnown(options.Stops, keys);
        keys = options.Stops;
    }

    int broken = 0;
    // A job number holds both choices. With 7 edges, job 15 takes record 15 / 7 = 2 and edge 15 %
    // 7 = 1, which is "-1".
    const auto keyOf = [&](int job) { return keys[static_cast<std::size_t>(job) / Edges.size()]; };
    const auto edgeOf = [&](int job) { return Edges[static_cast<std::size_t>(job) % Edges.size()]; };
    RunInProcesses(
        static_cast<int>(keys.size() * Edges.size()),
        [&](int job) {
            const auto account = home / std::to_string(job);
            std::filesystem::copy(home / "rich", account, std::filesystem::copy_options::recursive);
            Records(account).PutAt(keyOf(job), edgeOf(job));
            auto settings = options.ForGame();
            settings.HasLessons = false;
            // It is right to say so when a paid pack has lost its rewards.
            settings.ExpectedError = "Invalid rewards snapshot";
            PlayedGame game(account, options.Seed, std::move(settings));
            LookAtEverything(game, options.Seed);
        },
        [&](int job, bool hasSucceeded) {
            // The copy goes as soon as its game is over, so the copies don't pile up until the end
            // of the walk. A broken game also returns true and only raises the count that decides
            // the exit code.
            std::filesystem::remove_all(home / std::to_string(job));
            if (hasSucceeded) return true;
            fmt::print("{} breaks the game when its numbers are {}.\n", keyOf(job), edgeOf(job).Name);
            ++broken;
            return true;
        });
    fmt::print("{} games, {} broken\n", keys.size() * Edges.size(), broken);
    return broken > 0 ? 1 : 0;
}

}  // namespace ombrik
