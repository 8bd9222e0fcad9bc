/*
 * Feeds word lists to a command line reader and checks the values it stores and the exact messages
 * of its errors. Given plays the part of a program: its table maps each option to a callback, and
 * the callback asks the reader for the option's value in the form it needs. A bad value surfaces
 * as an Error thrown out of Given::Read.
 */
#include "platform/system/CommandLine.h"

#include <gmock/gmock.h>

#include "platform/core/Error.h"

namespace ombrik {
namespace {

using testing::ElementsAre;

struct Given {
    std::vector<int> Levels;
    std::pair<int, int> Size;
    double Power = 1;
    std::string Skill;
    bool IsFast = false;

    bool Read(std::vector<std::string> words) {
        // The first entry stands where a program's own name would be, so the options start at
        // index 1.
        std::vector<char*> values{nullptr};
        // The loop takes references because the pointers must point into words itself, which lives
        // until the reading is done; pointers into copies would dangle.
        for (std::string& word : words) values.push_back(word.data());
        CommandLine line("Usage", static_cast<int>(values.size()), values.data());
        return line.Read({{"--levels", [&] { Levels = line.Numbers(); }},
                          {"--size", [&] { Size = line.Size(); }},
                          {"--power", [&] { Power = line.NumberAbove(0); }},
                          {"--skill",
                           [&] {
                               Skill = line.OneOf({"plain", "good"});
                           }},
                          {"--file", [&] { line.File(); }},
                          {"--fast", [&] { IsFast = true; }}});
    }
};

TEST(CommandLineTest, ReadsEachOptionWithItsValue) {
    Given given;
    EXPECT_TRUE(given.Read(
        {"--levels", "9,4-6,5", "--fast", "--size", "720x1280", "--power", "1.5", "--skill", "good"}));
    // "9,4-6,5" names 9, 4, 5, 6 and 5 again; the result is sorted and holds the repeated 5 once.
    EXPECT_THAT(given.Levels, ElementsAre(4, 5, 6, 9));
    EXPECT_EQ(given.Size, std::pair(720, 1280));
    EXPECT_EQ(given.Power, 1.5);
    EXPECT_EQ(given.Skill, "good");
    EXPECT_TRUE(given.IsFast);
}

TEST(CommandLineTest, SaysWhatIsWrong) {
    // Among the refused values are a falling range, an open one, one far too long to list, and
    // "/", which exists but is a directory.
    const std::pair<std::vector<std::string>, std::string> cases[] = {
        {{"--level", "3"}, "There is no option --level; did you mean \"--levels\"?\n--help lists them."},
        {{"--levels"}, "--levels needs a value."},
        {{"--levels", ""}, "--levels needs a value."},
        {{"--levels", "6-4"}, "--levels needs numbers such as 4-6,9, not \"6-4\"."},
        {{"--levels", "4-"}, "--levels needs numbers such as 4-6,9, not \"4-\"."},
        {{"--levels", "1-2000000000"}, "--levels needs numbers such as 4-6,9, not \"1-2000000000\"."},
        {{"--size", "720"}, "--size needs a size such as 720x1280, not \"720\"."},
        {{"--power", "0"}, "--power needs a number above 0, not \"0\"."},
        {{"--file", "/"}, "--file needs a file that can be read, not \"/\"."},
        {{"--file", "nowhere"}, "--file needs a file that can be read, not \"nowhere\"."},
        {{"--skill", "best"}, "--skill needs one of plain, good, not \"best\"."},
    };
    for (const auto& [words, message] : cases) {
        try {
            // A new Given for each case keeps values from one case out of the next.
            Given().Read(words);
            ADD_FAILURE() << "no error: " << message;
        } catch (const Error& error) {
            EXPECT_EQ(error.what(), message);
        }
    }
}

}  // namespace
}  // namespace ombrik
