/*
 * Holds the ways in which players trade: what they buy, where they put it, and when they merge or
 * reroll. Player::Create picks the class for a skill, and each class says how long it thinks and,
 * itself or through its base, how it trades. All of them act through helpers of Player such as
 * Affordable, FreePegs and PutOn, and look at the board afresh after each step, because a step
 * changes coins, offers and pegs.
 */
#include <algorithm>

#include "board/gear/GearController.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/modules/GearLockModule.h"
#include "board/modules/GearMergeModule.h"
#include "board/modules/GearPurchaseModule.h"
#include "board/production/BoardForecast.h"
#include "platform/core/Error.h"
#include "playtest/Player.h"
#include "run/shop/PurchaseShopController.h"
#include "run/shop/RerollButton.h"

namespace ombrik {

namespace {

// Buys from the left what he can pay, and drops it anywhere.
class CarelessPlayer : public Player {
public:
    using Player::Player;

private:
    double SecondsToThink() const override { return 5; }
    void Trade() override {
        while (true) {
            // Asked anew in each round, since the last purchase took coins and a peg. The trade
            // ends when nothing can be paid or no peg is free.
            const auto offers = Affordable();
            const auto pegs = FreePegs();
            if (offers.empty() || pegs.empty()) return;
            // The peg comes from the player's own random numbers, so the same seed picks the same
            // pegs. With three free pegs the index is 0, 1 or 2.
            PutOn(offers.front(),
                  *pegs[static_cast<std::size_t>(_random.Below(static_cast<int>(pegs.size())))]);
        }
    }
};

// Knows what makes a board produce: joins gears to the chains of the spinners, merges equal ones, buys the dearest.
class PlainPlayer : public Player {
public:
    using Player::Player;

protected:
    double SecondsToThink() const override { return 8; }
    void Trade() override {
        for (int rerolls = 0; rerolls <= MostRerolls;) {
            // One merge or purchase, then all over again: it may have made another merge possible.
            // Merges on the board come first, and a reroll is only considered when neither works.
            if (MergeOnBoard() || Buy()) continue;
            if (!CanReroll()) return;
            Reroll();
            ++rerolls;
        }
    }

    // How good the board were if the gear stood there: first what it releases in a second, then the room for more.
    static double Worth(const Gear& gear, const GearPeg& peg) {
        const auto neighbours = Board().GetOffsetPegs(peg, {{1, 0}, {-1, 0}, {0, 1}, {0, -1}});
        const auto isFree = [](const auto& neighbour) { return !neighbour->GearDisplay(); };
        const auto free = std::ranges::count_if(neighbours, isFree);
        const bool isJoined = free < std::ssize(neighbours);
        return ForecastProduction(Board(), *gear, peg) +
               (isJoined ? 0.001 + 0.0001 * static_cast<double>(free) : 0);
    }
    // Of the board as it is.
    static double Production() {
        // Forecasts a gear on the peg where it already stands, which leaves the board as it is.
        // Any placed gear will do, so the first one is taken; a board without gears produces 0.
        for (const auto& gear : Board().GetAllGearsOnBoard()) {
            if (gear && gear->CurrentPeg()) return ForecastProduction(Board(), *gear, *gear->CurrentPeg());
        }
        return 0;
    }

private:
    static constexpr int MostRerolls = 5;

    bool MergeOnBoard() {
        const auto gears = Board().GetAllGearsOnBoard();
        // Returns after the first merge, because the list was taken before it and no longer fits
        // the board.
        for (const auto& gear : gears) {
            if (gear->LockModule().Moveable() && !gear->LockModule().Static() && MergeWithAny(gear))
                return true;
        }
        return false;
    }
    // Serves gears on the board as well as offers of the shop. The first check keeps a gear on the
    // board from being merged with itself.
    bool MergeWithAny(const Gear& gear) {
        for (const auto& other : Board().GetAllGearsOnBoard()) {
            if (other == gear || !gear->MergeModule().EvaluateMerge(other)) continue;
            MergeInto(gear, other);
            return true;
        }
        return false;
    }

    bool Buy() {
        auto offers = Affordable();
        // The sort is stable, so offers of the same price stay in the order of the shop: prices 4,
        // 9, 9 are tried as second, third, first.
        std::ranges::stable_sort(offers, std::greater(),
                                 [](const Gear& gear) { return gear->PurchaseModule().CurrentCost(); });
        // any_of is used for what it does: it stops at the first offer that could be merged or
        // placed, so at most one is bought per call. A merge is tried first, as it needs no free
        // peg.
        return std::ranges::any_of(offers,
                                   [this](const Gear& gear) { return MergeWithAny(gear) || Join(gear); });
    }
    bool Join(const Gear& gear) {
        const auto pegs = FreePegs();
        const auto worth = [&](const auto& peg) { return Worth(gear, *peg); };
        const auto best = std::ranges::max_element(pegs, {}, worth);
        // Without free pegs `best` is the end and must not be dereferenced, hence the order of the
        // two conditions. The gear has to beat the board as it is; a mere draw isn't bought.
        if (best == pegs.end() || worth(*best) <= Production()) return false;
        PutOn(gear, **best);
        return true;
    }

    static bool CanReroll() {
        const auto button = Shop().RerollButton();
        // Coins must be left for a purchase after the reroll: at a price of 10 it takes 14 coins.
        // The button may be missing, so it is checked first.
        return button && button->IsInteractable() && Coins() >= Shop().RerollPrice() + CheapestGear;
    }
    static constexpr int CheapestGear = 4;
};

// Also rebuilds the board as long as that makes it better.
class GoodPlayer : public PlainPlayer {
public:
    using PlainPlayer::PlainPlayer;

private:
    double SecondsToThink() const override { return 12; }
};

}  // namespace

std::unique_ptr<Player> Player::Create(PlayerSkill skill, Hand& hand, int seed) {
    switch (skill) {
        case PlayerSkill::careless:
            return std::make_unique<CarelessPlayer>(hand, seed);
        case PlayerSkill::plain:
            return std::make_unique<PlainPlayer>(hand, seed);
        case PlayerSkill::good:
            return std::make_unique<GoodPlayer>(hand, seed);
    }
    // The switch has no default; a skill without a case of its own ends here.
    throw Error("There is no such skill.");
}

}  // namespace ombrik
