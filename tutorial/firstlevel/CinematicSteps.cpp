/*
 * Stages two scenes of the first level that take the board out of the player's hands: an opening
 * dialogue that ends by closing the shop, and a robbery between waves. The first step leaves the
 * touch blocker on, selling locked and any letterbox in place; the second takes these over and
 * lifts them in its clean-up or at the level's end. The robbery claims the wave gate, waits until
 * it holds, and plays from the cinematic config. A list of beats, each naming a cell, drives the
 * attack, and a beat looks its target up again when it strikes.
 */
#include <algorithm>

#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/units/Puppet.h"
#include "board/gear/GearController.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/grid/GearSpinnerController.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/core/AtEnd.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/motion/Animator.h"
#include "platform/motion/Particles.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"
#include "run/flow/StructureSpawnWaveHook.h"
#include "run/generation/FtueLevelSetupSO.h"
#include "run/generation/FtueLevelSetupService.h"
#include "run/shop/PurchaseShopController.h"
#include "tutorial/FtueCinematicConfigSO.h"
#include "tutorial/FunnelWrapper.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/firstlevel/LessonAids.h"
#include "tutorial/firstlevel/LessonShop.h"
#include "tutorial/firstlevel/TutorialBoardLock.h"
#include "tutorial/pointing/TutorialLetterboxView.h"

namespace ombrik::FTUE {

namespace {

// Callers await the tween, so what follows starts once the bars have stopped. Both directions use
// the same size and duration.
Tween SlideLetterbox(const Ref<TutorialSystem>& system, const FtueCinematicConfigSO& config, bool isVisible) {
    return system->UI()->Letterbox()->SetVisible(isVisible, config.LetterboxBarFraction,
                                                 config.LetterboxSlideSeconds);
}

}  // namespace

// The first shop of the redesigned level: a few words, and the first wave comes by itself. The player can't
// touch anything until the next step gives the screen back.
class IntroDialogueGateStep : public ATutorialStep {
    DESCRIBED_CLASS(IntroDialogueGateStep, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem> system) override {
        // A player who was reset to the first level is still in the lobby.
        co_await wait::Until([] {
            const GameState state = GamePhase::Current();
            return state != GameState::Pregame && state != GameState::PregameLoading;
        });
        // This comes after the wait, as the blocker would otherwise cover the lobby the player
        // still has to leave.
        system->UI()->ToggleInteractionBlocker(true);
        co_await wait::Until([] {
            return GearGridController::Instance()->DidInitialize() &&
                   PurchaseShopController::IsStoreFullyOpen();
        });
        const auto shop = PurchaseShopController::OpenShop();
        shop->SetOffersVisible(false);
        shop->SetFightButtonVisible(false);
        // Selling is still locked when Execute ends. GearLossCinematicStep unlocks it at the
        // level's end.
        LessonShop::LockSelling(true);
        _board.LockAll();
        co_await TutorialConfirmDialogue::ShowAndWaitForConfirm(system, _character, _localizationKey,
                                                                _buttonLocKey);
        FunnelWrapper::TrackFunnel(OnboardFunnel::NAME, OnboardFunnel::DIALOG_1);
        const auto config = _setup ? _setup->Cinematic : nullptr;
        // A missing config is logged as an error, while a config with UseLetterbox off is a valid
        // choice. In both cases the shop still closes.
        if (!config)
            Log::Error(
                "IntroDialogueGateStep: no cinematic on the setup asset, the opening wave will play without "
                "the letterbox.");
        else if (config->UseLetterbox)
            co_await SlideLetterbox(system, *config, true);
        // The shop closes only after the bars have slid in. The board is released here, but the
        // blocker stays on.
        shop->Close(true);
        _board.ReleaseAll();
    }
    void CleanUp(TutorialSystem&) override {
        _board.ReleaseAll();
        LessonShop::Restore();
    }

private:
    std::string _localizationKey;
    Ref<FtueLevelSetupSO> _setup;
    ItemNames _character = ItemNames::GearCaveman;
    std::string _buttonLocKey = "l_confirm";
    TutorialBoardLock _board;
};
DESCRIBE(IntroDialogueGateStep, _localizationKey, _setup, _character, _buttonLocKey)

// Between two waves a destroyer comes and robs the player of gears, and of whole rows of the board.
class GearLossCinematicStep : public ATutorialStep {
    DESCRIBED_CLASS(GearLossCinematicStep, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem> system) override;
    void CleanUp(TutorialSystem& system) override;

private:
    using Beat = FtueCinematicConfigSO::Beat;
    // Blocking and unblocking grid input must name the same token. Execute blocks with it; the
    // state handler and CleanUp unblock.
    static constexpr const char* TOKEN = "GearLossCinematicStep";
    static constexpr AnimatorId ATTACK_HASH = "Attack";

    Routine Play(Ref<TutorialSystem> system);
    Routine PlayBeatByBeat(std::vector<Beat> beats);
    Routine PlaySingleAttack(std::vector<Beat> beats);
    Routine WindUp(std::function<void()> showMarkers);
    Routine ShrinkBoard(Ref<TutorialSystem> system);

    void SpawnDestroyer();
    Routine Walk(Vec3 to, float seconds, Easing easing);
    std::vector<Beat> BuildBeats() const;
    bool IsDoomed(Cell cell) const;
    Ref<GearPeg> TargetOf(const Beat& beat) const;  // null if there is nothing to destroy
    Ref<SceneObject> ShowMarker(const Beat& beat) const;
    void Attack() const;
    void DestroyTarget(const Beat& beat) const;

    Ref<FtueLevelSetupSO> _setup;

    // Set by Execute from `_setup`. Play and its helpers use it without a null test, so they may
    // run only after Execute has found it.
    Ref<FtueCinematicConfigSO> _config;
    Ref<SceneObject> _destroyer;
    // Set by SpawnDestroyer together with `_destroyer`, and meaningful only when there is one.
    Vec3 _offScreen, _stop;
    TutorialBoardLock _board;
};
DESCRIBE(GearLossCinematicStep, _setup)

namespace {

// Looks the service up on each call and needs it to exist, unlike the release in Execute, which
// tests for it first.
FtueWaveGate& Gate() { return BaseGameContext::Get<FtueLevelSetupService>()->WaveGate; }

// Turns looping particles into a single burst. An impact stays in the scene for ImpactVfxLifetime,
// and a loop would repeat for all that time. Systems that don't loop are left as they are; the
// others are cleared and restarted so that the burst begins afresh.
void PlayOnce(SceneObject& effect) {
    for (const auto& particles : effect.GetComponentsInChildren<ParticleSystem>(true)) {
        if (!particles->Loop) continue;
        particles->Loop = false;
        particles->Clear(false);
        particles->Play(false);
    }
}

}  // namespace

Routine GearLossCinematicStep::Execute(Ref<TutorialSystem> system) {
    system->UI()->ToggleInteractionBlocker(true);
    BaseGameContext::BlockInputOnGrid(TOKEN);
    // Reaching the shop gives back only the grid input. The end of a level also lifts the blocker,
    // the letterbox and the lock on selling, the last of which IntroDialogueGateStep may have set.
    // Other states are ignored.
    OnceStateIs(system, [system](GameState state) {
        const bool isLevelEnd = GameStateManager::IsLevelEnd(state);
        if (state != GameState::Store && !isLevelEnd) return false;
        BaseGameContext::UnblockInputOnGrid(TOKEN);
        if (isLevelEnd) {  // a revive leads back into the shop
            system->UI()->ToggleInteractionBlocker(false);
            system->UI()->Letterbox()->HideImmediate();
            LessonShop::LockSelling(false);
        }
        return true;
    });
    // Lets the run go on, however this step ends. The service is missing if the game itself ends.
    const AtEnd release([] {
        if (const auto setups = BaseGameContext::TryGet<FtueLevelSetupService>()) setups->WaveGate.Release();
    });
    // The claim is made only once `release` exists, so each way out from here on gives the gate
    // back.
    Gate().Claim();
    // The wait also ends if the claim is dropped before a wave is held. Then there is no pause to
    // play in, and the step leaves without the robbery.
    co_await wait::Until([] { return Gate().IsHolding() || !Gate().IsClaimed(); });
    if (!Gate().IsHolding()) {
        system->UI()->Letterbox()->HideImmediate();
        co_return;
    }
    _config = _setup ? _setup->Cinematic : nullptr;
    if (_config)
        co_await Play(system);
    else
        system->UI()->Letterbox()->HideImmediate();
}

Routine GearLossCinematicStep::Play(Ref<TutorialSystem> system) {
    _board.LockAll();
    // The opening step may have left the bars in place; then they don't slide in again.
    if (_config->UseLetterbox && !system->UI()->Letterbox()->IsVisible())
        co_await SlideLetterbox(system, *_config, true);
    ShowCoins(false);
    SpawnDestroyer();
    // Without a destroyer the walks are skipped, but the beats still run and the gears are still
    // lost.
    if (_destroyer) {
        co_await Walk(_stop, _config->WalkInSeconds, Ease::OutQuad);
        co_await wait::Seconds(_config->SettleSeconds);
    }
    // The beats are built only now, from the board as it stands after the walk in.
    co_await (_config->SingleAttack ? PlaySingleAttack(BuildBeats()) : PlayBeatByBeat(BuildBeats()));
    if (_destroyer) {
        _destroyer->SetLocalScale({1, 1, 1});  // it turns round
        co_await Walk(_offScreen, _config->WalkOutSeconds, Ease::InQuad);
        Destroy(_destroyer);
    }
    if (_config->UseLetterbox) co_await SlideLetterbox(system, *_config, false);
    // The board's locks go before the pegs are moved together, while the blocker remains on.
    _board.ReleaseAll();
    if (_config->ShrinksBoard()) co_await ShrinkBoard(system);
}

// Undoes the blocks, fade, bars, locks and hidden coins without asking how far Execute got. Only
// the destroyer is tested, as it may never have been spawned.
void GearLossCinematicStep::CleanUp(TutorialSystem& system) {
    BaseGameContext::UnblockInputOnGrid(TOKEN);
    system.UI()->ClearScreenFade(0);
    system.UI()->ToggleInteractionBlocker(false);
    system.UI()->Letterbox()->HideImmediate();
    _board.ReleaseAll();
    ShowCoins(true);
    if (_destroyer) Destroy(_destroyer);
}

void GearLossCinematicStep::SpawnDestroyer() {
    if (!_config->Destroyer) return;
    const float right = CameraManager2D::Instance()->GetRightBound();
    const float y = StructureSpawnWaveHook::GlobalSpawnOffset().Y;
    // With the right bound at 10, a margin of 2 and a stop offset of 3, the destroyer starts at x
    // = 12 and halts at x = 7.
    _offScreen = {right + _config->OffScreenMargin, y, 0};
    _stop = {right - _config->StopXOffset, y, 0};
    _destroyer = MakePuppet(*_config->Destroyer);
    _destroyer->SetLocalScale({-1, 1, 1});  // enemies face to the left
    _destroyer->SetPosition(_offScreen);
}

Routine GearLossCinematicStep::Walk(Vec3 to, float seconds, Easing easing) {
    const auto animator = _destroyer->GetComponent<Animator>();
    if (animator) animator->SetBool("Running", true);
    co_await Tween::Move(_destroyer, to, seconds).SetEase(easing);
    if (animator) animator->SetBool("Running", false);
}

// The single attacks

std::vector<FtueCinematicConfigSO::Beat> GearLossCinematicStep::BuildBeats() const {
    // The configured beats come first, in their own order and with their own timing. Doomed cells
    // without a beat follow row by row with default values. If (1,0) is configured and (1,0) and
    // (0,1) are doomed, the result is (1,0), (0,1).
    std::vector<Beat> beats = _config->Beats;
    const auto board = GearGridController::Instance();
    for (int y = 0; y < board->NumberRows(); ++y) {
        for (int x = 0; x < board->NumberColumns(); ++x) {
            const Cell cell{x, y};
            if (IsDoomed(cell) && std::ranges::find(beats, cell, &Beat::Cell) == beats.end())
                beats.push_back({.Cell = cell});
        }
    }
    return beats;
}

bool GearLossCinematicStep::IsDoomed(Cell cell) const {
    // This is tested first, so listing a removed cell as a survivor doesn't save it.
    if (_config->IsRemovedCell(cell)) return true;
    const auto& survivors = _config->SurvivingCells;
    if (!_config->DestroyAllButSurvivors || std::ranges::find(survivors, cell) != survivors.end())
        return false;
    const auto peg = GearGridController::Instance()->TryGetPegFromIndex(cell);
    // Empty pegs and spinners are spared here. A configured beat can still hit a spinner, because
    // TargetOf doesn't exclude it.
    return peg && peg->GearDisplay() && !peg->GearDisplay()->As<GearSpinnerController>();
}

Ref<GearPeg> GearLossCinematicStep::TargetOf(const Beat& beat) const {
    const auto peg = GearGridController::Instance()->TryGetPegFromIndex(beat.Cell);
    // In a removed cell the peg itself is the target, so it counts even when it holds no gear.
    return peg && (peg->GearDisplay() || _config->IsRemovedCell(beat.Cell)) ? peg : nullptr;
}

// Markers that would appear too late are left out.
Routine GearLossCinematicStep::WindUp(std::function<void()> showMarkers) {
    // With a wind-up of 1 second and a marker delay of 0.3, markers appear after 0.3 and stay for
    // 0.7. A delay of 1.5 is cut to 1, and no markers are shown. The wind-up lasts 1 second either
    // way.
    const float delay = std::min(_config->TargetVfxDelay, _config->WindUpSeconds);
    if (delay > 0) co_await wait::Seconds(delay);
    if (delay < _config->WindUpSeconds) showMarkers();
    co_await wait::Seconds(_config->WindUpSeconds - delay);
}

Routine GearLossCinematicStep::PlayBeatByBeat(std::vector<Beat> beats) {
    for (const Beat& beat : beats) {
        // The delay is waited out even if the beat then turns out to have no target; only the
        // attack and the pauses after it are skipped.
        co_await wait::Seconds(beat.DelayBefore);
        if (!TargetOf(beat)) continue;
        Attack();
        // The callback stores the marker here for the loop to destroy. It stays null if WindUp
        // leaves markers out or there is no effect to show.
        const auto marker = std::make_shared<Ref<SceneObject>>();
        co_await WindUp([this, beat, marker] { *marker = ShowMarker(beat); });
        if (beat.Emphasis) co_await wait::Seconds(_config->EmphasisExtraDelay);
        if (*marker) Destroy(*marker);
        DestroyTarget(beat);
        co_await wait::Seconds(_config->BetweenBeatsSeconds);
    }
}

// One swing hits all targets at the same moment. DelayBefore and Emphasis of the single beats play
// no part here.
Routine GearLossCinematicStep::PlaySingleAttack(std::vector<Beat> beats) {
    Attack();
    const auto markers = std::make_shared<std::vector<Ref<SceneObject>>>();
    co_await WindUp([this, beats, markers] {
        for (const Beat& beat : beats) markers->push_back(ShowMarker(beat));
    });
    for (const auto& marker : *markers) {
        if (marker) Destroy(marker);
    }
    for (const Beat& beat : beats) DestroyTarget(beat);
    co_await wait::Seconds(_config->BetweenBeatsSeconds);
}

void GearLossCinematicStep::Attack() const {
    const auto animator = _destroyer ? _destroyer->GetComponent<Animator>() : nullptr;
    if (animator) animator->SetTrigger(ATTACK_HASH);
}

// Returns null when the target is gone or no effect is configured, so callers test before they
// destroy it.
Ref<SceneObject> GearLossCinematicStep::ShowMarker(const Beat& beat) const {
    const auto peg = TargetOf(beat);
    if (!peg || !_config->TargetVfx) return nullptr;
    const auto marker = Instantiate(_config->TargetVfx);
    marker->SetPosition(peg->Owner()->Position());
    return marker;
}

void GearLossCinematicStep::DestroyTarget(const Beat& beat) const {
    // The target is looked up anew, since the board may have changed during the wind-up.
    const auto peg = TargetOf(beat);
    if (!peg) return;
    // The beat's own effect wins over the config's. With neither, the target goes without an
    // effect.
    if (const auto& effect = beat.ImpactVfxOverride ? beat.ImpactVfxOverride : _config->ImpactVfx) {
        const auto impact = Instantiate(effect);
        impact->SetPosition(peg->Owner()->Position());
        PlayOnce(*impact);
        Destroy(impact, _config->ImpactVfxLifetime);
    }
    if (_config->IsRemovedCell(beat.Cell)) return GearGridController::Instance()->RemovePeg(beat.Cell);
    // Never null here: outside removed cells, TargetOf returns only pegs that hold a gear.
    const auto gear = peg->GearDisplay();
    gear->SetCurrentGearHolder(nullptr);
    Destroy(gear->Owner());
}

// Moves the rest of the board together, behind a dark screen.
Routine GearLossCinematicStep::ShrinkBoard(Ref<TutorialSystem> system) {
    co_await system->UI()->FadeScreen(_config->ScreenFadeColor, _config->ScreenFadeSeconds);
    // The move is awaited before the hold begins, so the screen doesn't clear over moving pegs.
    co_await GearGridController::Instance()->RecenterPegs();
    co_await wait::Seconds(_config->ScreenHoldSeconds);
    co_await system->UI()->ClearScreenFade(_config->ScreenFadeSeconds);
}

}  // namespace ombrik::FTUE
