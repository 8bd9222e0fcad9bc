#pragma once

#include <utility>

#include "run/rules/IModeModule.h"

namespace ombrik {

// Modules whose values are set by their mode.

class DeckLoaderModeModule : public IDeckLoaderModeModule {
public:
    explicit DeckLoaderModeModule(int deckIndex) : _deckIndex(deckIndex) {}
    void InitModule() override;

private:
    int _deckIndex;
};

class FactionStatsModifierModeModule : public IFactionStatsModifierModeModule {
public:
    explicit FactionStatsModifierModeModule(std::vector<FactionStatModifierData> modifiers)
        : _factionStatModifierDatas(std::move(modifiers)) {}
    std::vector<FactionStatModifierData> GetData(FactionName faction) const override;

private:
    std::vector<FactionStatModifierData> _factionStatModifierDatas;
};

class FreeRerollModeModule : public IFreeRerollModeModule {
public:
    FreeRerollModeModule(int freeRerolls, bool forceFreeRerollInPremiumShop)
        : _freeRerolls(freeRerolls), _forceFreeRerollInPremiumShop(forceFreeRerollInPremiumShop) {}
    int GetFreeRerollsCount() const override { return _freeRerolls; }
    bool ForceFreeRerollInPremiumShop() const override { return _forceFreeRerollInPremiumShop; }

private:
    int _freeRerolls;
    bool _forceFreeRerollInPremiumShop;
};

class AutoRerollModeModule : public IAutoRerollModeModule {
public:
    explicit AutoRerollModeModule(bool autoReroll) : _autoReroll(autoReroll) {}
    bool ShouldAutoReroll() const override { return _autoReroll; }

private:
    bool _autoReroll;
};

class SkillModeModule : public ISkillModeModule {
public:
    explicit SkillModeModule(bool shouldUseSkills) : _shouldUseSkills(shouldUseSkills) {}
    bool ShouldUseSkills() const override { return _shouldUseSkills; }

private:
    bool _shouldUseSkills;
};

class ProgressIndicatorModeModule : public IProgressIndicatorModeModule {
public:
    explicit ProgressIndicatorModeModule(std::string localizationKey)
        : _localizationKey(std::move(localizationKey)) {}
    std::string GetProgressText() const override;  // "Wave 3/10"

protected:
    std::string _localizationKey;
};

}  // namespace ombrik
