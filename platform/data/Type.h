#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/data/Described.h"

namespace ombrik {

class Json;
class ValueType;

// One data member of a described class. `origin` is the address of the object: for classes the one of its
// Described part, for records that of the record.
struct Member {
    std::string Name;
    std::string ContentName;  // in files written by hand, with a small letter first: `XpBonus` is "xpBonus"
    std::string_view Field;   // as it is called in the code: "_speed"
    std::size_t Offset;
    const ValueType* Value;
    bool IsOptional = false;  // a reference that content may leave out

    void* In(void* origin) const { return static_cast<char*>(origin) + Offset; }
    const void* In(const void* origin) const { return static_cast<const char*>(origin) + Offset; }
};

// A member function that content may call by name, with at most one constant argument.
struct Operation {
    std::string Name;
    bool TakesArgument;
    std::function<void(Described& target, const Json& argument)> Call;
};

// What the engine has to know of a component class before any object of it exists (see Component).
struct CallbackTraits {
    bool Updates = false;
    bool LateUpdates = false;
    bool FixedUpdates = false;
    int Order = 0;
    bool IsPlacement = false;
    const Type& (*Required)() = nullptr;  // a component that its object has to have too
};

// The run-time description of a class. There is one for each class; compare them by address.
class Type {
public:
    // Finds a class by its short name, or by its full one with "." between the namespaces. Null when there is
    // none, or when several classes share the short name.
    static const Type* Find(std::string_view name);
    // Every described class that is `base` or derives from it and can be created, by name; without a base
    // all that can be created.
    static std::vector<const Type*> DerivedFrom(const Type* base);
    static std::vector<const Type*> DerivedFrom(const Type& base) { return DerivedFrom(&base); }

    const std::string& Name() const { return _name; }          // "Spinner"
    const std::string& FullName() const { return _fullName; }  // "Items.Spinner"
    const Type* Base() const { return _base; }
    bool Is(const Type& other) const;

    // Those of the base classes first.
    const std::vector<Member>& Members() const { return _members; }
    const Member* FindMember(std::string_view name, bool ignoreCase = false) const;
    const Member* FindMemberOfContent(std::string_view contentName) const;
    // Takes a value that is no object: the first member that the class itself lists, or the nearest base that
    // lists any. Null when there is none.
    const Member* MainMember() const;
    const std::vector<Operation>& Operations() const { return _operations; }
    const Operation* FindOperation(std::string_view name) const;
    const CallbackTraits& Callbacks() const { return _callbacks; }

    bool CanCreate() const { return _functions.Create != nullptr; }
    // Raises an InvalidOperationError for abstract classes and plain records.
    std::unique_ptr<Described> Create() const;

    // For the reader: an object of this class has been filled.
    void Read(void* origin) const {
        if (_functions.OnRead) _functions.OnRead(origin);
    }

    struct Functions {
        std::unique_ptr<Described> (*Create)() = nullptr;
        void (*OnRead)(void* origin) = nullptr;
    };

private:
    friend class TypeDraft;

    std::string _name;
    std::string _fullName;
    const Type* _base = nullptr;
    std::vector<Member> _members;
    std::vector<Operation> _operations;
    CallbackTraits _callbacks;
    Functions _functions;
};

// Makes a class known by name. The macro DESCRIBE defines one for each class.
class TypeRegistration {
public:
    explicit TypeRegistration(const Type& (*type)());
};

}  // namespace ombrik
