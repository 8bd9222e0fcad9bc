/*
 * Checks Json in both directions: text to value with Parse, and value to text with ToText. Most of
 * it guards against silent loss: integers keep their 64 bits, numbers convert only if nothing
 * changes, and members keep their order and even repeated names. Malformed text must give a
 * JsonError that begins with the line and column, and nesting has a limit that the caller can
 * move.
 */
#include "platform/data/Json.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

namespace ombrik {
namespace {

constexpr std::int64_t Least = std::numeric_limits<std::int64_t>::min();
constexpr std::int64_t Most = std::numeric_limits<std::int64_t>::max();

TEST(JsonTest, ReadsAndWritesEveryKindOfValue) {
    struct Case {
        const char* Text;
        Json Value;
        const char* Written = nullptr;  // if it differs from the text that was read
    };
    // Integers stay exact up to the largest unsigned one, 2^64 - 1, and become doubles beyond that
    // or below -2^63. A number too small for a double becomes 0. Control characters are written as
    // escapes, but é, U+2028 and even an invalid byte such as FF pass unchanged. Half a surrogate
    // pair becomes U+FFFD, and "ud83d" after an escaped backslash is plain text.
    const Case cases[] = {
        {"null", nullptr},
        {" true ", true, "true"},
        {"-0", 0, "0"},
        {"9223372036854775807", Most},
        {"-9223372036854775808", Least},
        {"9223372036854775808", std::uint64_t{1} << 63},
        {"18446744073709551615", std::numeric_limits<std::uint64_t>::max()},
        {"18446744073709551616", 0x1p64, "1.8446744073709552E+19"},
        {"-9223372036854775809", -0x1p63, "-9.223372036854776E+18"},
        {"5.0", 5.0, "5"},
        {"1e2", 100.0, "100"},
        {"0.1", 0.1},
        {"-1.7976931348623157E+308", -std::numeric_limits<double>::max()},
        {"5E-324", 5e-324},
        {"1e-999", 0.0, "0"},
        // Lies almost halfway between two doubles: the last digit decides.
        {"9007199254740993.00000000000000000000000001", 9007199254740994.0, "9007199254740994"},
        {"\"\"", ""},
        {R"("a\"\\\/\b\f\n\r\t\u0001\u00e9")", "a\"\\/\b\f\n\r\t\x01é", R"("a\"\\/\b\f\n\r\t\u0001é")"},
        {R"("\ud83d\ude00")", "😀", "\"😀\""},
        {R"("\ud83d\ude00\\ud83d\ud83d")", "😀\\ud83d\uFFFD",
         "\"😀\\\\ud83d\uFFFD\""},  // a surrogate without its other half, at the end
        {R"("a\u0000b")", std::string("a\0b", 3)},
        {"\"\u2028\x7f\"", "\u2028\x7f"},
        {"\"a\xff\"", "a\xff"},
        {"[]", Json::Array()},
        {"[1,[2,[]],{}]", Json::Array{1, Json::Array{2, Json::Array()}, Json::Members()}},
        {R"({"b":1,"a":{"b":[true]},"":null})",
         Json::Members{{"b", 1}, {"a", Json::Members{{"b", Json::Array{true}}}}, {"", nullptr}}},
    };
    for (const Case& c : cases) {
        const Json json = Json::Parse(c.Text);
        EXPECT_EQ(json, c.Value) << c.Text;
        // Compared separately, so that a number of the wrong kind is noticed even if it counts as
        // equal.
        EXPECT_EQ(json.GetKind(), c.Value.GetKind()) << c.Text;
        EXPECT_EQ(json.ToText(), c.Written ? c.Written : c.Text);
        // Indenting may change the spaces only: read again, the value gives the same compact text.
        EXPECT_EQ(Json::Parse(json.ToText({.Indent = 2})).ToText(), json.ToText());
    }
}

TEST(JsonTest, MalformedTextIsAnErrorThatNamesThePlace) {
    struct Case {
        std::string Text;
        const char* Place;
    };
    // One level more than Parse allows by default, so the error lies at the last bracket, column
    // 257.
    const std::string deep(257, '[');
    // Lines and columns count from 1, and text that ends too early is reported just behind its
    // last character: "nul" at column 4. The million brackets must fail at the same place as 257
    // do, instead of using up the stack.
    for (const Case& c : {
             Case{"", "line 1, column 1"},
             Case{"{\n  \"a\": 1,\n  b: 2\n}", "line 3, column 3"},
             Case{"[1, 2", "line 1, column 6"},
             Case{"[1,]", "line 1, column 4"},
             Case{"{\"a\" 1}", "line 1, column 6"},
             Case{"1 2", "line 1, column 3"},
             Case{"01", "line 1, column 2"},
             Case{"[1.]", "line 1, column 4"},
             Case{"+1", "line 1, column 1"},
             Case{"NaN", "line 1, column 1"},
             Case{"[1e999]", "line 1, column"},
             Case{"nul", "line 1, column 4"},
             Case{"'a'", "line 1, column 1"},
             Case{"\"a", "line 1, column 3"},
             Case{"\"a\nb\"", "line 1, column 3"},
             Case{"\"\\x\"", "line 1, column 3"},
             Case{"[1] // why", "line 1, column 5"},
             Case{deep + std::string(257, ']'), "line 1, column 257"},
             Case{std::string(1'000'000, '['), "line 1, column 257"},
         }) {
        try {
            Json::Parse(c.Text);
            // Shortened, as one of the texts has a million characters.
            ADD_FAILURE() << "no error in " << c.Text.substr(0, 80);
        } catch (const JsonError& error) {
            // Position 0 means that the message starts with the place.
            EXPECT_EQ(std::string(error.what()).find(c.Place), 0u)
                << error.what() << "\nin " << c.Text.substr(0, 80);
        }
    }
    EXPECT_NO_THROW(Json::Parse(deep + std::string(257, ']'), {.MaximumDepth = 257}));
}

TEST(JsonTest, FilesWrittenByHandMayHaveCommentsAndLastCommas) {
    // Both kinds of comments, and commas before either closing bracket, are accepted only with
    // this option; the test above has them as errors without it.
    const Json json = Json::Parse("// what for\n{\"a\": [1, /* two */ 2,],}\n", {.AllowComments = true});
    EXPECT_EQ(json.ToText(), R"({"a":[1,2]})");
}

TEST(JsonTest, AnIndentMakesItReadableForPeople) {
    // Empty objects and arrays stay on one line even with an indent.
    const Json json = Json::Parse(R"({"a":[1,{"b":2}],"c":{},"d":[]})");
    EXPECT_EQ(json.ToText({.Indent = 2}), R"({
  "a": [
    1,
    {
      "b": 2
    }
  ],
  "c": {},
  "d": []
})");
}

TEST(JsonTest, NumbersThatJsonLacksAreTexts) {
    EXPECT_EQ(Json(-std::numeric_limits<float>::infinity()).ToText(), "\"-Infinity\"");
    // The exact spelling that ToText uses is read back as a number; "infinity" in small letters is
    // not.
    EXPECT_EQ(Json("Infinity").AsDouble(), std::numeric_limits<double>::infinity());
    EXPECT_TRUE(std::isnan(Json(std::nan("")).AsDouble()));
    EXPECT_THROW(Json("infinity").AsDouble(), JsonError);
    // A float is taken by its shortest decimal text. Simply widened, 0.1f would be 0.10000000149
    // and differ from 0.1.
    EXPECT_EQ(Json(0.1f), Json(0.1));
}

TEST(JsonTest, ValuesConvertOnlyWithoutLoss) {
    EXPECT_EQ(Json(5.0).AsInteger(), 5);
    EXPECT_EQ(Json(5).AsDouble(), 5);
    EXPECT_EQ(Json(5).AsUnsigned(), 5u);
    EXPECT_THROW(Json(5.5).AsInteger(), JsonError);
    // 2^63 is one more than the largest signed integer, so it is refused as a double and, below,
    // as an unsigned number.
    EXPECT_THROW(Json(0x1p63).AsInteger(), JsonError);
    EXPECT_THROW(Json(std::uint64_t{1} << 63).AsInteger(), JsonError);
    EXPECT_THROW(Json(-1).AsUnsigned(), JsonError);
    // Digits in a string aren't a number, unlike the names for infinity and NaN.
    EXPECT_THROW(Json("5").AsInteger(), JsonError);
    EXPECT_THROW(Json(1).AsBool(), JsonError);
}

TEST(JsonTest, MembersAreFoundAndSetByName) {
    Json json = Json::Parse(R"({"a":1,"b":2,"a":3})");
    EXPECT_EQ(json.At("a"), Json(3)) << "the last one of a name counts";
    EXPECT_EQ(json.Find("c"), nullptr);
    EXPECT_THROW(json.At("c"), JsonError);
    json.Set("b", "x");
    // A new name goes to the end, while "b" above is replaced in its place. The repeated "a" stays
    // in the text twice, although lookups see the last one.
    json.Set("c", true);
    EXPECT_EQ(json.ToText(), R"({"a":1,"b":"x","a":3,"c":true})");

    Json empty;
    // Setting a member turns null into an object. Set returns the member and not its owner, so the
    // chained call goes one level deeper and "b" ends up inside "a".
    empty.Set("a", Json()).Set("b", 1);
    EXPECT_EQ(empty.ToText(), R"({"a":{"b":1}})");
    EXPECT_THROW(Json(1).Set("a", 1), JsonError);
    // Looking for a member in something that isn't an object finds nothing, whereas setting one is
    // an error.
    EXPECT_EQ(Json(1).Find("a"), nullptr);
}

}  // namespace
}  // namespace ombrik
