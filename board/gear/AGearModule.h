#pragma once

#include "platform/core/Object.h"

namespace ombrik {

class GearController;
enum class GameState;

// A part of a gear's behaviour, which the gear owns. A module can implement some of the interfaces below; the
// gear calls them in the order in which it has created its modules.
class AGearModule : public Object {
    DESCRIBED_CLASS(AGearModule, Object)

protected:
    explicit AGearModule(GearController& gear) : Gear(gear) {}

    GearController& Gear;
};

class IModuleInitialize {
public:
    virtual ~IModuleInitialize() = default;
    virtual void OnInitialize() = 0;  // all modules are there, and the gear knows what it is
};
class IModuleStart {
public:
    virtual ~IModuleStart() = default;
    virtual void OnStart() = 0;  // on the gear's first frame
};
class IModuleUpdate {
public:
    virtual ~IModuleUpdate() = default;
    virtual void Tick() = 0;
};
class IModuleLateUpdate {
public:
    virtual ~IModuleLateUpdate() = default;
    virtual void LateTick() = 0;
};
class IModuleDestroy {
public:
    virtual ~IModuleDestroy() = default;
    virtual void OnModuleDestroy() = 0;
};
class IModuleStateChanged {
public:
    virtual ~IModuleStateChanged() = default;
    virtual void OnStateChanged(GameState state) = 0;
};

}  // namespace ombrik
