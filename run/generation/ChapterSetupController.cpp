/*
 * Gives the battlefield the backdrop and music of a chapter. Setup starts the main music,
 * remembers the chapter's offset and replaces the backdrop; the shop and fight methods later pick
 * the track of the present fight, each with its own volume. Those two ask the current mode for the
 * chapter instead of using the one from Setup. Changes of the game state move the backdrop's
 * container between its original place and the shifted one.
 */
#include "run/generation/ChapterSetupController.h"

#include "battlefield/stage/GameStateManager.h"
#include "battlefield/stage/GameplayMusicController.h"
#include "common/config/ABTestingHeroBuildingConfig.h"
#include "framework/RemoteConfigService.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/data/Describe.h"
#include "platform/draw/Camera.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/sound/AudioClip.h"
#include "platform/sound/AudioMixer.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/generation/ChapterSettings.h"
#include "run/generation/EnvironmentThemeView.h"
#include "run/generation/FightDetail.h"
#include "run/rules/GameplayService.h"
#include "sdk_bridge/AdsManager.h"
#include "sdk_bridge/GrindleHelper.h"

namespace ombrik {

namespace {

// The boss track needs a progress manager, a present fight with a boss, and a chapter that has
// such a track. If one of these is lacking, the usual fight music plays.
Ref<AudioClip> MusicOfFight(const ChapterSettings& chapter) {
    const auto progress = GameProgressManager::Instance();
    const auto fight = progress ? progress->CurrentFight() : nullptr;
    return fight && fight->HasBoss() && chapter.BossMusic ? chapter.BossMusic : chapter.FightMusic;
}

}  // namespace

DESCRIBE(ChapterSetupController, (environmentThemeContainer, Optional), (slopeSpriteRenderer, Optional),
         (_environmentTheme, Optional), (scene2dCam, Optional))

void ChapterSetupController::OnCreated() {
    Singleton::OnCreated();
    // Taken before StateChanged can move the container, as each later position is derived from it.
    if (environmentThemeContainer) _originalEnvironmentPosition = environmentThemeContainer->LocalPosition();
}

void ChapterSetupController::OnFirstFrame() {
    // Music may be absent, and then these three events stay unconnected. The game state manager
    // below has to exist by the first frame.
    if (const auto music = GameplayMusicController::Instance()) {
        AdsManager::Interstitial().OnClosed.Add(&*music, &GameplayMusicController::EnsurePlaying);
        GrindleHelper::OnRewardedVideoCompleted().Add(&*music, &GameplayMusicController::EnsurePlaying);
        AudioMixer::OutputChanged().Add(&*music, &GameplayMusicController::EnsurePlaying);
    }
    GameStateManager::Instance()->OnStateChanged.Add(this, &ChapterSetupController::StateChanged);
}

void ChapterSetupController::Setup(const IMode& mode) {
    const auto chapter = mode.GetChapterSettings();
    // Only stored here: the container moves at the next change of state, so Setup has to come
    // before the change that leaves the lobby.
    _heroBuildingEnvironmentOffset = chapter->HeroBuildingEnvironmentOffset;
    GameplayMusicController::Instance()->PlayMusic(chapter->MainMusic, 1);
    SetupEnvironment(*chapter);
}

void ChapterSetupController::SetupEnvironment(const ChapterSettings& chapter) {
    // Leaves before the slope is touched, so a chapter without a theme keeps the slope of the
    // chapter before along with its backdrop.
    if (!chapter.EnvironmentTheme || !environmentThemeContainer) return;
    if (chapter.SlopeSprite && slopeSpriteRenderer) slopeSpriteRenderer->SetSprite(chapter.SlopeSprite);
    if (_environmentTheme) DestroyNow(_environmentTheme->Owner());  // a run may begin in this frame
    _environmentTheme = Instantiate(chapter.EnvironmentTheme, environmentThemeContainer);
    _environmentTheme->SetCamera(scene2dCam);
}

void ChapterSetupController::EnterShopMusic() {
    const auto chapter = GetCurrentChapterSettings();
    GameplayMusicController::Instance()->PlayMusic(MusicOfFight(*chapter), chapter->FightMusicShopVolume);
}

void ChapterSetupController::EnterFightMusic() {
    const auto chapter = GetCurrentChapterSettings();
    GameplayMusicController::Instance()->PlayMusic(MusicOfFight(*chapter), chapter->FightMusicCombatVolume);
}

void ChapterSetupController::SetEnableEnvironment(bool isEnabled) {
    // Applies to the present backdrop only; the choice isn't remembered for one that
    // SetupEnvironment makes later.
    if (_environmentTheme) _environmentTheme->Owner()->SetActive(isEnabled);
}

Ref<ChapterSettings> ChapterSetupController::GetCurrentChapterSettings() {
    return CurrentMode()->GetChapterSettings();
}

void ChapterSetupController::StateChanged(GameState state) {
    if (!GetRemoteConfiguration<ABTestingHeroBuildingConfig>()->Enable || !environmentThemeContainer) return;
    // Computed from the original position each time, so repeated changes don't add up. With an
    // original x of 2 and an offset of 3, x is 5 in every state outside the lobby and 2 again
    // inside it.
    environmentThemeContainer->SetLocalPosition(
        _originalEnvironmentPosition +
        (GameStateManager::IsLobby(state) ? Vec3() : _heroBuildingEnvironmentOffset));
}

}  // namespace ombrik
