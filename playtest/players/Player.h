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

// One who is idle buys nothing, and loses. Two shop like a good player and then only press "Fight": one who is hasty before the
// first fight, one who is lazy before the first three.
DESCRIBED_ENUM(PlayerSkill, idle, hasty, lazy, careless, plain, good)

// Somebody who plays. He knows what is to be seen, and his hand does the rest. How he builds his board is his skill. While a
// lesson shows him something, he follows it.
class Player {
public:
    static std::unique_ptr<Player> Create(PlayerSkill skill, Hand& hand, int seed);
    Player(Hand& hand, int seed) : _random(static_cast<std::uint64_t>(seed)), _hand(hand), _pupil(hand) {}
    virtual ~Player() = default;

    // Starts a run unless one has begun, plays it, and returns in the lobby.
    void PlayRun();
    std::string Boss;                 // whom he fights
    bool ClimbsTower = false;         // without either he plays the campaign
    std::function<void()> RunBegins;  // may be empty
    // Hears of what only comes to him on his way; may be empty.
    std::function<void(const char* thing)> Takes;
    static constexpr const char *Perk = "perk of the tower", *OfferDay = "day of an offer";
    // Takes what the lobby presents until it lets him play.
    void ComeHome();
    // One step from another page of the lobby to the one from which he plays.
    void GoHome() const;
    static bool IsAtHome();
    static Ref<SceneObject> TopPopup();  // that wants an answer; null when there is none
    Pupil& WhileLearning() { return _pupil; }

    using Gear = Ref<GearController>;
    static std::vector<Gear> Affordable();  // the offers that he has the coins for, from the left

protected:
    virtual double SecondsToThink() const = 0;
    virtual void Trade() = 0;
    // Which of the perks that the tower deals he takes.
    virtual std::size_t ChoosePerk(const std::vector<std::shared_ptr<IPerk>>& perks) const { return 0; }

    // What he sees.
    static GearGridController& Board();
    static PurchaseShopController& Shop();
    static int Coins();
    static std::vector<Ref<GearPeg>> FreePegs();

    // What he does.
    void PutOn(const Gear& gear, const GearPeg& peg) const;
    void MergeInto(const Gear& gear, const Gear& target) const;
    void Sell(const Gear& gear) const;
    void Reroll() const;
    void Pay(const CoinBlockerController& barrier) const;

    Random _random;

private:
    void BeginRun() const;
    void VisitShop();
    void TakeABreak();
    void Answer(const SceneObject& popup);

    Hand& _hand;
    Pupil _pupil;
    std::map<int, int> _answers;  // to each popup: some lead to another one and come back
};

}  // namespace ombrik
