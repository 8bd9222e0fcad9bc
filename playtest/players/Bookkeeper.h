#pragma once

#include <set>
#include <string>

#include "platform/data/Random.h"
#include "trials/Lives.h"

namespace ombrik {

class DataManager;

// Reports to a Ledger what the player owns: at the start, and after each frame in which that has changed.
class Bookkeeper {
public:
    // Sometimes saves everything, and reports that: after a kill the ledger accepts only newer states.
    Bookkeeper(const LifeReport& report, Random& random);

    void Watch();  // call it after each frame
    // Call it before a new day begins early: what was taken for the old one can be taken again.
    static void ForgetWaits();
    // Both end the game as if it were killed, after reporting what the disk may have.
    static void KillSoon();                   // at the end of this frame
    [[noreturn]] static void KillAtAWrite();  // in the middle of writing, on any thread

private:
    static bool CanTell();
    void Tell(const char* word, const std::string& owned);
    void ListenToSaves();
    void TellPurchases();

    const LifeReport& _report;
    Random& _random;
    std::string _owned;
    std::set<std::string> _purchases;           // the transactions of purchases that were reported already
    std::shared_ptr<DataManager> _listeningTo;  // changes when the records are reloaded
    int _saves = 0, _seenSaves = 0, _seenChests = 0;
};

}  // namespace ombrik
