#pragma once

#include <vector>

#include "framework/screens/Screen.h"

namespace ombrik {

class Animator;

// The overlay of a battle. Its counters of diamonds and skip tickets show while anything on the screen has a
// price in them: whoever shows such a price says so, and takes it back afterwards.
class GameplayScreen : public Screen {
    DESCRIBED_CLASS(GameplayScreen, Screen)

public:
    static Ref<GameplayScreen> Current();  // null on a board without a run

    void AddDiamondDisplayEnforcer(const Ref<Object>& requester);
    void RemoveDiamondDisplayEnforcer(const Ref<Object>& requester);
    void AddSkipTicketDisplayEnforcer(const Ref<Object>& requester);
    void RemoveSkipTicketDisplayEnforcer(const Ref<Object>& requester);

    void OnSettingsButtonClicked();

    void OnCreated() override;

protected:
    void OnOpen() override;

private:
    Ref<Animator> _simpleDiamondDisplayElementAnimator;
    Ref<Animator> _simpleSkipTicketDisplayElementAnimator;
    std::vector<Ref<Object>> _allDiamondDisplayEnforcers;
    std::vector<Ref<Object>> _allSkipTicketDisplayEnforcers;
};

}  // namespace ombrik
