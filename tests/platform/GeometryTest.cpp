/*
 * Checks the geometry types by what they do to points and by the text and JSON they come back
 * from. Rotations are judged by where they take vectors, since rounding and equivalent angles make
 * their parts poor to compare. The JSON tests go from text to value and back, and the curve test
 * also builds its curve that way.
 */
#include "platform/data/Geometry.h"

#include <gtest/gtest.h>

#include "platform/data/Around.h"
#include "platform/data/Json.h"

namespace ombrik {
namespace {

void ExpectNear(Vec3 actual, Vec3 expected) {
    // The distance covers the three coordinates at once and leaves room for float rounding.
    EXPECT_LT(Distance(actual, expected), 1e-4f)
        << actual.X << " " << actual.Y << " " << actual.Z << " instead of " << expected.X << " " << expected.Y
        << " " << expected.Z;
}

TEST(GeometryTest, RotationsFollowTheirDegrees) {
    struct Case {
        Vec3 Degrees, RightAxis, UpAxis;
    };
    // The cases with two angles settle the order: Z turns first, then X, then Y. With {0, 180,
    // 90}, the right axis goes to +Y by Z and stays there; the other way round it would end at -Y.
    for (const Case& c :
         {Case{{0, 0, 0}, {1, 0, 0}, {0, 1, 0}}, Case{{0, 0, 90}, {0, 1, 0}, {-1, 0, 0}},
          Case{{0, 180, 0}, {-1, 0, 0}, {0, 1, 0}}, Case{{90, 0, 0}, {1, 0, 0}, {0, 0, 1}},
          Case{{0, 180, 90}, {0, 1, 0}, {1, 0, 0}}, Case{{90, 90, 0}, {0, 0, -1}, {1, 0, 0}}}) {
        const Quaternion rotation = Quaternion::FromEuler(c.Degrees);
        ExpectNear(rotation.Rotate({1, 0, 0}), c.RightAxis);
        ExpectNear(rotation.Rotate({0, 1, 0}), c.UpAxis);
        ExpectNear(rotation.Inverse().Rotate(rotation.Rotate({1, 2, 3})), {1, 2, 3});
    }
}

TEST(GeometryTest, DegreesComeBackBetween0And360) {
    struct Case {
        Vec3 Given, Read;
    };
    // Adding 360 to -1e-6 gives exactly 360 in a float, which must still read as 0. With X at 90
    // degrees, Y and Z turn about the same line, so only their difference counts: 40 - 10 is read
    // as Y 30, Z 0. At -90 it is their sum, 50.
    for (const Case& c :
         {Case{{0, 0, -30}, {0, 0, 330}}, Case{{0, 0, -1e-6f}, {0, 0, 0}}, Case{{0, 180, 0}, {0, 180, 0}},
          Case{{20, 200, 310}, {20, 200, 310}}, Case{{90, 40, 10}, {90, 30, 0}},
          Case{{-90, 40, 10}, {270, 50, 0}}, Case{{0, 0, 725}, {0, 0, 5}}}) {
        const Vec3 read = Quaternion::FromEuler(c.Given).ToEuler();
        ExpectNear(read, c.Read);
    }
}

TEST(GeometryTest, TurnsTakeTheShorterWay) {
    // The short way is 40 degrees through 0, so a quarter of it ends at 0 and three quarters at
    // 20.
    const Quaternion from = Quaternion::FromEuler({0, 0, 350}), to = Quaternion::FromEuler({0, 0, 30});
    ExpectNear(Slerp(from, to, 0.25f).ToEuler(), {0, 0, 0});
    ExpectNear(Slerp(from, to, 0.75f).ToEuler(), {0, 0, 20});

    // Lengths differ on purpose, as only directions matter. Among the pairs are equal, opposite
    // and almost opposite ones, where a cross product is zero or tiny.
    const Vec3 directions[] = {{1, 0, 0}, {-3, 0, 0},     {0, 1, 0}, {0, -1, 0},
                               {0, 0, 2}, {-1, 0.01f, 0}, {2, 3, -4}};
    for (const Vec3 a : directions) {
        for (const Vec3 b : directions)
            ExpectNear(Quaternion::Between(a, b).Rotate(a.Normalized()), b.Normalized());
    }
    // A zero vector has no direction, so nothing is turned.
    EXPECT_EQ(Quaternion::Between({1, 0, 0}, {0, 0, 0}), Quaternion());
    // Between opposite directions, the rotation keeps the object upright.
    ExpectNear(Quaternion::Between({1, 0, 0}, {-1, 0, 0}).Rotate({0, 1, 0}), {0, 1, 0});
}

TEST(GeometryTest, RectanglesShareNoPoints) {
    // The lower edges belong to a rectangle and the upper ones don't, so a point at X 10 is in the
    // right one only.
    const Rect left{0, 0, 10, 5}, right{10, 0, 10, 5};
    EXPECT_TRUE(left.Contains({0, 0}));
    EXPECT_FALSE(left.Contains({10, 2}));
    EXPECT_TRUE(right.Contains({10, 2}));
    EXPECT_FALSE(left.Overlaps(right));
    EXPECT_TRUE(left.Overlaps({9, 4, 10, 5}));
    EXPECT_EQ(Rect::Between(right.Min(), right.Max()), right);
    // The smallest rectangle around both runs from -5 to 2 and from 0 to 4.
    EXPECT_EQ(Around({0, 3, 2, 1}, {-5, 0, 1, 1}), (Rect{-5, 0, 7, 4}));
}

TEST(GeometryTest, ColoursComeBackFromTheirText) {
    EXPECT_EQ(Color::FromText("#ff8000"), (Color{1, 128 / 255.0f, 0, 1}));
    EXPECT_EQ(Color::FromText("#0A0B0C80").ToText(), "#0A0B0C80");
    // Channels are limited to 0 to 1 first; 0.5 * 255 = 127.5 rounds up to 128, which is 80 in
    // hexadecimal.
    EXPECT_EQ((Color{2, -1, 0.5f, 0}).ToText(false), "#FF0080");
    for (const char* wrong : {"", "#12345", "ff8000", "#ff80zz", "#ff80-1", "#ff80000"}) {
        EXPECT_THROW(Color::FromText(wrong), FormatError) << wrong;
    }
}

TEST(GeometryTest, CurvesPassTheirKeysAndStayBetweenThem) {
    EXPECT_EQ(Curve().Evaluate(3), 0);
    EXPECT_FLOAT_EQ(Curve::Linear(0, 1, 2, 5).Evaluate(0.5f), 2);

    // Keys are time, value and optionally a slope. Two keys at time 3 make a jump, and at that
    // time the later one counts.
    const auto curve = JsonForm<Curve>::Read(Json::Parse("[[0, 0], [1, 4], [3, 5], [3, 1], [4, 1, 0]]"));
    struct Case {
        float Time, Value;
    };
    for (const Case& c : {Case{-1, 0}, Case{0, 0}, Case{1, 4}, Case{3, 1}, Case{4, 1}, Case{9, 1}}) {
        EXPECT_FLOAT_EQ(curve.Evaluate(c.Time), c.Value) << c.Time;
    }
    float last = 0;
    // Steps of 1/64 are exact in a float, so no error builds up. Without given slopes the curve
    // may neither fall before the jump nor rise above 5.
    for (float time = 0; time < 3; time += 1 / 64.0f) {
        EXPECT_GE(curve.Evaluate(time), last) << time;
        EXPECT_LE(last = curve.Evaluate(time), 5) << time;
    }
    // Flat at both ends, the curve is 3t² - 2t³: 0.1875 - 0.03125 at a quarter.
    EXPECT_FLOAT_EQ((Curve{{{0, 0, 0}, {1, 1, 0}}}).Evaluate(0.25f), 0.15625f);  // slow start, slow end
    EXPECT_THROW(JsonForm<Curve>::Read(Json::Parse("[[1, 0], [0, 0]]")), JsonError);
}

template <class T>
void ExpectJson(const char* text) {
    // The text must already be in the writer's own form, without spaces, or the comparison fails.
    EXPECT_EQ(JsonForm<T>::Write(JsonForm<T>::Read(Json::Parse(text))).ToText(), text);
}

TEST(GeometryTest, ComesBackFromJsonAsWritten) {
    ExpectJson<Vec2>("[0.1,-2.5]");
    ExpectJson<Vec3>("[0.1,3.25,1E-07]");
    ExpectJson<Rect>("[1.5,2.5,3.5,4.5]");
    ExpectJson<Color>("\"#102030FF\"");
    ExpectJson<Curve>("[[0.5,0.1],[1.5,2.5,0.3]]");
    // A single number is a turn about Z in degrees.
    ExpectNear(JsonForm<Quaternion>::Read(Json::Parse("90")).Rotate({1, 0, 0}), {0, 1, 0});
    EXPECT_THROW(JsonForm<Vec2>::Read(Json::Parse("[1]")), JsonError);
}

}  // namespace
}  // namespace ombrik
