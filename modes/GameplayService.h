#pragma once

#include <memory>
#include <typeinfo>
#include <vector>

#include "actions/skills/SkillSystemData.h"
#include "battlefield/stats/StatModifier.h"
#include "framework/IService.h"

namespace ombrik {

class IModeModule {
public:
    virtual ~IModeModule() = default;
};

class IAnalyticsModeModule : public IModeModule {
public:
    virtual void SendEndGameNotification(bool isWin) = 0;
};

// Changes the numbers of all units of a faction.
class IFactionStatsModifierModeModule : public IModeModule {
public:
    virtual std::vector<FactionStatModifierData> GetData(FactionName faction) const = 0;
};

// The rules of one kind of game: campaign, boss or tower. They come in modules.
class IMode {
public:
    virtual ~IMode() = default;
    // The module that was registered as a T; null when there is none.
    template <class T>
    std::shared_ptr<T> TryGetModuleOfType() const {
        return std::dynamic_pointer_cast<T>(FindModule(typeid(T)));
    }

protected:
    virtual std::shared_ptr<IModeModule> FindModule(const std::type_info& interface) const = 0;
};

// Knows by which rules the player plays.
class GameplayService : public Service {
    DESCRIBED_CLASS(GameplayService, Service)

public:
    // Null before there is one.
    const std::shared_ptr<IMode>& GetCurrentMode() const { return _currentMode; }

    const ombrik::SkillSystemData SkillSystemData;

private:
    std::shared_ptr<IMode> _currentMode;
};

}  // namespace ombrik
