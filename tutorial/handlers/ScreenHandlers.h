#pragma once

#include <memory>
#include <vector>

#include "platform/core/Event.h"
#include "tutorial/ITutorialHandler.h"

namespace ombrik {

class Gear;
class Screen;
class ScreenSystem;
class Type;

// Base of those that wait for two things: something to show, and the screen that shows it.
class AScreenHandler : public ATutorialHandler {
    DESCRIBED_CLASS(AScreenHandler, ATutorialHandler)

public:
    void Dispose() override;

protected:
    // Launches at once when both are there. `screens` may be null, then only what is there now counts.
    void Follow(const Type& screen, bool isOpen, const Ref<ScreenSystem>& screens, bool hasMore);
    void OnMore();  // there is something to show now, outside a run too
    bool HasMore() const { return _hasMore; }

    ScopedConnection _more;  // what tells of it

private:
    void Launch();

    bool _hasMore = false, _isScreenOpen = false;
    ScopedConnection _opened, _closed;
};

// A quest's reward waits, and the player is at home.
class QuestHandler : public AScreenHandler {
    DESCRIBED_CLASS(QuestHandler, AScreenHandler)

public:
    void Initialize(Callback launch, Callback cancel, Callback dispose) override;
};

// The player has a dummy, and looks at the deck.
class TrainingDummyHandler : public AScreenHandler {
    DESCRIBED_CLASS(TrainingDummyHandler, AScreenHandler)

public:
    void Initialize(Callback launch, Callback cancel, Callback dispose) override;
};

}  // namespace ombrik
