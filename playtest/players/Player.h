#pragma once

#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "platform/core/Ref.h"
#include "platform/data/Enumeration.h"
#include "platform/data/Random.h"
#include "playtest/lessons/Pupil.h"
#include "playtest/players/Hand.h"

namespace ombrik {

class CoinBlockerController;
class GearController;
class GearGridController;
class GearPeg;
class IPerk;
class PurchaseShopController;

// `idle` buys nothing, and loses. `hasty` and `lazy` shop like `good` before the first fight or the first three
// fights, and then only press "Fight".
DESCRIBED_ENUM(PlayerSkill, idle, hasty, lazy, careless, plain, good)

// After some defeats in a level even careless players think about chains, and later everybody rebuilds his board.
PlayerSkill SkillAfter(int defeats, PlayerSkill skill);

// Plays the game by what can be seen, with a Hand. Derived classes decide how the board is built. Whenever a lesson
// shows something, the player follows it.
class Player {
public:
    static std::unique_ptr<Player> Create(PlayerSkill skill, Hand& hand, int seed);
    Player(Hand& hand, int seed) : _random(static_cast<std::uint64_t>(seed)), _hand(hand), _pupil(hand) {}
    virtual ~Player() = default;

    // Begins a run if none has begun, plays it, and returns in the lobby.
    void PlayRun();
    std::string Boss;          // the boss to fight; empty for none
    bool ClimbsTower = false;  // plays the tower; without it and a boss, the campaign
    std::string Favourite;  // perks whose names begin like this are taken before all others; empty for none
    std::function<void()> RunBegins;  // called when the run begins; may be empty
    // Called when the player gets something that only runs and the lobby offer, such as a perk; may be empty.
    std::function<void(const char* thing)> Takes;
    static constexpr const char *Perk = "perk of the tower", *OfferDay = "day of an offer";
    // Answers everything that the lobby presents, until a run can begin.
    void ComeHome();
    void Settle();  // the same, until the lobby presents nothing more; does nothing outside of it
    void GoHome();  // from any page of the lobby to its home page
    static bool IsAtHome();
    static bool IsInLobby();             // on any of its pages
    static Ref<SceneObject> TopPopup();  // the topmost popup that needs an answer; null if there is none
    Pupil& WhileLearning() { return _pupil; }

    using Gear = Ref<GearController>;
    static std::vector<Gear> Affordable();  // offers that the player can pay, from left to right

protected:
    virtual double SecondsToThink() const = 0;
    virtual int EnemiesForASpell() const { return 1; }
    virtual void Trade() = 0;
    // The index of the perk to take, of those that the tower offers.
    virtual std::size_t ChoosePerk(const std::vector<std::shared_ptr<IPerk>>& perks) const { return 0; }

    // What the player sees.
    static GearGridController& Board();
    static PurchaseShopController& Shop();
    static int Coins();
    static std::vector<Ref<GearPeg>> FreePegs();

    // What the player does.
    void PutOn(const Gear& gear, const GearPeg& peg) const;
    void MergeInto(const Gear& gear, const Gear& target) const;
    void Sell(const Gear& gear) const;
    void Reroll() const;
    void Pay(const CoinBlockerController& barrier) const;

    Random _random;

private:
    void BeginRun() const;
    void TurnTowardsHome() const;
    void WaitForStart() const;
    void ThrowWhatWaits() const;
    void VisitShop();
    void TakeABreak();
    void Answer(const SceneObject& popup);

    Hand& _hand;
    Pupil _pupil;
    // number of answers to each popup, since some popups open each other again and again
    std::map<int, int> _answers;
};

}  // namespace ombrik
