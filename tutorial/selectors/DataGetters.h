#pragma once

#include <string>

#include "platform/core/Ref.h"
#include "platform/data/Described.h"
#include "platform/data/Enumeration.h"
#include "tutorial/MigrationValues.h"
#include "tutorial/TutorialSystem.h"

namespace ombrik {

class GearView;
class SceneObject;

namespace FTUE {

DESCRIBED_ENUM(OperationType, Pop, Peek)

// Gets a value that an earlier step has left on the scheduler's stack, and removes it if wanted.
template <class T>
class TutorialDataGetter : public Described {
public:
    T Get(TutorialSystem& system) const {
        switch (_operationType) {
            case OperationType::Pop:
                return system.PopData<T>();
            case OperationType::Peek:
                return system.PeekData<T>();
        }
        throw OutOfRangeError("There is no operation " + NameOf(_operationType));
    }

protected:
    OperationType _operationType{};
};

class GearViewGetter : public TutorialDataGetter<Ref<GearView>> {
    DESCRIBED_CLASS(GearViewGetter, Described)
};

class MigrationValuesGetter : public TutorialDataGetter<MigrationValues> {
    DESCRIBED_CLASS(MigrationValuesGetter, Described)
};

// Chooses a scene object for a step.
class ITransformSelector : public Described {
    DESCRIBED_CLASS(ITransformSelector, Described)

public:
    virtual Ref<SceneObject> GetTransform() const = 0;  // or null
};

class GetFromTutorialTarget : public ITransformSelector {
    DESCRIBED_CLASS(GetFromTutorialTarget, ITransformSelector)

public:
    Ref<SceneObject> GetTransform() const override;

private:
    std::string _targetID;
};

}  // namespace FTUE
}  // namespace ombrik
