/*
 * Works out rotations, colours and curves, and reads and writes the small geometric values as
 * JSON. Rotations are kept as quaternions of length 1, while JSON holds them in degrees, so
 * FromEuler and ToEuler have to agree on the order of the turns. Curve::Evaluate depends on keys
 * sorted by time, which the reading of a curve enforces. The table of colour names is the one
 * piece of shared state; it is asked only for text that does not begin with a number sign.
 */
#include "platform/data/Geometry.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <numbers>

#include "platform/data/Json.h"

namespace ombrik {

namespace {

constexpr double DegreesToRadians = std::numbers::pi / 180;

// Makes 0 to 1 of hexadecimal digits: "80" is 128 / 255, about 0.502. A failure is -1, which no
// valid channel can be.
float Channel(std::string_view digits) {
    int value = 0;
    const auto result = std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
    // The sign has to be checked because from_chars takes a minus: "-5" would pass as a number.
    if (result.ec != std::errc() || result.ptr != digits.data() + digits.size() || value < 0) return -1;
    return static_cast<float>(value) / 255;
}

int Digits(float channel) {
    // The comparison sends NaN to 0 along with the negatives, and values above 1 count as 1.
    return channel > 0 ? static_cast<int>(std::nearbyint(std::min(channel, 1.0f) * 255)) : 0;
}

// Callers may use the first `minimum` numbers without asking; for those beyond they have to look
// at the size.
std::vector<float> ReadNumbers(const Json& json, std::size_t minimum, std::size_t maximum) {
    const Json::Array& array = json.AsArray();
    if (array.size() < minimum || array.size() > maximum) {
        throw JsonError(minimum == maximum ? fmt::format("expected {} numbers", minimum)
                                           : fmt::format("expected {} to {} numbers", minimum, maximum));
    }
    std::vector<float> numbers;
    for (const Json& element : array) numbers.push_back(static_cast<float>(element.AsDouble()));
    return numbers;
}

// The slope of a key without one of its own, from the keys around it.
float SmoothSlope(const std::vector<Curve::Key>& keys, std::size_t at) {
    // The slope of the straight line from key i to the next. The two need different times, or it
    // divides by zero.
    const auto rise = [&](std::size_t i) {
        return (keys[i + 1].Value - keys[i].Value) / (keys[i + 1].Time - keys[i].Time);
    };
    // A neighbour at the same time counts as an end: the curve breaks there, each side takes its
    // slope from its own keys, and `rise` gets no width of zero.
    const bool isFirst = at == 0 || keys[at - 1].Time == keys[at].Time;
    const bool isLast = at + 1 == keys.size() || keys[at + 1].Time == keys[at].Time;
    if (isFirst && isLast) return 0;
    if (isFirst) return rise(at);
    if (isLast) return rise(at - 1);
    const float before = rise(at - 1), after = rise(at);
    if (before * after <= 0) return 0;  // a peak, a valley or the edge of a plain
    // The harmonic mean, in which the nearer key counts more, keeps the curve between the values of its keys.
    const float widthBefore = keys[at].Time - keys[at - 1].Time,
                widthAfter = keys[at + 1].Time - keys[at].Time;
    // With the keys (0, 0), (1, 1) and (2, 3) the slopes are 1 and 2 and both weights 3, so the
    // result is 6 / (3 + 1.5), about 1.33.
    const float weightBefore = widthBefore + 2 * widthAfter, weightAfter = 2 * widthBefore + widthAfter;
    return (weightBefore + weightAfter) / (weightBefore / before + weightAfter / after);
}

}  // namespace

namespace {
// Null until SetNames is called; up to then only the forms with a number sign are understood.
Color::Names colorNames = nullptr;
}

void Color::SetNames(Names names) { colorNames = names; }

Color Color::FromText(std::string_view text) {
    if (text.starts_with('#') && (text.size() == 7 || text.size() == 9)) {
        const Color color{Channel(text.substr(1, 2)), Channel(text.substr(3, 2)), Channel(text.substr(5, 2)),
                          text.size() == 9 ? Channel(text.substr(7, 2)) : 1};
        // One unreadable pair makes the smallest channel -1. Such a text is not looked up as a
        // name afterwards but raises the error.
        if (std::min({color.R, color.G, color.B, color.A}) >= 0) return color;
    }
    const bool isName = colorNames && !text.starts_with('#');
    if (const auto named = isName ? colorNames(text) : std::nullopt) return *named;
    throw FormatError(fmt::format(
        "\"{}\" is no colour: it has to look like #RRGGBB or #RRGGBBAA, or to be one of assets/theme.json.",
        text));
}

std::string Color::ToText(bool withAlpha) const {
    const std::string text = fmt::format("#{:02X}{:02X}{:02X}", Digits(R), Digits(G), Digits(B));
    return withAlpha ? fmt::format("{}{:02X}", text, Digits(A)) : text;
}

Quaternion Quaternion::FromEuler(Vec3 degrees) {
    // In double precision, so that quarter turns and half turns are exact.
    const auto about = [](float angle) {
        // A quaternion holds the sine and cosine of half the angle: 90 degrees about z become {0,
        // 0, 0.707, 0.707}.
        const double half = angle * DegreesToRadians / 2;
        return std::pair(static_cast<float>(std::sin(half)), static_cast<float>(std::cos(half)));
    };
    const auto [sinZ, cosZ] = about(degrees.Z);
    if (degrees.X == 0 && degrees.Y == 0) return {0, 0, sinZ, cosZ};  // most turns are in the plane
    const auto [sinX, cosX] = about(degrees.X);
    const auto [sinY, cosY] = about(degrees.Y);
    // The rightmost factor is applied first. The formulas in ToEuler hold only for this order.
    return Quaternion{0, sinY, 0, cosY} * Quaternion{sinX, 0, 0, cosX} * Quaternion{0, 0, sinZ, cosZ};
}

Vec3 Quaternion::ToEuler() const {
    const double x = X, y = Y, z = Z, w = W;
    // The sine of the turn about x, taken from the rotation; it decides whether the other two
    // angles can be told apart.
    const double sinX = 2 * (w * x - y * z);
    double turnX, turnY, turnZ;
    if (X == 0 && Y == 0) {
        turnX = turnY = 0;
        turnZ = std::atan2(2 * w * z, 1 - 2 * z * z);
    } else if (std::abs(sinX) > 0.999999) {
        // Looking straight up or down, turns about y and z are the same: all of it counts as one about y.
        turnX = std::copysign(std::numbers::pi / 2, sinX);
        // Reached within about 0.08 degrees of straight up or down, where both arguments of the
        // usual atan2 come close to 0 and the angles would be noise.
        turnY = std::atan2(std::copysign(2.0, sinX) * (x * y - w * z), 1 - 2 * (y * y + z * z));
        turnZ = 0;
    } else {
        // The branch above has taken the values that rounding pushes past 1, for which asin would
        // give NaN.
        turnX = std::asin(sinX);
        turnY = std::atan2(2 * (x * z + w * y), 1 - 2 * (x * x + y * y));
        turnZ = std::atan2(2 * (x * y + w * z), 1 - 2 * (x * x + z * z));
    }
    const auto degrees = [](double radians) {
        const auto angle = static_cast<float>(radians / DegreesToRadians);
        // The angles come in as -180 to 180, so -90 turns into 270.
        const float positive = angle < 0 ? angle + 360 : angle;
        return positive < 360 ? positive : 0;  // a tiny negative angle is rounded up to 360
    };
    return {degrees(turnX), degrees(turnY), degrees(turnZ)};
}

Quaternion Quaternion::Between(Vec3 from, Vec3 to) {
    const Vec3 start = from.Normalized(), end = to.Normalized();
    if (start == Vec3{} || end == Vec3{}) return {};
    const Vec3 sum = start + end;
    if (sum.Length() < 1e-6f) {
        // A half turn, about the vertical axis where that is possible: sprites turn round and stay upright.
        const Vec3 up = std::abs(start.Y) < 0.9f ? Vec3{0, 1, 0} : Vec3{0, 0, 1};
        // Taking away the part of `up` along `start` leaves an axis at a right angle to it. Were
        // `start` nearly vertical, hardly anything would remain, hence the other choice of `up`.
        const Vec3 axis = (up - Dot(up, start) * start).Normalized();
        return {axis.X, axis.Y, axis.Z, 0};
    }
    // The direction halfway gives the half angle without trigonometry: the cross product has its
    // sine as length and the dot product is its cosine. From x to y this gives {0, 0, 0.707,
    // 0.707}, a quarter turn.
    const Vec3 middle = sum.Normalized();
    const Vec3 axis = Cross(start, middle);
    return {axis.X, axis.Y, axis.Z, Dot(start, middle)};
}

Quaternion Slerp(Quaternion from, Quaternion to, float t) {
    float cosine = from.X * to.X + from.Y * to.Y + from.Z * to.Z + from.W * to.W;
    if (cosine < 0) {  // the same rotation has two signs; one of them is nearer
        to = {-to.X, -to.Y, -to.Z, -to.W};
        cosine = -cosine;
    }
    float start = 1 - t, end = t;
    // Closer together than this the sine of the angle nears 0, and dividing by it would lose
    // precision; the plain weights are good enough there.
    if (cosine < 0.9995f) {
        const float angle = std::acos(cosine);
        // Halfway through a quarter turn the angle is 45 degrees and both weights are 0.383 /
        // 0.707, about 0.541.
        start = std::sin(start * angle) / std::sin(angle);
        end = std::sin(end * angle) / std::sin(angle);
    }
    const Quaternion mixed{from.X * start + to.X * end, from.Y * start + to.Y * end,
                           from.Z * start + to.Z * end, from.W * start + to.W * end};
    // The plain weights cut across the arc and give a length below 1, so the result is stretched
    // back.
    const float length =
        std::sqrt(mixed.X * mixed.X + mixed.Y * mixed.Y + mixed.Z * mixed.Z + mixed.W * mixed.W);
    return {mixed.X / length, mixed.Y / length, mixed.Z / length, mixed.W / length};
}

float Curve::Evaluate(float time) const {
    if (Keys.empty()) return 0;
    // Written as a negation so that NaN ends here too and does not reach the search.
    if (!(time >= Keys.front().Time)) return Keys.front().Value;
    if (time >= Keys.back().Time) return Keys.back().Value;
    // Finds the first key that is later than `time`. With the checks above it exists and has one
    // before it, and `width` is above 0. At a step the later of the two keys counts: (1, 0) and
    // (1, 5) give 5 at time 1.
    const auto next = std::ranges::upper_bound(Keys, time, {}, &Key::Time);
    const std::size_t at = next - Keys.begin() - 1;
    const Key &start = Keys[at], &end = Keys[at + 1];
    const float width = end.Time - start.Time;
    const float leave = start.Slope ? *start.Slope : SmoothSlope(Keys, at);
    const float arrive = end.Slope ? *end.Slope : SmoothSlope(Keys, at + 1);
    const float t = (time - start.Time) / width, rest = 1 - t;
    // A cubic that meets both values and both slopes. Slopes are per unit of time, so they are
    // multiplied by `width`. From (0, 0) to (2, 10) both are 5, and time 1 gives 1.25 + 3.75 = 5.
    return rest * rest * ((1 + 2 * t) * start.Value + t * width * leave) +
           t * t * ((1 + 2 * rest) * end.Value - rest * width * arrive);
}

Vec2 JsonForm<Vec2>::Read(const Json& json) {
    const auto n = ReadNumbers(json, 2, 2);
    return {n[0], n[1]};
}
Json JsonForm<Vec2>::Write(const Vec2& value) { return Json::Array{value.X, value.Y}; }

Vec3 JsonForm<Vec3>::Read(const Json& json) {
    const auto n = ReadNumbers(json, 2, 3);
    // Two numbers are enough and mean depth 0; writing puts out all three.
    return {n[0], n[1], n.size() > 2 ? n[2] : 0};
}
Json JsonForm<Vec3>::Write(const Vec3& value) { return Json::Array{value.X, value.Y, value.Z}; }

Rect JsonForm<Rect>::Read(const Json& json) {
    const auto n = ReadNumbers(json, 4, 4);
    return {n[0], n[1], n[2], n[3]};
}
Json JsonForm<Rect>::Write(const Rect& value) {
    return Json::Array{value.X, value.Y, value.Width, value.Height};
}

Color JsonForm<Color>::Read(const Json& json) { return Color::FromText(json.AsString()); }
Json JsonForm<Color>::Write(const Color& value) { return value.ToText(); }

Quaternion JsonForm<Quaternion>::Read(const Json& json) {
    // A single number is a turn about z. Written again it has three, and within 0 to 360: -90
    // comes back as about [0, 0, 270].
    if (json.IsNumber()) return Quaternion::FromEuler({0, 0, static_cast<float>(json.AsDouble())});
    const auto n = ReadNumbers(json, 3, 3);
    return Quaternion::FromEuler({n[0], n[1], n[2]});
}
Json JsonForm<Quaternion>::Write(const Quaternion& value) { return JsonForm<Vec3>::Write(value.ToEuler()); }

Curve JsonForm<Curve>::Read(const Json& json) {
    Curve curve;
    for (const Json& element : json.AsArray()) {
        const auto n = ReadNumbers(element, 2, 3);
        Curve::Key key{n[0], n[1]};
        if (n.size() > 2) key.Slope = n[2];
        // Equal times pass, since they make a step; going back in time would break the binary
        // search in Evaluate.
        if (!curve.Keys.empty() && key.Time < curve.Keys.back().Time) {
            throw JsonError("the keys of a curve have to follow each other in time");
        }
        curve.Keys.push_back(key);
    }
    return curve;
}
Json JsonForm<Curve>::Write(const Curve& value) {
    Json::Array keys;
    for (const Curve::Key& key : value.Keys) {
        Json::Array numbers{key.Time, key.Value};
        // A missing slope stays missing, so that after reading it is again worked out from the
        // neighbours.
        if (key.Slope) numbers.push_back(*key.Slope);
        keys.push_back(std::move(numbers));
    }
    return keys;
}

}  // namespace ombrik
