/*
 * Turns JSON text into a tree of values and back, and gives checked access to that tree. Parse
 * lets a Boost.JSON parser drive a Builder, whose callbacks gather finished keys and values on
 * stacks until only the root is left. ToText walks the tree recursively with a Writer that appends
 * to one string. The index of the variant in _value doubles as the Kind, so the variant's
 * alternatives, the enum and the texts in KindText must keep the same order.
 */
#include "platform/data/Json.h"

#include <fmt/format.h>

#include <algorithm>
#include <boost/json/basic_parser_impl.hpp>
#include <charconv>
#include <cmath>
#include <limits>

#include "platform/data/Numbers.h"

namespace ombrik {

namespace {

// Builds our values while the parser walks through the text. What is complete waits on a stack until the list
// or object around it ends, so every container is made once and in its right size.
class Builder {
public:
    // The largest std::size_t, so that none of these limits gets in the way; the nesting depth is
    // limited in Parse.
    static constexpr std::size_t max_object_size = -1, max_array_size = -1, max_key_size = -1,
                                 max_string_size = -1;
    using ErrorCode = boost::json::error_code;
    using Text = boost::json::string_view;

    // Needs a parse that ended without error, when the root is the one value left on the stack. It
    // is moved out, so this works once.
    Json TakeResult() { return std::move(_values.back()); }

    bool on_document_begin(ErrorCode&) { return true; }
    bool on_document_end(ErrorCode&) { return true; }
    bool on_array_begin(ErrorCode&) { return true; }
    // The elements are the last `count` values on the stack. For [1,[2,3]] the stack holds 1, 2, 3
    // when the inner list ends with count 2; it becomes 1, [2,3], and the outer end, again with
    // count 2, takes both. A count of 0 adds an empty list.
    bool on_array_end(std::size_t count, ErrorCode&) {
        const auto first = _values.end() - static_cast<std::ptrdiff_t>(count);
        Json::Array array(std::make_move_iterator(first), std::make_move_iterator(_values.end()));
        _values.erase(first, _values.end());
        return Add(std::move(array));
    }
    bool on_object_begin(ErrorCode&) { return true; }
    bool on_object_end(std::size_t count, ErrorCode&) {
        Json::Members members;
        members.reserve(count);
        // List elements have no key, so the two stacks differ in height: when the object in
        // [5,{"a":1}] ends, its keys start at 0 and its values at 1. Members with equal names are
        // all kept, in the order of the text.
        const std::size_t firstKey = _keys.size() - count, firstValue = _values.size() - count;
        for (std::size_t i = 0; i < count; ++i) {
            members.emplace_back(std::move(_keys[firstKey + i]), std::move(_values[firstValue + i]));
        }
        _keys.resize(firstKey);
        _values.resize(firstValue);
        return Add(std::move(members));
    }
    bool on_key_part(Text part, std::size_t, ErrorCode&) { return AddPart(part); }
    bool on_key(Text end, std::size_t, ErrorCode&) {
        _keys.push_back(TakeText(end));
        return true;
    }
    bool on_string_part(Text part, std::size_t, ErrorCode&) { return AddPart(part); }
    bool on_string(Text end, std::size_t, ErrorCode&) { return Add(TakeText(end)); }
    // Parse hands over the whole text in one call, so a number is not split and on_double sees all
    // its digits.
    bool on_number_part(Text, ErrorCode&) { return true; }
    bool on_int64(std::int64_t value, Text, ErrorCode&) { return Add(value); }
    bool on_uint64(std::uint64_t value, Text, ErrorCode&) { return Add(value); }
    bool on_double(double value, Text text, ErrorCode& error) {
        // The parser's own value may be off by a last digit; it serves where the true one is too near to 0.
        std::from_chars(text.data(), text.data() + text.size(), value);
        // from_chars leaves the value alone when the number is out of range, so 1e400 can still be
        // infinite here. It is refused, because no JSON number stands for infinity.
        if (!std::isfinite(value)) error = boost::json::error::exponent_overflow;
        return !error && Add(value);
    }
    bool on_bool(bool value, ErrorCode&) { return Add(value); }
    bool on_null(ErrorCode&) { return Add(nullptr); }
    bool on_comment_part(Text, ErrorCode&) { return true; }
    bool on_comment(Text, ErrorCode&) { return true; }

private:
    template <class T>
    bool Add(T&& value) {
        _values.emplace_back(std::forward<T>(value));
        return true;
    }
    bool AddPart(Text part) {
        _text.append(part.data(), part.size());
        return true;
    }
    // The parser may deliver a text in pieces, for instance around escapes; `end` is the last one.
    // Keys and strings can share _text because each is complete before the next begins, and the
    // exchange leaves it empty for that one.
    std::string TakeText(Text end) {
        if (_text.empty()) return {end.data(), end.size()};
        AddPart(end);
        return std::exchange(_text, {});
    }

    std::vector<Json> _values;
    std::vector<std::string> _keys;
    std::string _text;
};

// Texts that were cut inside a letter end with one half of it, which the parser refuses. The replacement
// character takes its place.
std::string ReplaceHalfLetters(std::string_view text) {
    const auto unitAt = [&](std::size_t at) {
        unsigned unit = 0;
        if (text.substr(at, 2) == "\\u" && at + 6 <= text.size())
            std::from_chars(text.data() + at + 2, text.data() + at + 6, unit, 16);
        return unit;
    };
    const auto isFirstHalf = [](unsigned unit) { return unit >= 0xD800 && unit < 0xDC00; };
    const auto isSecondHalf = [](unsigned unit) { return unit >= 0xDC00 && unit < 0xE000; };
    std::string result;
    for (std::size_t at = 0; at < text.size();) {
        const unsigned unit = unitAt(at);
        // The second unitAt runs only when a complete escape stands at `at`, so substr never
        // starts behind the end of the text.
        const bool isWhole = isFirstHalf(unit) && isSecondHalf(unitAt(at + 6));
        const bool isHalf = !isWhole && (isFirstHalf(unit) || isSecondHalf(unit));
        const std::size_t length = isWhole ? 12 : isHalf ? 6 : text[at] == '\\' ? 2 : 1;
        result += isHalf ? "\\uFFFD" : text.substr(at, length);
        at += length;
    }
    return result;
}

// Appends one value with all it contains to Text, calling itself for each nested value. The
// options are kept by reference and must outlive the writer.
class Writer {
public:
    explicit Writer(const JsonTextOptions& options) : _options(options) {}

    std::string Text;

    void Write(const Json& json) {
        switch (json.GetKind()) {
            case Json::Kind::Null:
                Text += "null";
                break;
            case Json::Kind::Bool:
                Text += json.AsBool() ? "true" : "false";
                break;
            case Json::Kind::Integer:
                fmt::format_to(std::back_inserter(Text), "{}", json.AsInteger());
                break;
            case Json::Kind::Unsigned:
                fmt::format_to(std::back_inserter(Text), "{}", json.AsUnsigned());
                break;
            case Json::Kind::Double:
                WriteDouble(json.AsDouble());
                break;
            case Json::Kind::String:
                WriteString(json.AsString());
                break;
            case Json::Kind::Array:
                WriteList('[', json.AsArray(), ']', [this](const Json& element) { Write(element); });
                break;
            case Json::Kind::Object:
                WriteList('{', json.AsObject(), '}', [this](const Json::Member& member) {
                    WriteString(member.first);
                    Text += _options.Indent > 0 ? ": " : ":";
                    Write(member.second);
                });
        }
    }

private:
    void WriteList(char open, const auto& list, char close, auto writeElement) {
        Text += open;
        ++_depth;
        bool isFirst = true;
        for (const auto& element : list) {
            if (!isFirst) Text += ',';
            isFirst = false;
            BreakLine();
            writeElement(element);
        }
        // The depth drops before the last line break, so the closing bracket lines up with the
        // line that opened the list. With an indent of 2, the 1 in [1] stands two blanks further
        // in than both brackets; an empty list stays [] without a break.
        --_depth;
        if (!list.empty()) BreakLine();
        Text += close;
    }

    void BreakLine() {
        if (_options.Indent > 0) Text.append(1, '\n').append(_depth * _options.Indent, ' ');
    }

    void WriteDouble(double number) {
        const std::string text = NumberToText(number);
        // AsDouble compares with what NumberToText gives for the same numbers, so the quoted text
        // is understood when it is read again.
        std::isfinite(number) ? void(Text += text) : WriteString(text);
    }

    void WriteString(std::string_view string) {
        Text += '"';
        std::size_t written = 0;
        for (std::size_t i = 0; i < string.size(); ++i) {
            const char c = string[i];
            // Without the cast, the bytes of letters beyond ASCII would be negative where char is
            // signed, and would be escaped as control characters. Characters that need no escape
            // are copied in runs, from `written` up to the next special one.
            if (c != '"' && c != '\\' && static_cast<unsigned char>(c) >= 0x20) continue;
            Text += string.substr(written, i - written);
            written = i + 1;
            static constexpr std::string_view Special = "\"\\\n\r\t\b\f", Letters = "\"\\nrtbf";
            if (const std::size_t at = Special.find(c); at != std::string_view::npos)
                Text.append(1, '\\').append(1, Letters[at]);
            else
                fmt::format_to(std::back_inserter(Text), "\\u{:04X}", int{c});
        }
        Text += string.substr(written);
        Text += '"';
    }

    const JsonTextOptions& _options;
    std::size_t _depth = 0;
};

[[noreturn]] void FailExpected(std::string_view expected, const Json& found) {
    throw JsonError(fmt::format("expected {}, found {}", expected, found.KindText()));
}

}  // namespace

Json::Json() = default;
Json::Json(bool value) : _value(value) {}
Json::Json(int value) : _value(std::int64_t{value}) {}
Json::Json(double value) : _value(value) {}
Json::Json(std::int64_t value) : _value(value) {}
Json::Json(std::string value) : _value(std::move(value)) {}
Json::Json(std::string_view value) : _value(std::string(value)) {}
Json::Json(const char* value) : _value(std::string(value)) {}
Json::Json(Array value) : _value(std::move(value)) {}
Json::Json(Members value) : _value(std::move(value)) {}
Json::Json(const Json& other) = default;
Json::Json(Json&& other) noexcept = default;
Json& Json::operator=(const Json& other) = default;
Json& Json::operator=(Json&& other) noexcept = default;
Json::~Json() = default;
// The kinds must agree as well: the integer 1 differs from the double 1.0. Objects are equal only
// with their members in the same order.
bool Json::operator==(const Json& other) const { return _value == other._value; }

// Keeps Unsigned for what std::int64_t cannot hold, so that 5 is the same value whether it came
// signed or unsigned.
Json::Json(std::uint64_t value) {
    if (value <= static_cast<std::uint64_t>(std::numeric_limits<std::int64_t>::max()))
        _value = static_cast<std::int64_t>(value);
    else
        _value = value;
}

// Widening 0.1f directly would give 0.10000000149011612. The way through its text yields the
// double nearest to the short form; the plain value serves if that text cannot be parsed.
Json::Json(float value) : Json(ParseDouble(NumberToText(value)).value_or(value)) {}

Json Json::Parse(std::string_view text, const JsonParseOptions& options) {
    boost::json::parse_options rules;
    rules.max_depth = options.MaximumDepth;
    rules.allow_comments = rules.allow_trailing_commas = options.AllowComments;
    rules.allow_invalid_utf8 = true;  // one broken letter in a name must not cost a whole saved game
    boost::json::basic_parser<Builder> parser(rules);
    boost::json::error_code error;
    const std::size_t end = parser.write_some(false, text.data(), text.size(), error);
    // The parser stops after the first complete value, so anything left over, as in "1 2", has to
    // be turned into an error here.
    if (!error && end < text.size()) error = boost::json::error::extra_data;
    if (error) {
        // The search for half letters runs only after a failure, so good texts do not pay for it.
        // The second attempt contains no halves, its replacement equals the text, and the
        // recursion ends there.
        if (const std::string whole = ReplaceHalfLetters(text); whole != text) return Parse(whole, options);
        // Both numbers start at 1, and the column counts bytes. Without a line feed rfind gives
        // npos, and npos + 1 wraps to 0, the start of the text.
        const std::string_view read = text.substr(0, end);
        throw JsonError(fmt::format("line {}, column {}: {}", 1 + std::ranges::count(read, '\n'),
                                    read.size() - (read.rfind('\n') + 1) + 1, error.message()));
    }
    return parser.handler().TakeResult();
}

std::string Json::ToText(const JsonTextOptions& options) const {
    Writer writer(options);
    writer.Write(*this);
    // A member of a local variable is not moved by itself; without std::move the whole text would
    // be copied.
    return std::move(writer.Text);
}

std::string_view Json::KindText() const {
    static constexpr std::string_view Texts[] = {"null",     "true or false", "a number", "a number",
                                                 "a number", "a text",        "a list",   "an object"};
    return Texts[static_cast<std::size_t>(GetKind())];
}

bool Json::AsBool() const {
    if (const auto* value = std::get_if<bool>(&_value)) return *value;
    FailExpected("true or false", *this);
}

std::int64_t Json::AsInteger() const {
    if (const auto* value = std::get_if<std::int64_t>(&_value)) return *value;
    if (!IsNumber()) FailExpected("an integer", *this);
    const double* value = std::get_if<double>(&_value);
    // 2.0 passes and 2.5 does not. The upper bound is exclusive because 2^63 is one more than the
    // largest std::int64_t, and converting it would be undefined. NaN fails the comparisons; an
    // Unsigned leaves `value` null and ends in the error below.
    if (value && *value == std::floor(*value) && *value >= -0x1p63 && *value < 0x1p63) {
        return static_cast<std::int64_t>(*value);
    }
    throw JsonError(fmt::format("expected a 64-bit integer, found {}", ToText()));
}

std::uint64_t Json::AsUnsigned() const {
    if (const auto* value = std::get_if<std::uint64_t>(&_value)) return *value;
    // Whatever is not stored as Unsigned is below 2^63 or no fitting integer, so AsInteger can
    // judge it; only the sign is left to check.
    const std::int64_t value = AsInteger();
    if (value < 0) throw JsonError(fmt::format("expected a positive integer, found {}", value));
    return static_cast<std::uint64_t>(value);
}

double Json::AsDouble() const {
    switch (GetKind()) {
        case Kind::Integer:
            return static_cast<double>(std::get<std::int64_t>(_value));
        case Kind::Unsigned:
            // Integers beyond 2^53 may be rounded here.
            return static_cast<double>(std::get<std::uint64_t>(_value));
        case Kind::Double:
            return std::get<double>(_value);
        default:
            for (const double value : {HUGE_VAL, -HUGE_VAL, std::numeric_limits<double>::quiet_NaN()}) {
                if (IsString() && AsString() == NumberToText(value)) return value;
            }
            FailExpected("a number", *this);
    }
}

const std::string& Json::AsString() const {
    if (const auto* value = std::get_if<std::string>(&_value)) return *value;
    FailExpected("a text", *this);
}

const Json::Array& Json::AsArray() const {
    if (const auto* value = std::get_if<Array>(&_value)) return *value;
    FailExpected("a list", *this);
}
Json::Array& Json::AsArray() { return const_cast<Array&>(std::as_const(*this).AsArray()); }

const Json::Members& Json::AsObject() const {
    if (const auto* value = std::get_if<Members>(&_value)) return *value;
    FailExpected("an object", *this);
}
Json::Members& Json::AsObject() { return const_cast<Members&>(std::as_const(*this).AsObject()); }

const Json* Json::Find(std::string_view name) const {
    const auto* members = std::get_if<Members>(&_value);
    if (!members) return nullptr;
    // The search runs from the back, so for {"a":1,"a":2} the name "a" gives 2. The pointer holds
    // only until the list of members changes.
    const auto found = std::find_if(members->rbegin(), members->rend(),
                                    [&](const Member& member) { return member.first == name; });
    return found == members->rend() ? nullptr : &found->second;
}

const Json& Json::At(std::string_view name) const {
    if (const Json* member = Find(name)) return *member;
    // Find gives null in both cases; this tells a value of the wrong kind from an object without
    // the member.
    if (!IsObject()) FailExpected("an object", *this);
    throw JsonError(fmt::format("the member \"{}\" is missing", name));
}

Json& Json::Set(std::string name, Json value) {
    if (IsNull()) _value = Members();
    // Find picks the last member of that name, so the one that counts is replaced in its place. On
    // a value that is neither null nor an object, AsObject raises the error. The returned
    // reference may dangle once another member is appended.
    if (Json* member = const_cast<Json*>(Find(name))) return *member = std::move(value);
    return AsObject().emplace_back(std::move(name), std::move(value)).second;
}

}  // namespace ombrik
