#pragma once

#include <string>

#include "common/names/TutorialId.h"
#include "platform/scene/Component.h"

namespace ombrik {

// Guides new players. There are no lessons yet: each counts as completed, and a first deck is filled for the player.
class TutorialSystem : public Component {
    DESCRIBED_CLASS(TutorialSystem, Component)

public:
    static Ref<TutorialSystem> Instance();
    bool IsInitialized() const { return true; }
    void StartTutorials() { SetEnabled(true); }             // the account may be another one by now
    static std::string FunnelName() { return "tutorial"; }  // of the steps that analytics measure

    void OnCreated() override;
    void Update() override;
};

namespace TutorialHelpers {
// All of the group to which that one belongs.
inline bool AreTutorialsCompleted(TutorialId id) { return true; }
inline bool IsTutorialCompleted(TutorialId id) { return true; }
inline bool IsInTutorial(TutorialId id) { return false; }
// What every player has to learn first. Until then no badges distract them.
bool AreMainTutorialsCompleted();
}  // namespace TutorialHelpers

}  // namespace ombrik
