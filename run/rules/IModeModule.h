#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "items/definitions/StatModifier.h"
#include "platform/core/Object.h"
#include "platform/data/Json.h"
#include "run/config/BossAndRevive.h"

namespace ombrik {

class FightDetail;
class IMode;
class IWaveImplementation;
class PerkService;

// One rule of a game mode. A mode has a module for some of the interfaces below. Code that needs a rule asks the present
// mode for its module; without one, it does the usual thing. The destructor has to undo what a module has begun.
class IModeModule : public Object {
    DESCRIBED_CLASS(IModeModule, Object)

public:
    virtual void InitModule() {}  // called once all modules of the mode exist
};

struct GearPowerRange {
    double Minimum = 0, Maximum = 0;
};

// The enemies of a run, and their power. Every mode has this module.
class IFightModeModule : public IModeModule {
public:
    virtual std::vector<std::shared_ptr<FightDetail>> GetAllFights() = 0;
    virtual std::unique_ptr<IWaveImplementation> GetWaveImplementation() const = 0;
    // Sets the power of each fight and of its enemies.
    virtual GearPowerRange CalculateWavesPower(const IMode& mode,
                                               const std::vector<std::shared_ptr<FightDetail>>& fights) = 0;
};

class IPlayerHealthModeModule : public IModeModule {
public:
    static constexpr int DEFAULT_HEALTH = 10;

    virtual int GetPlayerHealth() const = 0;
    virtual void Revive();  // to half of the full health
    virtual void OnFightStarted() {}
    virtual float GetRemainingHealthRatio() const;  // 0 to 1
    virtual float GetLivesLostLastFight() const;
};

class IAnalyticsModeModule : public IModeModule {
public:
    virtual std::string AnalyticsTrackingID() const = 0;
    virtual void SendEndGameNotification(bool isWin) = 0;
    // Added to the reports of a wave, at its start and at its end.
    virtual Json CollectExtraEventData() const { return {}; }
};

// The rewards of a run. Every mode has this module.
class IRewardModeModule : public IModeModule {
public:
    virtual std::string GetRewardedAdButtonId() const { return {}; }
    virtual void GivePendingRewards(float fightPercent) = 0;  // 1 for a won run
    virtual float GetRewardProgress() const = 0;              // the `fightPercent` of a lost run
    virtual bool IsCollectX2Activated() const = 0;
    virtual bool IsMultipleRewardRvDailyActivated() const = 0;
};

class IGearDiscountModeModule : public IModeModule {
public:
    virtual int ComputeExtraDiscountChance() const = 0;  // in percent points
};

class ICoinModeModule : public IModeModule {
public:
    virtual int GetStartingCoins() const = 0;
};

// Uses the mode's own deck.
class IDeckLoaderModeModule : public IModeModule {
public:
    static constexpr int DEFAULT_DECK_INDEX = 0;
    static constexpr int TOWER_DECK_INDEX = 0;
};

class IProgressIndicatorModeModule : public IModeModule {
public:
    virtual std::string GetProgressText() const = 0;
    virtual std::pair<float, float> GetProgressPercent() const;  // before and after this fight, from 0 to 1
};

class IEndGamePopupModeModule : public IModeModule {
public:
    virtual void OpenWin(std::function<void()> onContinue) = 0;
    virtual void OpenLose(float progress, std::function<void()> onContinue,
                          std::function<void(bool isPremium)> onRevive) = 0;

protected:
    static float LosePopupDelay();  // in seconds; with siege towers the player first sees his own fall
};

// Changes the stats of all units of a faction.
class IFactionStatsModifierModeModule : public IModeModule {
public:
    virtual std::vector<FactionStatModifierData> GetData(FactionName faction) const = 0;
};

class IFreeRerollModeModule : public IModeModule {
public:
    virtual int GetFreeRerollsCount() const = 0;  // for the whole run
    virtual bool ForceFreeRerollInPremiumShop() const = 0;
};

class IAutoRerollModeModule : public IModeModule {
public:
    virtual bool ShouldAutoReroll() const = 0;
};

class ISkillModeModule : public IModeModule {
public:
    virtual bool ShouldUseSkills() const = 0;  // false: the skill tree has no effect
};

// Shows an element of its own on the battle screen while the mode is set.
class IUIInstantiationModeModule : public IModeModule {};
class IEndlessWaveTimerUiModeModule : public IUIInstantiationModeModule {};
class IInGameFactionBonusUIModeModule : public IUIInstantiationModeModule {};

class IReviveModeModule : public IModeModule {
public:
    virtual ReviveOption GetReviveOption() const = 0;
    virtual int GetPrice() const = 0;  // in gems
};

class ICheatWaveInfoModeModule : public IModeModule {
public:
    virtual std::string GenerateGameplayInfo() const = 0;  // for developers
};

class IPerkModeModule : public IModeModule {
public:
    virtual ombrik::PerkService& PerkService() = 0;
    virtual bool Enable() const = 0;
    virtual bool PlayOnlyOnCheckpoint() const = 0;
};

class IEndgameTitleModeModule : public IModeModule {
public:
    virtual std::string GetLocalizationKeyOverride() const = 0;
};

}  // namespace ombrik
