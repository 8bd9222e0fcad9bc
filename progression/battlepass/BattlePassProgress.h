#pragma once

#include <functional>
#include <memory>

#include "platform/core/Announcement.h"
#include "progression/battlepass/BattlePassSave.h"

namespace ombrik {

// The progress on which the tiers of a pass depend. The pass owns this object.
class IBattlePassProgressProvider {
public:
    virtual ~IBattlePassProgressProvider() = default;
    virtual int GetCurrentValue() const = 0;
    Announcement<> OnValueChanged;
};

// Counts the experience that the player got from the runs of a season.
class MainBattlePassProgressProvider : public IBattlePassProgressProvider {
public:
    MainBattlePassProgressProvider(std::shared_ptr<MainBattlePassSave> save, std::function<void()> saveAction)
        : _save(std::move(save)), _saveAction(std::move(saveAction)) {}

    int GetCurrentValue() const override { return _save->AccumulatedXP; }
    void AddProgress(int amount);  // ignored below 1

private:
    std::shared_ptr<MainBattlePassSave> _save;
    std::function<void()> _saveAction;
};

}  // namespace ombrik
