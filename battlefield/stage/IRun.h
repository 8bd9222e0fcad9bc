#pragma once

#include "common/names/ItemId.h"
#include "platform/core/Announcement.h"
#include "platform/core/Ref.h"
#include "platform/data/Enumeration.h"
#include "platform/data/Geometry.h"

namespace ombrik {

DESCRIBED_ENUM(CoinSource, GENERIC, KILL, EXTRA_INCOME)

// The run around a battle, as units and gears see it: the player's coins and health, and which fight this is.
class IRun {
public:
    virtual ~IRun() = default;
    static const Ref<IRun>& Current() { return current; }  // null without a battlefield

    Announcement<float> OnCoinsChanged;

    virtual int Coins() const = 0;
    virtual void IncrementCoins(int value) = 0;
    // Adds coins that fly from that place to the counter.
    virtual void CollectCoins(Vec2 screenPosition, int amount, CoinSource source) = 0;
    virtual void CollectExtraCoins(Vec2 screenPosition, int amount, ItemNames gear, CoinSource source) = 0;
    virtual bool TrySpendCoins(int amount) = 0;  // false if there are too few; then nothing is taken

    virtual int CurrentHealth() const = 0;
    virtual int MaxHealth() const = 0;
    // For an enemy that has reached the player. The sign of `amount` doesn't matter.
    virtual void TakeDamage(int amount) = 0;

    virtual int FightIndex() const = 0;
    virtual double MaximumGearPower() const = 0;  // of gears that its board begins with
    virtual void RegisterSpellSpawned() = 0;      // call it when a spell is released

protected:
    static inline Ref<IRun> current;
};

}  // namespace ombrik
