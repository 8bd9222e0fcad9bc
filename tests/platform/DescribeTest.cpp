#include "platform/data/Describe.h"

#include <gmock/gmock.h>

#include <map>

namespace ombrik {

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
    void OnRead() {
        if (_edge < 0) throw InvalidArgumentError("an edge cannot be negative");
    }

private:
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
    Side Anchor = Side::Right;
    std::array<float, 2> Size{1, 2};
    bool Hidden = false;
};

DESCRIBE(Shape, Label)
DESCRIBE(Square, _edge, Grow, (Reset, "reset"))
DESCRIBE(Point, (X, "x"), (Y, "y"))
DESCRIBE(Drawing, (Id, "id"), Small, Title, Points, Margins, Notes, Frame, Anchor, Size, Hidden)

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

constexpr const char* fullText =
    R"({"id":9007199254740993,"Small":200,"Title":"","Points":[{"x":1,"y":2}],"Margins":{"Left":0.5},)"
    R"("Notes":{"-3":"three"},"Frame":{"$type":"Square","Label":"a","edge":3},"Anchor":"Both","Size":[3,4],)"
    R"("Hidden":true})";

TEST(DescribeTest, WritesWhatItReadAndCopiesDeeply) {
    const Drawing drawing = ReadJson<Drawing>(fullText);
    EXPECT_EQ(drawing.Frame->Area(), 9);
    EXPECT_EQ(JsonWriter().Write(drawing).ToText(), fullText);

    class NoCopies : public ReferenceMap {
        Object* CopyOf(Object* original) const override { return original; }
    };
    Drawing copy;
    ValueTypeOf<Drawing>().Copy(&copy, &drawing, NoCopies());
    EXPECT_NE(copy.Frame.get(), drawing.Frame.get());
    EXPECT_EQ(JsonWriter().Write(copy).ToText(), fullText);
}

TEST(DescribeTest, LeavesOutDefaultsOfTheTypeNotOfTheConstructor) {
    Drawing drawing;
    drawing.Anchor = Side::None;
    EXPECT_EQ(JsonWriter({.OmitDefaults = true, .EnumsAsNames = false}).Write(drawing).ToText(),
              R"({"Points":[],"Margins":{},"Notes":{},"Size":[1,2]})");
}

TEST(DescribeTest, CallsOperationsByName) {
    Square square;
    square.GetType().FindOperation("Grow")->Call(square, Json(4));
    EXPECT_EQ(square.Area(), 16);
    square.GetType().FindOperation("reset")->Call(square, Json());
    EXPECT_EQ(square.Area(), 1);
    EXPECT_EQ(square.GetType().FindOperation("Missing"), nullptr);
}

TEST(DescribeTest, ErrorsNameThePlace) {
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
            ReadJson<Drawing>(each.Text, {.RefuseUnknown = true});
            ADD_FAILURE() << "no error for " << each.Text;
        } catch (const JsonError& error) {
            EXPECT_THAT(error.what(), HasSubstr(each.Message));
        }
    }
}

TEST(DescribeTest, LenientReadingTakesQuotedNumbersAndGoesOnAfterBadElements) {
    std::vector<std::string> problems;
    const Drawing drawing = ReadJson<Drawing>(
        R"({"ID":"12","hidden":"True","anchor":"Nowhere","points":[{"x":"1"},7,{"x":3}],"new":1})",
        {.IgnoreCase = true, .Lenient = true, .Problems = &problems});
    EXPECT_EQ(drawing.Id, 12);
    EXPECT_TRUE(drawing.Hidden);
    EXPECT_EQ(drawing.Anchor, Side::None);
    ASSERT_EQ(drawing.Points.size(), 2u);
    EXPECT_EQ(drawing.Points[1].X, 3);
    EXPECT_THAT(problems, ElementsAre("points[1]: expected an object (Point), found a number"));
}

}  // namespace
}  // namespace ombrik
