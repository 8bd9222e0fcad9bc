/*
 * Reads and writes the kinds of member that need no template in the header: numbers, texts, enums,
 * and objects whose class is chosen at run time. The header's templates hand over type-erased
 * arguments to functions such as ReadEnum and ReadPolymorphic, and get the basic kinds from
 * BasicType. How strict a read is depends on the reader's options: Lenient forgives ill-fitting
 * values, Authored permits short class names. Failures leave through reader.Fail, which doesn't
 * return.
 */
#include "platform/data/MemberTypes.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "platform/data/Suggestion.h"
#include "platform/data/TextCase.h"

namespace ombrik {

namespace valueTypes {

namespace {

// Callers count on never getting control back: ReadDouble, for one, has no return after this call.
// The text itself is quoted if one was found, as it tells more than its kind.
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
    // Only a text that is a number from end to end counts: from_chars takes neither leading blanks
    // nor a plus sign, and the check of ptr refuses "5x". The caller then goes on to its usual
    // check of the kind.
    if (result.ec != std::errc() || result.ptr != text.data() + text.size()) return std::nullopt;
    return value;
}

// Reads through 64 signed bits whatever the member's type is, and then compares with the caller's
// limits. For std::int8_t, 300 fails as it is above 127, so the cast in Number::Read cannot cut
// off bits.
std::int64_t ReadInteger(const Json& json, JsonReader& reader, std::int64_t minimum, std::int64_t maximum) {
    std::int64_t value;
    if (const auto quoted = QuotedNumber<std::int64_t>(json, reader)) {
        value = *quoted;
    } else {
        if (!json.IsNumber()) FailExpected("an integer", json, reader);
        // A double without a fraction is accepted: 2.0 equals its floor, while 2.5 does not and
        // fails. NaN equals nothing, so it fails here too.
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

// Unsigned values are taken directly because ReadInteger ends at the signed maximum. The rest goes
// there with a minimum of 0: a quoted "-1" is no std::uint64_t for from_chars, is then parsed as
// the signed -1 and fails the range check.
std::uint64_t ReadUnsigned(const Json& json, JsonReader& reader) {
    if (const auto quoted = QuotedNumber<std::uint64_t>(json, reader)) return *quoted;
    if (json.GetKind() == Json::Kind::Unsigned) return json.AsUnsigned();
    return static_cast<std::uint64_t>(ReadInteger(json, reader, 0, std::numeric_limits<std::int64_t>::max()));
}

double ReadDouble(const Json& json, JsonReader& reader) {
    if (const auto quoted = QuotedNumber<double>(json, reader)) return *quoted;
    try {
        return json.AsDouble();
    } catch (const JsonError&) {
        FailExpected("a number", json, reader);
    }
}

class Bool : public Plain<bool> {
public:
    void Read(void* value, const Json& json, JsonReader& reader) const override {
        if (json.GetKind() == Json::Kind::Bool) {
            *static_cast<bool*>(value) = json.AsBool();
            return;
        }
        const bool isQuoted = reader.Options().Lenient && json.IsString();
        if (isQuoted && EqualIgnoringCase(json.AsString(), "true"))
            *static_cast<bool*>(value) = true;
        else if (isQuoted && EqualIgnoringCase(json.AsString(), "false"))
            *static_cast<bool*>(value) = false;
        else
            FailExpected("true or false", json, reader);
    }
    Json Write(const void* value, JsonWriter&) const override { return *static_cast<const bool*>(value); }
};

// The path depends on T: floating types go through double, std::uint64_t has its own because its
// upper half does not fit std::int64_t, and the others use ReadInteger with their own limits.
template <class T>
class Number : public Plain<T> {
public:
    void Read(void* value, const Json& json, JsonReader& reader) const override {
        if constexpr (std::is_floating_point_v<T>) {
            *static_cast<T*>(value) = static_cast<T>(ReadDouble(json, reader));
        } else if constexpr (std::is_same_v<T, std::uint64_t>) {
            *static_cast<T*>(value) = ReadUnsigned(json, reader);
        } else {
            using Limits = std::numeric_limits<T>;
            *static_cast<T*>(value) = static_cast<T>(ReadInteger(json, reader, Limits::min(), Limits::max()));
        }
    }
    Json Write(const void* value, JsonWriter&) const override {
        const T number = *static_cast<const T*>(value);
        if constexpr (std::is_floating_point_v<T> || std::is_same_v<T, std::uint64_t>)
            return number;
        else
            return static_cast<std::int64_t>(number);
    }
};

class Text : public Plain<std::string> {
public:
    void Read(void* value, const Json& json, JsonReader& reader) const override {
        if (!json.IsString() && !(reader.Options().Lenient && json.IsNull()))
            FailExpected("a text", json, reader);
        *static_cast<std::string*>(value) = json.IsString() ? json.AsString() : "";
    }
    Json Write(const void* value, JsonWriter&) const override {
        return *static_cast<const std::string*>(value);
    }
    // Plain would call an empty text a default, and OmitDefaults would then drop it.
    bool IsDefault(const void*) const override { return false; }
};

class AnyJson : public Plain<Json> {
public:
    void Read(void* value, const Json& json, JsonReader&) const override {
        *static_cast<Json*>(value) = json;
    }
    Json Write(const void* value, JsonWriter&) const override { return *static_cast<const Json*>(value); }
};

// The bits of vector<bool> have no addresses.
class ListOfBools : public Plain<std::vector<bool>> {
public:
    void Read(void* value, const Json& json, JsonReader& reader) const override {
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
    Json Write(const void* value, JsonWriter&) const override {
        Json::Array array;
        for (const bool element : *static_cast<const std::vector<bool>*>(value)) array.push_back(element);
        return array;
    }
    bool IsDefault(const void*) const override { return false; }
};

}  // namespace

// Tries a number, then a single name, then a list of names. For lenient readers null, an unknown
// name and a number without a name become 0, so only strict ones get as far as the list.
std::int64_t ReadEnum(const Json& json, const Enumeration& enumeration, JsonReader& reader) {
    if (json.IsNumber() || QuotedNumber<int>(json, reader)) {
        const std::int64_t number =
            ReadInteger(json, reader, std::numeric_limits<int>::min(), std::numeric_limits<int>::max());
        return reader.Options().Lenient && !enumeration.Find(number) ? 0 : number;
    }
    if (reader.Options().Lenient && json.IsNull()) return 0;
    if (!json.IsString()) FailExpected(fmt::format("a name of {}", enumeration.Name()), json, reader);
    const std::string& text = json.AsString();
    if (const auto* member = enumeration.Find(text, reader.Options().IgnoreCase)) return member->Value;
    if (reader.Options().Lenient) return 0;
    // Flags may be written as a list of names.
    std::int64_t flags = 0;
    // With "Up, Left", where Up is 1 and Left is 4, the first pass takes "Up" and sets at to 3;
    // the second takes " Left", strips the blank and sets at to 9, past the size of 8. The result
    // is 1 | 4 = 5. Because of the <=, a text that ends in a comma has one last, empty name looked
    // up.
    for (std::size_t at = 0; at <= text.size();) {
        const std::size_t comma = std::min(text.find(',', at), text.size());
        std::string_view name = std::string_view(text).substr(at, comma - at);
        name.remove_prefix(std::min(name.find_first_not_of(' '), name.size()));
        // If only blanks were there, the name is empty by now: find_last_not_of gives npos, and
        // npos + 1 wraps to 0, which keeps it empty.
        name = name.substr(0, name.find_last_not_of(' ') + 1);
        const auto* member = enumeration.Find(name, reader.Options().IgnoreCase);
        if (!member) {
            reader.Fail(fmt::format("{} has no member \"{}\"{}", enumeration.Name(), text,
                                    DidYouMean(name, enumeration.Names())));
        }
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

namespace {

constexpr std::array<std::string_view, 3> Endings = {"", "Data", "ActionData"};

// What stands behind a comma says only where the class lives.
const Type* NamedType(std::string_view name) { return Type::Find(name.substr(0, name.find(','))); }

// Of the first fitting class that has this name or begins with it.
std::unique_ptr<Described> CreateShortNamed(std::string_view name, const Type* declared,
                                            bool (*accepts)(Described& object)) {
    // The order decides: "Spin" means Spin before SpinData, and SpinData before SpinActionData. A
    // class that cannot be created or is not of the declared kind does not end the search. The
    // object is created before accepts is asked, since accepts needs a real object to test; a
    // refused one is deleted at once.
    for (const std::string_view ending : Endings) {
        const Type* type = Type::Find(std::string(name).append(ending));
        if (!type || !type->CanCreate() || (declared && !type->Is(*declared))) continue;
        if (auto object = type->Create(); accepts(*object)) return object;
    }
    // Something else has the short name too.
    if (!declared) return nullptr;
    // Looks only among the classes derived from the declared one, so a namesake elsewhere cannot
    // hide the one that is meant.
    const auto types = Type::DerivedFrom(declared);
    const auto type = std::ranges::find(types, name, &Type::Name);
    return type == types.end() ? nullptr : (*type)->Create();
}

// Collects candidates for the hint in an error. In an authored dialect SpinActionData is offered
// as itself, as SpinAction without "Data" and as Spin without "ActionData".
std::string NearestType(std::string_view wrong, const Type* declared, const JsonReader& reader) {
    std::vector<std::string> names;
    for (const Type* type : Type::DerivedFrom(declared)) {
        for (const std::string_view ending : Endings) {
            const std::string_view name = type->Name();
            if (ending.empty() || (reader.Options().Authored && name.ends_with(ending)))
                names.emplace_back(name.substr(0, name.size() - ending.size()));
        }
    }
    return DidYouMean(wrong, names);
}

}  // namespace

bool IsOfUnknownClass(const Json& json, const JsonReader& reader) {
    const Json* name = json.Find(reader.Options().TypeKey);
    return name && name->IsString() && !NamedType(name->AsString());
}

// An authored value may be a bare class name or an object whose single key is one. Otherwise the
// class comes from ChooseClass if that is set, else from the type key, else from declared. If a
// later step fails, the unique_ptr frees the object already created.
std::unique_ptr<Described> ReadPolymorphic(const Json& json, const Type* declared,
                                           std::string_view declaredName, bool (*accepts)(Described& object),
                                           JsonReader& reader) {
    if (reader.Options().Authored && (json.IsString() || json.IsObject())) {
        const bool hasMembers = json.IsObject() && json.AsObject().size() == 1;
        const std::string_view name = json.IsString() ? std::string_view(json.AsString())
                                      : hasMembers    ? std::string_view(json.AsObject().front().first)
                                                      : std::string_view();
        // Members begin with a small letter, classes with a capital.
        if (json.IsString() || (!name.empty() && name[0] >= 'A' && name[0] <= 'Z')) {
            auto object = CreateShortNamed(name, declared, accepts);
            if (!object) {
                reader.Fail(fmt::format("there is no {} \"{}\"{}", declaredName, name,
                                        NearestType(name, declared, reader)));
            }
            const JsonReader::Place place(reader, name);
            reader.PopulateShort(object.get(), object->GetType(),
                                 hasMembers ? json.AsObject().front().second : Json::Members());
            return object;
        }
    }
    if (!json.IsObject()) FailExpected(fmt::format("an object ({})", declaredName), json, reader);
    const Type* type = declared;
    // ChooseClass replaces the type key altogether: the key is not looked at and the comparison
    // with declared is skipped, so accepts is what tests its choice.
    if (reader.Options().ChooseClass) {
        type = reader.Options().ChooseClass(json, declared, reader);
    } else if (const Json* name = json.Find(reader.Options().TypeKey)) {
        type = name->IsString() ? NamedType(name->AsString()) : nullptr;
        if (!type) {
            reader.Fail(fmt::format("unknown class {}{}", name->ToText(),
                                    NearestType(name->IsString() ? name->AsString() : "", declared, reader)));
        }
        if (declared && !type->Is(*declared))
            reader.Fail(fmt::format("{} is no {}", type->Name(), declaredName));
    }
    // The type is null if ChooseClass gave none, or if nothing named a class and declared is null,
    // as it is for an interface without a StaticType.
    if (!type || !type->CanCreate()) {
        reader.Fail(fmt::format("\"{}\" has to name a kind of {}", reader.Options().TypeKey, declaredName));
    }
    auto object = type->Create();
    // Has to come before Populate. With declared null no other check has compared the class with
    // what the holder's pointer needs.
    if (!accepts(*object)) reader.Fail(fmt::format("{} is no {}", type->Name(), declaredName));
    reader.Populate(object.get(), *type, json);
    return object;
}

// Types are compared by address. The class name is left out only for an object of exactly the
// declared class, which ReadPolymorphic falls back on without a type key; with declared null it is
// always passed on.
Json WritePolymorphic(const Described& object, const Type* declared, JsonWriter& writer) {
    const Type& type = object.GetType();
    return writer.WriteMembers(&object, type, &type == declared ? std::string_view() : type.FullName());
}

// Creates an object of the source's real class and copies member by member, so that each ValueType
// can apply the map to the references that it holds.
std::unique_ptr<Described> CopyPolymorphic(const Described& object, const ReferenceMap& map) {
    auto copy = object.GetType().Create();
    for (const Member& member : object.GetType().Members()) {
        member.Value->Copy(member.In(copy.get()), member.In(&object), map);
    }
    object.GetType().Read(copy.get());  // derives again what is no member
    return copy;
}

Object* ReadReference(const Json& json, const ReferenceType& type, JsonReader& reader) {
    if (!reader.Options().References) reader.Fail("references cannot be read here");
    return reader.Options().References->Resolve(json, type, reader);
}

namespace {

template <class T>
struct Basic {
    using Type = Number<T>;
};
template <>
struct Basic<bool> {
    using Type = Bool;
};
template <>
struct Basic<std::string> {
    using Type = Text;
};
template <>
struct Basic<Json> {
    using Type = AnyJson;
};
// Wins over the partial specialisation for std::vector<T> below, and so keeps these lists away
// from ListOf, which takes the address of its elements.
template <>
struct Basic<std::vector<bool>> {
    using Type = ListOfBools;
};
template <class T>
struct Basic<std::vector<T>> {
    using Type = ListOf<std::vector<T>>;
};

}  // namespace

// One object for each T, made on first use and kept until the program ends, so the references
// handed out stay valid.
template <class T>
const ValueType& BasicType() {
    static const typename Basic<T>::Type type;
    return type;
}
// The body of BasicType is visible only in this file, so each basic type needs its line here. A
// type that IsBasic admits without one, such as char, compiles but does not link.
template const ValueType& BasicType<bool>();
template const ValueType& BasicType<std::int8_t>();
template const ValueType& BasicType<std::uint8_t>();
template const ValueType& BasicType<std::int16_t>();
template const ValueType& BasicType<std::uint16_t>();
template const ValueType& BasicType<std::int32_t>();
template const ValueType& BasicType<std::uint32_t>();
template const ValueType& BasicType<std::int64_t>();
template const ValueType& BasicType<std::uint64_t>();
template const ValueType& BasicType<float>();
template const ValueType& BasicType<double>();
template const ValueType& BasicType<std::string>();
template const ValueType& BasicType<Json>();
template const ValueType& BasicType<std::vector<bool>>();
template const ValueType& BasicType<std::vector<int>>();
template const ValueType& BasicType<std::vector<float>>();
template const ValueType& BasicType<std::vector<std::string>>();

}  // namespace valueTypes

}  // namespace ombrik
