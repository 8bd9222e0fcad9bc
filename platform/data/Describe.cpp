#include "platform/data/Describe.h"

#include <fmt/format.h>

#include <cmath>

#include "platform/data/TextCase.h"

namespace ombrik::valueTypes {

namespace {

[[noreturn]] void FailExpected(std::string_view expected, const Json& json, const JsonReader& reader) {
    if (json.IsString()) reader.Fail(fmt::format("expected {}, found \"{}\"", expected, json.AsString()));
    reader.Fail(fmt::format("expected {}, found {}", expected, json.KindText()));
}

// The number in a text, when the dialect allows numbers in quotes.
template <class T>
std::optional<T> QuotedNumber(const Json& json, const JsonReader& reader) {
    if (!reader.Options().Lenient || !json.IsString()) return std::nullopt;
    const std::string& text = json.AsString();
    T value{};
    const auto result = std::from_chars(text.data(), text.data() + text.size(), value);
    if (result.ec != std::errc() || result.ptr != text.data() + text.size()) return std::nullopt;
    return value;
}

}  // namespace

void Bool::Read(void* value, const Json& json, JsonReader& reader) const {
    if (reader.Options().Lenient && json.IsString()) {
        if (EqualIgnoringCase(json.AsString(), "true")) {
            *static_cast<bool*>(value) = true;
            return;
        }
        if (EqualIgnoringCase(json.AsString(), "false")) {
            *static_cast<bool*>(value) = false;
            return;
        }
    }
    if (json.GetKind() != Json::Kind::Bool) FailExpected("true or false", json, reader);
    *static_cast<bool*>(value) = json.AsBool();
}

std::int64_t ReadInteger(const Json& json, JsonReader& reader, std::int64_t minimum, std::int64_t maximum) {
    std::int64_t value;
    if (const auto quoted = QuotedNumber<std::int64_t>(json, reader)) {
        value = *quoted;
    } else {
        if (!json.IsNumber()) FailExpected("an integer", json, reader);
        if (json.GetKind() == Json::Kind::Double && json.AsDouble() != std::floor(json.AsDouble())) {
            reader.Fail(fmt::format("expected an integer, found {}", json.AsDouble()));
        }
        try {
            value = json.AsInteger();
        } catch (const JsonError& error) {
            reader.Fail(error.what());
        }
    }
    if (value < minimum || value > maximum)
        reader.Fail(fmt::format("{} does not fit the member's range", value));
    return value;
}

std::uint64_t ReadUnsigned(const Json& json, JsonReader& reader) {
    if (const auto quoted = QuotedNumber<std::uint64_t>(json, reader)) return *quoted;
    if (json.GetKind() == Json::Kind::Unsigned) return json.AsUnsigned();
    return static_cast<std::uint64_t>(ReadInteger(json, reader, 0, std::numeric_limits<std::int64_t>::max()));
}

double ReadDouble(const Json& json, JsonReader& reader) {
    if (const auto quoted = QuotedNumber<double>(json, reader)) return *quoted;
    if (!json.IsNumber()) FailExpected("a number", json, reader);
    return json.AsDouble();
}

void Text::Read(void* value, const Json& json, JsonReader& reader) const {
    if (!json.IsString()) FailExpected("a text", json, reader);
    *static_cast<std::string*>(value) = json.AsString();
}

std::int64_t ReadEnum(const Json& json, const Enumeration& enumeration, JsonReader& reader) {
    if (json.IsNumber()) {
        return ReadInteger(json, reader, std::numeric_limits<int>::min(), std::numeric_limits<int>::max());
    }
    if (!json.IsString()) FailExpected(fmt::format("a name of {}", enumeration.Name()), json, reader);
    const std::string& text = json.AsString();
    if (const auto* member = enumeration.Find(text, reader.Options().IgnoreCase)) return member->Value;
    if (const auto number = QuotedNumber<int>(json, reader)) return *number;
    if (reader.Options().Lenient) return 0;
    // Flags may be written as a list of names.
    std::int64_t flags = 0;
    for (std::size_t at = 0; at <= text.size();) {
        const std::size_t comma = std::min(text.find(',', at), text.size());
        const std::size_t from = text.find_first_not_of(' ', at);
        const auto* member =
            enumeration.Find(std::string_view(text).substr(from, comma - from), reader.Options().IgnoreCase);
        if (!member) reader.Fail(fmt::format("{} has no member \"{}\"", enumeration.Name(), text));
        flags |= member->Value;
        at = comma + 1;
    }
    return flags;
}

Json WriteEnum(std::int64_t value, const Enumeration& enumeration, const JsonWriter& writer) {
    const auto* member = writer.Options().EnumsAsNames ? enumeration.Find(value) : nullptr;
    return member ? Json(member->Name) : Json(value);
}

bool IsNoList(const Json& json, const JsonReader& reader) {
    return json.IsNull() || (reader.Options().Lenient && !json.IsArray());
}

void ListOfBools::Read(void* value, const Json& json, JsonReader& reader) const {
    std::vector<bool> list;
    if (!IsNoList(json, reader)) {
        if (!json.IsArray()) FailExpected("a list", json, reader);
        for (const Json& element : json.AsArray()) {
            bool read = false;
            Bool().Read(&read, element, reader);
            list.push_back(read);
        }
    }
    *static_cast<std::vector<bool>*>(value) = std::move(list);
}

Json ListOfBools::Write(const void* value, JsonWriter&) const {
    Json::Array array;
    for (const bool element : *static_cast<const std::vector<bool>*>(value)) array.push_back(element);
    return array;
}

std::unique_ptr<Described> ReadPolymorphic(const Json& json, const Type* declared,
                                           std::string_view declaredName, JsonReader& reader) {
    if (!json.IsObject()) FailExpected(fmt::format("an object ({})", declaredName), json, reader);
    const Type* type = declared;
    if (const Json* name = json.Find(reader.Options().TypeKey)) {
        type = name->IsString() ? Type::Find(name->AsString()) : nullptr;
        if (!type) reader.Fail(fmt::format("unknown class {}", name->ToText()));
        if (declared && !type->Is(*declared))
            reader.Fail(fmt::format("{} is no {}", type->Name(), declaredName));
    }
    if (!type || !type->CanCreate()) {
        reader.Fail(fmt::format("\"{}\" has to name a kind of {}", reader.Options().TypeKey, declaredName));
    }
    auto object = type->Create();
    reader.Populate(object.get(), *type, json);
    return object;
}

Json WritePolymorphic(const Described& object, const Type* declared, JsonWriter& writer) {
    const Type& type = object.GetType();
    return writer.WriteMembers(&object, type, &type == declared ? std::string_view() : type.FullName());
}

std::unique_ptr<Described> CopyPolymorphic(const Described& object, const ReferenceMap& map) {
    auto copy = object.GetType().Create();
    for (const Member& member : object.GetType().Members()) {
        member.Value->Copy(member.In(copy.get()), member.In(&object), map);
    }
    return copy;
}

Object* ReadReference(const Json& json, const ReferenceType& type, JsonReader& reader) {
    if (!reader.Options().References) reader.Fail("references cannot be read here");
    return reader.Options().References->Resolve(json, type, reader);
}

}  // namespace ombrik::valueTypes
