/*
 * Holds the scene objects that show a chapter, and the positions needed to shift its backdrop and
 * bring it back. Setup has to run before the backdrop or its offset can match a chapter, while the
 * music methods look the chapter up anew at each call.
 */
#pragma once

#include "common/utility/Singleton.h"
#include "platform/data/Geometry.h"

namespace ombrik {

class Camera;
class ChapterSettings;
class EnvironmentThemeView;
class IMode;
class SpriteRenderer;
enum class GameState;

// Gives the battlefield the look of the present chapter.
class ChapterSetupController : public Singleton<ChapterSetupController> {
    DESCRIBED_CLASS(ChapterSetupController, Singleton<ChapterSetupController>)

public:
    void Setup(const IMode& mode);
    void EnterShopMusic();
    void EnterFightMusic();
    void SetEnableEnvironment(bool isEnabled);
    Ref<SceneObject> EnvironmentThemeContainer() const { return environmentThemeContainer; }
    // The chapter of the present mode; null if it has none.
    static Ref<ChapterSettings> GetCurrentChapterSettings();

    void OnCreated() override;
    void OnFirstFrame() override;

private:
    void SetupEnvironment(const ChapterSettings& chapter);
    void StateChanged(GameState state);

    Ref<SceneObject> environmentThemeContainer;
    Ref<SpriteRenderer> slopeSpriteRenderer;
    Ref<Camera> scene2dCam;
    // The backdrop that Setup replaces, and a child of the container once Setup has made it.
    Ref<EnvironmentThemeView> _environmentTheme;
    Vec3 _originalEnvironmentPosition;
    // From the chapter last passed to Setup, even if that chapter has no theme of its own.
    Vec3 _heroBuildingEnvironmentOffset;
};

}  // namespace ombrik
