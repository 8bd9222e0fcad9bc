#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

#include "platform/data/Json.h"
#include "platform/data/Type.h"

namespace ombrik {

class JsonReader;
class Object;
class ReferenceType;

// Finds the objects and assets that a text refers to.
class ReferenceResolver {
public:
    virtual ~ReferenceResolver() = default;
    // Raises a JsonError through the reader when there is no fitting target. Null is an answer too.
    virtual Object* Resolve(const Json& json, const ReferenceType& type, JsonReader& reader) = 0;
};

// The dialects of JSON that the game reads.
struct JsonReadOptions {
    bool IgnoreCase = false;     // of member names
    bool RefuseUnknown = false;  // a member that the class does not have is an error
    // Reads numbers and booleans in quotes, unknown enumerators as 0, null as an empty text or record, and
    // anything else than a list as an empty one.
    bool Lenient = false;
    // Files written by hand: members begin with a small letter, and an object whose class has to be named is
    // written as components are, {"Stun": {"seconds": 2}}, {"Stun": 2} or "Stun". The endings "Data" and
    // "ActionData" of a class may be left out.
    bool Authored = false;
    // A record inside another one begins anew, where otherwise it keeps the values that the text lacks.
    bool ReplaceRecords = false;
    bool SkipNull = false;               // a member that is null keeps its value, as if the text lacked it
    std::string_view TypeKey = "$type";  // the member that names the class of a polymorphic value
    // Where others name classes in their own way: gives the class for a value whose member declares that one, or null.
    const Type* (*ChooseClass)(const Json& json, const Type* declared, JsonReader& reader) = nullptr;
    ReferenceResolver* References = nullptr;
    // When given, a list element or map entry that cannot be read is left out and noted here.
    std::vector<std::string>* Problems = nullptr;
};

// Fills described objects from JSON. Members that the JSON lacks keep their values; lists and maps are
// replaced. Errors are JsonErrors that begin with the path of the place: "children[2].image.color: ...".
class JsonReader {
public:
    // `root` begins the path in errors.
    explicit JsonReader(JsonReadOptions options = {}, std::string_view root = {})
        : _options(options), _root(root) {}

    template <class Record>
    void Read(Record& record, const Json& json) {
        Populate(OriginOf(record), TypeOf(record), json);
    }

    // For value types.
    void Populate(void* origin, const Type& type, const Json& json);
    // Takes a value for the class's main member too.
    void PopulateShort(void* origin, const Type& type, const Json& json);
    // Sets one member, if the class has it; tells whether it does.
    bool PopulateMember(void* origin, const Type& type, std::string_view name, const Json& json);
    const JsonReadOptions& Options() const { return _options; }
    [[noreturn]] void Fail(std::string_view message) const;
    // Notes the error that is being handled when the options ask for it; raises it again otherwise.
    void NoteOrRethrow();

    // Names the place that is being read while it lives.
    class Place {
    public:
        Place(JsonReader& reader, std::string_view name) : Place(reader, name, 0) {}
        Place(JsonReader& reader, std::size_t index) : Place(reader, {}, index) {}
        ~Place() { _reader._place = _outer; }
        Place(const Place&) = delete;
        Place& operator=(const Place&) = delete;

    private:
        friend class JsonReader;
        Place(JsonReader& reader, std::string_view name, std::size_t index)
            : _reader(reader), _outer(reader._place), _name(name), _index(index) {
            reader._place = this;
        }

        JsonReader& _reader;
        const Place* _outer;
        std::string_view _name;
        std::size_t _index;
    };

private:
    template <class Record>
    static void* OriginOf(Record& record) {
        if constexpr (std::is_base_of_v<Described, Record>) {
            return static_cast<Described*>(&record);
        } else {
            return &record;
        }
    }
    template <class Record>
    static const Type& TypeOf(const Record& record) {
        if constexpr (std::is_base_of_v<Described, Record>) {
            return record.GetType();
        } else {
            return Record::StaticType();
        }
    }

    JsonReadOptions _options;
    std::string _root;
    const Place* _place = nullptr;
};

// Parses a text and reads it into a new record.
template <class Record>
Record ReadJson(std::string_view text, const JsonReadOptions& options = {}) {
    Record record;
    JsonReader(options).Read(record, Json::Parse(text));
    return record;
}

}  // namespace ombrik
