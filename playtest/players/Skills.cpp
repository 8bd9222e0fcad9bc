#include <algorithm>

#include "actions/perks/Perk.h"
#include "board/gear/GearController.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/grid/GearSpinnerController.h"
#include "board/modules/GearLockModule.h"
#include "board/modules/GearMergeModule.h"
#include "board/modules/GearPurchaseModule.h"
#include "board/pieces/CoinBlockerController.h"
#include "board/pieces/ProgressGears.h"
#include "board/production/GearSpawnerController.h"
#include "common/utility/MiscUtility.h"
#include "items/balancing/DataProvider.h"
#include "items/definitions/ScriptableGear.h"
#include "items/definitions/ScriptableTroop.h"
#include "items/gears/GearDeckbuilding.h"
#include "items/gears/GearService.h"
#include "platform/core/Error.h"
#include "platform/scene/Scene.h"
#include "playtest/players/Outlook.h"
#include "playtest/players/Player.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/generation/FightDetail.h"
#include "run/shop/PurchaseShopController.h"
#include "run/shop/RerollButton.h"

namespace ombrik {

namespace {

class IdlePlayer : public Player {
public:
    using Player::Player;

private:
    double SecondsToThink() const override { return 1; }
    void Trade() override {}
};

// Buys the first offers that can be paid, and places them at random. Opens a barrier when there is no room.
class CarelessPlayer : public Player {
public:
    using Player::Player;

private:
    double SecondsToThink() const override { return 5; }
    void Trade() override {
        while (true) {
            const auto offers = Affordable();
            const auto pegs = FreePegs();
            if (offers.empty() || (pegs.empty() && !OpenBarrier())) return;
            if (!pegs.empty()) PutOn(offers.front(), *MiscUtility::GetRandom(pegs, _random));
        }
    }
    bool OpenBarrier() const {
        for (const auto& barrier : Scenes::FindAll<CoinBlockerController>()) {
            if (barrier->Cost() == 0 || barrier->Cost() > Coins()) continue;
            Pay(*barrier);
            return true;
        }
        return false;
    }
};

// Builds a board that produces: joins gears to the chains of spinners, merges equal gears, and buys the most expensive
// ones.
class PlainPlayer : public Player {
public:
    using Player::Player;

protected:
    static bool IsMovable(const Gear& gear) {
        const GearLockModule& locks = gear->LockModule();
        return gear->CurrentPeg() && !gear->CurrentPeg()->Locked() && locks.Moveable() && !locks.Static() &&
               !locks.IsFrozen();
    }

    double SecondsToThink() const override { return 8; }
    virtual double Liking(const Gear& gear) const { return gear->PurchaseModule().CurrentCost(); }
    virtual int CoinsToKeep() const { return 4; }  // doesn't reroll if fewer coins would be left
    // One step that makes the board better; false if the player sees none. What is free comes before what costs coins.
    virtual bool Improve() { return MergeOnBoard() || JoinLargest(true) || Buy(); }
    // The peg behind a barrier that was just opened, or else a free peg beside a chain that a spinner turns: for
    // spawners the largest chain. Null if there is none.
    virtual Ref<GearPeg> PlaceFor(const Gear& gear) {
        return HasPaidRoom() ? _paidPeg : PegBesideChain(IsSpawner(gear));
    }

    std::size_t ChoosePerk(const std::vector<std::shared_ptr<IPerk>>& perks) const override {
        const auto rarity = [](const auto& perk) { return perk->Rarity()->Order; };
        return static_cast<std::size_t>(std::ranges::max_element(perks, {}, rarity) - perks.begin());
    }

    void Trade() override {
        // Only notices now and then that another gear, such as a producer, isn't in the largest chain.
        if (_random.Below(VisitsToNotice) == 0) JoinLargest(false);
        if (!OpenBarriers()) return;
        for (int rerolls = 0, moves = 0; moves < 40; ++moves) {
            if (Improve()) continue;
            if (rerolls++ == MostRerolls || !CanReroll()) return;
            Reroll();
        }
    }

    static std::vector<Ref<GearPeg>> Neighbours(const GearPeg& peg) {
        auto pegs = Board().GetOffsetPegs(peg, {{1, 0}, {-1, 0}, {0, 1}, {0, -1}});
        std::erase(pegs, nullptr);
        return pegs;
    }

    bool MergeOnBoard() {
        return std::ranges::any_of(Board().GetAllGearsOnBoard(), [this](const Gear& gear) {
            return IsMovable(gear) && MergeWithAny(gear);
        });
    }
    bool Buy() {
        auto offers = Affordable();
        std::ranges::stable_sort(offers, std::greater(), [this](const Gear& gear) { return Liking(gear); });
        return std::ranges::any_of(offers,
                                   [this](const Gear& gear) { return MergeWithAny(gear) || Join(gear); });
    }

private:
    bool HasPaidRoom() const { return _paidPeg && !_paidPeg->GearDisplay(); }
    static bool IsSpawner(const Gear& gear) { return gear.As<GearSpawnerController>() != nullptr; }
    // 0 if no spinner turns it, 1 for a single spinner.
    static std::size_t SizeOfChain(const GearPeg& peg) {
        if (peg.GearDisplay().As<GearSpinnerController>()) return 1;
        const GearChain& chain = Board().ChainOf(peg, ChainKind::Turning);
        return chain.Contacts.empty() ? 0 : chain.Gears.size();
    }

    Ref<GearPeg> _paidPeg;
    static constexpr int MostRerolls = 5;
    static constexpr int VisitsToNotice = 3;
    static constexpr int PriceOfTwo = 10, CheapBarrier = 25, FightsToArm = 3;

    // A free peg beside a chain of more gears than `present`; null if there is none.
    Ref<GearPeg> PegBesideChain(bool isLargest, std::size_t present = 0) {
        std::vector<Ref<GearPeg>> best;
        std::size_t largest = present + 1;
        for (const auto& peg : FreePegs()) {
            std::size_t size = 0;
            for (const auto& neighbour : Neighbours(*peg)) size = std::max(size, SizeOfChain(*neighbour));
            if (size > largest && isLargest) {
                best.clear();
                largest = size;
            }
            if (size >= largest) best.push_back(peg);
        }
        return best.empty() ? nullptr : MiscUtility::GetRandom(best, _random);
    }
    // Moves the most valuable gear that no spinner turns, or else that a smaller chain has, to the largest: there only a
    // spawner, or any gear.
    bool JoinLargest(bool isSpawner) {
        auto gears = Board().GetAllGearsOnBoard();
        std::ranges::stable_sort(gears, std::greater(), [this](const Gear& gear) { return Liking(gear); });
        const auto size = [](const Gear& gear) { return SizeOfChain(*gear->CurrentPeg()); };
        const std::size_t largest = gears.empty() ? 0 : size(std::ranges::max(gears, {}, size));
        return std::ranges::any_of(gears, [&](const Gear& gear) {
            if (!IsMovable(gear) || size(gear) >= largest) return false;
            if (isSpawner && !IsSpawner(gear) && size(gear) > 0) return false;
            const auto peg = PegBesideChain(true, size(gear));
            if (peg) PutOn(gear, *peg);
            return peg != nullptr;
        });
    }

    // Opens barriers: before the first fights only those that leave coins for two gears. Returns false to save coins for
    // one: a cheap one, one that later shows a gear behind it, or any if no chain has a free place.
    bool OpenBarriers() {
        const bool isEarly = GameProgressManager::Instance()->FightIndex() < 2;
        for (const auto& barrier : Scenes::FindAll<CoinBlockerController>()) {
            if (isEarly && Coins() < barrier->Cost() + PriceOfTwo) continue;
            const auto hides = [](const auto& peg) {
                return peg->GearDisplay() && (peg->Locked() || SizeOfChain(*peg) == 0);
            };
            const bool isWorthSaving = barrier->Cost() <= CheapBarrier || !PegBesideChain(false) ||
                                       (GameProgressManager::Instance()->FightIndex() >= FightsToArm &&
                                        std::ranges::any_of(Neighbours(*barrier->Peg()), hides));
            if (barrier->Cost() > Coins() && !HasPaidRoom() && isWorthSaving) return false;
            if (barrier->Cost() > Coins() || barrier->Cost() == 0) continue;
            _paidPeg = barrier->Peg();
            Pay(*barrier);
        }
        return true;
    }

    bool MergeWithAny(const Gear& gear) {
        for (const auto& other : Board().GetAllGearsOnBoard()) {
            if (other == gear || !gear->MergeModule().EvaluateMerge(other)) continue;
            MergeInto(gear, other);
            return true;
        }
        return false;
    }

    bool Join(const Gear& gear) {
        const auto peg = PlaceFor(gear);
        if (!peg) return false;
        PutOn(gear, *peg);
        return true;
    }

    bool CanReroll() const {
        const auto button = Shop().RerollButton();
        return button && button->IsInteractable() && Coins() >= Shop().RerollPrice() + CoinsToKeep();
    }
};

// Also moves and sells gears if the board produces more then, prefers units that can reach the next enemies, and saves
// coins for better offers, and what wears out for the last fights.
class GoodPlayer : public PlainPlayer {
public:
    using PlainPlayer::PlainPlayer;

private:
    static constexpr double WorthAMove = 1.03, WorthASale = 1.15;
    static constexpr int LastFights = 3;

    double SecondsToThink() const override { return 12; }
    int EnemiesForASpell() const override { return 5; }
    int CoinsToKeep() const override { return IsLastShop() ? 0 : 8; }

    double Liking(const Gear& gear) const override {
        const double liking = PlainPlayer::Liking(gear);
        const auto& enemies = GameProgressManager::Instance()->CurrentFight()->Enemies;
        const auto* unit = GetDataProvider()->Gears().TryGet<TroopComponent>(gear->gearName);
        if (!unit || enemies.empty()) return liking;  // spells reach all enemies
        const auto reaches = [&](const EnemyDetail& enemy) {
            const auto* other =
                GetDataProvider()->Enemies().TryGet<TroopComponent>(enemy.Character->ScriptableGear->Id);
            return !other ||
                   (static_cast<int>(unit->TargetMobility) & static_cast<int>(other->Mobility)) != 0;
        };
        return liking * static_cast<double>(std::ranges::count_if(enemies, reaches)) /
               static_cast<double>(enemies.size());
    }

    // Takes the perk that helps most units of the deck. Each level of a perk adds about the same.
    std::size_t ChoosePerk(const std::vector<std::shared_ptr<IPerk>>& perks) const override {
        const auto deck = GetGearService()->Deckbuilding().CurrentDeck()->GetDeck();
        const auto worth = [&](const auto& perk) {
            const auto* values = GetDataProvider()->Perks().TryGet(perk->Id());
            const auto faction = values ? static_cast<FactionName>(values->Values.at("Faction").AsInteger())
                                        : FactionName::NOT_ASSIGNED;
            return std::ranges::count_if(deck, [&](const auto& gear) {
                return gear->GearSettings->AssociatedCharacter() &&
                       (faction == FactionName::NOT_ASSIGNED || gear->GearSettings->Faction->ID == faction);
            });
        };
        return static_cast<std::size_t>(std::ranges::max_element(perks, {}, worth) - perks.begin());
    }

    bool Improve() override { return MergeOnBoard() || Buy() || MoveSomething() || SellWhatIsInTheWay(); }

    // The place at which the board produces most, and then the one with the most free pegs beside its chain.
    Ref<GearPeg> PlaceFor(const Gear& gear) override {
        const auto worth = [&](const auto& peg) {
            const auto neighbours = Neighbours(*peg);
            const auto free =
                std::ranges::count_if(neighbours, [](const auto& each) { return !each->GearDisplay(); });
            const bool isBesideOthers = free < std::ssize(neighbours);
            return OutlookOf(*gear, *peg) + (isBesideOthers ? 0.001 + 0.0001 * static_cast<double>(free) : 0);
        };
        const auto pegs = FreePegs();
        const auto best = std::ranges::max_element(pegs, {}, worth);
        return best == pegs.end() || worth(*best) <= Production() ? nullptr : *best;
    }
    // What the whole board produces per second, as OutlookOf judges it.
    static double Production() {
        for (const auto& gear : Board().GetAllGearsOnBoard()) {
            if (gear->CurrentPeg()) return OutlookOf(*gear, *gear->CurrentPeg());
        }
        return 0;
    }

    struct Change {
        Gear Moved;  // null if the board can't be improved
        Ref<GearPeg> Peg;
        double Production = 0;
    };
    // The best change that moves one of these gears and multiplies the production by at least `factor`.
    static Change FindBest(const std::vector<Gear>& gears, double factor, bool onlyInsteadOfOthers) {
        Change best{.Production = Production() * factor};
        for (const auto& gear : gears) {
            for (const auto& peg : Board().GetAllPegs()) {
                const auto other = peg->GearDisplay();
                if (peg->Locked() || other == gear || (!other && onlyInsteadOfOthers)) continue;
                if (other && (!IsMovable(other) || gear->MergeModule().EvaluateMerge(other))) continue;
                const double production = OutlookOf(*gear, *peg);
                if (production > best.Production) best = {gear, peg, production};
            }
        }
        return best;
    }
    static bool IsSaved(const Gear& gear) {
        const auto progress = GameProgressManager::Instance();
        return gear.As<GearBreakableController>() &&
               progress->FightIndex() + LastFights < progress->FightCount();
    }
    bool MoveSomething() {
        auto gears = Board().GetAllGearsOnBoard();
        std::erase_if(gears, [](const Gear& gear) { return !IsMovable(gear) || IsSaved(gear); });
        const Change best = FindBest(gears, WorthAMove, false);
        if (!best.Moved) return false;
        PutOn(best.Moved, *best.Peg);
        return true;
    }
    bool SellWhatIsInTheWay() {
        const Change best = FindBest(Affordable(), IsLastShop() ? WorthAMove : WorthASale, true);
        if (!best.Moved) return false;
        Sell(best.Peg->GearDisplay());
        PutOn(best.Moved, *best.Peg);
        return true;
    }
};

// Builds a good board before the first fights, and then only presses "Fight".
class HastyPlayer : public GoodPlayer {
public:
    HastyPlayer(Hand& hand, int seed, int shops) : GoodPlayer(hand, seed), _shops(shops) {}

private:
    void Trade() override {
        if (GameProgressManager::Instance()->FightIndex() < _shops) GoodPlayer::Trade();
    }

    const int _shops;
};

}  // namespace

PlayerSkill SkillAfter(int defeats, PlayerSkill skill) {
    const PlayerSkill learned = defeats < 4   ? PlayerSkill::careless
                                : defeats < 7 ? PlayerSkill::plain
                                              : PlayerSkill::good;
    return std::max(skill, learned);
}

std::unique_ptr<Player> Player::Create(PlayerSkill skill, Hand& hand, int seed) {
    switch (skill) {
        case PlayerSkill::idle:
            return std::make_unique<IdlePlayer>(hand, seed);
        case PlayerSkill::hasty:
            return std::make_unique<HastyPlayer>(hand, seed, 1);
        case PlayerSkill::lazy:
            return std::make_unique<HastyPlayer>(hand, seed, 3);
        case PlayerSkill::careless:
            return std::make_unique<CarelessPlayer>(hand, seed);
        case PlayerSkill::plain:
            return std::make_unique<PlainPlayer>(hand, seed);
        case PlayerSkill::good:
            return std::make_unique<GoodPlayer>(hand, seed);
    }
    throw Error("There is no such skill.");
}

}  // namespace ombrik
