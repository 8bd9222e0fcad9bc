#pragma once

#include <set>
#include <string>

#include "platform/data/Random.h"
#include "tools/Lives.h"

namespace ombrik {

class DataManager;

// Tells a Ledger what the player owns, from the start of his game on, at the end of each frame in which that has changed.
class Bookkeeper {
public:
    // Between two flushes of the records the game may be killed. Now and then one is asked for, and told.
    Bookkeeper(const LifeReport& report, Random& random);

    void Watch();  // after each frame
    // Both end the game like a kill does, once the ledger knows what the disk may have.
    static void KillSoon();                   // at the end of a frame
    [[noreturn]] static void KillAtAWrite();  // in the middle of it, on any thread

private:
    static bool CanTell();
    void Tell(const char* word, const std::string& owned);
    void ListenToSaves();
    void TellPurchases();

    const LifeReport& _report;
    Random& _random;
    std::string _owned;
    std::set<std::string> _purchases;           // that the store has taken money for
    std::shared_ptr<DataManager> _listeningTo;  // until the records are loaded anew
    int _saves = 0, _seenSaves = 0;
};

}  // namespace ombrik
