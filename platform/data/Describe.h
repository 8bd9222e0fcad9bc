#pragma once

// For source files that describe a class: DESCRIBE lists its members and operations, see below.

#include <concepts>
#include <memory>
#include <string>
#include <type_traits>

#include "platform/core/TypeName.h"
#include "platform/data/Described.h"
#include "platform/data/MemberTypes.h"
#include "platform/data/Type.h"

namespace ombrik {

// Stands in a DESCRIBE line beside references that content need not bind.
inline constexpr struct OptionalReference {
} Optional;

// Collects what a DESCRIBE line lists.
class TypeDraft {
public:
    Type Finish() { return std::move(_type); }

protected:
    TypeDraft(std::string_view name, const Type* base, Type::Functions functions, CallbackTraits callbacks);
    void AddMember(std::string_view code, std::string_view name, std::size_t offset, const ValueType& value,
                   bool isOptional = false);
    void AddOperation(std::string_view code, std::string_view name, bool takesArgument,
                      std::function<void(Described& target, const Json& argument)> call);

private:
    Type _type;
};

template <class T>
class TypeBuilder : public TypeDraft {
public:
    explicit TypeBuilder(std::string_view name) : TypeDraft(name, Base(), Functions(), Callbacks()) {}

    // Data members. `_title` is stored as "title"; a name of its own is taken as it stands.
    template <class Value, class Owner>
    requires(!std::is_function_v<Value>) void Add(std::string_view code, std::string_view name,
                                                  Value Owner::*member) {
        AddMember(code, name, OffsetOf(member), ValueTypeOf<Value>());
    }

    template <class Value, class Owner>
    void Add(std::string_view code, OptionalReference, Ref<Value> Owner::*member) {
        AddMember(code, {}, OffsetOf(member), ValueTypeOf<Ref<Value>>(), true);
    }

    // Operations: functions without a result and with at most one plain argument.
    template <class Owner>
    void Add(std::string_view code, std::string_view name, void (Owner::*operation)()) {
        AddOperation(code, name, false,
                     [operation](Described& target, const Json&) { (static_cast<T&>(target).*operation)(); });
    }
    template <class Owner, class Argument>
    void Add(std::string_view code, std::string_view name, void (Owner::*operation)(Argument)) {
        AddOperation(code, name, true, [operation](Described& target, const Json& json) {
            std::remove_cvref_t<Argument> argument{};
            JsonReader reader;
            ValueTypeOf<std::remove_cvref_t<Argument>>().Read(&argument, json, reader);
            (static_cast<T&>(target).*operation)(argument);
        });
    }

private:
    static const Type* Base() {
        if constexpr (requires { T::DescribedBase::StaticType(); }) return &T::DescribedBase::StaticType();
        return nullptr;
    }

    static Type::Functions Functions() {
        Type::Functions functions;
        if constexpr (std::is_base_of_v<Described, T> && std::is_default_constructible_v<T>) {
            functions.Create = +[]() -> std::unique_ptr<Described> { return std::make_unique<T>(); };
        }
        if constexpr (requires(T & object) { object.OnRead(); }) {
            functions.OnRead = +[](void* origin) {
                if constexpr (std::is_base_of_v<Described, T>)
                    static_cast<T*>(static_cast<Described*>(origin))->OnRead();
                else
                    static_cast<T*>(origin)->OnRead();
            };
        }
        return functions;
    }

    static CallbackTraits Callbacks() {
        if constexpr (requires { T::template CallbacksOf<T>(); }) return T::template CallbacksOf<T>();
        return {};
    }

    template <class Value, class Owner>
    [[clang::no_sanitize("undefined")]] static std::size_t OffsetOf(Value Owner::*member) {
        // Measured on an address at which no object is: nothing is read there, and T may be abstract.
        T* object = reinterpret_cast<T*>(std::uintptr_t{1} << 20);
        const char* origin = reinterpret_cast<const char*>(object);
        if constexpr (std::is_base_of_v<Described, T>) {
            origin = reinterpret_cast<const char*>(static_cast<Described*>(object));
        }
        return reinterpret_cast<const char*>(&(object->*member)) - origin;
    }
};

// Describes a class. Lists its data members and the operations that content may call; an entry in parentheses
// gives a stored name of its own, or says that a template may do without that reference:
//     DESCRIBE(Session, Created, (Token, "token"))
//     DESCRIBE(Dialog, _title, (_closeButton, Optional), Close)
// A public function `void OnRead()` is called whenever an object has been read from JSON, to derive other values
// from its members; its errors count as errors of the text.
#define DESCRIBE(Class, ...)                                    \
    const ::ombrik::Type& Class::StaticType() {                 \
        static const ::ombrik::Type description = [] {          \
            ::ombrik::TypeBuilder<Class> type(#Class);          \
            __VA_OPT__(OMBRIK_EXPAND(OMBRIK_EACH(__VA_ARGS__))) \
            return type.Finish();                               \
        }();                                                    \
        return description;                                     \
    }                                                           \
    static const ::ombrik::TypeRegistration OMBRIK_JOIN(registration, __COUNTER__)(&Class::StaticType);

#define OMBRIK_ENTRY(entry) OMBRIK_JOIN(OMBRIK_ENTRY_, OMBRIK_IN_PARENTHESES(entry))(entry)
#define OMBRIK_ENTRY_0(member) type.Add(#member, "", &DescribedSelf::member);
#define OMBRIK_ENTRY_1(pair) OMBRIK_ENTRY_NAMED pair
#define OMBRIK_ENTRY_NAMED(member, name) type.Add(#member, name, &DescribedSelf::member);

// 1 for an argument in parentheses, else 0.
#define OMBRIK_IN_PARENTHESES(entry) OMBRIK_SECOND(OMBRIK_PROBE entry, 0)
#define OMBRIK_PROBE(...) ~, 1
#define OMBRIK_SECOND(...) OMBRIK_SECOND_OF(__VA_ARGS__, ~)
#define OMBRIK_SECOND_OF(first, second, ...) second

#define OMBRIK_JOIN(a, b) OMBRIK_JOIN_EXPANDED(a, b)
#define OMBRIK_JOIN_EXPANDED(a, b) a##b

// Repeats OMBRIK_ENTRY for up to 342 arguments.
#define OMBRIK_EACH(first, ...) \
    OMBRIK_ENTRY(first) __VA_OPT__(OMBRIK_EACH_AGAIN OMBRIK_NOTHING()(__VA_ARGS__))
#define OMBRIK_EACH_AGAIN() OMBRIK_EACH
#define OMBRIK_NOTHING() ()
#define OMBRIK_EXPAND(...) OMBRIK_EXPAND4(OMBRIK_EXPAND4(OMBRIK_EXPAND4(OMBRIK_EXPAND4(__VA_ARGS__))))
#define OMBRIK_EXPAND4(...) OMBRIK_EXPAND3(OMBRIK_EXPAND3(OMBRIK_EXPAND3(OMBRIK_EXPAND3(__VA_ARGS__))))
#define OMBRIK_EXPAND3(...) OMBRIK_EXPAND2(OMBRIK_EXPAND2(OMBRIK_EXPAND2(OMBRIK_EXPAND2(__VA_ARGS__))))
#define OMBRIK_EXPAND2(...) OMBRIK_EXPAND1(OMBRIK_EXPAND1(OMBRIK_EXPAND1(OMBRIK_EXPAND1(__VA_ARGS__))))
#define OMBRIK_EXPAND1(...) __VA_ARGS__

}  // namespace ombrik
