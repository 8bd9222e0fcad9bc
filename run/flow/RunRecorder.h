#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <utility>

#include "persistence/records/LocalSaves.h"
#include "platform/core/Event.h"

namespace ombrik {

class IMode;
enum class GameplayMode;
class PurchaseShopController;

// Writes the present run down, so that it can go on after the app was closed or killed; an InterruptedRun takes it up.
//
// The record is renewed whenever saved records are written, and when something has changed in a shop. So what the player has
// paid reaches the disk together with what he got for it. During a fight the state in which it began counts, but for cages
// that were opened and perks that were dealt for gems since.
class RunRecorder : public std::enable_shared_from_this<RunRecorder> {
public:
    // The one of the present run; null if there is none, or if it isn't kept, as a new player's first one.
    static std::shared_ptr<RunRecorder> Current();
    // For a run that was just paid: if the app ends before its first shop, it begins without being paid again.
    static void Announce(GameplayMode mode, const std::string& mission, int progressionLevel, int fights,
                         int tickets);
    // Whoever is asked later whether the run goes on has nothing to answer any more.
    static void Forget();
    // The same for a run that can't be played, through no fault of the player's. Returns how many tickets came back.
    static int GiveBack();
    // Undoes that for a run that goes on after all.
    static void TakeAgain(const ResumeRunSave& run);
    // Whether the player's wallet has paid for that run. Another device's may have taken the place of the one that has.
    static bool IsPaid(const ResumeRunSave& run);

    RunRecorder(std::shared_ptr<IMode> mode, Ref<PurchaseShopController> shop,
                Ref<PurchaseShopController> premiumShop);
    ~RunRecorder();

    // Call it before the run begins. `before` is the record of a run that goes on, or null.
    void Begin(const ResumeRunSave* before);
    void Update();     // in each frame
    void RecordNow();  // also while a shop is just opening, as after a revive
    // The run is won, lost or left: there is nothing to go on with, unless a revive calls RecordNow.
    void End();

    // For chests that enemies leave behind. Until it is opened each is owed, whatever becomes of the app.
    void AddChest() { ++_chests; }
    void OpenChest();

    // Perks that were dealt for gems are offered again if the fight begins anew.
    void KeepPaidPerks() const;
    bool TakePaidPerks() { return std::exchange(_arePerksPaid, false); }

private:
    void Record();
    bool CanRecord() const;
    void KeepCagesOpen() const;
    ResumeRunSave Capture() const;
    void CaptureBoard(ResumeRunSave& run) const;
    void CaptureShop(ResumeRunSave& run) const;
    void BeginFight();

    const std::shared_ptr<IMode> _mode;
    const Ref<PurchaseShopController> _shop, _premiumShop;
    std::string _written;  // the text of the latest record
    bool _isOver = false;
    bool _isHeld = false;  // stays as it is: in a fight, and until a run that goes on is back in its shop
    int _repeatedFight = -1;
    int _seed = -1;  // of the latest fight
    int _tickets = 0;
    std::string _receipt;
    int _chests = 0;
    bool _hasPaid = false;
    bool _arePerksPaid = false;
    ScopedConnection _fightBegins, _premiumFightBegins, _fightEnds, _state;
};

}  // namespace ombrik
