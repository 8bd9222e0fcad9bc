#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "common/utility/MiscUtility.h"
#include "items/prices/TransactionSO.h"
#include "platform/core/Ref.h"
#include "platform/data/Random.h"
#include "tools/Lives.h"
#include "tools/shoppers/LifeClock.h"

namespace ombrik {

class PurchaseButton;
class SceneObject;

// A player who goes from one errand to the next, in a game that has started. After each he tells what he owns.
class Shopper {
public:
    Shopper(Random random, LifeReport report, LifeClock& clock);
    void Live();

    // For errands. What changes before the first `Begin` belongs to the errand before.
    void Begin(const std::string& purchase) { _report.Write("begins", purchase); }
    int Below(int limit) { return _random.Below(limit); }
    template <class T>
    T Any(const std::vector<T>& all) {
        return MiscUtility::GetRandom(all, _random);
    }
    static void Press(PurchaseButton& button);
    void Press(std::shared_ptr<ITransaction> price, std::function<void()> give);
    void Press(const Ref<TransactionSO>& offer);
    // `press` asks the store, which answers as it likes: at once, late, twice, never. Then it owes the goods, see Possessions.h.
    void Order(const std::string& goods, const std::function<void()>& press);
    void Order(const LifeReport& purse, const std::string& goods, const std::function<void()>& press);
    void Order(const std::string& product, std::shared_ptr<ITransaction> price);
    void Order(const Ref<TransactionSO>& offer);
    static void Watch(const std::function<void()>& press);  // the video that begins then
    static void Wait(int frames);
    static bool WaitFor(const std::function<bool()>& isSo);  // ten seconds at most
    void TellTime(TimeSpan ahead = {});
    // After a developer's trick: whatever was taken can be taken again.
    void ForgetWaits() { TellTime(TimeSpan::FromDays(400)); }
    const LifeReport& Report() const { return _report; }
    const LifeClock& Clock() const { return _clock; }
    Ref<SceneObject> ButtonOwner() const;

private:
    void Act();
    void PassTime();
    void Tell(const char* word);

    Random _random;
    const LifeReport _report;
    LifeClock& _clock;
    const Ref<PurchaseButton> _button;
};

// One sort of purchase, or of something else that changes what a player owns.
using Errand = void (*)(Shopper& shopper);
extern const std::vector<Errand> gearErrands, progressErrands, shopErrands, storeErrands, liveErrands;
void CheckAbilities();  // raises an Error when one isn't where it can be

}  // namespace ombrik
