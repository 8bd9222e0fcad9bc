#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "platform/core/Error.h"

namespace ombrik {

// A text is no JSON, or its value is not what the reader needs. The message says where.
class JsonError : public FormatError {
public:
    using FormatError::FormatError;
};

struct JsonParseOptions {
    int MaximumDepth = 256;
    bool AllowComments = false;  // also allows a comma after the last element; for files written by hand
};

struct JsonTextOptions {
    int Indent = 0;  // 0: one line without blanks
};

// Any JSON value. Members keep their order, and 64-bit integers stay apart from floating-point numbers. Of
// members with the same name the last one counts.
class Json {
public:
    using Array = std::vector<Json>;
    using Member = std::pair<std::string, Json>;
    using Members = std::vector<Member>;
    // Unsigned is for integers above 2^63 - 1 only.
    enum class Kind { Null, Bool, Integer, Unsigned, Double, String, Array, Object };

    Json();
    Json(std::nullptr_t) : Json() {}
    Json(bool value);
    Json(int value);
    Json(std::int64_t value);
    Json(std::uint64_t value);
    Json(double value);  // JSON lacks some numbers: they are written as "Infinity", "-Infinity" and "NaN"
    Json(float value);   // as it is read: 0.1f gives 0.1
    Json(std::string value);
    Json(std::string_view value);
    Json(const char* value);
    Json(Array value);
    Json(Members value);
    // Not here, because compiling them takes long.
    Json(const Json& other);
    Json(Json&& other) noexcept;
    Json& operator=(const Json& other);
    Json& operator=(Json&& other) noexcept;
    ~Json();
    bool operator==(const Json& other) const;

    // Raises a JsonError with line and column when the text is malformed or nested too deeply.
    static Json Parse(std::string_view text, const JsonParseOptions& options = {});
    // Numbers are read as exactly the same again; a double without a fraction comes back as an integer.
    std::string ToText(const JsonTextOptions& options = {}) const;

    Kind GetKind() const { return static_cast<Kind>(_value.index()); }
    bool IsNull() const { return GetKind() == Kind::Null; }
    bool IsString() const { return GetKind() == Kind::String; }
    bool IsNumber() const { return GetKind() >= Kind::Integer && GetKind() <= Kind::Double; }
    bool IsArray() const { return GetKind() == Kind::Array; }
    bool IsObject() const { return GetKind() == Kind::Object; }
    // "a number", "an object" and so on, for messages.
    std::string_view KindText() const;

    // Each raises a JsonError when the value is of another kind or does not fit.
    bool AsBool() const;
    std::int64_t AsInteger() const;  // also takes a double without a fraction
    std::uint64_t AsUnsigned() const;
    double AsDouble() const;  // also takes the three texts
    const std::string& AsString() const;
    const Array& AsArray() const;
    Array& AsArray();
    const Members& AsObject() const;
    Members& AsObject();

    // The member of that name, or null (the pointer) when there is none or this is no object.
    const Json* Find(std::string_view name) const;
    // The member of that name; raises a JsonError when there is none.
    const Json& At(std::string_view name) const;
    // Sets a member, appending it when it is new. A null value becomes an object first.
    Json& Set(std::string name, Json value);

private:
    std::variant<std::monostate, bool, std::int64_t, std::uint64_t, double, std::string, Array, Members>
        _value;
};

}  // namespace ombrik
