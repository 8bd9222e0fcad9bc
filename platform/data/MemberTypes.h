/*
 * Chooses for each C++ type, at compile time, the ValueType object that reads, writes, copies and
 * compares members of that type. ValueTypeOf takes the basic types from BasicType and has Choose
 * pick a class template for the others; containers call ValueTypeOf again for their elements, so
 * types nest freely. A std::vector<double>, for instance, gets ListOf, whose elements get
 * Number<double>. The objects hold no data of their own: the methods receive the member's address
 * as void*, which must point to exactly the type that the ValueType was chosen for.
 */
#pragma once

// How members of each C++ type are read, written, copied and compared: ValueTypeOf.

#include <array>
#include <charconv>
#include <concepts>
#include <cstdint>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

#include "platform/core/Ref.h"
#include "platform/core/TypeName.h"
#include "platform/data/Described.h"
#include "platform/data/Enumeration.h"
#include "platform/data/Json.h"
#include "platform/data/JsonReader.h"
#include "platform/data/JsonWriter.h"
#include "platform/data/Numbers.h"
#include "platform/data/OrUnknown.h"
#include "platform/data/Type.h"
#include "platform/data/ValueType.h"

namespace ombrik {

// How a small value type (a vector, a colour, a date) stands in JSON: specialise it beside the type with
//     static T Read(const Json& json);        // raises a JsonError
//     static Json Write(const T& value);
template <class T>
struct JsonForm;

// A type with references of its own names its ValueType class instead: `using MemberType = ...;`.

template <class T>
const ValueType& ValueTypeOf();

namespace valueTypes {

// Those that every second class needs are compiled once, in MemberTypes.cpp.
template <class T>
inline constexpr bool IsBasic = std::is_arithmetic_v<T>;
template <>
inline constexpr bool IsBasic<std::string> = true;
template <>
inline constexpr bool IsBasic<Json> = true;
template <>
inline constexpr bool IsBasic<std::vector<bool>> = true;
template <>
inline constexpr bool IsBasic<std::vector<int>> = true;
template <>
inline constexpr bool IsBasic<std::vector<float>> = true;
template <>
inline constexpr bool IsBasic<std::vector<std::string>> = true;
// Defined only in MemberTypes.cpp. A type for which IsBasic is set to true above also needs its
// explicit instantiation there, or the program does not link.
template <class T>
const ValueType& BasicType();

// Copying and comparing for types that are plain values.
template <class T>
class Plain : public ValueType {
public:
    void Copy(void* to, const void* from, const ReferenceMap&) const override {
        *static_cast<T*>(to) = *static_cast<const T*>(from);
    }
    bool IsDefault(const void* value) const override {
        // A type without == is never taken for a default, so OmitDefaults does not leave it out.
        if constexpr (std::equality_comparable<T>) return *static_cast<const T*>(value) == T{};
        return false;
    }
};

std::int64_t ReadEnum(const Json& json, const Enumeration& enumeration, JsonReader& reader);
Json WriteEnum(std::int64_t value, const Enumeration& enumeration, const JsonWriter& writer);

template <class E>
class Enum : public Plain<E> {
public:
    // ReadEnum works on std::int64_t and lets only numbers in the range of int through, whatever
    // the enum's underlying type is.
    void Read(void* value, const Json& json, JsonReader& reader) const override {
        *static_cast<E*>(value) = static_cast<E>(ReadEnum(json, EnumerationOf(E{}), reader));
    }
    Json Write(const void* value, JsonWriter& writer) const override {
        return WriteEnum(static_cast<std::int64_t>(*static_cast<const E*>(value)), EnumerationOf(E{}),
                         writer);
    }
};

template <class T>
class Formed : public Plain<T> {
public:
    void Read(void* value, const Json& json, JsonReader& reader) const override {
        // JsonForm gets no reader, so its errors are caught here and handed to the reader, to be
        // reported like those of the other types.
        try {
            *static_cast<T*>(value) = JsonForm<T>::Read(json);
        } catch (const Error& error) {
            reader.Fail(error.what());
        }
    }
    Json Write(const void* value, JsonWriter&) const override {
        return JsonForm<T>::Write(*static_cast<const T*>(value));
    }
};

// A record or a described class held by value.
template <class T>
class Record : public ValueType {
public:
    void Read(void* value, const Json& json, JsonReader& reader) const override {
        if constexpr (std::is_default_constructible_v<T> && std::is_move_assignable_v<T>) {
            // Starts from a fresh T, so that nothing of the earlier value survives. A T that
            // cannot be default-constructed or move-assigned is populated in place, whatever the
            // option says.
            if (reader.Options().ReplaceRecords) *static_cast<T*>(value) = T();
        }
        reader.Populate(Origin(value), T::StaticType(), json);
    }
    Json Write(const void* value, JsonWriter& writer) const override {
        return writer.WriteMembers(Origin(value), T::StaticType());
    }
    void Copy(void* to, const void* from, const ReferenceMap& map) const override {
        // Goes through the members rather than assigning the whole T, because references inside
        // have to pass through the map. Fields that are not described are not copied.
        for (const Member& member : T::StaticType().Members()) {
            member.Value->Copy(member.In(Origin(to)), member.In(Origin(from)), map);
        }
        T::StaticType().Read(Origin(to));  // computes the values that aren't members
    }
    bool IsDefault(const void*) const override { return false; }

private:
    // Members are found from the address of the Described part, as in JsonWriter::Write. With
    // several base classes that part need not lie at the start of T, so the pointer has to become
    // a T* before it is converted to the base; a direct cast from void* would keep the wrong
    // address. The const_cast lets one function serve reading and writing.
    static void* Origin(const void* value) {
        void* record = const_cast<void*>(value);
        if constexpr (std::is_base_of_v<Described, T>)
            return static_cast<Described*>(static_cast<T*>(record));
        else
            return record;
    }
};

// Null reads as an empty list; for lenient readers, so does everything else that is no list.
bool IsNoList(const Json& json, const JsonReader& reader);

template <class List>
class ListOf : public ValueType {
    using Element = typename List::value_type;

public:
    void Read(void* value, const Json& json, JsonReader& reader) const override {
        if (IsNoList(json, reader)) {
            static_cast<List*>(value)->clear();
            return;
        }
        if (!json.IsArray())
            reader.Fail(std::string("expected a list, found ") + std::string(json.KindText()));
        // Filled aside and moved in at the end, so an error that leaves this method does not touch
        // the member's old list.
        List list;
        list.reserve(json.AsArray().size());
        std::size_t index = 0;
        for (const Json& element : json.AsArray()) {
            // Stands outside the try block, so the place still holds while the error is noted.
            // NoteOrRethrow either passes the error on or returns, and then the element is dropped
            // and the later ones move up: [1, "x", 3] becomes a list of 1 and 3. The index counts
            // positions in the JSON, so the 3 is still read as element 2.
            const JsonReader::Place place(reader, index++);
            try {
                Element read{};
                ValueTypeOf<Element>().Read(&read, element, reader);
                list.push_back(std::move(read));
            } catch (const Error&) {
                reader.NoteOrRethrow();
            }
        }
        *static_cast<List*>(value) = std::move(list);
    }
    Json Write(const void* value, JsonWriter& writer) const override {
        Json::Array array;
        array.reserve(static_cast<const List*>(value)->size());
        for (const Element& element : *static_cast<const List*>(value)) {
            // An element that writes as null stays in the list, unlike a member in WriteMembers,
            // so the others keep their positions.
            array.push_back(ValueTypeOf<Element>().Write(&element, writer));
        }
        return array;
    }
    void Copy(void* to, const void* from, const ReferenceMap& map) const override {
        List list;
        list.reserve(static_cast<const List*>(from)->size());
        for (const Element& element : *static_cast<const List*>(from)) {
            Element copy{};
            ValueTypeOf<Element>().Copy(&copy, &element, map);
            list.push_back(std::move(copy));
        }
        *static_cast<List*>(to) = std::move(list);
    }
    bool IsDefault(const void*) const override { return false; }
};

// The size is part of the type, so a list that is shorter or longer fails, and so does null, also
// for lenient readers. Elements are read in place: after a failure those before it already have
// their new values, and no element is skipped.
template <class T, std::size_t Count>
class ArrayOf : public ValueType {
    using Array = std::array<T, Count>;

public:
    void Read(void* value, const Json& json, JsonReader& reader) const override {
        if (!json.IsArray() || json.AsArray().size() != Count) {
            reader.Fail("expected a list of " + std::to_string(Count) + " elements");
        }
        for (std::size_t i = 0; i < Count; ++i) {
            const JsonReader::Place place(reader, i);
            ValueTypeOf<T>().Read(&(*static_cast<Array*>(value))[i], json.AsArray()[i], reader);
        }
    }
    Json Write(const void* value, JsonWriter& writer) const override {
        Json::Array array;
        for (const T& element : *static_cast<const Array*>(value))
            array.push_back(ValueTypeOf<T>().Write(&element, writer));
        return array;
    }
    void Copy(void* to, const void* from, const ReferenceMap& map) const override {
        for (std::size_t i = 0; i < Count; ++i) {
            ValueTypeOf<T>().Copy(&(*static_cast<Array*>(to))[i], &(*static_cast<const Array*>(from))[i],
                                  map);
        }
    }
    bool IsDefault(const void*) const override { return false; }
};

// Keys of maps stand in JSON as texts, whatever they are.
template <class Key>
Key ReadKey(const std::string& text, JsonReader& reader) {
    if constexpr (std::is_same_v<Key, std::string>) {
        return text;
    } else if constexpr (std::is_integral_v<Key>) {
        // Parsed straight into Key, so from_chars checks the range as well: "300" fails for a
        // std::uint8_t. The whole text has to be used up.
        Key key{};
        const auto result = std::from_chars(text.data(), text.data() + text.size(), key);
        if (result.ec != std::errc() || result.ptr != text.data() + text.size()) {
            reader.Fail("the key \"" + text + "\" is no integer in range");
        }
        return key;
    } else {
        Key key{};
        Json json(text);
        // A strict ReadEnum would look up "7" as a name and fail, so digits are turned into a JSON
        // number first.
        if constexpr (std::is_enum_v<Key>) {
            if (const auto number = ParseInt(text))
                json = *number;  // one that had no name when it was written
        }
        ValueTypeOf<Key>().Read(&key, json, reader);
        return key;
    }
}

// Nothing for a reference that leads nowhere any more.
template <class Key>
std::optional<std::string> WriteKey(const Key& key, JsonWriter& writer) {
    // Undoes ReadKey. Described enums are written by NameOf whatever EnumsAsNames says. A key of
    // another kind has to write itself as a text, since AsString is called on the result.
    if constexpr (std::is_same_v<Key, std::string>)
        return key;
    else if constexpr (std::is_integral_v<Key>)
        return std::to_string(key);
    else if constexpr (DescribedEnum<Key>)
        return NameOf(key);
    else if (const Json json = ValueTypeOf<Key>().Write(&key, writer); !json.IsNull())
        return json.AsString();
    return std::nullopt;
}

template <class Map>
class MapOf : public ValueType {
    using Key = std::remove_const_t<typename Map::key_type>;
    using Value = typename Map::mapped_type;

public:
    void Read(void* value, const Json& json, JsonReader& reader) const override {
        Map map;
        if (!json.IsNull()) {
            if (!json.IsObject())
                reader.Fail(std::string("expected an object, found ") + std::string(json.KindText()));
            for (const auto& [name, element] : json.AsObject()) {
                const JsonReader::Place place(reader, name);
                try {
                    // Key and value are both read before the entry is made, so a noted error in
                    // either drops the whole entry. If two texts give the same key, the later one
                    // wins: "7" and "07" are both the integer 7.
                    Key key = ReadKey<Key>(name, reader);
                    Value read{};
                    ValueTypeOf<Value>().Read(&read, element, reader);
                    map.insert_or_assign(std::move(key), std::move(read));
                } catch (const Error&) {
                    reader.NoteOrRethrow();
                }
            }
        }
        *static_cast<Map*>(value) = std::move(map);
    }
    Json Write(const void* value, JsonWriter& writer) const override {
        Json::Members members;
        for (const auto& [key, element] : *static_cast<const Map*>(value)) {
            // An entry whose key comes out as nothing is left out together with its value; a value
            // that writes as null is kept.
            if (auto name = WriteKey<Key>(key, writer))
                members.emplace_back(std::move(*name), ValueTypeOf<Value>().Write(&element, writer));
        }
        return members;
    }
    void Copy(void* to, const void* from, const ReferenceMap& map) const override {
        Map result;
        for (const auto& [key, element] : *static_cast<const Map*>(from)) {
            // Keys go through the map too, as they may be references. If two of them become equal
            // by that, one entry remains, with the value that was copied last.
            Key keyCopy{};
            ValueTypeOf<Key>().Copy(&keyCopy, &key, map);
            Value copy{};
            ValueTypeOf<Value>().Copy(&copy, &element, map);
            result.insert_or_assign(std::move(keyCopy), std::move(copy));
        }
        *static_cast<Map*>(to) = std::move(result);
    }
    bool IsDefault(const void*) const override { return false; }
};

template <class T>
class Optional : public ValueType {
public:
    void Read(void* value, const Json& json, JsonReader& reader) const override {
        auto& optional = *static_cast<std::optional<T>*>(value);
        if (json.IsNull()) {
            optional.reset();
        } else {
            // Read aside, so a failure leaves the member as it was.
            T read{};
            ValueTypeOf<T>().Read(&read, json, reader);
            optional = std::move(read);
        }
    }
    Json Write(const void* value, JsonWriter& writer) const override {
        const auto& optional = *static_cast<const std::optional<T>*>(value);
        return optional ? ValueTypeOf<T>().Write(&*optional, writer) : Json();
    }
    void Copy(void* to, const void* from, const ReferenceMap& map) const override {
        const auto& source = *static_cast<const std::optional<T>*>(from);
        auto& target = *static_cast<std::optional<T>*>(to);
        target.reset();
        if (source) ValueTypeOf<T>().Copy(&target.emplace(), &*source, map);
    }
    // Only none counts. An optional that holds 0 is written even with OmitDefaults, which keeps it
    // apart from an empty one.
    bool IsDefault(const void* value) const override { return !*static_cast<const std::optional<T>*>(value); }
};

// Creates the object that a polymorphic JSON value describes: the class named by the type key, or `declared`.
// Nothing is read into an object that `accepts` refuses.
std::unique_ptr<Described> ReadPolymorphic(const Json& json, const Type* declared,
                                           std::string_view declaredName, bool (*accepts)(Described& object),
                                           JsonReader& reader);
Json WritePolymorphic(const Described& object, const Type* declared, JsonWriter& writer);
std::unique_ptr<Described> CopyPolymorphic(const Described& object, const ReferenceMap& map);

// An object that its holder owns, alone or with others: the pointer may be to a base class or an interface, the
// value any described class of that kind. Copies of the holder share what nobody can change.
template <class Pointer>
class Owned : public ValueType {
    using T = typename Pointer::element_type;

public:
    void Read(void* value, const Json& json, JsonReader& reader) const override {
        if (json.IsNull()) {
            static_cast<Pointer*>(value)->reset();
            return;
        }
        // Captures nothing and so converts to a plain function pointer, through which
        // ReadPolymorphic can test for T without being a template. The dynamic_cast also finds an
        // interface that is not derived from Described.
        const auto accepts = [](Described& object) { return dynamic_cast<T*>(&object) != nullptr; };
        auto read = ReadPolymorphic(json, Declared(), ShortName<T>(), accepts, reader);
        *static_cast<Pointer*>(value) = Pointer(dynamic_cast<T*>(read.release()));
    }
    Json Write(const void* value, JsonWriter& writer) const override {
        const auto& pointer = *static_cast<const Pointer*>(value);
        // The cast to a reference throws std::bad_cast if the object's class is not derived from
        // Described.
        return pointer ? WritePolymorphic(dynamic_cast<const Described&>(*pointer), Declared(), writer)
                       : Json();
    }
    void Copy(void* to, const void* from, const ReferenceMap& map) const override {
        const auto& source = *static_cast<const Pointer*>(from);
        // Holds for std::shared_ptr<const T>. A std::unique_ptr cannot be copied, and a shared
        // object that is not const could be changed through either holder, so both get a new
        // object. Two members that share one such object therefore end up with a copy each.
        if constexpr (std::is_const_v<T> && std::is_copy_assignable_v<Pointer>) {
            *static_cast<Pointer*>(to) = source;
        } else if (!source) {
            static_cast<Pointer*>(to)->reset();
        } else {
            auto copy = CopyPolymorphic(dynamic_cast<const Described&>(*source), map);
            *static_cast<Pointer*>(to) = Pointer(dynamic_cast<T*>(copy.release()));
        }
    }
    bool IsDefault(const void* value) const override { return !*static_cast<const Pointer*>(value); }

private:
    // Null for an interface without a StaticType. Nothing can then be assumed if the JSON names no
    // class, and WritePolymorphic passes on the class name for each object.
    static const Type* Declared() {
        if constexpr (requires { T::StaticType(); })
            return &T::StaticType();
        else
            return nullptr;
    }
};

// Whether the JSON names a class that this program does not have.
bool IsOfUnknownClass(const Json& json, const JsonReader& reader);

// Keeps an object of a class that the program does not have as raw JSON and writes it back
// unchanged, so it survives loading and saving. After a successful read at most one of Known and
// Unknown is set: for an unknown class Owner is given null, which empties Known, and otherwise
// Unknown is null.
template <class T>
class KnownOrNot : public ValueType {
public:
    void Read(void* value, const Json& json, JsonReader& reader) const override {
        auto& object = *static_cast<OrUnknown<T>*>(value);
        const bool isUnknown = IsOfUnknownClass(json, reader);
        object.Unknown = isUnknown ? json : Json();
        Owner().Read(&object.Known, isUnknown ? Json() : json, reader);
    }
    Json Write(const void* value, JsonWriter& writer) const override {
        const auto& object = *static_cast<const OrUnknown<T>*>(value);
        return object.Known ? Owner().Write(&object.Known, writer) : object.Unknown;
    }
    // Raw JSON is copied as it stands; the map applies only to what is in Known.
    void Copy(void* to, const void* from, const ReferenceMap& map) const override {
        const auto& source = *static_cast<const OrUnknown<T>*>(from);
        static_cast<OrUnknown<T>*>(to)->Unknown = source.Unknown;
        Owner().Copy(&static_cast<OrUnknown<T>*>(to)->Known, &source.Known, map);
    }
    bool IsDefault(const void* value) const override {
        const auto& object = *static_cast<const OrUnknown<T>*>(value);
        return !object.Known && object.Unknown.IsNull();
    }

private:
    static const ValueType& Owner() { return ValueTypeOf<std::shared_ptr<T>>(); }
};

Object* ReadReference(const Json& json, const ReferenceType& type, JsonReader& reader);

// Holds a link to an object that lives elsewhere. Reading passes this ReferenceType along to the
// resolver in the reader's options, and copying asks the map which object the copy shall refer to;
// both store the result through Set, which checks its class.
template <class T>
class Reference : public ReferenceType {
public:
    void Read(void* value, const Json& json, JsonReader& reader) const override {
        Set(value, json.IsNull() ? nullptr : ReadReference(json, *this, reader));
    }
    Json Write(const void* value, JsonWriter& writer) const override {
        const Object* target = Get(value);
        // Null both for an empty reference and for a dialect without WriteReference; WriteMembers
        // then leaves the member out.
        return target && writer.Options().WriteReference ? writer.Options().WriteReference(*target) : Json();
    }
    void Copy(void* to, const void* from, const ReferenceMap& map) const override {
        Set(to, map.CopyOf(Get(from)));
    }
    bool IsDefault(const void* value) const override { return !*static_cast<const Ref<T>*>(value); }

    std::string_view TargetName() const override { return ShortName<T>(); }
    bool Accepts(Object* target) const override { return dynamic_cast<T*>(target) != nullptr; }
    Object* Get(const void* value) const override {
        return dynamic_cast<Object*>(static_cast<const Ref<T>*>(value)->Get());
    }
    void Set(void* value, Object* target) const override {
        T* cast = dynamic_cast<T*>(target);
        // A null target is allowed and clears the reference. Only an object that is no T fails,
        // and the old reference then stays.
        if (target && !cast) throw InvalidCastError(target->Name() + " is no " + std::string(ShortName<T>()));
        *static_cast<Ref<T>*>(value) = cast;
    }
};

// Says which standard template a type is made from. The specialisations inherit four flags that
// are false and hide the fifth with true, so Choose can ask each flag of any T.
template <class T>
struct Family {
    static constexpr bool IsList = false, IsOwned = false, IsReference = false, IsOptional = false,
                          IsArray = false;
};
template <class T>
struct Family<std::vector<T>> : Family<void> {
    static constexpr bool IsList = true;
};
template <class T>
struct Family<std::unique_ptr<T>> : Family<void> {
    static constexpr bool IsOwned = true;
};
template <class T>
struct Family<std::shared_ptr<T>> : Family<void> {
    static constexpr bool IsOwned = true;
};
template <class T>
struct Family<Ref<T>> : Family<void> {
    static constexpr bool IsReference = true;
    using Element = T;
};
template <class T>
struct Family<std::optional<T>> : Family<void> {
    static constexpr bool IsOptional = true;
    using Element = T;
};
template <class T, std::size_t Count>
struct Family<std::array<T, Count>> : Family<void> {
    static constexpr bool IsArray = true;
    using Value = ArrayOf<T, Count>;
};

// The first fitting case wins, so the order matters: a type's own MemberType comes before
// everything else, and a JsonForm before the description by StaticType. Maps are known only by
// their mapped_type. The result is a different class for each T, which works because if constexpr
// discards the other branches; for the same reason the static_assert, which depends on T, fails
// only for a type that fits no case.
template <class T>
auto Choose() {
    using Kind = Family<T>;
    if constexpr (requires { typename T::MemberType; })
        return typename T::MemberType();
    else if constexpr (std::is_enum_v<T>)
        return Enum<T>();
    else if constexpr (requires(const Json& json) { JsonForm<T>::Read(json); })
        return Formed<T>();
    else if constexpr (requires { T::StaticType(); })
        return Record<T>();
    else if constexpr (Kind::IsList)
        return ListOf<T>();
    else if constexpr (Kind::IsArray)
        return typename Kind::Value();
    else if constexpr (Kind::IsOwned)
        return Owned<T>();
    else if constexpr (Kind::IsReference)
        return Reference<typename Kind::Element>();
    else if constexpr (Kind::IsOptional)
        return Optional<typename Kind::Element>();
    else if constexpr (requires { typename T::mapped_type; })
        return MapOf<T>();
    else
        static_assert(sizeof(T) == 0,
                      "This type of member has no JSON form: describe it or specialise JsonForm.");
}

}  // namespace valueTypes

template <class T>
const ValueType& ValueTypeOf() {
    if constexpr (valueTypes::IsBasic<T>) {
        return valueTypes::BasicType<T>();
    } else {
        // Made on first use, which C++ guards against several threads, and kept until the program
        // ends. The shown classes look up their elements' ValueTypes only when a method runs, not
        // when they are made, so a record that holds a list of its own kind does not make this
        // initialisation call itself.
        static const auto type = valueTypes::Choose<T>();
        return type;
    }
}

}  // namespace ombrik
