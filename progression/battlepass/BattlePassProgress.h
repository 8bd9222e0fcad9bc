#pragma once

#include <functional>
#include <memory>

#include "platform/core/Announcement.h"
#include "progression/battlepass/BattlePassSave.h"

namespace ombrik {

// What a pass measures. It belongs to the pass and ends with it.
class IBattlePassProgressProvider {
public:
    virtual ~IBattlePassProgressProvider() = default;
    virtual int GetCurrentValue() const = 0;
    Announcement<> OnValueChanged;
};

// The experience that the runs of a season have brought.
class MainBattlePassProgressProvider : public IBattlePassProgressProvider {
public:
    MainBattlePassProgressProvider(std::shared_ptr<MainBattlePassSave> save, std::function<void()> saveAction)
        : _save(std::move(save)), _saveAction(std::move(saveAction)) {}

    int GetCurrentValue() const override { return _save->AccumulatedXP; }
    void AddProgress(int amount);  // nothing below 1

private:
    std::shared_ptr<MainBattlePassSave> _save;
    std::function<void()> _saveAction;
};

}  // namespace ombrik
