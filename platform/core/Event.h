#pragma once

#include <algorithm>
#include <cstddef>
#include <cstring>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>
#include <vector>

#include "platform/core/Log.h"
#include "platform/core/Ref.h"

namespace ombrik {

namespace events {

// Which member function of which object a handler is, so that it can be removed again by naming both.
struct Identity {
    int ObjectId = 0;
    std::byte Method[16] = {};

    // `target` is an Object, seen as any of its classes or interfaces.
    template <class T, class Function>
    static Identity Of(const T* target, Function method) {
        static_assert(sizeof(method) <= sizeof(Identity::Method));
        Identity identity{dynamic_cast<const Object&>(*target).InstanceId()};
        std::memcpy(identity.Method, &method, sizeof(method));
        return identity;
    }
    bool operator==(const Identity& other) const {
        return ObjectId == other.ObjectId && std::memcmp(Method, other.Method, sizeof(Method)) == 0;
    }
};

struct HandlerBase {
    bool IsRemoved = false;
    bool HasOwner = false;
    Ref<Object> Owner;
    events::Identity Identity;

    bool IsActive() const { return !IsRemoved && (!HasOwner || Owner); }
};

}  // namespace events

// Stands for one handler of one event.
class Connection {
public:
    Connection() = default;
    explicit Connection(std::weak_ptr<events::HandlerBase> handler) : _handler(std::move(handler)) {}

    // Harmless when the handler or the event is gone.
    void Disconnect() {
        if (const auto handler = _handler.lock()) handler->IsRemoved = true;
        _handler.reset();
    }
    bool IsConnected() const {
        const auto handler = _handler.lock();
        return handler && handler->IsActive();
    }

private:
    std::weak_ptr<events::HandlerBase> _handler;
};

// Disconnects when it goes: for listeners that are no Objects.
class ScopedConnection {
public:
    ScopedConnection() = default;
    ScopedConnection(Connection connection) : _connection(std::move(connection)) {}
    ScopedConnection(ScopedConnection&& other) noexcept : _connection(std::exchange(other._connection, {})) {}
    ScopedConnection& operator=(ScopedConnection&& other) noexcept {
        if (this != &other) {
            _connection.Disconnect();
            _connection = std::exchange(other._connection, {});
        }
        return *this;
    }
    ~ScopedConnection() { _connection.Disconnect(); }

private:
    Connection _connection;
};

// What events and questions share: the handlers, in the order in which they were added.
template <class Answer, class... Args>
class HandlerList {
public:
    HandlerList() = default;
    // The handlers belong to this one event: a copied owner starts without any.
    HandlerList(const HandlerList&) {}
    HandlerList& operator=(const HandlerList&) { return *this; }
    HandlerList(HandlerList&&) noexcept = default;
    HandlerList& operator=(HandlerList&&) noexcept = default;

    // A member function of an object. It is skipped once the object has been destroyed. Added twice, it runs
    // twice.
    template <class T, class Owner, class... Parameters>
    Connection Add(T* target, Answer (Owner::*method)(Parameters...)) {
        const Ref<Object> object = AsObject(target);
        return Append([target, method](Args... args) -> Answer { return (target->*method)(args...); }, object,
                      events::Identity::Of(target, method));
    }
    // Any function that ends with its owner. The owner has to be there, and an Object.
    template <class T>
    Connection Add(T* owner, std::function<Answer(Args...)> function) {
        return Append(std::move(function), AsObject(owner), {});
    }
    // A function that stays until the connection is ended.
    Connection Add(std::function<Answer(Args...)> function) { return Append(std::move(function), {}, {}); }

    // Ends one addition of that member function, the latest; nothing happens when there is none.
    template <class T, class Owner, class... Parameters>
    void Remove(T* target, Answer (Owner::*method)(Parameters...)) {
        if (auto* handler = Find(events::Identity::Of(target, method))) handler->IsRemoved = true;
    }
    template <class T, class Owner, class... Parameters>
    bool Has(T* target, Answer (Owner::*method)(Parameters...)) const {
        return Find(events::Identity::Of(target, method)) != nullptr;
    }
    void RemoveAll() {
        if (!_handlers) return;
        for (const auto& handler : *_handlers) handler->IsRemoved = true;
        _handlers.reset();
    }
    bool IsEmpty() const {
        return !_handlers || std::none_of(_handlers->begin(), _handlers->end(),
                                          [](const auto& handler) { return handler->IsActive(); });
    }

protected:
    struct Handler : events::HandlerBase {
        std::function<Answer(Args...)> Call;
    };
    // A raise holds the list as it was: whoever changes it meanwhile changes a copy.
    using Snapshot = std::shared_ptr<std::vector<std::shared_ptr<Handler>>>;
    const Snapshot& Handlers() const { return _handlers; }

private:
    Handler* Find(const events::Identity& identity) const {
        if (!_handlers) return nullptr;
        const auto found = std::find_if(_handlers->rbegin(), _handlers->rend(), [&](const auto& handler) {
            return !handler->IsRemoved && handler->Identity == identity;
        });
        return found == _handlers->rend() ? nullptr : found->get();
    }

    // Raises a NullReferenceError rather than keep a handler that nothing would end.
    template <class T>
    static Ref<Object> AsObject(T* target) {
        const Ref<Object> object = dynamic_cast<Object*>(target);
        return &*object;
    }

    Connection Append(std::function<Answer(Args...)> call, Ref<Object> owner, events::Identity identity) {
        if (!_handlers)
            _handlers = std::make_shared<std::vector<std::shared_ptr<Handler>>>();
        else if (_handlers.use_count() > 1)
            _handlers = std::make_shared<std::vector<std::shared_ptr<Handler>>>(*_handlers);
        // Those that have ended go when the list would grow.
        if (_handlers->size() == _handlers->capacity())
            std::erase_if(*_handlers, [](const auto& handler) { return !handler->IsActive(); });

        auto handler = std::make_shared<Handler>();
        handler->HasOwner = bool(owner);
        handler->Owner = owner;
        handler->Identity = identity;
        handler->Call = std::move(call);
        _handlers->push_back(handler);
        return Connection(handler);
    }

    Snapshot _handlers;
};

// Tells others that something happened: at once, in the order in which they subscribed. Handlers may add and
// remove handlers and destroy the raiser: a removed one is not called any more, a new one starts with the
// next raise. An exception ends the raise and goes to whoever raised the event.
//
//     Event<int> AmountChanged;
//     wallet->AmountChanged.Add(this, &CoinLabel::Refresh);
//
template <class... Args>
class Event : public HandlerList<void, Args...> {
public:
    void Raise(Args... args) const {
        const auto handlers = this->Handlers();
        if (!handlers) return;
        for (const auto& handler : *handlers) {
            if (handler->IsActive()) handler->Call(args...);
        }
    }
    // For the engine and others whom no handler may hold up: an error is logged, and the next handler
    // follows. `where` names the event in the log.
    void RaiseGuarded(std::string_view where, Args... args) const {
        const auto handlers = this->Handlers();
        if (!handlers) return;
        for (const auto& handler : *handlers) {
            if (handler->IsActive()) Guarded(where, [&] { handler->Call(args...); });
        }
    }
};

// An event whose handlers answer: the answer of the last one counts.
template <class Answer, class... Args>
class Question : public HandlerList<Answer, Args...> {
public:
    std::optional<Answer> Ask(Args... args) const {
        std::optional<Answer> answer;
        const auto handlers = this->Handlers();
        if (!handlers) return answer;
        for (const auto& handler : *handlers) {
            if (handler->IsActive()) answer = handler->Call(args...);
        }
        return answer;
    }
};

}  // namespace ombrik
