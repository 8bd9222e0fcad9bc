#include "playtest/PlaytestOptions.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <map>
#include <set>
#include <tuple>
#include <utility>

#include "common/localization/Localization.h"
#include "platform/data/Enumeration.h"
#include "platform/data/Numbers.h"
#include "platform/data/Split.h"
#include "platform/data/Suggestion.h"
#include "platform/system/Files.h"
#include "server_client/local/LocalGameServer.h"

namespace ombrik {

namespace {

constexpr const char* usage =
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
  --power X               players of bosses and the tower have X times the power that is asked for: 0.9 is a tenth less
  --finales               prints only how long each keep, mini-boss and boss stood, and the last fight of levels without one:
                          "Wolf 8 plain 34 21 0.7" is the median, the shortest, and the share of the enemies that had come;
                          "Wolf 8:5" is the fifth fight, without a number it is the last one
  --no-perks              climbs without any
  --career                plays on from a new account, through wins and losses, until all levels are won; --runs careers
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
  --account rich|N --data FOLDER
                          leaves an account there for ./play --data: one with everything, or after so many levels
  --with A,B              gives players blessings, abilities in all slots, or perks such as Perk_AttackAll:2
  --remote FILE           lays values over the remote ones, as in ./play
  --sdk FILE              changes how ads and purchases behave, as in ./play
  --offers FILE           offers what the file says, as in ./play
  --pictures FOLDER       saves a picture of each phase of each level's first run, of a defeat, and a film of what falls
  --sound FOLDER          records what is heard in the same runs, or at each stop of a walk; --size 360x640 makes it faster
  --size WxH              of the screen in pixels (720x1280))";

// The options one after the other, each with its value. Whatever is wrong with one raises an Error that says so.
class Arguments {
public:
    Arguments(int count, char** values) : _values(values + 1, values + count) {}

    bool Next() {
        if (_next == _values.size()) return false;
        _option = _values[_next++];
        return true;
    }
    const std::string& Option() const { return _option; }

    std::string Text() {
        if (_next == _values.size()) throw Error(_option + " needs a value.");
        return _values[_next++];
    }
    std::vector<std::string> Texts() { return Split(Text(), ','); }
    std::filesystem::path Path() { return std::filesystem::absolute(Text()); }
    int Number() { return ToNumber(Text(), "a whole number above 0"); }
    std::vector<int> Numbers() {
        std::vector<int> numbers;
        for (const std::string& number : Texts())
            numbers.push_back(ToNumber(number, "numbers such as 1,9,50"));
        return numbers;
    }
    double NumberAbove(double least) {
        const std::string text = Text();
        const auto number = ParseDouble(text);
        if (!number || !(*number > least)) Refuse(text, fmt::format("a number above {}", least));
        return *number;
    }
    // Such as "4-6,9". They come in their order, each once.
    std::vector<int> Ranges() {
        const std::string expected = "numbers such as 4-6,9";
        std::set<int> numbers;
        for (const std::string& range : Texts()) {
            const auto [first, last] = ToPair(range, '-', expected);
            if (last < first) Refuse(range, expected);
            for (int number = first; number <= last; ++number) numbers.insert(number);
        }
        return {numbers.begin(), numbers.end()};
    }
    std::pair<int, int> Size() { return ToPair(Text(), 'x', "a size such as 720x1280"); }
    // The value is one of these names.
    std::string OneOf(const std::vector<std::string>& names) { return Known(Text(), names); }
    std::vector<std::string> SomeOf(const std::vector<std::string>& names) {
        std::vector<std::string> texts = Texts();
        for (const std::string& text : texts) Known(text, names);
        return texts;
    }

private:
    [[noreturn]] void Refuse(const std::string& text, const std::string& expected) const {
        throw Error(fmt::format("{} needs {}, not \"{}\".", _option, expected, text));
    }
    int ToNumber(const std::string& text, const std::string& expected) const {
        const int number = ParseInt(text).value_or(0);
        if (number <= 0) Refuse(text, expected);
        return number;
    }
    // A single number counts for both.
    std::pair<int, int> ToPair(const std::string& text, char between, const std::string& expected) const {
        const auto end = text.find(between);
        const int first = ToNumber(text.substr(0, end), expected);
        return {first, end == std::string::npos ? first : ToNumber(text.substr(end + 1), expected)};
    }
    const std::string& Known(const std::string& text, const std::vector<std::string>& names) const {
        if (std::ranges::find(names, text) == names.end())
            Refuse(text, fmt::format("one of {}", fmt::join(names, ", ")));
        return text;
    }

    const std::vector<std::string> _values;
    std::size_t _next = 0;
    std::string _option;
};

std::vector<PlayerSkill> ReadSkills(Arguments& from) {
    std::vector<std::string> names = EnumerationOf(PlayerSkill{}).Names();
    names.push_back("all");
    std::vector<PlayerSkill> skills;
    for (const std::string& name : from.SomeOf(names)) {
        if (name == "all") return {PlayerSkill::careless, PlayerSkill::plain, PlayerSkill::good};
        skills.push_back(*EnumFromName<PlayerSkill>(name));
    }
    return skills;
}

using OptionReader = void (*)(PlaytestOptions&, Arguments&);
const std::map<std::string, OptionReader> readers{
    {"--levels", [](auto& to, auto& from) { to.Levels = from.Ranges(); }},
    {"--boss", [](auto& to, auto& from) { to.Boss = from.Text(); }},
    {"--tower", [](auto& to, auto&) { to.IsTower = true; }},
    {"--runs", [](auto& to, auto& from) { to.Runs = from.Number(); }},
    {"--skill", [](auto& to, auto& from) { to.Skills = ReadSkills(from); }},
    {"--seed", [](auto& to, auto& from) { to.Seed = from.Number(); }},
    {"--first", [](auto& to, auto& from) { to.FirstRun = from.Number(); }},
    {"--fit", [](auto& to, auto& from) { to.Fit = from.NumberAbove(1); }},
    {"--power", [](auto& to, auto& from) { to.Power = from.NumberAbove(0); }},
    {"--finales", [](auto& to, auto&) { to.ShowsFinales = true; }},
    {"--no-perks", [](auto& to, auto&) { to.HasPerks = false; }},
    {"--career", [](auto& to, auto&) { to.IsCareer = true; }},
    {"--month", [](auto& to, auto&) { to.IsMonth = true; }},
    {"--days", [](auto& to, auto& from) { to.Days = from.Number(); }},
    {"--kills", [](auto& to, auto& from) { to.Kills = from.Number(); }},
    {"--fingers", [](auto& to, auto& from) { to.Fingers = from.Number(); }},
    {"--pulls", [](auto& to, auto& from) { to.Pulls = from.Number(); }},
    {"--walk",
     [](auto& to, auto& from) {
         to.Walk = from.OneOf({"lobby", "newcomer", "debug", "edges", "ads", "resume"});
     }},
    {"--language", [](auto& to, auto& from) { to.Languages = from.SomeOf(Localization::LanguageCodes()); }},
    {"--stops", [](auto& to, auto& from) { to.Stops = from.Texts(); }},
    {"--untaught", [](auto& to, auto& from) { to.Untaught = from.Numbers(); }},
    {"--account", [](auto& to, auto& from) { to.Account = from.Text(); }},
    {"--data", [](auto& to, auto& from) { to.Data = from.Path(); }},
    {"--with", [](auto& to, auto& from) { to.With = from.Texts(); }},
    {"--remote", [](auto& to, auto& from) { to.Remote = from.Path(); }},
    {"--sdk", [](auto& to, auto& from) { to.Sdk = from.Path(); }},
    {"--offers", [](auto&, auto& from) { LocalGameServer::OffersFile = from.Path(); }},
    {"--pictures", [](auto& to, auto& from) { to.Pictures = from.Path(); }},
    {"--sound", [](auto& to, auto& from) { to.Sound = from.Path(); }},
    {"--size", [](auto& to, auto& from) { std::tie(to.Width, to.Height) = from.Size(); }},
};

}  // namespace

PlaytestOptions PlaytestOptions::Read(int count, char** values) {
    PlaytestOptions options;
    for (Arguments arguments(count, values); arguments.Next();) {
        const std::string& name = arguments.Option();
        if (name == "--help") throw Error(usage);
        const auto reader = readers.find(name);
        if (reader == readers.end()) {
            std::vector<std::string> names;
            for (const auto& [known, _] : readers) names.push_back(known);
            throw Error("There is no option " + name + DidYouMean(name, names) + "\n--help lists them.");
        }
        reader->second(options, arguments);
    }
    if (options.Account.empty() != options.Data.empty()) throw Error("--account and --data go together.");
    if (!options.Account.empty() && options.Account != "rich" && ParseInt(options.Account).value_or(0) <= 0)
        throw Error("--account needs \"rich\" or a number of won levels, not \"" + options.Account + "\".");
    return options;
}

PlayedGame::Settings PlaytestOptions::ForGame() const {
    PlayedGame::Settings settings{.Width = Width, .Height = Height};
    const auto read = [](const std::string& file) {
        const auto text = file.empty() ? std::string() : Files::Read(file);
        if (!text) throw Error(file + " cannot be read.");
        return *text;
    };
    settings.RemoteItems = read(Remote);
    settings.Sdk = read(Sdk);
    return settings;
}

std::string PlaytestOptions::Repeated() const {
    std::string text = fmt::format("--seed {}", Seed);
    if (!Boss.empty()) text += " --boss " + Boss;
    if (IsTower) text += " --tower";
    if (!HasPerks) text += " --no-perks";
    if (Power != 1) text += fmt::format(" --power {}", Power);
    if (!With.empty()) text += fmt::format(" --with {}", fmt::join(With, ","));
    if (!Remote.empty()) text += " --remote " + Remote;
    if (!Sdk.empty()) text += " --sdk " + Sdk;
    if (!LocalGameServer::OffersFile.empty()) text += " --offers " + LocalGameServer::OffersFile;
    if (Width != 720 || Height != 1280) text += fmt::format(" --size {}x{}", Width, Height);
    return text;
}

}  // namespace ombrik
