#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "common/utility/MiscUtility.h"
#include "items/prices/TransactionSO.h"
#include "platform/core/Ref.h"
#include "platform/data/Random.h"
#include "platform/system/MainThread.h"
#include "tools/shoppers/LifeClock.h"
#include "trials/Lives.h"
#include "trials/Possessions.h"

namespace ombrik {

class PurchaseButton;
class SceneObject;
class Shopper;

// A kind of purchase, or another action that changes what the player owns.
using Errand = void (*)(Shopper& shopper);

// A player who does one errand after another in a running game. After each he reports what he owns.
class Shopper {
public:
    Shopper(Random random, LifeReport report, LifeClock& clock);
    void Live();
    static void OpenEverything();  // that can be bought or claimed
    void DoAny(const std::vector<Errand>& errands);
    void Tell(const char* word) const;  // what he owns
    // What counts as owned.
    std::string (*Possessions)() = PossessionsNow;

    // Called by errands before they change anything. Earlier changes belong to the previous errand.
    void Begin(const std::string& purchase) { _report.Write("begins", purchase); }
    int Below(int limit) { return _random.Below(limit); }
    template <class T>
    T Any(const std::vector<T>& all) {
        return MiscUtility::GetRandom(all, _random);
    }
    static void Press(PurchaseButton& button);
    void Press(std::shared_ptr<ITransaction> price, std::function<void()> give);
    void Press(const Ref<TransactionSO>& offer);
    // Orders goods from the store by `press`. The store may answer at once, late, twice or never. From then
    // on it owes the goods, see Possessions.h.
    void Order(const std::string& goods, const std::function<void()>& press);
    void Order(const LifeReport& purse, const std::string& goods, const std::function<void()>& press);
    void Order(const std::string& product, std::shared_ptr<ITransaction> price);
    void Order(const Ref<TransactionSO>& offer);
    static void Watch(const std::function<void()>& press);  // `press` starts a video
    static void Wait(int frames);
    // Called before each frame: waits for what other threads do.
    static inline std::function<void()> BeforeFrame = [] {
        MainThread::WaitForPending(std::chrono::milliseconds(1));
    };
    static bool WaitFor(const std::function<bool()>& isSo);  // waits for ten seconds at most
    void TellTime(TimeSpan ahead = {}) const;
    // Called after a developer's tool was used: everything that was taken can be taken again.
    void ForgetWaits() { TellTime(TimeSpan::FromDays(400)); }
    const LifeReport& Report() const { return _report; }
    const LifeClock& Clock() const { return _clock; }
    Ref<SceneObject> ButtonOwner() const;

private:
    void Act();
    void PassTime();

    Random _random;
    const LifeReport _report;
    LifeClock& _clock;
    const Ref<PurchaseButton> _button;
};

extern const std::vector<Errand> GearErrands, ProgressErrands, ShopErrands, StoreErrands, ChainErrands;
extern const std::vector<Errand> PackageErrands;  // with the purse of the package for live offers
extern const std::vector<Errand> TimeErrands;     // after which everything can be taken again
void WinLevel(Shopper& shopper);                  // the next one of the campaign, without a fight
void Climb(Shopper& shopper);                     // changes what the tower's pass gives once it is delivered
void CheckAbilities();                            // raises an Error if an ability is in a wrong place

}  // namespace ombrik
