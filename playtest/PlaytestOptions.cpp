/*
 * Turns the command line into a PlaytestOptions and back into text. Read lets CommandLine call one
 * lambda for an option, which fetches the value and stores it; after that the combination is
 * checked, at last by RefuseIdleOptions, so the order of options on the command line doesn't
 * matter to the checks. ForGame passes on what a game needs, with files already read, and Repeated
 * writes the options that shape a run. A new option needs a line in Usage and an entry in Read,
 * and where it applies also a row in RefuseIdleOptions and a part in Repeated. The file of offers
 * is the exception: it is kept in a static member of LocalGameServer, and so holds for the whole
 * process.
 */
#include "playtest/PlaytestOptions.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <tuple>

#include "common/localization/Localization.h"
#include "platform/data/Enumeration.h"
#include "platform/data/Numbers.h"
#include "platform/system/CommandLine.h"
#include "platform/system/Files.h"
#include "server_client/local/LocalGameServer.h"

namespace ombrik {

namespace {

// The numbers in brackets, such as (5) for --runs or (720x1280) for --size, repeat the defaults of
// the header by hand and have to change with them. As a raw string, the text is shown with just
// these line breaks and spaces, and ends at the first bracket that is followed by a quotation
// mark.
constexpr const char* Usage =
    R"(Usage: tools/playtest [options]

  --levels 4-6,9          of the campaign (1-3)
  --boss Wolf|all         levels of that boss instead, counted on through the tiers: 11 is the first of the second
  --tower                 climbs instead: level 1 is the way to the first checkpoint
  --runs N                of each level (5)
  --skill NAME            careless, plain, good or all (plain); one who is hasty buys only before
                          the first fight, one who is lazy before the first three, one who is idle never
  --seed N                other runs (1)
  --first N               begins with that run of each level (1)
  --fit X                 enemies up to X times stronger and weaker: finds the powers with which levels are fair
  --enemies X             enemies have X times their power, such as 1.5 where else nearly all runs would be won
  --upgrades N            players spend the pay of N more victories right before "Play"; four are about a day's
  --power X               players of bosses and the tower have X times the power that is asked for: 0.9 is a tenth less
  --finales               prints only how long each keep, mini-boss and boss stood, and the last fight of levels without one:
                          "Wolf 8 plain 34 21 0.7 3 9" is the median, the shortest, the share of the enemies that had come, and
                          the seconds without any enemy but the boss himself, the median and the most;
                          "Wolf 8:5" is the fifth fight, without a number it is the last one
  --no-perks              climbs without any
  --favourite NAME        takes perks whose names begin like this whenever the tower offers one, such as Perk_Dodge
  --career                plays on from a new account, through wins and losses, until 80 levels are won; --runs careers
  --month                 comes several times a day to a new account, for --days N (30); --runs players; says what each day brings
  --kills N               kills the game so often at any moment, and looks whether anything is lost
  --fingers N             so many players touch everything with two fingers at once, and nothing may break
  --pulls N               summons so often from each banner, and compares that with the chances that are shown
  --walk lobby            opens all pages and popups of the lobby in six shapes, and names what is wrong with them
  --language DE,JA        in these languages, in place of the longest texts and of Arabic
  --stops DeckScreen,...  only there
  --walk debug            opens all developers' tools with the mouse, and names what is wrong with them; --stops Menu,... as above
  --walk ads              takes each video and sits through each ad, and names those that don't come, pay nothing or don't
                          end; --sdk FILE with {"ads": {"neverAnswers": 1}} looks that nothing is paid then; --stops as above
  --walk newcomer         plays from a new account on by what lessons show, until all have come; says how long each takes, and
                          what is wrong with them in six shapes and several languages; --stops Summon,... plays these alone;
                          --kills N kills the game while they run, --fingers N lets two hasty fingers begin
  --walk resume           kills a run of the campaign, a boss and the tower, in the workshop and in the fight, takes it up again, and
                          names what isn't as it was
  --untaught 1,9,50       in that walk: players who have won so many levels and never had a lesson get all that are left
  --walk edges            starts with a rich account in which all numbers of one record are 0, -1, the largest and so on, for
                          each record, and names those that break the lobby or a run; --stops GameParams,... only these,
                          and --stops all has them all at once
  --walk seen             writes down anew what players see and get, in playtest/seen/*.txt: git tells what has changed for them;
                          --stops home-young,... only these files
  --account rich|N --data FOLDER
                          leaves an account there for ./play --data: one with everything, or after so many levels;
                          --boss Wolf --levels 31 has it meet that boss there; --stops Summon,... leaves these lessons to you
  --with A,B              gives players blessings (or Speed, Health, Currency), abilities in all slots, or perks such as
                          Perk_AttackAll:2
  --cards all|A,B         gives each player eight of these cards at random, as many of each, at the usual level and against the
                          usual enemies, and ends with how many more runs are won with each than without:
                          Legendary,Ranged,GearCannon
  --answered              enemies answer to the power of these decks, as in the game
  --remote FILE           lays values over the remote ones, as in ./play
  --sdk FILE              changes how ads and purchases behave, as in ./play
  --offers FILE           offers what the file says, as in ./play
  --pictures FOLDER       saves a picture of each phase of each level's first run, of a defeat, and films of fights
                          against keeps and bosses, and of their falls
  --sound FOLDER          records what is heard in the same runs, or at each stop of a walk; --size 360x640 makes it faster
  --size WxH              of the screen in pixels (720x1280))";

// The names come from the enumeration itself, so a skill that is added there is accepted here at
// once, while "all" goes on meaning the three that are listed below.
std::vector<PlayerSkill> ReadSkills(CommandLine& line) {
    std::vector<std::string> names = EnumerationOf(PlayerSkill{}).Names();
    names.push_back("all");
    std::vector<PlayerSkill> skills;
    for (const std::string& name : line.SomeOf(names)) {
        // Leaves the loop with what was collected so far dropped: "careless,all" gives three
        // skills, not four with careless twice.
        if (name == "all") return {PlayerSkill::careless, PlayerSkill::plain, PlayerSkill::good};
        // The dereference relies on SomeOf handing out names from the list above only. "all",
        // which is no name of the enumeration, has already returned.
        skills.push_back(*EnumFromName<PlayerSkill>(name));
    }
    return skills;
}

// Raises an Error if an option would change nothing, because it belongs to another way of playing.
void RefuseIdleOptions(const PlaytestOptions& options) {
    const std::string& walk = options.Walk;
    // Each condition counts as 0 or 1. The comparison of Pulls needs its brackets, because + binds
    // more tightly than >.
    const int others = !options.Account.empty() + options.IsMonth + options.IsCareer + (options.Pulls > 0);
    // Here the sum is meant to be compared as a whole: --walk lobby with --month makes 1 + 1 = 2
    // and is refused, --month alone makes 1.
    if (others + !walk.empty() > 1)
        throw Error("Of --walk, --account, --month, --career and --pulls only one can be done.");
    if (options.IsTower && !options.Boss.empty()) throw Error("--boss and --tower exclude each other.");
    const bool isLobby = walk == "lobby", isNewcomer = walk == "newcomer";
    // True for plain runs and for the newcomer's walk, which plays runs too. The other walks,
    // accounts, months, careers and summons don't count.
    const bool arePlayed = others == 0 && (walk.empty() || isNewcomer);  // runs
    const bool hasFingers = options.Fingers > 0;
    // The narrowest case: levels that are played for their own sake. --kills 3 alone keeps
    // arePlayed true but makes this false, so that --fit or --finales beside it are refused.
    const bool areLevels = arePlayed && !isNewcomer && !hasFingers && options.Kills == 0;
    // A row for each option that can be idle. Options without a row, such as --seed or --runs,
    // pass in any combination. --data needs none, since Read has already made sure that it comes
    // with --account.
    const struct {
        const char* Name;
        // IsGiven is told from the value, not from the command line: an option that is given with
        // its default looks as if it weren't given. So --days 30 passes without --month, and
        // --days 10 doesn't.
        bool IsGiven, IsUsed;
        // Ends the sentence of the Error, and has to say the same as IsUsed: "--untaught is only
        // for --walk newcomer."
        const char* Users;
    } all[] = {
        {"--stops", !options.Stops.empty(), !options.Account.empty() || (!walk.empty() && walk != "resume"),
         "--account and for walks, except for resume"},
        {"--language", !options.Languages.empty(), isLobby || isNewcomer, "--walk lobby and newcomer"},
        {"--untaught", !options.Untaught.empty(), isNewcomer, "--walk newcomer"},
        {"--days", options.Days != PlaytestOptions().Days, options.IsMonth, "--month"},
        {"--no-perks", !options.HasPerks, options.IsTower, "--tower"},
        {"--favourite", !options.Favourite.empty(), options.IsTower && options.HasPerks, "--tower"},
        {"--power", options.Power != 1, options.IsTower || !options.Boss.empty(), "--boss and --tower"},
        {"--fingers", hasFingers, arePlayed, "runs and --walk newcomer"},
        {"--kills", options.Kills > 0, options.IsMonth || (arePlayed && !hasFingers),
         "runs, --month and --walk newcomer, without --fingers"},
        {"--fit", options.Fit > 0, areLevels, "levels"},
        {"--enemies", options.Enemies != 1,
         options.IsMonth || options.IsCareer || (areLevels && options.Fit == 0),
         "levels without --fit, --career and --month"},
        {"--upgrades", options.Upgrades > 0, areLevels, "levels"},
        {"--finales", options.ShowsFinales, areLevels, "levels"},
        {"--with", !options.With.empty(), areLevels || !options.Account.empty(), "levels and --account"},
        {"--cards", !options.Cards.empty(), areLevels && !options.IsTower && options.Boss.empty(),
         "levels of the campaign"},
        {"--answered", options.AreAnswered, !options.Cards.empty(), "--cards"},
        {"--sound", !options.Sound.empty(), areLevels || isLobby, "levels and --walk lobby"},
    };
    // Stops at the first idle option in the order of the table, so of several only the topmost is
    // named.
    for (const auto& option : all)
        if (option.IsGiven && !option.IsUsed)
            throw Error(fmt::format("{} is only for {}.", option.Name, option.Users));
}

}  // namespace

// Combinations can only be judged once all options are known, hence the checks come after
// line.Read and not in the lambdas.
std::optional<PlaytestOptions> PlaytestOptions::Read(int count, char** values) {
    // Begins with the defaults of the header; options that aren't given keep them.
    PlaytestOptions options;
    CommandLine line(Usage, count, values);
    // The lambdas hold references to `options` and `line`, which both outlive this call. One with
    // a value has to fetch it from `line` itself; those of flags such as --tower fetch nothing.
    const bool isStarted = line.Read({
        {"--levels", [&] { options.Levels = line.Numbers(); }},
        {"--boss", [&] { options.Boss = line.Text(); }},
        {"--tower", [&] { options.IsTower = true; }},
        {"--runs", [&] { options.Runs = line.Number(); }},
        {"--skill", [&] { options.Skills = ReadSkills(line); }},
        {"--seed", [&] { options.Seed = line.Number(); }},
        {"--first", [&] { options.FirstRun = line.Number(); }},
        {"--fit", [&] { options.Fit = line.NumberAbove(1); }},
        {"--enemies", [&] { options.Enemies = line.NumberAbove(0); }},
        {"--upgrades", [&] { options.Upgrades = line.Number(); }},
        {"--power", [&] { options.Power = line.NumberAbove(0); }},
        {"--finales", [&] { options.ShowsFinales = true; }},
        {"--no-perks", [&] { options.HasPerks = false; }},
        {"--favourite", [&] { options.Favourite = line.Text(); }},
        {"--career", [&] { options.IsCareer = true; }},
        {"--month", [&] { options.IsMonth = true; }},
        {"--days", [&] { options.Days = line.Number(); }},
        {"--kills", [&] { options.Kills = line.Number(); }},
        {"--fingers", [&] { options.Fingers = line.Number(); }},
        {"--pulls", [&] { options.Pulls = line.Number(); }},
        {"--walk",
         [&] {
             // RefuseIdleOptions compares with "lobby", "newcomer" and "resume" letter by letter,
             // so a renamed walk must change there too. Any walk that is added here may use
             // --stops at once, since only "resume" is shut out from it.
             options.Walk = line.OneOf({"lobby", "newcomer", "debug", "edges", "ads", "resume", "seen"});
         }},
        {"--language", [&] { options.Languages = line.SomeOf(Localization::LanguageCodes()); }},
        {"--stops", [&] { options.Stops = line.Texts(); }},
        {"--untaught", [&] { options.Untaught = line.Numbers(); }},
        {"--account", [&] { options.Account = line.Text(); }},
        {"--data", [&] { options.Data = line.Path(); }},
        {"--with", [&] { options.With = line.Texts(); }},
        {"--cards", [&] { options.Cards = line.Texts(); }},
        {"--answered", [&] { options.AreAnswered = true; }},
        {"--remote", [&] { options.Remote = line.File(); }},
        {"--sdk", [&] { options.Sdk = line.File(); }},
        {"--offers", [&] { LocalGameServer::OffersFile = line.File(); }},
        {"--pictures", [&] { options.Pictures = line.Path(); }},
        {"--sound", [&] { options.Sound = line.Path(); }},
        {"--size", [&] { std::tie(options.Width, options.Height) = line.Size(); }},
    });
    // Has to come before the checks: nothing is going to be played, so no combination needs to be
    // refused.
    if (!isStarted) return std::nullopt;
    // The two sides differ exactly if one of the options is given without the other.
    if (options.Account.empty() != options.Data.empty()) throw Error("--account and --data go together.");
    // Text that isn't a number counts as 0 and is refused together with 0 and negative numbers:
    // "31" and "rich" pass, "0", "-4" and "poor" don't.
    if (!options.Account.empty() && options.Account != "rich" && ParseInt(options.Account).value_or(0) <= 0)
        throw Error("--account needs \"rich\" or a number of won levels, not \"" + options.Account + "\".");
    // Without --data the path is empty, and an empty path doesn't exist, so this passes. So does a
    // folder that is still to be made, or one with nothing in it.
    if (std::filesystem::exists(options.Data) && !std::filesystem::is_empty(options.Data))
        throw Error("--account needs a new folder for --data: " + options.Data.string() + " isn't empty.");
    RefuseIdleOptions(options);
    return options;
}

// Sets the size, the enemies' power and the two texts below. All else keeps the defaults of
// Settings: the clock stands still, and there is neither a Photographer nor a Recorder, although
// Pictures and Sound may name folders. The initializers have to stay in the order in which
// Settings declares its members.
PlayedGame::Settings PlaytestOptions::ForGame() const {
    PlayedGame::Settings settings{.Width = Width, .Height = Height, .EnemyPower = Enemies};
    // The options hold names of files, but Settings wants what is in them. No name gives an empty
    // text. The files are read anew at each call.
    const auto read = [](const std::string& file) {
        return file.empty() ? std::string() : Files::Read(file).value();
    };
    settings.RemoteItems = read(Remote);
    settings.Sdk = read(Sdk);
    return settings;
}

// Only the seed is always written; other options appear if they differ from their defaults, which
// keeps the command short: seed 7 against a boss at less power gives "--seed 7 --boss Wolf --power
// 0.9". This object knows the selection of levels, skills and runs but not which of them is meant,
// so none of these is part of the text.
std::string PlaytestOptions::Repeated() const {
    std::string text = fmt::format("--seed {}", Seed);
    if (!Boss.empty()) text += " --boss " + Boss;
    if (IsTower) text += " --tower";
    if (!HasPerks) text += " --no-perks";
    // Without a precision, fmt writes the shortest number that reads back as the same double, so
    // 1.5 stays "1.5" and the repeated run has exactly the same power.
    if (Enemies != 1) text += fmt::format(" --enemies {}", Enemies);
    if (!Favourite.empty()) text += " --favourite " + Favourite;
    if (Upgrades > 0) text += fmt::format(" --upgrades {}", Upgrades);
    if (Power != 1) text += fmt::format(" --power {}", Power);
    // Joined with commas and without spaces, the form in which Usage shows lists, as in "--with
    // Speed,Perk_AttackAll:2".
    if (!With.empty()) text += fmt::format(" --with {}", fmt::join(With, ","));
    if (!Cards.empty()) text += fmt::format(" --cards {}", fmt::join(Cards, ","));
    if (AreAnswered) text += " --answered";
    if (!Remote.empty()) text += " --remote " + Remote;
    if (!Sdk.empty()) text += " --sdk " + Sdk;
    // Taken from where Read has put it, not from this object: every PlaytestOptions of the process
    // reports the same file.
    if (!LocalGameServer::OffersFile.empty()) text += " --offers " + LocalGameServer::OffersFile;
    // Repeats the defaults of the header, and must change with them. Both numbers are written even
    // if only one differs, such as 720x1600.
    if (Width != 720 || Height != 1280) text += fmt::format(" --size {}x{}", Width, Height);
    return text;
}

}  // namespace ombrik
