#pragma once

#include <memory>
#include <utility>

#include "battlefield/actions/blackboard/TargetParameter.h"
#include "battlefield/actions/runtime/ActionReferences.h"

namespace ombrik {

// Actions, conditions, triggers, trackers and trajectories each come as a pair: data, which content writes and all share,
// and a live object, which belongs to one use of it. Both stand together in a source file:
//
//     class StunData : public AActionData {
//         AUTHORED_CLASS(StunData, AActionData)
//         TargetParameter Targets;
//         OptionalFloatParameter StunDuration;
//     };
//     class Stun : public AAction<StunData> {
//         using Live::Live;
//         void Act() override {
//             for (const auto& troop : TroopsAt(_data->Targets)) troop->StunThis(Get(_data->StunDuration));
//         }
//     };
//     ACTION_CLASS(Stun, "Action - Stun", StunData, Targets, StunDuration)

// For whom a live object works, and its blackboard.
struct LiveContext {
    ActionReferences References;
    std::shared_ptr<ParametersContainer> Parameters;
};

// Reads and writes the values that the data name.
class LiveObject {
protected:
    explicit LiveObject(const LiveContext& context)
        : _references(context.References), _parameters(context.Parameters) {}

    // The default of T when there is no value.
    template <class T>
    T Get(const AGenericParameter<T>& key) const {
        return _parameters->GetParameter(key);
    }
    template <class T>
    T Get(const AGenericOptionalParameter<T>& field) const {
        return field.GetValue(*_parameters);
    }
    // Does nothing without a key.
    template <class T>
    void Set(const AGenericParameter<T>& key, std::type_identity_t<T> value) {
        _parameters->SetParameter(key, std::move(value));
    }
    // The targeted units that still exist.
    std::vector<Ref<TroopController>> TroopsAt(const TargetParameter& target) const {
        if (!target.IsNotNull()) throw InvalidOperationError("it names no target");
        return target.GetTargets(*_parameters);
    }
    // A stat of the performer.
    double Stat(StatNames name) const { return _references.StatHolder->GetStatValue(name); }

    ActionReferences _references;
    std::shared_ptr<ParametersContainer> _parameters;
};

// What content writes: never changed, shared by all who use it.
template <class TLive>
class AuthoredData : public Described, public std::enable_shared_from_this<AuthoredData<TLive>> {
public:
    using LiveBase = TLive;
    virtual std::shared_ptr<TLive> Create(const LiveContext& context) const = 0;
};

// The kinds whose live objects were created since the program began. A test names those that are never used.
class KindInUse {
public:
    explicit KindInUse(const Type& data) { All().push_back(&data); }
    static std::vector<const Type*>& All();
};

template <class TBase, class TData>
class Live : public TBase {
public:
    Live(std::shared_ptr<const TData> data, const LiveContext& context)
        : TBase(context), _data(std::move(data)) {}

protected:
    const std::shared_ptr<const TData> _data;
};

// In place of DESCRIBED_CLASS; what follows is public.
#define AUTHORED_CLASS(Data, BaseClass) \
    DESCRIBED_CLASS(Data, BaseClass)    \
public:                                 \
    std::shared_ptr<LiveBase> Create(const LiveContext& context) const override;

// In place of DESCRIBE.
#define LIVE_CLASS(Class, Data, ...)                                                                       \
    DESCRIBE(Data __VA_OPT__(, ) __VA_ARGS__)                                                              \
    std::shared_ptr<Data::LiveBase> Data::Create(const LiveContext& context) const {                       \
        static const KindInUse isInUse(StaticType());                                                      \
        return std::make_shared<Class>(std::static_pointer_cast<const Data>(shared_from_this()), context); \
    }

}  // namespace ombrik
