#pragma once

#include <memory>

#include "liveops/instances/FeatureInstanceWrapper.h"
#include "platform/core/Announcement.h"
#include "platform/data/Enumeration.h"

namespace ombrik {

DESCRIBED_ENUM(FeatureStatus, Unknown, Inactive, Active, Finished, Anticipation)

// The state of one live feature. The handle exists from the start of the game, even if the feature doesn't run.
class IFeatureHandle {
public:
    virtual ~IFeatureHandle() = default;

    FeatureStatus Status() const { return _status; }
    // Whether the feature runs or is announced.
    bool IsCurrent() const {
        return _status == FeatureStatus::Active || _status == FeatureStatus::Anticipation;
    }
    virtual std::shared_ptr<FeatureInstanceWrapper> InstanceUntyped() const = 0;
    Announcement<FeatureStatus> Changed;  // raised only when the status is another one

    // Only for the binding of the feature.
    void SetUnknown() { Change(FeatureStatus::Unknown, nullptr); }
    void SetInactive() { Change(FeatureStatus::Inactive, nullptr); }
    void SetActive(const std::shared_ptr<FeatureInstanceWrapper>& instance) {
        Change(FeatureStatus::Active, instance);
    }
    void SetAnticipation(const std::shared_ptr<FeatureInstanceWrapper>& instance) {
        Change(FeatureStatus::Anticipation, instance);
    }
    void SetFinished() { Change(FeatureStatus::Finished, InstanceUntyped()); }

private:
    virtual void Hold(const std::shared_ptr<FeatureInstanceWrapper>& instance) = 0;
    void Change(FeatureStatus status, const std::shared_ptr<FeatureInstanceWrapper>& instance) {
        Hold(instance);
        if (std::exchange(_status, status) != status) Changed.Raise(status);
    }

    FeatureStatus _status = FeatureStatus::Unknown;
};

template <class Wrapper>
class FeatureHandle : public IFeatureHandle {
public:
    // Null while the feature doesn't run. It may be replaced without `Changed`, so ask at each use.
    const std::shared_ptr<Wrapper>& Instance() const { return _instance; }
    std::shared_ptr<FeatureInstanceWrapper> InstanceUntyped() const override { return _instance; }

private:
    void Hold(const std::shared_ptr<FeatureInstanceWrapper>& instance) override {
        auto own = std::dynamic_pointer_cast<Wrapper>(instance);
        if (instance && !own) throw InvalidArgumentError("That is an instance of another feature.");
        _instance = std::move(own);
    }

    std::shared_ptr<Wrapper> _instance;
};

}  // namespace ombrik
