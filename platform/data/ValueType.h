#pragma once

#include <string>
#include <string_view>

namespace ombrik {

class Json;
class JsonReader;
class JsonWriter;
class Object;
class Type;

// Says to which copy a reference inside a copied object tree has to point.
class ReferenceMap {
public:
    virtual ~ReferenceMap() = default;
    // The copy of that object, or the object itself when it was not copied.
    virtual Object* CopyOf(Object* original) const = 0;
};

// What reader, writer and copier have to know of a C++ type that members have. One immutable instance for
// each type; the `value` pointers point to a value of that type.
class ValueType {
public:
    virtual ~ValueType() = default;

    // Raises a JsonError through `reader` when the JSON does not fit; what the value holds then is up to the
    // type.
    virtual void Read(void* value, const Json& json, JsonReader& reader) const = 0;
    virtual Json Write(const void* value, JsonWriter& writer) const = 0;
    // A deep copy, in which references follow `map`.
    virtual void Copy(void* to, const void* from, const ReferenceMap& map) const = 0;
    // 0, false or none. Empty texts and lists and records of zeros are values, not defaults.
    virtual bool IsDefault(const void* value) const = 0;
};

// A reference as content sees it: what it may point to.
class ReferenceType : public ValueType {
public:
    virtual std::string_view TargetName() const = 0;
    virtual bool Accepts(Object* target) const = 0;
    virtual Object* Get(const void* value) const = 0;
    // Raises an InvalidCastError when the target is of another class.
    virtual void Set(void* value, Object* target) const = 0;
};

}  // namespace ombrik
