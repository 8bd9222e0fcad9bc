#pragma once

#include <string_view>
#include <typeinfo>

#include "platform/core/Ref.h"
#include "platform/core/TypeName.h"
#include "platform/data/Json.h"
#include "platform/data/ValueType.h"

namespace ombrik {

template <class T, bool IsLazy>
class InjectionType;

// A member of a service that holds another service: list it in the DESCRIBE line, and the
// ServiceDependencyResolver fills it before the service is initialised. The other one is initialised first,
// unless the member is lazy.
//
//     Inject<RemoteConfigService> _remoteConfigService;
//     LazyInject<NakamaManager> _nakamaManager;
//
template <class T, bool IsLazy = false>
class Inject {
public:
    using MemberType = InjectionType<T, IsLazy>;

    T* operator->() const { return &*_service; }
    T& operator*() const { return *_service; }
    explicit operator bool() const { return bool(_service); }
    operator Ref<T>() const { return _service; }

private:
    template <class, bool>
    friend class InjectionType;
    Ref<T> _service;
};

template <class T>
using LazyInject = Inject<T, true>;

// What the resolver has to know of such a member.
class InjectionPoint : public ValueType {
public:
    virtual std::string_view DeclaredName() const = 0;
    virtual bool IsLazy() const = 0;
    virtual bool IsExactly(Object& service) const = 0;
    virtual bool Accepts(Object& service) const = 0;
    virtual void Fill(void* member, Object& service) const = 0;
};

template <class T, bool Lazy>
class InjectionType : public InjectionPoint {
public:
    std::string_view DeclaredName() const override { return ShortName<T>(); }
    bool IsLazy() const override { return Lazy; }
    bool IsExactly(Object& service) const override { return typeid(service) == typeid(T); }
    bool Accepts(Object& service) const override { return dynamic_cast<T*>(&service) != nullptr; }
    void Fill(void* member, Object& service) const override {
        static_cast<Inject<T, Lazy>*>(member)->_service = dynamic_cast<T*>(&service);
    }

    // Services are wired at the start, never authored, stored or copied.
    void Read(void*, const Json&, JsonReader&) const override {}
    Json Write(const void*, JsonWriter&) const override { return {}; }
    void Copy(void*, const void*, const ReferenceMap&) const override {}
    bool IsDefault(const void*) const override { return true; }
};

}  // namespace ombrik
