#pragma once

#include <memory>

#include "persistence/records/LocalSaves.h"

namespace ombrik {

class IMode;

// A run that the end of the app has interrupted, and that goes on: it gives the game back all that a RunRecorder wrote down.
class InterruptedRun : public std::enable_shared_from_this<InterruptedRun> {
public:
    static bool IsOwn(const ResumeRunSave& run);  // and not another account's
    // Whether that run can go on by the rules of that mode. It can't if the player has come further meanwhile, or if
    // another version has left it.
    static bool Fits(const ResumeRunSave& run, const IMode& mode);
    // The next run that begins is the one that was interrupted last.
    static void Choose();
    static std::shared_ptr<InterruptedRun> TakeUp();  // null for a new run

    explicit InterruptedRun(ResumeRunSave run) : _run(std::move(run)) {}
    const ResumeRunSave& Record() const { return _run; }

    // The steps in which it comes back, in this order. Before its waves are made:
    void RestoreFights() const;
    // Once its first phase has begun:
    void RestoreState();
    // When it is back in the shop in which it was left, and all have heard of that:
    void EnterShop();

private:
    void RestoreBoard() const;
    void RestoreWear() const;

    const ResumeRunSave _run;
    bool _hasState = false;
};

}  // namespace ombrik
