#pragma once

#include <cstdint>
#include <limits>

#include "framework/notifications/NotificationEvent.h"
#include "framework/tabs/TabNotifier.h"
#include "platform/core/Event.h"

namespace ombrik {

class CurrencySO;
class Timer;
class UpgradeTooltip;

// The badges of the lobby's tabs. Each knows when there is something to do on its page.

// For gears that are new, or can be upgraded.
class DeckTabController : public TabNotifier {
    DESCRIBED_CLASS(DeckTabController, TabNotifier)

public:
    void Evaluate();

    void OnFirstFrame() override;

private:
    void GearSummoned(NotificationEventData) { Evaluate(); }
    void Hide() { SetActive(false); }

    Ref<UpgradeTooltip> _upgradeTooltip;  // hides the badge while it is shown; may be null
};

// For rewards of quests that can be claimed.
class QuestsTabController : public TabNotifier {
    DESCRIBED_CLASS(QuestsTabController, TabNotifier)

public:
    void OnFirstFrame() override;

protected:
    bool IsForGifts() const override { return true; }

private:
    void Evaluate();
};

// For anything free.
class ShopTabController : public TabNotifier {
    DESCRIBED_CLASS(ShopTabController, TabNotifier)

public:
    static bool DoesHaveFreebie();

    void OnCreated() override;

protected:
    bool IsForGifts() const override { return true; }

private:
    void Evaluate();
    void FreebieClaimed(NotificationEventData) { Evaluate(); }
    void GiftIsBack(Timer&) { Evaluate(); }
};

// For a skill that the player can pay.
class SkillsTabController : public TabNotifier {
    DESCRIBED_CLASS(SkillsTabController, TabNotifier)

public:
    void OnEnabled() override;
    void OnFirstFrame() override { Evaluate(); }
    void OnDisabled() override { _amount = {}, _upgrades = {}; }

private:
    void Evaluate();

    Ref<CurrencySO> _currency;
    ScopedConnection _amount, _upgrades;
};

// For a boss that can be beaten now.
class BossTabController : public TabNotifier {
    DESCRIBED_CLASS(BossTabController, TabNotifier)

public:
    void OnEnabled() override;
    void OnDisabled() override { _tickets = {}; }

private:
    ScopedConnection _tickets;
};

// For a summon that the player can pay with tokens. Free summons are announced by the FreeSummonTooltip.
class GachaTabController : public TabNotifier {
    DESCRIBED_CLASS(GachaTabController, TabNotifier)

public:
    void OnAmountChanged(double) { Evaluate(); }

    void OnFirstFrame() override { Evaluate(); }
    void Update() override;

private:
    static constexpr int UpdateIntervalFrames = 60;
    void Evaluate();

    std::int64_t _lastFrameUpdated = std::numeric_limits<std::int32_t>::min();
};

}  // namespace ombrik
