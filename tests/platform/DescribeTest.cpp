/*
 * Exercises the description of types and the JSON reading, writing, copying and calling built on
 * it. The types at the top declare their members through the macros, and the tests then send
 * values through JsonReader and JsonWriter under different options: plain data, saves without
 * defaults, authored content and lenient input. The rule behind most of them is that a written
 * text can be read again and gives the same text. Errors have to name the path to the place where
 * reading failed.
 */
#include "platform/data/Describe.h"

#include <gmock/gmock.h>

#include <cmath>
#include <functional>
#include <limits>
#include <map>

#include "platform/data/DateTime.h"
#include "platform/data/Geometry.h"

namespace ombrik {

// The values are -1, 0, 1 and 5. None is the zero value, which counts as the default when saves
// leave defaults out.
DESCRIBED_ENUM(Side, Left = -1, None, Right, Both = 4 | 1)

class Shape : public Described {
    DESCRIBED_CLASS(Shape, Described)
public:
    virtual double Area() const = 0;
    std::string Label;
};

class Square : public Shape {
    DESCRIBED_CLASS(Square, Shape)
public:
    double Area() const override { return _edge * _edge; }
    void Grow(double factor) { _edge *= factor; }
    void Reset() { _edge = 1; }
    // Runs once the members have been read. What it throws is reported as a JsonError at the
    // object, "Frame: ...", not at the edge itself.
    void OnRead() {
        if (_edge < 0) throw InvalidArgumentError("an edge cannot be negative");
    }

private:
    // JSON knows this member as "edge", without the underscore.
    double _edge = 1;
};

struct Point {
    DESCRIBED_RECORD(Point)
    int X = 0;
    int Y = 0;
};

struct Drawing {
    DESCRIBED_RECORD(Drawing)
    std::int64_t Id = 0;
    std::uint8_t Small = 0;
    std::optional<std::string> Title;
    std::vector<Point> Points;
    std::map<Side, double> Margins;
    std::map<int, std::string> Notes;
    std::unique_ptr<Shape> Frame;
    // Starts as Right although the zero value of the type is None, which lets a test tell the two
    // kinds of default apart.
    Side Anchor = Side::Right;
    std::array<float, 2> Size{1, 2};
    bool Hidden = false;
};

// Gathers values that are hard to carry through JSON, such as infinities, nulls inside containers
// and large unsigned numbers, and can nest to any depth through Next.
struct Save {
    DESCRIBED_RECORD(Save)
    float Speed = 3;
    std::vector<Vec2> Places;
    TimeSpan Cooldown;
    DateTime Last;
    std::map<Side, int> Gear;
    std::vector<std::optional<int>> Holes;
    std::map<std::string, std::optional<int>> Missing;
    std::vector<std::uint64_t> Ids;
    std::vector<Save> Next;
};

struct Album {
    DESCRIBED_RECORD(Album)
    std::map<std::string, OrUnknown<Shape>> Entries;
    Point Cover;
    std::shared_ptr<const Shape> Shared;
    int XPBonus = 0;
    // The type is written with its namespace because the member has the same name and would hide
    // it.
    ombrik::Side Side = ombrik::Side::None;
};

// The order of the members here is the order in which they are written, with those of the base
// class first. A name in parentheses is followed by the one to use in JSON or in calls.
DESCRIBE(Shape, Label)
DESCRIBE(Square, _edge, Grow, (Reset, "reset"))
DESCRIBE(Point, (X, "x"), (Y, "y"))
DESCRIBE(Save, Speed, Places, Cooldown, Last, Gear, Holes, Missing, Ids, Next)
DESCRIBE(Album, Entries, Cover, Shared, XPBonus, Side)
DESCRIBE(Drawing, (Id, "id"), Small, Title, Points, Margins, Notes, Frame, Anchor, Size, Hidden)

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// The id is 2^53 + 1, which a double can't hold, so it survives only if it is read as an integer.
// 200 fits an unsigned byte but not a signed one, and the empty title has to stay different from a
// missing one.
constexpr const char* FullText =
    R"({"id":9007199254740993,"Small":200,"Title":"","Points":[{"x":1,"y":2}],"Margins":{"Left":0.5},)"
    R"("Notes":{"-3":"three"},"Frame":{"$type":"Square","Label":"a","edge":3},"Anchor":"Both","Size":[3,4],)"
    R"("Hidden":true})";

TEST(DescribeTest, WritesWhatItReadAndCopiesDeeply) {
    const Drawing drawing = ReadJson<Drawing>(FullText);
    EXPECT_EQ(drawing.Frame->Area(), 9);
    EXPECT_EQ(JsonWriter().Write(drawing).ToText(), FullText);

    // Answers each reference with the original object. The frame still has to be a new object
    // afterwards, because a unique_ptr owns what it points to and is copied deeply.
    class NoCopies : public ReferenceMap {
        Object* CopyOf(Object* original) const override { return original; }
    };
    Drawing copy;
    ValueTypeOf<Drawing>().Copy(&copy, &drawing, NoCopies());
    EXPECT_NE(copy.Frame.get(), drawing.Frame.get());
    EXPECT_EQ(JsonWriter().Write(copy).ToText(), FullText);
}

TEST(DescribeTest, SavesLeaveOutDefaultsOfTheTypeNotOfTheConstructor) {
    Drawing drawing;
    // None is zero, so it is left out below even though the constructor sets Right. Empty lists
    // and maps are written all the same, as is Size, which has its initial values.
    drawing.Anchor = Side::None;
    const JsonWriteOptions options{.OmitDefaults = true, .EnumsAsNames = false, .Module = "Ombrik"};
    EXPECT_EQ(JsonWriter(options).Write(drawing).ToText(),
              R"({"Points":[],"Margins":{},"Notes":{},"Size":[1,2]})");
    drawing.Anchor = Side::Left;
    drawing.Margins[Side::Both] = 0;
    drawing.Frame = std::make_unique<Square>();
    const std::string text = JsonWriter(options).Write(drawing).ToText();
    // With EnumsAsNames off the anchor is written as -1, but a map key keeps its name, "Both". The
    // zero inside the map stays too, since leaving it out would lose the entry.
    EXPECT_EQ(text,
              R"({"Points":[],"Margins":{"Both":0},"Notes":{},"Frame":{"$type":"Square, Ombrik","Label":"",)"
              R"("edge":1},"Anchor":-1,"Size":[1,2]})");
    // The reader accepts the class name with the module after it.
    EXPECT_EQ(ReadJson<Drawing>(text).Frame->Area(), 1);
}

// Whatever values a record has, its text can be read again.
TEST(DescribeTest, EverySaveCanBeReadAgain) {
    const float infinite = std::numeric_limits<float>::infinity();
    const struct {
        const char* What;
        std::function<void(Save&)> Change;
    } cases[] = {
        {"infinite and missing numbers",
         [&](Save& save) {
             save.Speed = -infinite;
             // NaN differs even from itself, which is why the test compares texts and not values.
             save.Places = {{1, std::nanf("")}, {infinite, 0}};
         }},
        {"for ever", [&](Save& save) { save.Cooldown = TimeSpan::FromSeconds(infinite); }},
        {"for ever, backwards", [&](Save& save) { save.Cooldown = TimeSpan::FromDays(-1e9); }},
        {"the last date", [](Save& save) { save.Last = DateTime::Maximum(); }},
        {"a key without a name", [](Save& save) { save.Gear[static_cast<Side>(7)] = 1; }},
        {"holes",
         [](Save& save) {
             save.Holes = {1, std::nullopt};
             save.Missing["a"] = std::nullopt;
             // The largest unsigned 64-bit number fits neither a signed integer nor a double.
             save.Ids = {std::numeric_limits<std::uint64_t>::max(), 0};
         }},
        {"depth",
         [](Save& save) {
             Save* last = &save;
             // Each round adds one Save to the list of the newest one and moves on to it, giving
             // 40 levels. No list grows twice, so the pointer stays valid.
             for (int i = 0; i < 40; ++i) last = &last->Next.emplace_back();
         }},
    };
    for (const auto& each : cases) {
        Save save;
        each.Change(save);
        for (const bool omitsDefaults : {false, true}) {
            JsonWriter writer({.OmitDefaults = omitsDefaults});
            const std::string text = writer.Write(save).ToText();
            // Catching the error inside the loop lets the remaining cases run and shows the text
            // that couldn't be read.
            try {
                EXPECT_EQ(writer.Write(ReadJson<Save>(text)).ToText(), text) << each.What;
            } catch (const Error& error) {
                ADD_FAILURE() << each.What << " is written as " << text << ": " << error.what();
            }
        }
    }
}

TEST(DescribeTest, KeepsWhatOnlyAnotherVersionKnows) {
    const std::string entries =
        R"("Entries":{"a":{"$type":"Square","Label":"","edge":2},"b":{"$type":"Cube, Ombrik","Edge":[3]}})";
    const Album album = ReadJson<Album>("{" + entries + "}");
    EXPECT_EQ(album.Entries.at("a").Known->Area(), 4);
    // Cube names no known class, so there is no object, but its JSON comes back unchanged in the
    // written text.
    EXPECT_EQ(album.Entries.at("b").Known, nullptr);
    EXPECT_THAT(JsonWriter().Write(album).ToText(), HasSubstr(entries));
    // Point is a known type that isn't a Shape, which is an error and not something to keep as
    // unknown.
    EXPECT_THROW(ReadJson<Album>(R"({"Entries":{"a":{"$type":"Point"}}})"), JsonError);
}

TEST(DescribeTest, ARecordInsideAnotherKeepsOrReplacesItsValues) {
    Album album;
    album.Cover = {3, 4};
    // Reads into the existing record: x becomes 1 and y, which isn't mentioned, stays 4. With
    // ReplaceRecords below, the record starts afresh and y becomes 0.
    JsonReader().Read(album, Json::Parse(R"({"Cover":{"x":1}})"));
    EXPECT_EQ(album.Cover.Y, 4);
    JsonReader({.ReplaceRecords = true}).Read(album, Json::Parse(R"({"Cover":{"x":1}})"));
    EXPECT_EQ(album.Cover.Y, 0);
}

TEST(DescribeTest, AuthoredContentIsShort) {
    const JsonReadOptions content{.RefuseUnknown = true, .Authored = true, .TypeKey = "type"};
    // Three ways to write the same frame: the class as the key of its members, the class with just
    // the value of its edge, and the class under the type key.
    for (const char* frame :
         {R"({"Square":{"edge":3}})", R"({"Square":3})", R"({"type":"Square","edge":3})"}) {
        EXPECT_EQ(ReadJson<Drawing>(std::string(R"({"frame":)") + frame + "}", content).Frame->Area(), 9)
            << frame;
    }
    // A class name alone makes an object with its initial values, hence the area of 1. Authored
    // names begin in lower case, and the capitals of XPBonus shrink as one word to "xpBonus".
    const auto album = ReadJson<Album>(R"({"shared":"Square","xpBonus":2})", content);
    EXPECT_EQ(album.Shared->Area(), 1);
    EXPECT_EQ(album.XPBonus, 2);

    Album copy;
    class NoCopies : public ReferenceMap {
        Object* CopyOf(Object* original) const override { return original; }
    };
    ValueTypeOf<Album>().Copy(&copy, &album, NoCopies());
    // A shared_ptr to something constant is shared by the copy, unlike the frame of a Drawing,
    // which is duplicated.
    EXPECT_EQ(copy.Shared, album.Shared);

    // Authored content refuses unknown names and suggests the closest known one. Even "XPBonus",
    // the name in C++, is refused because content spells it "xpBonus".
    const struct {
        const char* Text;
        const char* Message;
    } wrong[] = {
        {R"({"shared":"Sqare"})", R"(shared: there is no Shape "Sqare"; did you mean "Square"?)"},
        {R"({"shared":{"type":"Sqare"}})", R"(shared: unknown class "Sqare"; did you mean "Square"?)"},
        {R"({"shared":{"Square":{"egde":1}}})", R"(Square has no such member; did you mean "edge"?)"},
        {R"({"XPBonus":2})", R"(XPBonus: Album has no such member; did you mean "xpBonus"?)"},
        {R"({"side":"Rihgt"})", R"(side: Side has no member "Rihgt"; did you mean "Right"?)"},
    };
    for (const auto& each : wrong) {
        try {
            ReadJson<Album>(each.Text, content);
            ADD_FAILURE() << "no error for " << each.Text;
        } catch (const JsonError& error) {
            EXPECT_THAT(error.what(), HasSubstr(each.Message));
        }
    }
}

TEST(DescribeTest, CallsOperationsByName) {
    Square square;
    // The JSON value becomes the argument: the edge grows from 1 to 4 and the area to 16. An
    // operation without parameters is called with a null value, and an unknown name gives nullptr.
    square.GetType().FindOperation("Grow")->Call(square, Json(4));
    EXPECT_EQ(square.Area(), 16);
    square.GetType().FindOperation("reset")->Call(square, Json());
    EXPECT_EQ(square.Area(), 1);
    EXPECT_EQ(square.GetType().FindOperation("Missing"), nullptr);
}

TEST(DescribeTest, ErrorsNameThePlace) {
    // Paths combine member names, list indexes from 0 and map keys, as in Points[1].x. 256 is the
    // first number too large for the byte, and "Left, " shows that an enum name has to match as a
    // whole.
    const struct {
        const char* Text;
        const char* Message;
    } cases[] = {
        {R"({"Points":[{"x":1},{"x":"2"}]})", R"(Points[1].x: expected an integer, found "2")"},
        {R"({"Small":256})", "Small: 256 does not fit the member's range"},
        {R"({"Margins":{"Up":1}})", R"(Margins.Up: Side has no member "Up")"},
        {R"({"Frame":{"edge":1}})", R"(Frame: "$type" has to name a kind of Shape)"},
        {R"({"Frame":{"$type":"Point"}})", "Frame: Point is no Shape"},
        {R"({"Frame":{"$type":"Square","edge":[]}})", "Frame.edge: expected a number, found a list"},
        {R"({"Frame":{"$type":"Square","edge":-1}})", "Frame: an edge cannot be negative"},
        {R"({"Anchor":""})", R"(Anchor: Side has no member "")"},
        {R"({"Anchor":"Left, "})", R"(Anchor: Side has no member "Left, ")"},
        {R"({"Size":[1]})", "Size: expected a list of 2 elements"},
        {R"({"Hiden":true})", "Hiden: Drawing has no such member"},
    };
    for (const auto& each : cases) {
        try {
            // Without RefuseUnknown the misspelt "Hiden" would be passed over in silence.
            ReadJson<Drawing>(each.Text, {.RefuseUnknown = true});
            ADD_FAILURE() << "no error for " << each.Text;
        } catch (const JsonError& error) {
            EXPECT_THAT(error.what(), HasSubstr(each.Message));
        }
    }
}

TEST(DescribeTest, LenientReadingTakesQuotedNumbersAndGoesOnAfterBadElements) {
    std::vector<std::string> problems;
    // The 7 is dropped and reported, while null becomes a Point without complaint, so three of
    // four elements remain and Points[1] is the one with x 3. The unknown anchor falls back to
    // None, not to the initial Right, and isn't listed as a problem.
    const Drawing drawing = ReadJson<Drawing>(
        R"({"ID":"12","hidden":"True","anchor":"Nowhere","points":[{"x":"1"},7,{"x":3},null],"new":1})",
        {.IgnoreCase = true, .Lenient = true, .Problems = &problems});
    EXPECT_EQ(drawing.Id, 12);
    EXPECT_TRUE(drawing.Hidden);
    EXPECT_EQ(drawing.Anchor, Side::None);
    ASSERT_EQ(drawing.Points.size(), 3u);
    EXPECT_EQ(drawing.Points[1].X, 3);
    // The index counts the elements of the text, not those that were kept, and the path uses the
    // spelling of the text.
    EXPECT_THAT(problems, ElementsAre("points[1]: expected an object (Point), found a number"));
}

}  // namespace
}  // namespace ombrik
