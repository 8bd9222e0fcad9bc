/*
 * Tries out the tutorial's overlays by hand. The page keeps no flags of its own: each toggling
 * handler asks the shared TutorialUISystem, or the place of the cards in the scene, what is
 * visible now and does the opposite. Whatever is still up when the page is disabled gets released.
 * PlaySpareSteps is the exception: it hands over to a Task that leaves the gallery and starts
 * lessons in the main scene.
 */
#include <algorithm>
#include <string>

#include "common/names/ItemNames.h"
#include "framework/SceneLoaderService.h"
#include "framework/screens/Screen.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "platform/draw/Display.h"
#include "platform/scene/SceneObject.h"
#include "start/OmbrikContext.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/TutorialSystemSO.h"
#include "tutorial/pointing/TutorialInstructionText.h"
#include "tutorial/pointing/TutorialLetterboxView.h"
#include "tutorial/pointing/TutorialUISystem.h"
#include "tutorial/pointing/TutorialWorldFinger.h"

namespace ombrik {

namespace {

TutorialUISystem& Lessons() { return *TutorialUISystem::Instance(); }

// A Task, since the page is unloaded with the gallery.
Task<> PlayInLobby(std::string lessons) {
    const auto params = GetData<GameParams>();
    // Raises the value to at least 3 and never lowers it: 1 becomes 3, and 5 stays 5.
    params->AnalyticsTracking = std::max(params->AnalyticsTracking, 3);
    GetData<GameVariables>()->FirstTutorial = true;
    params->Save();
    const auto loader = GetSceneLoaderService();
    co_await loader->UnloadSceneAsync("GalleryHall", nullptr, nullptr, nullptr);
    OmbrikContext::SetMainScene("MainScene");
    co_await loader->LoadSceneAsync("MainScene", LoadSceneMode::Additive, nullptr, nullptr, nullptr, true);
    // Runs after the awaited load, so that the tutorial system is looked up with the main scene in
    // place.
    TutorialSystem::Instance()->Initialize(Assets::Load<TutorialSystemSO>(lessons));
}

}  // namespace

// The gallery's page of everything that lessons show over the screen. Each button shows something, and hides it again.
class LessonsPage : public Screen {
    DESCRIBED_CLASS(LessonsPage, Screen)

public:
    // Points the finger at the button that was pressed.
    void Point(const std::string& finger) {
        // The name does two jobs: it has to be the name of a FingerType, and the pressed button
        // below the page carries the same name.
        const auto type = *EnumFromName<FingerType>(finger);
        if (Lessons().GetFinger(type)->IsActive()) return Lessons().HideFinger();
        Lessons().ShowFinger({.Type = type, .IsAttached = true}, Owner()->FindBelow(finger));
    }

    void Drag() {
        const auto finger = Lessons().WorldFinger();
        if (finger->IsShown()) return finger->Hide();
        // The sweep scales with the screen: at 720 x 1280 it goes from (180, 384) to (540, 512).
        const Vec2 screen = Display::Size();
        finger->Sweep({screen.X * 0.25f, screen.Y * 0.3f}, {screen.X * 0.75f, screen.Y * 0.4f});
    }

    void HighlightCards() {
        // The place of the cards is the state of this toggle: while they are highlighted they
        // aren't below the page.
        if (_cards->IsBelow(*Owner()))
            Lessons().Highlight({_cards});
        else
            Lessons().HideHighlight(true, true);
    }

    void Speak(const std::string& side) {
        const auto box = Lessons().Dialog();
        if (box->Owner()->IsActive()) return box->Close();
        Lessons().Say(ItemNames::GearCaveman, "Put a spinner beside me, and I throw more friends!",
                      {.Side = *EnumFromName<DialogSide>(side), .HeightPercentage = 0.35f});
    }

    void Instruct() {
        const auto text = Lessons().Instruction();
        if (text->IsShown())
            text->Hide();
        else
            text->Show("Fill the board with <color=gold>7 gears</color>");
    }

    void PlayFilm() {
        const auto bars = Lessons().Letterbox();
        bars->SetVisible(!bars->IsVisible(), 0.12f, 0.4f);
    }

    // Leaves for the lobby.
    void PlaySpareSteps() { PlayInLobby("gallery/SpareLessons").Forget(); }

    void OnDisabled() override {
        // The system can be gone before the page, and Lessons() dereferences the instance.
        if (TutorialUISystem::Instance()) Lessons().Release();
    }

private:
    Ref<SceneObject> _cards;
};
DESCRIBE(LessonsPage, _cards, Point, Drag, HighlightCards, Speak, Instruct, PlayFilm, PlaySpareSteps)

}  // namespace ombrik
