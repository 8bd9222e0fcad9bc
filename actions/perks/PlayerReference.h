#pragma once

#include "battlefield/actions/runtime/ActionReferences.h"

namespace ombrik {

// The player as the performer of actions: for the perks of a run, which belong to no unit. Its stats are
// those that the perks have added; reading another one raises a NotFoundError.
class PlayerReference : public Object, public IActionSource, public IActionSourceView, public IStatHolder {
    DESCRIBED_CLASS(PlayerReference, Object)

public:
    explicit PlayerReference(bool isAlly = true) : _isAlly(isAlly) {}

    ActionReferences References() { return {this, this, this}; }

    double Power() const override;  // of the current deck
    bool IsAlly() const override { return _isAlly; }
    double Health() const override;  // of the player in this run
    double MaxHealth() const override;
    StatsContainer& Stats() override { return _stats; }

private:
    const bool _isAlly;
    StatsContainer _stats;
};

}  // namespace ombrik
