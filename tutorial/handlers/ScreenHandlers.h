#pragma once

#include "platform/core/Event.h"
#include "tutorial/ITutorialHandler.h"

namespace ombrik {

class ScreenSystem;
class Type;

// Base of handlers that wait for two conditions: there is something to show, and the screen for it is open.
class AScreenHandler : public ATutorialHandler {
    DESCRIBED_CLASS(AScreenHandler, ATutorialHandler)

public:
    void Dispose() override;

protected:
    // Launches the lesson at once if both are true. If `screens` is null, later changes of the screen are ignored.
    void Follow(const Type& screen, bool isOpen, const Ref<ScreenSystem>& screens, bool hasMore);
    void OnMore();  // call it when there is something to show, even during a run
    bool HasMore() const { return _hasMore; }

    ScopedConnection _more;  // calls OnMore

private:
    void Launch();

    bool _hasMore = false, _isScreenOpen = false;
    ScopedConnection _opened, _closed;
};

// Begins on the lobby's home page, when the reward of a quest can be claimed.
class QuestHandler : public AScreenHandler {
    DESCRIBED_CLASS(QuestHandler, AScreenHandler)

public:
    void Initialize(Callback launch, Callback cancel, Callback dispose) override;
};

// Begins on the deck's page, when the player owns a dummy.
class TrainingDummyHandler : public AScreenHandler {
    DESCRIBED_CLASS(TrainingDummyHandler, AScreenHandler)

public:
    void Initialize(Callback launch, Callback cancel, Callback dispose) override;
};

}  // namespace ombrik
